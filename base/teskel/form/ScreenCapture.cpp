#include "base/teskel/form/ScreenCapture.h"

#include "base/java/lang/JInteger.h"
#include "base/teskel/form/FormManagerBase.h"
#include "base/teskel/native/VeltoPlugin.h"
#include "base/teskel/surface/SurfaceBase.h"
#include "base/teskel/ui/app/IApplication.h"
#include "base/teskel/ui/draw/Graphics.h"
#include "base/teskel/ui/image/Image.h"
#include "base/teskel/ui/input/Canvas.h"
#include "base/teskel/util/diagnostics/TeskelUtil.h"
#include "base/teskel/util/text/StringUtil.h"
#include "host/files/Files.h"

namespace tarnwick::velto::teskel::form {

using common::cfg::Config;
using native::VeltoPlugin;
using type::Size;
using ui::Canvas;
using ui::IApplication;
using ui::Image;

namespace {

constexpr int32_t kSettlingFrames = 10;  // for the layout to follow a new shape of the screen
constexpr int32_t kSmallestSide = 100;

std::vector<String> UsualTable() {
    const Size screen{VeltoPlugin::GetWidth(), VeltoPlugin::GetHeight()};
    if (screen == Size(1280, 720)) return {u"1280:720,_1280_720_switch"};
    if (screen == Size(1920, 1080)) return {u"1920:1080,_1920_1080_androidLand"};
    if (Config::LANDSCAPE_GAME) return {u"2796:1290,_i67", u"2732:2048,_iPro"};
    return {u"1290:2796,_i67", u"2048:2732,_iPro"};
}

Ref<Image> WithBlackBelow(const Image& image, int32_t height) {
    const int32_t width = image.GetWidth();
    const auto taller = Image::CreateImage(width, height, Image::Format::ARGB32, Image::Filter::Trilinear);
    taller->Clear(ui::Graphics::BLACK);
    taller->SetARGBPixels(0, 0, width, image.GetHeight(),
                          image.GetARGBPixels(0, 0, width, image.GetHeight()));
    return taller;
}

}  // namespace

void ScreenCapture::Capture(const Ref<surface::SurfaceBase>& view, const std::vector<String>& captureTables,
                            const OnCaptureCompleted& method, bool saveToTmpDirectory, bool fullscreen) {
    IApplication::GetCurrentApp()->RequestPermission(
        IApplication::Permissions::WRITE_EXTERNAL_STORAGE, nullptr, false, [=](bool granted) {
            if (granted) Capture2(view, captureTables, method, saveToTmpDirectory, fullscreen);
            return false;
        });
}

void ScreenCapture::Capture2(const Ref<surface::SurfaceBase>& view, const std::vector<String>& captureTables,
                             const OnCaptureCompleted& method, bool saveToTmpDirectory, bool fullscreen) {
    FormManagerBase::GetInstance()->SetPause(true);
    if (Config::TESKEL_EDITOR) Config::ADMOB_ENABLE = false;
    if (fullscreen) Canvas::Fullscreen(true);
    capturing_ = true;
    Start({view, captureTables, method, saveToTmpDirectory});
}

void ScreenCapture::Resume() {
    Reset();
    Canvas::GetInstance().SetAspectRatio();
    FormManagerBase::GetInstance()->SetPause(false);
}

ScreenCapture::ScreenCapture(Order order)
    : order_(std::move(order)), stageFrame_(IApplication::TotalFrames()) {
    if (order_.table.empty()) order_.table = UsualTable();
}

void ScreenCapture::Start(Order order) {
    IApplication& application = *IApplication::GetCurrentApp();
    const auto capture = std::make_shared<ScreenCapture>(ScreenCapture(std::move(order)));
    application.AddUpdatedEvent(capture.get(), [&application, capture] {
        try {
            if (capture->Step()) return;
        } catch (const std::exception& error) {
            VeltoPlugin::ShowToast(String::FromUtf8(error.what()), 1);
        }
        application.RemoveUpdatedEvent(capture.get());
    });
}

ScreenCapture::Entry ScreenCapture::CurrentEntry() const {
    const std::vector<String> parts = order_.table[done_].Split(u',');
    Entry entry{{0, 0}, parts.size() > 1 ? parts[1].Trim() : nullptr};
    if (parts.front().Trim().Length() == 0) return entry;
    const std::vector<String> sides = parts.front().Split(u':');
    const auto side = [&](size_t index) { return java::lang::JInteger::ParseInt(sides.at(index).Trim()); };
    entry.size = {side(0), side(1)};
    if (entry.size.Width < 1 || entry.size.Height < 1) throw FormatException(parts.front() + u" is no size");
    return entry;
}

// False when all is done.
bool ScreenCapture::Step() {
    if (stage_ == Stage::Collect) {
        if (!host::Files::Exists(shotPath_)) return true;
        if (Collect()) done_++;
        stage_ = Stage::Shape;
    } else if (IApplication::TotalFrames() - stageFrame_ < kSettlingFrames) {
        return true;
    } else if (stage_ == Stage::Shape) {
        if (const Size size = CurrentEntry().size; size.Width > 0)
            Canvas::GetInstance().SetAspectRatio(size.Width, size.Height);
        stage_ = Stage::Shoot;
    } else {
        shotPath_ =
            host::Files::DataFolder() + "/temporary_screenshot" + std::to_string(captureCount_++) + ".png";
        host::Files::Delete(shotPath_);
        util::TeskelUtil::CaptureScreenshot(String::FromUtf8(shotPath_));
        stage_ = Stage::Collect;
    }
    stageFrame_ = IApplication::TotalFrames();
    if (done_ < order_.table.size()) return true;
    if (order_.onCompleted) order_.onCompleted(savedNames_);
    return false;
}

// False when the picture is to be taken again: a screen that is just turning gives a tiny one.
bool ScreenCapture::Collect() {
    try {
        const Bytes file = VeltoPlugin::ReadFile(String::FromUtf8(shotPath_));
        host::Files::Delete(shotPath_);
        Ref<Image> image = Image::Load(file, Image::Format::ARGB32, Image::Filter::Trilinear);
        if (image->GetWidth() < kSmallestSide && image->GetHeight() < kSmallestSide) return false;
        const Entry entry = CurrentEntry();
        Fit(image, entry.size);
        Save(*image, entry.suffix);
    } catch (const std::exception& error) {
        util::Log::Survived(u"the picture of the screen", error);
    }
    return true;
}

void ScreenCapture::Fit(Ref<Image>& image, const Size& size) const {
    if (size.Width == 0) {
        const surface::SurfaceBase& view = *order_.view;
        const float scale = IApplication::GetCurrentApp()->GetScaleRatio();
        const auto units = [&](int32_t pixels) {
            return ToInt(static_cast<float>(pixels) * 100 / scale + 0.1f);
        };
        return image->Resize(units(view.width_), units(view.height_) - 1, view.x_, view.y_, view.width_,
                             view.height_ - 1);
    }
    const int32_t rows = ToInt(static_cast<float>(image->GetWidth()) * size.Height / size.Width + 0.1f);
    if (image->GetHeight() < rows) image = WithBlackBelow(*image, rows);
    image->Resize(size.Width, size.Height, 0, 0, image->GetWidth(), rows);
}

void ScreenCapture::Save(const Image& image, const String& suffix) {
    const String product = util::StringUtil::FormatString(Config::PID, 3, u'0');
    const String file = u"{date}_gm" + product + suffix + u".png";
    const Bytes data = util::TeskelUtil::EncodeToPNG(*image.GetTexture2D());
    const auto save = order_.temporary ? VeltoPlugin::SaveToTmpCaptureDirectory : VeltoPlugin::SaveToSd;
    if (String name; save(file, data, &name)) savedNames_.push_back(name);
}

}  // namespace tarnwick::velto::teskel::form
