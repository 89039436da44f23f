// What a screen changes about one text in other languages than Japanese: its size, place and anchor. Written
// as "size,x,y,anchor", any part may be missing; "+5" moves by 5, "*0.9" scales, "5" is the place itself.
//
//     g.DrawString(TextFormat::Create(u"10,-4"), u"搭乗口", x, y);
#pragma once

#include <cstdint>

#include "base/String.h"

namespace tarnwick::velto::teskel::ui {

class TextFormat {
public:
    explicit TextFormat(const String& format = nullptr) { Init(format); }
    void Init(const String& format);
    static const TextFormat* Create(const String& format);  // good until the next call; UI thread only

    int32_t GetFont() const { return font_; }  // -1: the size stays
    float GetX(float x) const { return GetXY(x, x_); }
    float GetY(float y) const { return GetXY(y, y_); }
    int32_t GetAnchor(int32_t anchor) const;

private:
    struct Rule {
        char16_t operation = 0;  // 0: takes the place of the coordinate
        int32_t tenths = 0;
        bool given = false;
    };
    static Rule ParseRule(const String& text);
    static float GetXY(float base, const Rule& rule);

    int32_t font_ = -1;
    Rule x_, y_;
    int32_t anchor_ = -1;
};

}  // namespace tarnwick::velto::teskel::ui
