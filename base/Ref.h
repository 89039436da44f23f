// Shared references to objects. A Ref may be null, and reaching through a null one is an error that the game
// reports and survives, never a crash. Objects are made with New<T>(…); the way back to an owner that surely
// outlives the holder is a plain pointer.
#pragma once

#include <atomic>
#include <memory>

#include "base/Exception.h"

namespace tarnwick {

template <class T>
class Ref {
public:
    Ref() = default;
    Ref(std::nullptr_t) {}
    template <class U>
    explicit Ref(std::shared_ptr<U> object) {
        T* const at = object.get();
        object_ = {std::move(object), at};
    }
    Ref(std::shared_ptr<const void> owner, T* object) : object_(std::move(owner), object) {}
    template <class U>
    requires std::is_convertible_v<U*, T*> Ref(const Ref<U>& other) : Ref(other.Owner(), other.Get()) {}

    T* operator->() const {
        if (!object_) ThrowNullReference();
        return Get();
    }
    T& operator*() const { return *operator->(); }
    T* Get() const { return static_cast<T*>(const_cast<void*>(object_.get())); }
    explicit operator bool() const { return object_ != nullptr; }
    std::shared_ptr<T> Shared() const { return {object_, Get()}; }
    const std::shared_ptr<const void>& Owner() const { return object_; }  // which tells how many hold it

    // The same object. Equality by content is Equal(a, b), below.
    template <class U>
    friend bool operator==(const Ref& a, const Ref<U>& b) {
        return a.Get() == b.Get();
    }
    friend bool operator==(const Ref& a, std::nullptr_t) { return !a.object_; }

private:
    // The object is always a T. A shared_ptr<T> for each class would take a tenth of the time in which the
    // game compiles.
    std::shared_ptr<const void> object_;
};

template <class T, class... Args>
Ref<T> New(Args&&... args) {
    return Ref<T>(std::make_shared<T>(std::forward<Args>(args)...));
}

// The object as a T: null when it is none.
template <class T, class U>
Ref<T> As(const Ref<U>& object) {
    T* found = dynamic_cast<T*>(object.Get());
    return found ? Ref<T>(object.Owner(), found) : nullptr;
}

// The object as a T: an error when it is something else; null stays null.
template <class T, class U>
Ref<T> Cast(const Ref<U>& object) {
    Ref<T> result = As<T>(object);
    if (object && !result) ThrowOtherType();
    return result;
}

class TypeInfo;

// What every shared object can do. Interfaces that are implemented beside it are plain abstract classes.
class Object : public std::enable_shared_from_this<Object> {
public:
    Object() { living_.fetch_add(1, std::memory_order_relaxed); }
    Object(const Object&) : Object() {}
    Object& operator=(const Object&) { return *this; }
    virtual ~Object();

    // Null for classes that are never looked up by name.
    virtual const TypeInfo* GetType() const { return nullptr; }
    virtual bool Equals(const Object& other) const { return this == &other; }
    virtual int32_t GetHashCode() const;
    virtual String ToString() const;

    // How many objects exist: a long run must come back down to where it started.
    static int64_t Living() { return living_.load(std::memory_order_relaxed); }

private:
    static inline std::atomic<int64_t> living_ = 0;
};

// For functions of an object: a shared reference to the object itself. Constructors can't use it.
template <class T>
Ref<T> RefTo(T* self) {
    return Ref<T>(self->shared_from_this(), self);
}

// Equality of elements in lists and searches: content for texts and numbers, Equals for objects, identity for
// what has no equality of its own.
template <class T>
bool Equal(const T& a, const T& b) {
    return a == b;
}
template <class T>
bool Equal(const Ref<T>& a, const Ref<T>& b) {
    if constexpr (std::is_base_of_v<Object, T>) {
        if (a && b) return a->Equals(*b);
    }
    return a == b;
}

}  // namespace tarnwick

template <class T>
struct std::hash<tarnwick::Ref<T>> {
    size_t operator()(const tarnwick::Ref<T>& object) const noexcept { return std::hash<T*>()(object.Get()); }
};
