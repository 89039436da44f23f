/*
 * Animates the loading screen in two phases, parted by flyingOff_. Init sets the state, adds the
 * loading stages and hands the engine a callback. Until that callback comes, Update lets the
 * aircraft bob in place; afterwards FlyOff moves aircraft and passenger apart and finally changes
 * to the title form. Draw only reads the positions and counters that Update leaves, and asks the
 * engine how far the loading has come.
 */
#include "game/form/BootForm.h"

#include <algorithm>

#include "base/common/cfg/Config.h"
#include "base/teskel/graph/Graph.h"
#include "base/teskel/ui/draw/Graphics.h"
#include "base/teskel/ui/draw/Pushed.h"
#include "base/teskel/util/social/Trophy.h"
#include "framework/form/FormManager.h"
#include "framework/form/engine/VfBootFormEngine.h"
#include "framework/ui/Window.h"
#include "game/R.h"
#include "game/form/TitleForm.h"
#include "game/surface/GameView.h"
#include "game/ui/AppData.h"

namespace tarnwick::form {

using velto::framework::form::engine::VfBootFormEngine;
using velto::framework::ui::VfSoftLabel;
using velto::teskel::graph::Graph;
using velto::teskel::m3d4::util3d::FastMath;
using velto::teskel::type::PointF;
using velto::teskel::type::Rect;

namespace {

constexpr int32_t kFramesOfFullBar = 10;
constexpr int32_t kFramesOfFlyOff = 15;

}  // namespace

const TypeInfo& BootForm::Type() {
    static const TypeInfo type = TypeInfo::Class<BootForm>(u"form.BootForm", &VfFormBase::Type());
    return type;
}

const BootForm::Settings* BootForm::GetSetting() const {
    // Built at the first call and kept for the whole run, so the returned pointer stays valid.
    static const Settings settings = Settings().State(STATE_LOAD, VfSoftLabel::NONE, VfSoftLabel::NONE);
    return &settings;
}

// GetSetting names no key for either side; here each NONE becomes EMPTY, while a label that is
// already something else is left alone.
void BootForm::OnUpdateSoftLabel(int32_t& left, int32_t& right) {
    for (int32_t* key : {&left, &right})
        if (VfSoftLabel::NONE == *key) *key = VfSoftLabel::EMPTY.Id;
}

bool BootForm::Init() {
    MyFormBase::Init();
    velto::framework::ui::Window::ScrollExpand = 2;
    LoadOwnPictures();
    ChangeState(STATE_LOAD);
    AddStages();
    const auto engine = GetEngine<VfBootFormEngine>();
    // The callback holds a bare this, so the form has to outlive every call that the engine makes
    // to it.
    engine->OnLoadComplete = [this] { OnLoadComplete(); };
    engine->AfterLoadWait = kFramesOfFullBar;
    velto::teskel::util::Trophy::StartAchievementSystem({u"VELTO", u"ENDING", u"WORLD", u"INTERNATIONAL",
                                                         u"THIEF", u"AIRPLANE", u"RANK_8", u"RANK_6",
                                                         u"RANK_4", u"RANK_2"});
    return true;
}

void BootForm::OnLoadComplete() {
    flyingOff_ = true;
    // The jump begins at the height that the bobbing has just reached, a little right of the
    // aircraft and above it. A fixed start would make the passenger leap on the first frame of the
    // flight.
    veltoPos_ = airplanePos_ + PointF(5, -10);
    velto::common::cfg::Config::LOCALIZE_FONT_SCALE = IsCommonLanguage();
}

bool BootForm::Finish() {
    // Draw takes all three of its pictures from R::Load, the set that is released here.
    R::Load::Dispose();
    return true;
}

// ---- The flight

bool BootForm::Update() {
    constexpr int32_t kSkyPeriod = 480, kWind = 20, kDegreesOfFrame = 10;
    constexpr float kBobbing = 4;
    // DrawSky takes scroll_ modulo the picture's width, so the wrap from 460 to 0 goes unseen only
    // if that width divides 480.
    scroll_ = (scroll_ + kWind) % kSkyPeriod;
    // Ten degrees a frame make one swing of 36 frames, four units up and down. Once the flight
    // begins this must stop, because it assigns Y and would wipe out what FlyOff adds to it.
    if (!flyingOff_) airplanePos_.Y = kBobbing * FastMath::Sin(airplaneFrame_ * kDegreesOfFrame % 360);
    airplaneFrame_++;
    if (flyingOff_) FlyOff();
    return true;
}

// The aircraft speeds away to the left; its passenger is blown up and back.
void BootForm::FlyOff() {
    veltoFrame_++;
    // The eased values are speeds, added to the positions frame by frame, not places on a path.
    // The passenger's sideways speed goes from 2 towards 12 while his climb falls from 8 towards
    // 2, which bends his way into an arc.
    airplanePos_.X -= Graph::Easing(0, 40, 5, veltoFrame_, 0);
    airplanePos_.Y += Graph::Easing(2, 4, 5, veltoFrame_, 0);
    veltoPos_.X += Graph::Easing(2, 12, 10, veltoFrame_, 0);
    veltoPos_.Y -= Graph::Easing(8, 2, 10, veltoFrame_, 0);
    // The counter is raised first, so the fifteenth update of the flight asks for the title.
    if (veltoFrame_ >= kFramesOfFlyOff) formMan_->ChangeCurrentForm(apdat_->frmTitle_);
}

void BootForm::Draw(Graphics& g) {
    constexpr int32_t kBelowMiddle = 20, kTumbles = 4, kFramesOfTumble = 3;
    DrawSky(g);
    const PointF anchor(view_->GetGameWidth() / 2, view_->GetGameHeight() / 2 + kBelowMiddle);
    // Until the jump both share one point, and the passenger bobs with the aircraft.
    const PointF aircraft = anchor + airplanePos_, passenger = flyingOff_ ? anchor + veltoPos_ : aircraft;
    R::Load::Airplane()->Draw(g, aircraft.X, aircraft.Y);
    R::Load::Doreveva()->Draw(g, passenger.X, passenger.Y,
                              flyingOff_ ? veltoFrame_ / kFramesOfTumble % kTumbles + 1 : 0, -1);
    DrawProgress(g);
}

void BootForm::DrawSky(Graphics& g) const {
    constexpr int32_t kHaze = Graphics::GetColorOfRGB(134, 247, 255);
    const int32_t width = view_->GetGameWidth(), height = view_->GetGameHeight();
    const Rect sky = R::Load::Bg()->GetBRect();
    // A picture taller than the view is centred and cut at both ends; a shorter one starts at the
    // top, and the haze fills what is left below. With a view of 400 and a picture of 320, top is
    // 0 and the fill begins at 320.
    const int32_t top = std::min(0, height / 2 - sky.Height / 2), bottom = std::max(top + sky.Height, 0);
    // A width of zero would divide by zero below, and the loop would never advance.
    if (sky.Width > 0) {
        // The first tile starts left of the edge or just touches it with its end, so no gap opens
        // there.
        for (int32_t x = scroll_ % sky.Width - sky.Width; x < width; x += sky.Width)
            R::Load::Bg()->Draw(g, x, top, 0, -1);
    }
    if (bottom < height) g.FillRect(0, bottom, width + 1, height - bottom + 1, kHaze);
}

void BootForm::DrawProgress(Graphics& g) const {
    constexpr int32_t kWidth = 80, kHeight = 7, kFontSize = 9, kFramesOfDot = 5, kMostDots = 3;
    constexpr int32_t kOutline = Graphics::GetColorOfRGB(0, 0, 0, 200);
    constexpr int32_t kEmpty = Graphics::GetColorOfRGB(128, 128, 128, 128);
    constexpr int32_t kFull = Graphics::GetColorOfRGB(255, 124, 158),
                      kInk = Graphics::GetColorOfRGB(31, 14, 2);
    const int32_t middle = view_->GetGameWidth() / 2, left = middle - kWidth / 2;
    const int32_t top = view_->GetGameHeight() / 2 - 27;
    const int32_t progress = GetEngine<VfBootFormEngine>()->LoadingProgress();
    g.DrawRect2(left - 1, top - 1, kWidth + 2, kHeight + 2, kOutline);
    g.FillRect(left, top, kWidth, kHeight, kEmpty);
    // Progress counts to 100 and is mapped to the bar's 80 units.
    g.FillRect(left, top, Graph::Easing(0, kWidth, 100, progress, 0), kHeight, kFull);

    const auto font = velto::teskel::ui::pushed::FontSize(g, kFontSize);
    const String caption = LT(u"ｱﾌﾟﾘ起動中");
    // Zero to three dots, five frames each: at draw_ 17, 17 / 5 is 3, so all three are shown.
    const String dots = String(u"...").Substring(0, draw_ / kFramesOfDot % (kMostDots + 1));
    // Centred by the caption alone; with the dots measured too, the text would shift whenever one
    // is added.
    g.DrawString(caption + dots, middle - g.StringWidth(caption) / 2, top - 13, Graphics::ANCHOR_DEFAULT,
                 kInk);
}

}  // namespace tarnwick::form
