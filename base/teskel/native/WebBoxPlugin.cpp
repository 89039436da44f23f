#include "base/teskel/native/WebBoxPlugin.h"

#include "base/common/cfg/Config.h"
#include "base/java/native/PluginBase.h"
#include "base/teskel/native/Ask.h"

namespace tarnwick::velto::teskel::native {

using common::cfg::Config;
using host::Device;
using java::native::PluginBase;

namespace {

bool tabIsPrepared = false;

host::NativeHandle OldView() {
    if (Config::TESKEL_EDITOR) return nullptr;
    return Ask(&Device::OpenClass, "plugin.WebBox");
}

// False when there is none to tell.
bool TellOldView(std::string_view method, const host::NativeArguments& args = {}) {
    const host::NativeHandle view = OldView();
    if (view) PluginBase::CallStatic(view, method, args);
    return view != nullptr;
}

}  // namespace

bool WebBoxPlugin::Create() {
    return Ask(
        [](Device& device) { return tabIsPrepared = !Config::TESKEL_EDITOR && device.PrepareBrowserTab(); });
}

bool WebBoxPlugin::LoadUrl(const String& url) {
    return Ask([&](Device& device) {
        if (!tabIsPrepared) throw InvalidOperationException(u"no tab of the browser was prepared");
        return device.OpenBrowserTab(url.ToUtf8());
    });
}

void WebBoxPlugin::Dispose() {
    ui::UiThread::RunOnUiThread([] { tabIsPrepared = false; });
}

bool WebBoxPluginOld::Create() {
    return TellOldView("create");
}

bool WebBoxPluginOld::LoadUrl(const String& url) {
    return TellOldView("loadUrl", {url.ToUtf8()});
}

void WebBoxPluginOld::Dispose() {
    TellOldView("dispose");
}

void WebBoxPluginOld::SetViewRect(int32_t x, int32_t y, int32_t width, int32_t height) {
    TellOldView("setViewRect", {x, y, width, height});
}

bool WebBoxPluginOld::Visible() {
    const host::NativeHandle view = OldView();
    return view && PluginBase::CallStatic<bool>(view, "visible");
}

void WebBoxPluginOld::SetVisible(bool visible) {
    TellOldView("setVisible", {visible});
}

}  // namespace tarnwick::velto::teskel::native
