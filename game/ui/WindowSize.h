// The sizes that the management windows choose from.
#pragma once

#include <cstdint>

namespace tarnwick::ui {

// Compile-time pairs of width and height, numbered from 1 to 46 without a gap, so no object of
// this type is needed. The members are implicitly inline, which lets many source files include the
// header without a separate definition. A window's width and height share a number, and a change
// to one entry leaves the others as they are, even where the values are equal.
struct WindowSize {
    // 218 is the usual width. Windows 15, 26 and 27 are narrower (200, 202 and 198), and 39, 40,
    // 41 and 44 are wider (248).
    static constexpr int32_t WINDOW1_WIDTH = 218, WINDOW1_HEIGHT = 186;
    static constexpr int32_t WINDOW2_WIDTH = 218, WINDOW2_HEIGHT = 137;
    static constexpr int32_t WINDOW3_WIDTH = 218, WINDOW3_HEIGHT = 170;
    // At 202 this is the greatest height in the list, shared with window 30.
    static constexpr int32_t WINDOW4_WIDTH = 218, WINDOW4_HEIGHT = 202;
    static constexpr int32_t WINDOW5_WIDTH = 218, WINDOW5_HEIGHT = 186;
    static constexpr int32_t WINDOW6_WIDTH = 218, WINDOW6_HEIGHT = 186;
    // The lowest window: 106 against the usual 186.
    static constexpr int32_t WINDOW7_WIDTH = 218, WINDOW7_HEIGHT = 106;
    static constexpr int32_t WINDOW8_WIDTH = 218, WINDOW8_HEIGHT = 186;
    static constexpr int32_t WINDOW9_WIDTH = 218, WINDOW9_HEIGHT = 186;
    static constexpr int32_t WINDOW10_WIDTH = 218, WINDOW10_HEIGHT = 154;
    static constexpr int32_t WINDOW11_WIDTH = 218, WINDOW11_HEIGHT = 186;
    static constexpr int32_t WINDOW12_WIDTH = 218, WINDOW12_HEIGHT = 186;
    static constexpr int32_t WINDOW13_WIDTH = 218, WINDOW13_HEIGHT = 186;
    static constexpr int32_t WINDOW14_WIDTH = 218, WINDOW14_HEIGHT = 186;
    // The first entry that departs from the usual width, so code that places content must not take
    // 218 for granted.
    static constexpr int32_t WINDOW15_WIDTH = 200, WINDOW15_HEIGHT = 170;
    static constexpr int32_t WINDOW16_WIDTH = 218, WINDOW16_HEIGHT = 186;
    static constexpr int32_t WINDOW17_WIDTH = 218, WINDOW17_HEIGHT = 186;
    static constexpr int32_t WINDOW18_WIDTH = 218, WINDOW18_HEIGHT = 186;
    static constexpr int32_t WINDOW19_WIDTH = 218, WINDOW19_HEIGHT = 186;
    static constexpr int32_t WINDOW20_WIDTH = 218, WINDOW20_HEIGHT = 174;
    static constexpr int32_t WINDOW21_WIDTH = 218, WINDOW21_HEIGHT = 197;
    static constexpr int32_t WINDOW22_WIDTH = 218, WINDOW22_HEIGHT = 186;
    static constexpr int32_t WINDOW23_WIDTH = 218, WINDOW23_HEIGHT = 176;
    static constexpr int32_t WINDOW24_WIDTH = 218, WINDOW24_HEIGHT = 186;
    static constexpr int32_t WINDOW25_WIDTH = 218, WINDOW25_HEIGHT = 186;
    static constexpr int32_t WINDOW26_WIDTH = 202, WINDOW26_HEIGHT = 154;
    // The narrowest window, 20 less than the usual 218.
    static constexpr int32_t WINDOW27_WIDTH = 198, WINDOW27_HEIGHT = 144;
    static constexpr int32_t WINDOW28_WIDTH = 218, WINDOW28_HEIGHT = 186;
    static constexpr int32_t WINDOW29_WIDTH = 218, WINDOW29_HEIGHT = 186;
    static constexpr int32_t WINDOW30_WIDTH = 218, WINDOW30_HEIGHT = 202;
    static constexpr int32_t WINDOW31_WIDTH = 218, WINDOW31_HEIGHT = 186;
    static constexpr int32_t WINDOW32_WIDTH = 218, WINDOW32_HEIGHT = 176;
    static constexpr int32_t WINDOW33_WIDTH = 218, WINDOW33_HEIGHT = 186;
    static constexpr int32_t WINDOW34_WIDTH = 218, WINDOW34_HEIGHT = 186;
    static constexpr int32_t WINDOW35_WIDTH = 218, WINDOW35_HEIGHT = 186;
    static constexpr int32_t WINDOW36_WIDTH = 218, WINDOW36_HEIGHT = 154;
    static constexpr int32_t WINDOW37_WIDTH = 218, WINDOW37_HEIGHT = 186;
    static constexpr int32_t WINDOW38_WIDTH = 218, WINDOW38_HEIGHT = 186;
    // The first of the four wide windows, 30 more than the usual 218, with the usual height of
    // 186.
    static constexpr int32_t WINDOW39_WIDTH = 248, WINDOW39_HEIGHT = 186;
    static constexpr int32_t WINDOW40_WIDTH = 248, WINDOW40_HEIGHT = 156;
    // Wide as well, but with its own height of 200, whereas windows 40 and 44 are both 248 by 156.
    static constexpr int32_t WINDOW41_WIDTH = 248, WINDOW41_HEIGHT = 200;
    static constexpr int32_t WINDOW42_WIDTH = 218, WINDOW42_HEIGHT = 186;
    static constexpr int32_t WINDOW43_WIDTH = 218, WINDOW43_HEIGHT = 186;
    static constexpr int32_t WINDOW44_WIDTH = 248, WINDOW44_HEIGHT = 156;
    static constexpr int32_t WINDOW45_WIDTH = 218, WINDOW45_HEIGHT = 186;
    static constexpr int32_t WINDOW46_WIDTH = 218, WINDOW46_HEIGHT = 168;
};

}  // namespace tarnwick::ui
