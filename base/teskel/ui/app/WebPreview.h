// Shows a web page in the editor build, by a program of the developer's own: Device::WebPreview names it. It
// is started for each page, and ends with it.
//
//     PROGRAM X,Y web 1 255,254,253 https://…
//
// X,Y is the middle of the page's place, 1 a page that fills the screen, and the colour tells one preview
// from another. What it prints are reports, each with a zero byte behind it: "0" and the address that failed,
// "1" and the one that is there, "2" and a message of the page. The game stands still under a page that fills
// the screen, until the program ends.
#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "host/Process.h"
#include "host/device/WebView.h"

namespace tarnwick::velto::teskel::ui {

class WebBox;

class WebPreview : public host::WebView, public std::enable_shared_from_this<WebPreview> {
public:
    explicit WebPreview(WebBox& box) : box_(box) {}
    ~WebPreview() override { Stop(); }

    void Load(const std::string& address) override;
    void SetMargins(int32_t, int32_t, int32_t, int32_t) override {}
    void SetVisible(bool) override {}
    bool GoBack() override { return false; }

private:
    void Stop();
    void Hear();
    void Tell(const std::string& report) const;

    static inline std::vector<const WebPreview*> slots_;  // a colour for each; null when it is free

    WebBox& box_;
    std::optional<host::Process> program_;
    std::string heard_;  // the beginning of a report
    bool pauses_ = false;
};

}  // namespace tarnwick::velto::teskel::ui
