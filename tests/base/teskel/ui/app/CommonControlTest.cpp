/*
 * Sends events through the static entry point and checks that the control installed in the
 * application hears them, with number, value and parameters in the order given.
 */
#include "base/teskel/ui/app/CommonControl.h"

#include <gtest/gtest.h>

#include "base/teskel/ui/app/IApplication.h"

namespace tarnwick::velto::teskel::ui {
namespace {

class Listener : public CommonControl {
public:
    explicit Listener(String& heard) : heard_(heard) {}
    void OnEvent(const Id& event, int32_t value, const Parameters& parameters) override {
        heard_ = event.ToString() + u" " + String::Of(value);
        for (const auto& [name, parameter] : parameters)
            heard_ = heard_ + u" " + name + u"=" + parameter.ToString();
    }

private:
    // Belongs to the test, so the listener must be replaced before the text goes out of scope.
    String& heard_;
};

TEST(CommonControlTest, EventsReachTheApplicationsOwn) {
    String heard;
    IApplication::SetCommonControl(New<Listener>(heard));
    CommonControl::DoEvent(CommonControl::EVT_BROWSER, 7, {{u"url", u"page"}, {u"b", 2}});
    EXPECT_EQ(heard, u"CommonControl.EVT_BROWSER(3) 7 url=page b=2");
    // Two parameters of the same name are refused and not merged.
    EXPECT_THROW(CommonControl::DoEvent(CommonControl::EVT_EXIT, 0, {{u"b", 1}, {u"b", 2}}),
                 ArgumentException);
    IApplication::SetCommonControl(New<CommonControl>());
}

}  // namespace
}  // namespace tarnwick::velto::teskel::ui
