// The colours that all pictures of the content share, by name and by letter. Some change with the season.
#pragma once

#include <map>
#include <string>

#include "tools/content/Canvas.h"
#include "tools/content/Source.h"

namespace tarnwick::content {

class Palette {
public:
    explicit Palette(Source source);

    // "ink", "sand+2", "sand-1", "#ffcc00", "clear". The variant chooses among the values of a colour.
    Argb Colour(const std::string& word, int32_t variant, const Source& source) const;
    Argb Letter(char letter, int32_t variant, const Source& source) const;

    // Lighter for steps above 0, darker below.
    static Argb Shade(Argb colour, int32_t steps);

private:
    using Values = std::vector<Argb>;

    std::map<std::string, Values, std::less<>> names_;
    std::map<char, Values> letters_;
};

}  // namespace tarnwick::content
