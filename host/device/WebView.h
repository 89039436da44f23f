// A web page that the device shows over the game. A desktop has none: see Device::OpenWebView. UI thread
// only.
#pragma once

#include <cstdint>
#include <functional>
#include <string>

namespace tarnwick::host {

class WebView {
public:
    using Report = std::function<void(const std::string& text)>;

    virtual ~WebView() = default;

    virtual void Load(const std::string& address) = 0;
    virtual void SetMargins(int32_t left, int32_t top, int32_t right, int32_t bottom) = 0;  // in pixels
    virtual void SetVisible(bool visible) = 0;
    virtual bool GoBack() = 0;  // false on the first page

    Report onLoaded, onError;  // with the address, with what went wrong
    Report onMessage;          // from the page's scripts
};

}  // namespace tarnwick::host
