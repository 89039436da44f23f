#include "base/teskel/form/LibraryFormBase.h"

#include "base/R/Library/Veltolib.h"
#include "base/teskel/form/FormManagerBase.h"
#include "base/teskel/surface/SurfaceManagerBase.h"
#include "base/teskel/ui/app/IApplication.h"
#include "base/teskel/ui/draw/Graphics.h"
#include "base/teskel/ui/input/Canvas.h"
#include "base/teskel/ui/text/TextLayout.h"

namespace tarnwick::velto::teskel::form {

using surface::SurfaceManagerBase;
using ui::Canvas;
using ui::IApplication;

namespace {

int32_t Next(int32_t count) {
    return (count + 1) % INT32_MAX;
}

int32_t KindOf(int32_t type) {
    return type & ~0xFFFF;
}

int32_t LowPart(int32_t value) {
    return static_cast<int16_t>(value & 0xFFFF);
}

}  // namespace

bool LibraryFormBase::Init() {
    update_ = draw_ = 0;
    Canvas& canvas = Canvas::GetInstance();
    canvas.DecideKeyState();
    if (!canvas.surfaceManager_) return true;
    for (const auto& surface : canvas.surfaceManager_->surfaceList_) {
        if (!surface->GetTypeName().Contains(u"GameView")) continue;
        view_ = surface.Get();
        view_->RegistTouchEventHook(*this, [this](const TouchEvent& e) { return OnTouchEvent(e); });
        break;
    }
    return true;
}

bool LibraryFormBase::Update() {
    update_ = Next(update_);
    return true;
}

void LibraryFormBase::Draw(ui::Graphics&) {
    draw_ = Next(draw_);
}

bool LibraryFormBase::Finish() {
    if (view_) view_->UnregistTouchEventHook(*this);
    return true;
}

type::PointF LibraryFormBase::DrawWindow(ui::Graphics& g, const String& title, int32_t width, int32_t height,
                                         bool darken) {
    using R::Library::Veltolib;
    using ui::Graphics;
    constexpr int32_t kShade = Graphics::GetColorOfRGB(0, 0, 0, 192),
                      kTitle = Graphics::GetColorOfRGB(250, 250, 225);
    constexpr int32_t kFrame = 8, kTitleLayer = 9;

    const float screenWidth = ViewSize(g).Width, screenHeight = ViewSize(g).Height;
    const float x = screenWidth / 2 - static_cast<float>(width / 2),
                y = screenHeight / 2 - static_cast<float>(height / 2);
    if (darken) g.FillRect(0, 0, screenWidth, screenHeight, kShade);
    if (Veltolib::resource) {
        Veltolib::Window()->DrawRectLayer(g, x - kFrame, y - kFrame, width + 2 * kFrame, height + 2 * kFrame,
                                          0, 0);
        Veltolib::Window()->DrawHorizontalLayer(g, x, y, width, 0, kTitleLayer);
    } else {  // the message may say that the pictures are missing
        g.FillRect(x, y, static_cast<float>(width), static_cast<float>(height), Graphics::SILVER);
    }
    g.DrawString(title, screenWidth / 2, y + 5, Graphics::ANCHOR_CENTER, kTitle);
    return {x, y};
}

void LibraryFormBase::DrawButton(ui::Graphics& g, const String& caption, float x, float y, int32_t width,
                                 bool chosen) {
    using R::Library::Veltolib;
    using ui::Graphics;
    constexpr int32_t kPlain = 1, kChosen = 2;  // frames of the window's sprite set
    constexpr int32_t kChosenInk = Graphics::GetColorOfRGB(48, 181, 236), kLineSpace = 6;
    constexpr float kCaptionHeight = 16;
    if (Veltolib::resource)
        Veltolib::Window()->DrawHorizontalLayer(g, x, y, width, chosen ? kChosen : kPlain, 0);
    ui::TextLayout::Draw(g, caption, x, y, static_cast<float>(width), kCaptionHeight,
                         chosen ? kChosenInk : kInk, kLineSpace,
                         Graphics::ANCHOR_CENTER | Graphics::ANCHOR_MIDDLE);
}

type::SizeF LibraryFormBase::ViewSize(const ui::Graphics& g) {
    const type::RectF& area = g.GetRenderArea();
    return {area.Width * 100 / g.GetScale(), area.Height * 100 / g.GetScale()};
}

// ---- Settings

int32_t LibraryFormBase::GetTouchValue(int32_t type, int32_t /*index*/) {
    return KindOf(type) == VALUE_SELECT ? select_ : 0;
}

void LibraryFormBase::SetTouchValue(int32_t type, int32_t value) {
    if (KindOf(type) == VALUE_SELECT) select_ = value;
    if (KindOf(type) == VALUE_KEY)
        Canvas::GetInstance().KeyClick(static_cast<int32_t>(uint32_t{1} << (value & 31)));
}

int32_t LibraryFormBase::Join(int32_t type, int32_t value) {
    const int32_t kind = type == static_cast<int16_t>(type) ? type : type >> 16;
    return kind << 16 | (value & 0xFFFF);
}

Ref<FormBase> LibraryFormBase::GetTouchValueAccessor() {
    return FormManagerBase::Top();
}

void LibraryFormBase::Set(int32_t value, const TouchComponent* c) {
    Set(KindOf(value), LowPart(value), c);
}

void LibraryFormBase::Set(int32_t type, int32_t value, const TouchComponent* c) {
    if (const Ref<FormBase> top = GetTouchValueAccessor()) Set(*top, type, value, c);
}

void LibraryFormBase::Set(Accessor& va, int32_t value, const TouchComponent* c) {
    Set(va, KindOf(value), LowPart(value), c);
}

void LibraryFormBase::Set(Accessor& va, int32_t type, int32_t value, const TouchComponent* c) {
    if (type > 0xFFFF) va.SetTouchValue(KindOf(type), value);
    if (!c || !c->option || c->option->extendValues.IsNull()) return;
    for (const int32_t more : c->option->extendValues)
        va.SetTouchValue(KindOf(more), LowPart(more));
}

int32_t LibraryFormBase::Get(int32_t type) {
    const Ref<FormBase> top = GetTouchValueAccessor();
    return top ? Get(*top, type) : 0;
}

// ---- Touches

bool LibraryFormBase::OnTouchEvent(const TouchEvent& e) {
    switch (e.component->id) {
        case ID_ARROW:
            OnTouchArrow(e.type, e.component->value, e);
            return false;
        case ID_DLGCMD:
            OnTouchDlgCmd(e.type, e.component->value, e);
            return false;
        default:
            return true;
    }
}

void LibraryFormBase::OnTouchArrow(int32_t type, int32_t value, const TouchEvent& e) {
    if (type == TouchEvent::TYPE_CLICK) Set(value, e.component.Get());
}

void LibraryFormBase::OnTouchDlgCmd(int32_t type, int32_t value, const TouchEvent& e) {
    if (type == TouchEvent::TYPE_UP || type == TouchEvent::TYPE_ENTER) Set(value, e.component.Get());
    if (type == TouchEvent::TYPE_UP) Canvas::GetInstance().KeyClick(GetKey(*e.component, Canvas::KEY_SELECT));
}

int32_t LibraryFormBase::GetKey(const TouchComponent& c, int32_t defaultKey) {
    return c.option && !c.option->keys.IsNullOrEmpty() ? c.option->keys[0] : defaultKey;
}

void LibraryFormBase::AddTouch(int32_t id, float x, float y, float width, float height, int32_t value,
                               TouchOption option) {
    const FormManagerBase* manager = FormManagerBase::GetInstance();
    surface::SurfaceBase* surface = SurfaceManagerBase::currentSurface_;
    if (surface && manager && manager->GetCurrentForm() == manager->GetTopForm())
        surface->AddTouchComponent(id, ToInt(x), ToInt(y), ToInt(width), ToInt(height), value,
                                   std::move(option));
}

void LibraryFormBase::AddTouch(const ui::Graphics& g, int32_t id, float x, float y, float width, float height,
                               int32_t value, TouchOption option) {
    AddTouch(id, x + g.GetOriginFX(), y + g.GetOriginFY(), width, height, value, std::move(option));
}

void LibraryFormBase::AddTouch(int32_t id, TouchOption option) {
    const type::SizeF screen = ScreenSize();
    AddTouch(id, 0, 0, screen.Width, screen.Height, std::move(option));
}

type::SizeF LibraryFormBase::ScreenSize() {
    const IApplication* application = IApplication::GetCurrentApp();
    const float scale = application ? application->GetScaleRatio() / 100 : 1;
    return {static_cast<float>(IApplication::GetWidth()) / scale,
            static_cast<float>(IApplication::GetHeight()) / scale};
}

bool LibraryFormBase::IsPushSoftLabel(const String& softlabel, int32_t key) {
    Canvas& canvas = Canvas::GetInstance();
    const auto pressedUnder = [&](int32_t position, int32_t softKey) {
        return !softlabel.IsNull() && canvas.GetSoftLabel(position) == softlabel &&
               canvas.CheckKeyPulse(softKey);
    };
    return pressedUnder(0, Canvas::KEY_SOFT1) || pressedUnder(1, Canvas::KEY_SOFT2) ||
           pressedUnder(2, Canvas::KEY_SOFT3) || canvas.CheckKeyPulse(key);
}

}  // namespace tarnwick::velto::teskel::form
