// Many pictures side by side with their names, to judge them as one family.
#pragma once

#include <string>

#include "tools/content/Canvas.h"

namespace tarnwick::content {

class ContactSheet {
public:
    void Add(const std::string& name, const Canvas& picture);
    Canvas Draw() const;

private:
    static constexpr int32_t kWidth = 560, kGap = 6;

    struct Entry {
        std::string name;
        Canvas picture;
        int32_t x, y;
    };
    std::vector<Entry> entries_;
    int32_t x_ = kGap, y_ = kGap, rowHeight_ = 0;
};

}  // namespace tarnwick::content
