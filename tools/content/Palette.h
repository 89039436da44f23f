// The colours that all pictures of the content share, by name and by letter. Some change with the season.
#pragma once

#include <map>
#include <string>

#include "tools/content/Canvas.h"
#include "tools/content/Source.h"

namespace tarnwick::content {

// For whom a picture is drawn: the season or grade, and the number by which it differs from its likes.
struct Occasion {
    int32_t variant = 0;
    int32_t own = 0;
};

class Palette {
public:
    explicit Palette(Source source);

    // "ink", "sand+2", "sand-1", "own", "#ffcc00", "clear".
    Argb Colour(const std::string& word, Occasion occasion, const Source& source) const;
    Argb Letter(char letter, Occasion occasion, const Source& source) const;

    // One of the bright colours, by any number: what tells the many apart that share a drawing.
    Argb Own(int32_t number) const;

    // Lighter for steps above 0, darker below.
    static Argb Shade(Argb colour, int32_t steps);

private:
    using Values = std::vector<Argb>;

    Argb Plain(const std::string& name, Occasion occasion, const Source& source) const;

    std::map<std::string, Values, std::less<>> names_;
    std::map<char, Values> letters_;
    std::vector<Argb> bright_;
};

}  // namespace tarnwick::content
