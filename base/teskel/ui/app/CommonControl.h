// The place where the whole application hears of events, and where records turn objects into numbers and
// back. The application holds one; the framework's knows the content records, and the game's reacts to
// events.
//
//     CommonControl::DoEvent(CommonControl::EVT_BROWSER, 0, {{u"url", address}});
//
// UI thread only.
#pragma once

#include <utility>
#include <vector>

#include "base/TypeInfo.h"
#include "base/teskel/ui/app/Id.h"

namespace tarnwick::velto::teskel::ui {

class CommonControl : public Object {
public:
    static constexpr char16_t TYPE[] = u"velto.teskel.ui.CommonControl";
    // What happens to the application. The framework's own events follow with 6.
    static inline const Id EVT_HIDDEN{1, TYPE, u"EVT_HIDDEN"};
    static inline const Id EVT_SLEEP{2, TYPE, u"EVT_SLEEP"};
    static inline const Id EVT_BROWSER{3, TYPE, u"EVT_BROWSER"};
    static inline const Id EVT_EXIT{4, TYPE, u"EVT_EXIT"};
    static inline const Id EVT_RESUME{5, TYPE, u"EVT_RESUME"};

    using Parameters = std::vector<std::pair<String, Value>>;  // by name

    // Tells the application's common control. Two parameters of one name are an error.
    static void DoEvent(const Id& event, int32_t value, const Parameters& parameters = {});
    virtual void OnEvent(const Id& /*event*/, int32_t /*value*/, const Parameters&) {}

    // `type` is the type of the field that refers to the object. -1 and null for what has no number.
    virtual int32_t ToId(const Ref<Object>&, const TypeInfo& /*type*/) { return -1; }
    virtual Ref<Object> FromId(int32_t, const TypeInfo& /*type*/) { return nullptr; }
};

}  // namespace tarnwick::velto::teskel::ui
