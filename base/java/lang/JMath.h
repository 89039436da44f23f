// Elementary mathematics under the names that the game's rules use.
#pragma once

#include <cmath>
#include <type_traits>

namespace tarnwick::java::lang {

class JMath {
public:
    static constexpr double E = 2.718281828459045;
    static constexpr double PI = 3.141592653589793;

    // Numbers of different kinds meet in their common type. One size() among them would make it unsigned, and
    // -1 the largest number of all: that doesn't compile.
    template <class... T>
    requires(!std::is_unsigned_v<std::common_type_t<T...>>) using Common = std::common_type_t<T...>;

    template <class T>  // the smallest integer is its own absolute value
    static constexpr T Abs(T a) {
        return a >= 0 ? a : static_cast<T>(-a);
    }
    template <class A, class B>
    static constexpr Common<A, B> Max(A a, B b) {
        return a >= b ? a : b;
    }
    template <class A, class B>
    static constexpr Common<A, B> Min(A a, B b) {
        return a <= b ? a : b;
    }
    // `min` wins when the limits are crossed.
    template <class T, class L, class H>
    static constexpr Common<T, L, H> Clamp(T value, L min, H max) {
        return Max(Min(value, max), min);
    }

    // Angles are radians.
    static double Sin(double a) { return std::sin(a); }
    static double Cos(double a) { return std::cos(a); }
    static double Tan(double a) { return std::tan(a); }
    static double Sqrt(double a) { return std::sqrt(a); }
    static double Ceil(double a) { return std::ceil(a); }
    static double Floor(double a) { return std::floor(a); }
    static constexpr double ToDegrees(double radians) { return radians * 180 / PI; }
    static constexpr double ToRadians(double degrees) { return degrees * PI / 180; }
};

}  // namespace tarnwick::java::lang
