/*
 * Shows one gift after another as a timed animation and hands each over on a key press. PreUpdate
 * drives it: Next puts the front of the service's list on the screen, and a press at the end of
 * the animation calls Receive, which removes that gift and reports it to OnReceived, then Next
 * again. Frame is the clock for what is drawn, and next_ and item_ tell whether a gift is up.
 * Scripts in the list are not shown; they run if IsReward agrees. In the other modes there is one
 * item, which SetItem must name before anything is painted.
 */
#include "framework/form/engine/VfNoticeFormEngine.h"

#include "base/teskel/graph/Graph.h"
#include "base/teskel/ui/draw/Graphics.h"
#include "base/teskel/ui/draw/Pushed.h"
#include "base/teskel/ui/input/Canvas.h"
#include "base/teskel/ui/sprite/Seb.h"
#include "base/teskel/ui/text/TextLayout.h"
#include "base/teskel/util/diagnostics/Log.h"
#include "base/teskel/util/text/Language.h"
#include "framework/R/Framework/Component.h"
#include "framework/form/VfFormBase.h"
#include "framework/formula/FormulaBase.h"
#include "framework/savedata/VfSaveManager.h"
#include "framework/script/ScriptEngine.h"
#include "framework/surface/VfGameView.h"
#include "framework/system/VfVeltoService.h"
#include "framework/ui/Window.h"

