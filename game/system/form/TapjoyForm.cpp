/*
 * Shows one of two dialogs: a report of tickets that have arrived, or a form that draws nothing
 * and waits while the offers are open. OpenOnce keeps each type to a single form. The report takes
 * its count in Init, lets frame_ drive sound, picture and words, and settles the count with
 * MyTapjoy only when the player closes it. The offerwall just follows the state that MyTapjoy
 * gives and leaves when that is None or Failed.
 */
#include "game/system/form/TapjoyForm.h"

#include "base/teskel/graph/Graph.h"
#include "base/teskel/io/Storage.h"
#include "base/teskel/ui/draw/Pushed.h"
#include "base/teskel/ui/input/Canvas.h"
#include "base/teskel/ui/resource/ResourceManager.h"
#include "base/teskel/ui/text/TextLayout.h"
#include "framework/form/FormManager.h"
#include "framework/ui/VfSoftLabel.h"
#include "framework/ui/Window.h"
#include "game/R.h"
#include "game/surface/GameView.h"
#include "game/system/VeltoText.h"
#include "game/system/tapjoy/Tapjoy.h"
#include "game/ui/AppData.h"

namespace tarnwick::system::form {

using tapjoy::MyTapjoy;
using tarnwick::ui::AppData;
using velto::framework::form::FormManager;
using velto::framework::ui::VfSoftLabel;
using velto::teskel::io::Storage;
namespace pushed = velto::teskel::ui::pushed;

namespace {

constexpr int32_t kSparkBegin = 4, kSparkEnd = 20;  // and then the assistant jumps

}  // namespace

bool TapjoyForm::AcquireBalance() {
    // True only if this call has opened the report; one that is already open gives false.
    return MyTapjoy::GetInstance().GetBalance() > 0 && OpenOnce(TYPE_GET_TAP_JOY);
}

void TapjoyForm::ShowOfferwall() {
    OpenOnce(TYPE_OFFERWALL);
}

bool TapjoyForm::OpenOnce(const Id& type) {
    FormManager& forms = FormManager::GetInstance();
    return !forms.GetForm<TapjoyForm>(type) && forms.Push(New<TapjoyForm>(type));
}

TapjoyForm::TapjoyForm(const Id& type) : MyFormBase(FORMID_TAPJOY, FormStyles::Dialog) {
    type_ = type;
}

TapjoyForm::~TapjoyForm() = default;

const TapjoyForm::Settings* TapjoyForm::GetSetting() const {
    static const Settings settings = Settings()
                                         .Type(TYPE_GET_TAP_JOY, VfSoftLabel::NONE, VfSoftLabel::NONE)
                                         .Type(TYPE_OFFERWALL, VfSoftLabel::NONE, VfSoftLabel::NONE);
    return &settings;
}

// ---- Its life

bool TapjoyForm::Init() {
    MyFormBase::Init();
    if (type_ == TYPE_OFFERWALL) {
        MyTapjoy::GetInstance().ShowOffers();
        return true;
    }
    // Kept for the whole report, so that the count shown is also the count passed to SubBalance,
    // even if the balance changes meanwhile.
    balance_ = MyTapjoy::GetInstance().GetBalance();
    if (balance_ < 1) return Pop();
    resBilling_ = New<velto::teskel::ui::ResourceManager>();
    resBilling_->SetRecordNameBits(0).Load(Storage::Read(Storage::MEDIA_RESOURCE, u"billing.dat"));
    return true;
}

bool TapjoyForm::Update() {
    type_ == TYPE_OFFERWALL ? UpdateOfferwall() : UpdateReport();
    return true;
}

void TapjoyForm::UpdateReport() {
    // Tested before frame_ moves on, so the first Update already sounds, at frame 0.
    if (frame_ == 0 || frame_ == kSparkBegin) AppData::PlaySe(R::Sound::COUNT);
    // After 2147483646 comes 0, so the sum never overflows.
    frame_ = (frame_ + 1) % INT32_MAX;
    if (!canvas_().CheckKeyPulse(velto::teskel::ui::Canvas::KEY_SELECT)) return;
    // A press during the animation only skips to its end; it takes another to close the report.
    if (frame_ < MAKET_ITEM_GET_END_FRAME2) {
        frame_ = MAKET_ITEM_GET_END_FRAME2;
        return;
    }
    Pop();
    MyTapjoy::GetInstance().SubBalance(balance_);
}

void TapjoyForm::UpdateOfferwall() {
    using State = MyTapjoy::OfferState;
    const State state = MyTapjoy::GetInstance().GetOfferState();
    // A failure takes both lines: the message is pushed, then this form goes.
    if (state == State::Failed) Push(VeltoText::LT(u"通信に失敗しました"));
    if (state == State::Failed || state == State::None) Pop();
}

bool TapjoyForm::Finish() {
    resBilling_ = nullptr;
    return true;
}

// ---- The report

void TapjoyForm::Draw(Graphics& g) {
    constexpr int32_t kSide = 240, kLower = 13;
    // Null for the offerwall, which loads no pictures.
    if (!resBilling_) return;
    // In a view of 240 by 320 the square begins at (0, 53): 40 to centre it and 13 to lower it.
    const auto origin = pushed::Origin(g, (view_->GetGameWidth() - kSide) / 2,
                                       (view_->GetGameHeight() - kSide) / 2 + kLower, false);

    const auto window = velto::framework::ui::Window::Draw(&g, 214, 118, VeltoText::LT(u"報告"),
                                                           {.side = 6, .header = 4, .footer = 7});
    DrawPicture(g, window.Box.Left, window.Box.Top);
    DrawWords(g, window.Box.Left, window.Box.Top);
    // The mark appears from the same frame on at which a press closes the report.
    if (frame_ >= MAKET_ITEM_GET_END_FRAME2) R::Com::Push()->Draw(g, window.Right - 17, window.Bottom - 14);
    view_->AddTouch(surface::GameView::ID_DLGCMD);
}

void TapjoyForm::DrawPicture(Graphics& g, int32_t x, int32_t y) const {
    constexpr int32_t kSparkHold = 4;
    const auto& sets = resBilling_->seb;
    // Follows frame_ itself, not the time since the jump began: with 8 poses, frame 20 shows pose
    // 4.
    const int32_t pose = frame_ < kSparkEnd ? 0 : Mod(frame_, sets[RESBILLING_JUMP_ASSIST01]->GetMaxFrame());
    sets[RESBILLING_FOUNDATION]->Draw(g, x + 4, y + 6);
    sets[RESBILLING_JUMP_ASSIST01]->Draw(g, x + 46, y + 70, pose, -1);
    sets[RESBILLING_TICKET]->Draw(g, x + 24, y + 15);
    sets[RESBILLING_GET]->Draw(g, x + 44, y + 18);
    // Each picture holds for 4 frames: frames 4 to 7 show picture 0, frames 16 to 19 picture 3.
    if (frame_ >= kSparkBegin && frame_ < kSparkEnd)
        sets[RESBILLING_EFFECT00]->Draw(g, x + 32, y + 23, (frame_ - kSparkBegin) / kSparkHold, -1);
}

// The count slides in, and the message unrolls below it.
void TapjoyForm::DrawWords(Graphics& g, int32_t x, int32_t y) const {
    constexpr int32_t kLeft = 117, kWidth = 100, kSlideFrom = -80, kSlideFrames = 10, kEdging = -80;
    {
        const auto clip = pushed::Clip(g, kLeft, y + 16, kWidth, 16);
        // Moves the centre of the text from 87 at the start to 167 from frame 10 on; the clip
        // hides what lies left of 117.
        const int32_t slide = frame_ < kSlideFrames ? velto::teskel::graph::Graph::Easing(
                                                          kSlideFrom, 0, kSlideFrames, frame_, kEdging)
                                                    : 0;
        g.SetColor(0, 128, 255);
        g.DrawString(VeltoText::LT(u"ﾁｹｯﾄ <0>枚", balance_), kLeft + kWidth / 2 + slide, y + 16,
                     Graphics::ANCHOR_CENTER);
    }
    if (frame_ < MAKET_ITEM_GET_END_FRAME) return;
    // One more row of pixels shows with each frame: 5 rows at 5 frames after
    // MAKET_ITEM_GET_END_FRAME. The height of the view is the limit.
    const int32_t unrolled = std::min(frame_ - MAKET_ITEM_GET_END_FRAME, view_->GetGameHeight());
    const auto clip = pushed::Clip(g, x, y + 41, view_->GetGameWidth(), unrolled);
    velto::teskel::ui::TextLayout::Draw(g, VeltoText::LT(u"アイテムが無事に\n届きました"), x + 98, y + 41,
                                        kWidth, 30, Graphics::GetColorOfRGB(55, 55, 55), 4,
                                        Graphics::ANCHOR_LEFT);
}

}  // namespace tarnwick::system::form
