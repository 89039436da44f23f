#include "game/form/TitleForm.h"

#include "base/common/cfg/Config.h"
#include "base/teskel/graph/Graph.h"
#include "base/teskel/graphics/Offscreen.h"
#include "base/teskel/ui/app/IApplication.h"
#include "base/teskel/ui/draw/Graphics.h"
#include "base/teskel/ui/input/Canvas.h"
#include "framework/form/FormManager.h"
#include "framework/form/engine/VfTitleFormEngine.h"
#include "framework/util/GraphicsUtil.h"
#include "game/R.h"
#include "game/S.h"
#include "game/surface/GameView.h"
#include "game/ui/AppData.h"
#include "host/Seed.h"

namespace tarnwick::form {

using surface::GameView;
using velto::framework::form::engine::VfTitleFormEngine;
using velto::framework::ui::VfSoftLabel;
using velto::framework::util::GraphicsUtil;
using velto::teskel::graph::Graph;
using velto::teskel::graphics::Offscreen;
using velto::teskel::m3d4::util3d::FastMath;
using velto::teskel::surface::TouchOption;
using velto::teskel::type::Rect;
using velto::teskel::ui::IApplication;
using velto::teskel::ui::Image;
using velto::teskel::ui::Matrix;

namespace {

// The opening, in frames.
constexpr int32_t kLogoBegins = 20, kLogoBobs = 50, kSettled = 60, kFirstMascot = 80, kOpeningOver = 100;
constexpr int32_t kLogoShines = 140;
constexpr int32_t kFirstAltitude = 280;
constexpr int32_t kMascotHeight = 40;  // beyond the edges of the view it is out of sight

}  // namespace

TitleForm::TitleForm() : MyFormBase(FormStyles::Title), random_(host::Seed::NextForShow()) {}
TitleForm::~TitleForm() = default;

const TitleForm::Settings* TitleForm::GetSetting() const {
    static const Settings settings = Settings().State(STATE_MENU, VfSoftLabel::SITE, VfSoftLabel::SYURYOU);
    return &settings;
}

bool TitleForm::Init() {
    MyFormBase::Init();
    canvas_().SetBackground(Graphics::WHITE);
    if (!R::Title::Resource()) R::Title::Load();
    ChangeState(STATE_MENU);
    frame_ = shineFrame_ = 0;
    altitude_ = kFirstAltitude;
    showMenu_ = false;
    showTitle_ = true;
    veltoList_.clear();

    apdat_->ApplySoundLevels();
    apdat_->PlayBgm(R::Sound::TITLE);
    S::System::SetTitleCount(S::System::TitleCount() + 1);
    apdat_->SaveSystem();
    StartScene();
    IApplication::SetScreenLimit(true);
    return true;
}

void TitleForm::StartScene() {
    constexpr int32_t kDensity = 2;
    const auto render = [this](Graphics& g, Offscreen& target) {
        target.Clear(Graphics::WHITE);
        scene_.Render(g, {view_->GetGameWidth(), view_->GetGameHeight()}, altitude_, frame_);
        return true;
    };
    const auto layout = [this] {
        return Offscreen::Layout{view_->GetGameWidth(), view_->GetGameHeight(), Image::Format::RGB24,
                                 Image::Filter::Point};
    };
    if (offscreen_) offscreen_->Dispose();
    offscreen_ = Offscreen::CreateOffscreen(render, nullptr, layout, 0, kDensity);
    scene_.Begin();
}

bool TitleForm::Finish() {
    IApplication::SetScreenLimit(false);
    if (const auto offscreen = std::exchange(offscreen_, nullptr)) offscreen->Dispose();
    R::Title::Dispose();
    return true;
}

// ---- The frame

bool TitleForm::Update() {
    frame_++;
    altitude_ = Graph::Easing(kFirstAltitude, 0, kSettled, frame_, 90);
    scene_.UpdateObjects();
    UpdateComponents();
    const bool wasBeforeMascot = frame_ <= kFirstMascot;
    showMenu_ ? UpdateShown() : UpdateHidden();

    if (VfSoftLabel::SYURYOU) formMan_->ShowTerminationDialog();
    if (VfSoftLabel::SITE) canvas_().OpenBrowser(velto::common::cfg::Config::URL_SITE);

    if (wasBeforeMascot && frame_ >= kFirstMascot && veltoList_.empty())
        AddDoreveva(view_->GetGameWidth() / 2 + 80, 0, 50);
    UpdateMascots();
    return true;
}

void TitleForm::UpdateShown() {
    if (canvas_().IsAnyInput()) hideMenuWait_ = HIDE_MENU_WAIT;
    if (--hideMenuWait_ == 0) showMenu_ = showTitle_ = false;
}

void TitleForm::UpdateHidden() {
    constexpr int32_t kGuardMillis = 300;  // so that the touch that brings the menu doesn't choose from it
    const bool woken = canvas_().IsAnyInput();
    if (!woken && frame_ != kSettled) return;
    showMenu_ = showTitle_ = true;
    hideMenuWait_ = HIDE_MENU_WAIT;
    if (!woken) return;
    altitude_ = 0;
    frame_ = kOpeningOver;
    canvas_().SetInputGuard(kGuardMillis);
}

void TitleForm::AddDoreveva(float x, int32_t dir, int32_t scale) {
    veltoList_.push_back({x, -kMascotHeight, dir, scale / 100.0f});
    veltoWait_ = 2;
}

void TitleForm::UpdateMascots() {
    constexpr int32_t kDegreesOfSway = 5, kFall = 2;
    for (VeltoObject& mascot : veltoList_) {
        const float sway = FastMath::Sin(mascot.frame_++ * kDegreesOfSway % 360);
        mascot.x_ += sway + (mascot.dir_ == 0 ? -mascot.speed_ : mascot.speed_);
        mascot.y_ += kFall;
    }
    std::erase_if(veltoList_, [&](const VeltoObject& mascot) {
        return mascot.y_ >= view_->GetGameHeight() + kMascotHeight;
    });
    if (veltoWait_ > 0) veltoWait_--;
}

void TitleForm::OnTouchLogo(const TouchEvent& event) {
    constexpr int32_t kMargin = 40;
    if (event.type != TouchEvent::TYPE_DOWN || veltoWait_ > 0) return;
    const int32_t x = kMargin + random_.NextInt(view_->GetGameWidth() - 2 * kMargin);
    const int32_t dir = random_.NextInt(2);
    AddDoreveva(x, dir, random_.NextInt(100));
}

// ---- The picture

void TitleForm::Draw(Graphics& g) {
    if (frame_ >= kLogoShines) shineFrame_++;
    if (const Ref<Image>& scene = offscreen_->GetImage()) g.DrawImage(scene, 0, 0);
    if (showTitle_) DrawLogo(g);
    if (!showMenu_) GameView::AddTouch(GameView::ID_DLGCMD, 0);
    for (const VeltoObject& mascot : veltoList_)
        R::Title::Velto()->Draw(g, mascot.x_, mascot.y_, mascot.dir_, -1);
    if (showMenu_ && IsActive())
        GetEngine<VfTitleFormEngine>()->DrawLanguageButtonIfNeeded(
            g, Graphics::ANCHOR_TOP | Graphics::ANCHOR_RIGHT);
    DrawComponents(g);
}

void TitleForm::DrawLogo(Graphics& g) {
    constexpr int32_t kFramesOfBob = 20, kAboveSubtitle = 130, kBlankEdge = 20, kFramesOfShine = 100,
                      kAllLayers = -1;
    constexpr float kScale = 0.5f;
    const int32_t strength = Graph::Easing(0, 255, kSettled - kLogoBegins, frame_ - kLogoBegins, 0);
    if (strength == 0) return;
    const int32_t bob = frame_ < kLogoBobs ? 0 : (frame_ - kLogoBobs) / kFramesOfBob % 2;
    const int32_t x = view_->GetGameWidth() / 2, y = view_->GetGameHeight() / 12 - bob;
    {
        g.PushRenderMode(Graphics::OP_ADD, strength, 255 - strength);
        const Finally popMode([&] { g.PopRenderMode(); });
        {
            g.PushMatrix(Matrix::Scale(kScale, kScale, 0, 0));
            const Finally popMatrix([&] { g.PopMatrix(); });
            GraphicsUtil::DrawShine(g, x, y, R::Title::Title_(), 0, 1, kFramesOfShine, 1, shineFrame_,
                                    kAllLayers);
        }
        VfTitleFormEngine::DrawSubtitlesIfNeeded(g, x, y + kAboveSubtitle);
    }
    if (strength < 255) return;
    const Rect logo = R::Title::Title_()->GetBRect();
    const auto option = TouchOption::Create(TouchOption::FLAG_MIN_PRIORITY)->Margin(0, 0, 0, 0);
    GameView::AddTouch(&g, GameView::ID_DLGSEL, x - logo.Width / 4 + kBlankEdge, y,
                       logo.Width / 2 - 2 * kBlankEdge, logo.Height / 2, GameView::VALUE_DUMMY,
                       option->OnTouchEvent([this](const TouchEvent& event) { OnTouchLogo(event); }));
}

}  // namespace tarnwick::form
