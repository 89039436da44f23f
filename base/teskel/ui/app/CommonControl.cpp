/*
 * Hands an event to the application's common control once it has compared each parameter name with
 * those before it; a duplicate throws, and the control then hears nothing.
 */
#include "base/teskel/ui/app/CommonControl.h"

#include "base/teskel/ui/app/IApplication.h"

namespace tarnwick::velto::teskel::ui {

void CommonControl::DoEvent(const Id& event, int32_t value, const Parameters& parameters) {
    for (size_t i = 0; i < parameters.size(); i++)
        for (size_t j = 0; j < i; j++)
            if (parameters[i].first == parameters[j].first)
                throw ArgumentException(u"two parameters named " + parameters[i].first);
    IApplication::GetCommonControl().OnEvent(event, value, parameters);
}

}  // namespace tarnwick::velto::teskel::ui
