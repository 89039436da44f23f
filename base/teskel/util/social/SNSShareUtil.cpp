/*
 * Passes a text, a link and perhaps a picture to the share chooser of VeltoPlugin. ShareText and
 * ShareScreenshot2 prepare the text and end in Share, the second only once the capture has called
 * back. Share watches for the picture's file from a listener on the application's updates, so it
 * returns before the chooser opens. ShareScreenshot goes another way: it waits on a thread of its
 * own and then calls back on the UI thread.
 */
#include "base/teskel/util/social/SNSShareUtil.h"

#include "base/java/lang/JThread.h"
#include "base/teskel/form/ScreenCapture.h"
#include "base/teskel/native/VeltoPlugin.h"
#include "base/teskel/surface/SurfaceBase.h"
#include "base/teskel/ui/app/IApplication.h"
#include "base/teskel/ui/input/Canvas.h"
#include "base/teskel/util/text/Language.h"

namespace tarnwick::velto::teskel::util {

using native::VeltoPlugin;
using ui::Canvas;
using ui::IApplication;

namespace {

String Prepared(const String& text) {
    // Translation comes first, so a "<br>" that it brings in is replaced as well.
    return text.IsNullOrEmpty() ? String(u"") : Language::LT(text).Replace(u"<br>", u"\n");
}

// A phone keeps the player's pictures beside the folders of its programs. Null for any other layout.
String PathOfPicture(const String& name) {
    const String data = IApplication::GetDataPath();
    // "/storage/emulated/0/Android/data" is cut at 19, which gives
    // "/storage/emulated/0/veltosoft/" and the name.
    const int32_t programs = data.IndexOf(u"/Android");
    return programs < 0 ? nullptr : data.Substring(0, programs) + u"/veltosoft/" + name;
}

}  // namespace

void SNSShareUtil::ShareText(const String& text, const String& url) {
    Share(Prepared(text), url, nullptr);
}

void SNSShareUtil::Share(const String& text, const String& url, const String& imagePath) {
    constexpr int32_t kPatienceFrames = 600;
    if (imagePath.IsNullOrEmpty()) return VeltoPlugin::ShowShareChooser(text, url, nullptr);
    IApplication& application = *IApplication::GetCurrentApp();
    const int32_t lastFrame = IApplication::TotalFrames() + kPatienceFrames;
    const auto seen = std::make_shared<bool>(false);  // one more frame lets the writer finish
    // The address of seen is the listener's key, different for each share still waiting, and the
    // copy in the lambda keeps it alive. A share begun at frame 1000 stops waiting after frame
    // 1600; if the file wasn't seen by then, no chooser opens.
    application.AddUpdatedEvent(seen.get(), [=, &application] {
        if (*seen || IApplication::TotalFrames() > lastFrame) application.RemoveUpdatedEvent(seen.get());
        if (*seen) return VeltoPlugin::ShowShareChooser(text, url, imagePath);
        *seen = VeltoPlugin::FileExists(imagePath);
    });
}

void SNSShareUtil::ShareScreenshot2(const String& text, const String& url, const OnCaptureCompleted& method) {
    const auto share = [message = Prepared(text), url, method](const std::vector<String>& names) {
        form::ScreenCapture::Resume();  // a capture leaves the game paused
        // The caller is told even when the capture brought no picture; only the sharing is dropped
        // then.
        if (method) method();
        if (names.empty()) return;
        // A null path makes Share open the chooser at once, without a picture.
        const String path = PathOfPicture(names.front());
        Log::Info(u"[SNSShareUtil.ShareScreenshot] textureUrl = " + path);
        Share(message, url, path);
    };
    VeltoPlugin::DeleteTmpCaptureDirectory();
    const auto surfaces = Canvas::GetInstance().Surfaces();
    form::ScreenCapture::Capture(surfaces.empty() ? nullptr : surfaces.front(), GetCaptureTables(), share,
                                 false, true);
}

void SNSShareUtil::ShareScreenshot(const String&, const String&, const OnCaptureCompleted& method) {
    constexpr int64_t kMillis = 2000;
    Log::Info(u"ストレージにアクセス出来ないのでこの機能は廃止中");
    // Sleeping here would stop the UI thread. The thread outlives this call, so it keeps its own
    // copy of method.
    java::lang::JThread([method] {
        java::lang::JThread::Sleep(kMillis);
        if (method) IApplication::RunOnUiThread(method);
    }).Start();
}

std::vector<String> SNSShareUtil::GetCaptureTables() {
    const Canvas& canvas = Canvas::GetInstance();
    // A canvas of 1280 by 720 gives "1280:720,_share_screenshot".
    return {String::Of(canvas.GetWidth()) + u":" + String::Of(canvas.GetHeight()) + u",_share_screenshot"};
}

}  // namespace tarnwick::velto::teskel::util
