// The curves of the game: values that ease from one end to the other, for everything that moves on screen and
// for the values of records by level, where the frame is a level. Pure functions for every thread.
#pragma once

#include <array>
#include <cstdint>

namespace tarnwick::velto::teskel::graph {

class Graph {
public:
    // The value at `frame` of a way from v0 to v1 that lasts `length` frames; v0 before it, v1 after it.
    // `edging` bends the way: 0 is a straight line, 100 starts fast and settles, -100 starts slowly, and
    // beyond that the way reaches an end early. Whole results are truncated.
    static int32_t Easing(int32_t v0, int32_t v1, int32_t length, int32_t frame, int32_t edging);
    static int64_t Easing(int64_t v0, int64_t v1, int64_t length, int64_t frame, int32_t edging);
    static float Easing(float v0, float v1, float length, float frame, float edging);

    // In each frame, the value moves by a smaller part of the way than before. In the last one, length - 1,
    // it is still one part away from the end.
    static int32_t Lerp(int32_t v1, int32_t v2, int32_t length, int32_t frame);

    // The point {x, y} at t / 4096 of the curve that leaves 1 towards 2 and arrives at 3.
    static std::array<int32_t, 2> Bezier(int32_t x1, int32_t y1, int32_t x2, int32_t y2, int32_t x3,
                                         int32_t y3, int32_t t);
    static std::array<float, 2> BezierF(float x1, float y1, float x2, float y2, float x3, float y3,
                                        int32_t t);
};

}  // namespace tarnwick::velto::teskel::graph
