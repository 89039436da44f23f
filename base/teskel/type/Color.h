// A colour as one word: alpha in the highest byte, then red, green and blue. It stands for its word wherever
// an int is wanted, and for the drawing device's four floats.
#pragma once

#include <algorithm>
#include <cstdint>

#include "base/Number.h"
#include "host/drawing/Values.h"

namespace tarnwick {

class TypeInfo;

namespace java::io {
class InputStream;
class OutputStream;
}  // namespace java::io

namespace velto::teskel::type {

class Color {
public:
    constexpr Color() = default;  // transparent black
    constexpr Color(int32_t argb) : color_(argb) {}
    constexpr Color(uint32_t argb) : color_(static_cast<int32_t>(argb)) {}
    constexpr Color(int32_t r, int32_t g, int32_t b, int32_t a = 255) { Set(r, g, b, a); }
    constexpr Color(const host::Color& c) : Color(ToByte(c.r), ToByte(c.g), ToByte(c.b), ToByte(c.a)) {}

    // Channels beyond 0 … 255 are held at the limits.
    constexpr void Set(int32_t r, int32_t g, int32_t b, int32_t a = 255) {
        SetA(std::clamp(a, 0, 255));
        SetR(std::clamp(r, 0, 255));
        SetG(std::clamp(g, 0, 255));
        SetB(std::clamp(b, 0, 255));
    }

    constexpr int32_t GetArgb() const { return color_; }
    constexpr operator int32_t() const { return color_; }
    constexpr host::Color GetColor() const {
        return {R() / 255.0f, G() / 255.0f, B() / 255.0f, A() / 255.0f};
    }
    constexpr operator host::Color() const { return GetColor(); }

    constexpr int32_t A() const { return Channel(24); }
    constexpr int32_t R() const { return Channel(16); }
    constexpr int32_t G() const { return Channel(8); }
    constexpr int32_t B() const { return Channel(0); }
    // These keep the low 8 bits of the number.
    constexpr void SetA(int32_t a) { SetChannel(24, a); }
    constexpr void SetR(int32_t r) { SetChannel(16, r); }
    constexpr void SetG(int32_t g) { SetChannel(8, g); }
    constexpr void SetB(int32_t b) { SetChannel(0, b); }

    constexpr int32_t GetHashCode() const { return color_; }
    String ToString() const;  // "ARGB(255,255,0,0)"
    void Serialize(java::io::OutputStream& stream) const;
    void Deserialize(java::io::InputStream& stream);
    static const TypeInfo& Type();

private:
    constexpr int32_t Channel(int32_t shift) const { return color_ >> shift & 255; }
    constexpr void SetChannel(int32_t shift, int32_t value) {
        color_ = (color_ & ~(255 << shift)) | (value & 255) << shift;
    }
    // The small addition makes all 256 steps survive the way to floats and back.
    static constexpr int32_t ToByte(float channel) { return ToInt(channel * 255.0f + 0.001f); }

    int32_t color_ = 0;
};

}  // namespace velto::teskel::type
}  // namespace tarnwick