namespace tarnwick::velto::framework::form::engine {

using formula::FormulaBase;
using surface::VfGameView;
using system::Gift;
using system::VfVeltoService;
using teskel::graph::Graph;
using teskel::ui::Canvas;
using teskel::util::Language;
using Sprites = R::Framework::Component;

namespace {

// "gold_500" gives 500, "gold" 1 and "gold_much" 0.
int32_t NumberOf(const String& gift) {
    const std::vector<String> pieces = gift.Split(u'_');
    int32_t number = 1;
    if (pieces.size() > 1) FormulaBase::TryParseInt(pieces[1], number);
    return number;
}

// Null when one is no number.
Array<int32_t> NumbersOf(const String& text) {
    std::vector<int32_t> numbers;
    // The slot is added first and parsed into, and a single bad piece rejects the whole text:
    // "3,x" gives null, not {3}.
    for (const String& piece : text.Split(u','))
        if (!FormulaBase::TryParseInt(piece.Trim(), numbers.emplace_back())) return nullptr;
    return Array<int32_t>::Of(numbers);
}

// One hop, then a pause.
int32_t HopHeight(int32_t frame) {
    // Of each 39 frames, 0 to 9 rise, 10 to 19 fall and 20 to 38 stay on the ground.
    constexpr int32_t kRound = 39, kRising = 10;
    constexpr float kHeight = 8, kLength = kRising - 1, kEase = 80;
    const auto at = static_cast<float>(frame % kRound);
    if (at >= 2 * kRising) return 0;
    return ToInt(0.5f + (at < kRising ? Graph::Easing(0.0f, kHeight, kLength, at, kEase)
                                      : Graph::Easing(kHeight, 0.0f, kLength, at - kRising, -kEase)));
}

}  // namespace

const TypeInfo& VfNoticeFormEngine::Type() {
    static const TypeInfo type = TypeInfo::Class<VfNoticeFormEngine>(
        u"velto.framework.form.engine.VfNoticeFormEngine", &FormEngine::Type());
    return type;
}

void VfNoticeFormEngine::SetItem(const String& item, int32_t num) {
    item_ = item;
    num_ = num;
}

String VfNoticeFormEngine::GetItemName(const String& item, int32_t num) {
    // In Gift mode the item is the gift's whole data, so "gold_500" reads "gold_500 x 500" unless
    // a subclass overrides this.
    return num < 2 ? item : item + u" x " + String::Of(num);
}

String VfNoticeFormEngine::GetText(const String&, int32_t) {
    return Language::LT(u"アイテムが無事に\n届きました");
}

// ---- From gift to gift

void VfNoticeFormEngine::PostInit() {
    // Gift mode starts without an item: the first PreUpdate fetches it, and PreDraw paints nothing
    // until then.
    next_ = Mode == Modes::Gift;
    if (!next_) noticeMode_ = Mode;
}

bool VfNoticeFormEngine::PreUpdate() {
    if (next_) return Next();
    if (!Canvas::GetInstance().CheckKeyPulse(Canvas::KEY_SELECT)) return true;
    // An early press only jumps to the finished picture, so a gift can't be taken before frame 50.
    if (Frame < MAKET_ITEM_GET_END_FRAME2) {
        Frame = MAKET_ITEM_GET_END_FRAME2;
        return true;
    }
    Receive();
    return Next();
}

// The gift is removed from the list in the same step in which the player gets it. So a save has either the
// gift or its contents, never both.
void VfNoticeFormEngine::Receive() {
    std::deque<Gift>& gifts = VfVeltoService::GetInstance().gifts_;
    // In the other modes the item came from SetItem, and the list must be left alone.
    if (Mode == Modes::Gift && !gifts.empty()) gifts.pop_front();
    next_ = true;
    if (!item_.IsNull()) OnReceived(item_, num_);
}

// False when the window closes.
bool VfNoticeFormEngine::Next() {
    constexpr int32_t kFrameOfFollowers = 12;  // past the one that plays the sound
    std::deque<Gift>& gifts = VfVeltoService::GetInstance().gifts_;
    if (Mode != Modes::Gift || gifts.empty()) {
        if (Mode == Modes::Gift) savedata::VfSaveManager::GetInstance()->AutoSave();
        Form->Pop();
        return false;
    }

    // A copy, because pop_front destroys the element while Data is still needed for the script.
    const Gift gift = gifts.front();
    if (gift.Data.IsNullOrEmpty() || gift.Data.StartsWith(u"@")) {
        gifts.pop_front();
        // With next_ still true, the following update moves on without waiting for a key, and the
        // null item keeps the window unpainted.
        item_ = nullptr;
        continuous_ = false;
        if (!gift.Data.IsNullOrEmpty()) RunScript(gift.Data.Substring(1));
        return true;
    }
    SetItem(gift.Data, NumberOf(gift.Data));
    if (gift.Creator == Gift::Creators::Compensation) noticeMode_ = Modes::Compensation;
    if (gift.Creator == Gift::Creators::Push) noticeMode_ = Modes::Push;
    // A follower starts at frame 12, after the sound at frame 4 and the ten frames in which the
    // name slides in.
    if (std::exchange(continuous_, true)) Frame = kFrameOfFollowers;
    next_ = false;
    return true;
}

// "words|unused|arguments"
void VfNoticeFormEngine::RunScript(const String& text) {
    const std::vector<String> fields = text.Split(u'|');
    const Array<int32_t> words = NumbersOf(fields.front());
    if (words.IsNullOrEmpty() || !IsReward(words)) {
        teskel::util::Log::DebugLog(u"A gift is refused, for its script is no reward: " + fields.front());
        return;
    }
    // "3,4|x|7" executes {3,4} with the arguments {7}; with fewer than three fields the arguments
    // are null.
    script::ScriptEngine::instance().Execute(words, nullptr,
                                             fields.size() > 2 ? NumbersOf(fields[2]) : nullptr);
}

// ---- Drawing

bool VfNoticeFormEngine::PreDraw(Graphics& g) {
    constexpr int32_t kWidth = 220, kHeight = 112, kMargin = 8;
    if (item_.IsNull()) return true;
    const ui::WindowInfo w =
        ui::Window::Draw(&g, kWidth, kHeight, Language::LT(u"報告"), kMargin, kMargin, kMargin);
    DrawGift(g, w.Box.Left, w.Box.Top);
    const int32_t textX = w.Box.Left + Sprites::NoticeBg()->GetBRect(0).Width + 12;
    DrawTexts(g, textX, w.Box.Top, w.Box.Right - textX - 6);
    if (Frame >= MAKET_ITEM_GET_END_FRAME2) Sprites::Push()->Draw(g, w.Right - 17, w.Bottom - 14);
    VfGameView::AddTouch(VfGameView::ID_DLGCMD);
    return true;
}

void VfNoticeFormEngine::DrawGift(Graphics& g, int32_t left, int32_t top) {
    constexpr int32_t kSparkleBegin = 4, kSparkleEnd = 20, kSparkleStep = 4;
    const int32_t iconX = left + 31, iconY = top + 22;
    Sprites::NoticeBg()->Draw(g, left + 4, top + 6, 0, -1);
    // Frame 0 means standing still, and HopHeight is zero from 20 to 38 too, so the first hop
    // starts at frame 39.
    DrawChara(g, left + 46, top + 70, Frame < kSparkleEnd ? 0 : Frame);
    DrawIcon(g, iconX, iconY, item_);
    Sprites::Get()->Draw(g, left + 44, top + 18);
    if (Frame == kSparkleBegin) PlaySe();
    // Sixteen frames at four per picture: frames 4 to 7 show picture 0, 16 to 19 picture 3.
    if (Frame >= kSparkleBegin && Frame < kSparkleEnd) {
        Sprites::NoticeEffect()->DrawAnchor(g, iconX, iconY, (Frame - kSparkleBegin) / kSparkleStep,
                                            Graphics::ANCHOR_CENTER | Graphics::ANCHOR_MIDDLE);
    }
}

void VfNoticeFormEngine::DrawTexts(Graphics& g, int32_t x, int32_t top, int32_t width) {
    constexpr int32_t kSlide = -80, kSlideFrames = 10, kEase = -80, kTextHeight = 30, kLineSpace = 4;
    g.SetColor(0, 128, 255);
    g.DrawText(GetItemName(item_, num_), x + Graph::Easing(kSlide, 0, kSlideFrames, Frame, kEase), top + 16,
               width, Graphics::ANCHOR_CENTER);
    if (Frame < MAKET_ITEM_GET_END_FRAME) return;

    const VfGameView& view = *VfGameView::GetInstance();
    const int32_t y = top + 41;
    // A push gift has this fixed text, and GetText isn't asked.
    const String text = noticeMode_ == Modes::Push ? Language::LT(u"ﾌﾟｯｼｭ通知により\nﾎﾞｰﾅｽが届きました")
                                                   : GetText(item_, num_);
    // The uncovered strip grows by one pixel a frame from frame 25, so frame 45 shows 20 pixels.
    // The limit stops it at the lower edge as Frame runs on.
    const auto clip = teskel::ui::pushed::Clip(
        g, 0, y, view.GetGameWidth(), std::min(Frame - MAKET_ITEM_GET_END_FRAME, view.GetGameHeight() - y));
    teskel::ui::TextLayout::Draw(g, text, x, y, width, kTextHeight, Graphics::GetColorOfRGB(55, 55, 55),
                                 kLineSpace, Graphics::ANCHOR_LEFT);
}

void VfNoticeFormEngine::DrawChara(Graphics& g, int32_t x, int32_t y, int32_t frame) {
    constexpr int32_t kStanding = 10, kJumping = 11;
    const int32_t height = HopHeight(frame);
    // The shadow stays at ground level while the figure is raised by height.
    if (height > 0) Sprites::CharaShadow()->Draw(g, x, y);
    Sprites::Chara1()->Draw(g, x, y - height, height > 0 ? kJumping : kStanding, -1);
}

}  // namespace tarnwick::velto::framework::form::engine
