// A group of settings that the content may change without a new program. A subclass holds them as fields with
// their usual values and says where each one goes; the asset "SerializedObjects/CLASS" may give others, one
// "name = value" a line. The application applies some when it is created, the rest before its first frame.
// "basetool config" lists them all.
#pragma once

#include <functional>
#include <limits>
#include <variant>
#include <vector>

#include "base/String.h"
#include "base/teskel/type/RectF.h"

namespace tarnwick::velto::teskel::mono {

// What a developer is told of a setting.
struct VeltoFrameworkFieldAttribute {
    static constexpr double kNoLimit = std::numeric_limits<double>::quiet_NaN();

    String Folder;  // the group
    String Summary;
    bool PlayingReadOnly = false;  // not to be changed while the game runs
    bool OnCreate = true;          // applied when the application is created, else before its first frame
    double Minimum = kNoLimit, Maximum = kNoLimit;
};

struct VeltoFrameworkFieldAccessor {
    String Name;
    std::variant<int32_t*, float*, bool*, String*, type::RectF*> Field;  // a colour is a number
    VeltoFrameworkFieldAttribute Attribute;
    std::function<void()> SetMethod;  // hands the field's value on

    // The field's value as the asset writes it. One that can't be read or lies beyond the limits is an error.
    String Text() const;
    void Parse(const String& text) const;
};

class InterfaceBase {
public:
    virtual ~InterfaceBase() = default;

    void OnCreate();  // once
    void Start();

    virtual String Name() const = 0;  // of the class
    using Accessors = std::vector<VeltoFrameworkFieldAccessor>;
    virtual Accessors GetFieldAccessor() = 0;  // in the order in which they are applied
    void LoadSerializedObjects();

private:
    void InitField(bool onCreate);

    bool initialized_ = false;
};

}  // namespace tarnwick::velto::teskel::mono
