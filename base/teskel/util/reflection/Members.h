// Makes the entries of a TypeInfo for the properties and methods that a class offers by name. ReflectionUtil
// finds them.
//
//     TypeInfo::Class<Crane>(u"game.Crane")
//         .With(PropertyOf<&Crane::Load, &Crane::SetLoad>(u"Load"))
//         .With(MethodOf<&Crane::Lift>(u"Lift"))
#pragma once

#include "base/TypeInfo.h"

namespace tarnwick {

namespace detail {

// An argument fits only if its Value holds what the parameter needs. An enumeration is looked for
// as int32_t, and a reference fits only when AsObject yields an object of the target class, so an
// empty one is refused.
template <class P>
bool IsExactly(const Value& value) {
    if constexpr (std::is_enum_v<P>) {
        return value.Is<int32_t>();
    } else if constexpr (IsRef<P>::value) {
        return bool{value.AsObject<typename IsRef<P>::Target>()};
    } else {
        return value.Is<P>();
    }
}

template <class P>
P Received(const Value& value) {
    P parameter{};
    TypeOf<P>().Set(&parameter, value);
    return parameter;
}

// Calls a function with parameters P; Owner is void for a static one.
template <auto Function, class Owner, class... P>
struct Calls {
    static constexpr bool kIsStatic = std::is_void_v<Owner>;

    // The count is compared first, so args[i++] can't run past the end. The fold goes from left to
    // right, which keeps i in step with the parameters.
    static bool Takes(MethodInfo::Arguments args) {
        [[maybe_unused]] size_t i = 0;
        return args.size() == sizeof...(P) && (IsExactly<P>(args[i++]) && ...);
    }
    // The count is checked here again because a method found by name alone has never been through
    // Takes.
    static Value Invoke(Object* owner, MethodInfo::Arguments args) {
        if (args.size() != sizeof...(P))
            throw ArgumentException(String::Of(args.size()) + u" arguments in place of " +
                                    String::Of(sizeof...(P)));
        return Invoke(owner, args, std::index_sequence_for<P...>());
    }

private:
    template <size_t... I>
    static Value Invoke(Object* owner, MethodInfo::Arguments args, std::index_sequence<I...>) {
        const auto call = [&] {
            if constexpr (kIsStatic) {
                return Function(Received<P>(args[I])...);
            } else {
                // The cast below isn't checked at run time: owner must be an object of class
                // Owner, and null has to be stopped before it.
                if (!owner) ThrowNullReference();
                return (static_cast<Owner&>(*owner).*Function)(Received<P>(args[I])...);
            }
        };
        // decltype only asks for the type and calls nothing. A void function gives an empty Value.
        if constexpr (std::is_void_v<decltype(call())>) {
            call();
            return {};
        } else {
            const auto result = call();
            return TypeOf<std::remove_const_t<decltype(result)>>().Get(&result);
        }
    }
};

// Left undefined, so that anything but the function shapes below fails to compile. They strip
// const and references: a const String& parameter is received as a String.
template <auto Function, class Type = decltype(Function)>
struct CallsOf;
template <auto Function, class R, class... P>
struct CallsOf<Function, R (*)(P...)> : Calls<Function, void, std::remove_cvref_t<P>...> {};
template <auto Function, class R, class Owner, class... P>
struct CallsOf<Function, R (Owner::*)(P...)> : Calls<Function, Owner, std::remove_cvref_t<P>...> {};
template <auto Function, class R, class Owner, class... P>
struct CallsOf<Function, R (Owner::*)(P...) const> : Calls<Function, Owner, std::remove_cvref_t<P>...> {};

}  // namespace detail

template <auto Function>
MethodInfo MethodOf(String name) {
    using Calls = detail::CallsOf<Function>;
    return {std::move(name), Calls::kIsStatic, Calls::Takes, Calls::Invoke};
}

template <auto Getter>
PropertyInfo PropertyOf(String name) {
    using Calls = detail::CallsOf<Getter>;
    // The null setter marks the property as read-only, which Target::Set tests before it calls.
    return {std::move(name), Calls::kIsStatic, [](Object* owner) { return Calls::Invoke(owner, {}); },
            nullptr};
}
template <auto Getter, auto Setter>
PropertyInfo PropertyOf(String name) {
    PropertyInfo property = PropertyOf<Getter>(std::move(name));
    property.Set = [](Object* owner, const Value& value) {
        detail::CallsOf<Setter>::Invoke(owner, {&value, 1});
    };
    return property;
}

}  // namespace tarnwick
