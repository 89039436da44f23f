// A group of settings that the content may change without a new program. A subclass holds them as fields with
// their usual values and says where each one goes; the asset "SerializedObjects/CLASS" may give others, one
// "name = value" a line. The application applies some when it is created, the rest before its first frame.
#pragma once

#include <functional>
#include <variant>
#include <vector>

#include "base/String.h"
#include "base/teskel/type/RectF.h"

namespace tarnwick::velto::teskel::mono {

class InterfaceBase {
public:
    virtual ~InterfaceBase() = default;

    void OnCreate();  // once
    void Start();

protected:
    enum class When { Creation, Start };
    struct VeltoFrameworkFieldAccessor {
        String Name;
        std::variant<int32_t*, float*, bool*, String*, type::RectF*> Field;  // a colour is a number
        std::function<void()> SetMethod;                                     // hands the field's value on
        When Time = When::Creation;
    };
    using Accessors = std::vector<VeltoFrameworkFieldAccessor>;

    virtual String Name() const = 0;           // of the class
    virtual Accessors GetFieldAccessor() = 0;  // in the order in which they are applied

private:
    void LoadSerializedObjects();
    void InitField(When time);

    bool initialized_ = false;
};

}  // namespace tarnwick::velto::teskel::mono
