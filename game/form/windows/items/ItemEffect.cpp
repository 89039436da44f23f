// item_ is used on chipModel_; if there is a building_, its figures are shown. Price and quality change at
// once, and the first page shows it. What the item adds to the affinities and to the mood has a page each,
// and counts when the player has read that page.
#include "base/teskel/graph/Graph.h"
#include "game/data/facilities/ChipArea.h"
#include "game/data/facilities/ChipModel.h"
#include "game/data/items/ItemData.h"
#include "game/data/people/Character.h"
#include "game/form/windows/shared/Hearts.h"
#include "game/form/windows/shared/Lines.h"
#include "game/form/windows/shared/ModelPicture.h"
#include "game/map/Building.h"
#include "game/map/GameMap.h"
#include "game/ui/AppDraw.h"
#include "game/ui/Fukidashi.h"
#include "game/ui/GUtil.h"

namespace tarnwick::form::item_effect {
namespace {

using data::Character;
using data::ChipModel;
using ui::GUtil;
using Grade = ChipModel::ItemUseEffects;

// kFigures is the number of figures and gives the arrays their size. The order must match what
// Figures returns, and it also sets the line on which a figure is drawn.
enum Figure : int32_t { kCharge, kQuality, kFigures };

// Frames of the first page, and of the others.
constexpr int32_t kLanded = 40, kBurst = 42, kRoll = 83, kSummed = 97, kRead = 103, kNothingRead = 55;
constexpr int32_t kExtraRoll = 40, kExtraRead = 60;

// By the time anything is drawn, the model already has its new price and quality, so the old
// figures and the differences are kept here. The gains still to come are emptied as they are
// given, which is how the window knows what is left.
struct State {
    Grade grade = Grade::None;
    std::array<int32_t, kFigures> before{}, change{};
    Ints affinityToCome;  // by zone; null for none
    int32_t moodToCome = 0;
    int32_t frame = 0;  // of the page
};

bool HasChanged(const State& state) {
    return state.change[kCharge] != 0 || state.change[kQuality] != 0;
}
bool IsMoreToCome(const State& state) {
    return !state.affinityToCome.IsNull() || state.moodToCome > 0;
}

// A building's own figures go before the model's, so the page shows the numbers of the facility
// that the player picked.
std::array<int32_t, kFigures> Figures(const SubForm& w) {
    if (w.building_) return {w.building_->GetCharge(), w.building_->GetQuality()};
    return {w.chipModel_->GetCharge(), w.chipModel_->GetQuality()};
}

void Prepare(SubForm& w, State& state) {
    ChipModel& model = *w.chipModel_;
    // Asked before the model or the use count changes, so the effect is that of the state before
    // this use.
    const ChipModel::ItemUseEffect effect = model.GetItemUseEffect(*w.item_);
    state.before = Figures(w);
    model.chargeUp_ += effect.ChargeUp;
    model.qualityUp_ += effect.QualityUp;
    const auto after = Figures(w);
    state.grade = effect.Rating;
    // Measured on the figures themselves instead of taken from the effect: if the price goes from
    // 120 to 125, the page says 5, whatever ChargeUp was.
    for (const Figure figure : {kCharge, kQuality})
        state.change[figure] = after[figure] - state.before[figure];
    state.affinityToCome = effect.AffinityUp;
    state.moodToCome = effect.MoodUp;
    // Counted before the first drawing, so a count of 1 means that this is the first use of the
    // item on this model.
    model.AddItemUseNum(*w.item_, 1);
    w.item_->useNum_++;
}

// Page 1 serves for both the affinities and the mood. If both are due, the window passes through
// here twice, and restarting the frame count plays the second from its beginning.
void GoOn(SubForm& w, State& state) {
    if (IsMoreToCome(state)) {
        w.page_ = 1;
        state.frame = 0;
        return;
    }
    w.Close();
}

// While the player holds the select key, the frames between `first` and `last` are skipped: the page goes on
// at `end`.
void Hurry(State& state, int32_t first, int32_t last, int32_t end) {
    if (state.frame >= first && state.frame <= last &&
        Canvas::GetInstance().CheckKeyState(Canvas::KEY_SELECT))
        state.frame = end;
}

int32_t SoundOf(State& state) {
    if (!HasChanged(state) && !IsMoreToCome(state)) return R::Sound::OFF;
    return state.grade == Grade::Great ? R::Sound::BOMB
           : state.grade == Grade::Bad ? R::Sound::PUFF
                                       : R::Sound::COUNT;
}

void UpdateFirstPage(SubForm& w, State& state) {
    constexpr int32_t kEcho = 48, kEnd = 110;
    // Kept so that the landing sound comes when kLanded is crossed, not when it is met. With the
    // key held at frame 10, the count jumps to 45: 9 is below 40 and 45 is not, so it plays once.
    const int32_t last = state.frame++;
    const int32_t read = HasChanged(state) ? kRead : kNothingRead;
    // Asked before skipping, so that one press doesn't skip and close.
    const bool isRead = state.frame >= read;
    // The two ranges leave frames 45 to 49 alone, so the count passes through 48, where the echo
    // is tested for exactly. The end at 110 lies beyond the points where the figures rest and the
    // page counts as read.
    Hurry(state, 50, read - 1, kEnd);
    Hurry(state, 0, 44, 45);
    if (last < kLanded && state.frame >= kLanded) AppData::PlaySe(SoundOf(state));
    if (state.frame == kEcho && HasChanged(state) && state.grade == Grade::Great)
        AppData::PlaySe(R::Sound::COUNT);
    // If no figure changed but a further page is due, the first page has nothing to tell and moves
    // on by itself at frame 55. Otherwise it waits for a press.
    if (isRead && ((!HasChanged(state) && IsMoreToCome(state)) || Selects())) GoOn(w, state);
}

void RaiseAffinities(SubForm& w, const Ints& gains) {
    for (int32_t zone = 0; zone < gains.Length(); zone++)
        w.chipModel_->customerZoneAffinity_[zone] += gains[zone];
    // Comes after the loop, so that the placed facilities of this model update with the gains of
    // all zones in.
    for (const Ref<map::Building>& facility : w.apdat_->map_().GetModelList(w.chipModel_->id_))
        facility->UpdateAroundAffinity();
}

// Gives the model the mood or the affinities that the page has shown.
void TakeEffect(SubForm& w, State& state) {
    // Affinities go first, and the mood has its turn only when they are gone. The exchanges empty
    // what was given, so a gain can't count twice. The mood is held at 0 or above: -8 with a gain
    // of 5 becomes 0.
    if (state.affinityToCome.IsNull()) {
        w.chipModel_->moodUp_ = std::max(w.chipModel_->moodUp_ + std::exchange(state.moodToCome, 0), 0);
    } else {
        RaiseAffinities(w, std::exchange(state.affinityToCome, nullptr));
    }
}

void Update(SubForm& w, State& state) {
    if (w.page_ == 0) return UpdateFirstPage(w, state);
    state.frame++;
    Hurry(state, 0, 51, 52);
    if (state.frame < kExtraRead || !Selects()) return;
    // Must come before GoOn, which looks at what is left; in the other order the same page would
    // come again.
    TakeEffect(w, state);
    GoOn(w, state);
}

void Finish(SubForm& w, State& state) {
    // If the window closes early, the remaining gains are given without their pages. One turn
    // clears one of the two, so the loop ends after two at the latest.
    while (IsMoreToCome(state))
        TakeEffect(w, state);
    // The map's mood and the popularity are worked out last, when the model has all its gains.
    w.apdat_->map_().UpdateMood();
    w.apdat_->UpdatePopularity();
}

// ---- The first page

String NameOf(const SubForm& w) {
    return w.chipArea_ ? w.chipArea_->name_ : w.chipModel_->name_;
}

bool Blinks(int32_t frame) {
    return frame % 14 > 5;
}

void DrawBurst(const State& state, Graphics& g, int32_t bottom) {
    // The caller waits for kBurst, so this is never negative.
    const int32_t time = state.frame - kBurst;
    const auto once = [&](const auto& effect, int32_t y, int32_t frame) {
        // An effect that has run out is simply not drawn. The failure is held at its last frame
        // instead, so it stays on view.
        if (frame < effect->Length()) effect->Draw(g, kMiddle, y, frame, -1);
    };
    if (!HasChanged(state) && !IsMoreToCome(state)) {
        const auto& failure = R::Effect::ItemUseFailure();
        return once(failure, bottom - 70, std::min(time, failure->Length() - 1));
    }
    // Dividing by 3 holds each picture for three frames; the division by 2 below plays a little
    // faster.
    if (state.grade == Grade::Bad) return once(R::Effect::Debuff00(), bottom - 66, time / 3);
    once(state.grade == Grade::Great ? R::Effect::ItemeffectLarge() : R::Effect::ItemeffectSmall(),
         bottom - 78, time / 2);
}

void DrawFacility(const SubForm& w, const State& state, Graphics& g, const WindowInfo& window) {
    const auto& box = window.Box;
    const velto::teskel::type::Rect stage(box.Left + 5, box.Top + 10, box.Width() - 10, box.Height() - 58);
    const auto inside = pushed::Clip(g, stage.X, stage.Y, stage.Width, stage.Height);
    // The max keeps a negative frame number from reaching the drawing.
    DrawModelWithin(g, *w.chipModel_, std::max(w.building_ ? w.building_->Frame() : w.chipModel_->frame_, 0),
                    stage);
    if (w.page_ != 0) return;
    if (state.frame >= kBurst) return DrawBurst(state, g, box.Bottom);
    // The icon is gone from frame 40, two frames before the burst, and flickers just before that:
    // it is left out at frames 31 and 35.
    if (state.frame >= kLanded || (state.frame >= 29 && state.frame <= 37 && state.frame % 4 == 3)) return;
    const int32_t height = velto::teskel::graph::Graph::Easing(-50, 0, 30, state.frame, 50);
    ui::AppDraw::DrawIcon(g, kMiddle - 8, box.Bottom - 86 + height, *w.item_);
}

String ValueText(const SubForm& w, Figure figure, int32_t value) {
    // Quality is shown in points however the model charges. A charge that is neither points nor
    // money gives an empty text.
    const auto type = figure == kQuality ? ChipModel::ChargeTypes::Point : w.chipModel_->chargeType_;
    if (type == ChipModel::ChargeTypes::Point) return SubForm::POINT(value, false);
    return type == ChipModel::ChargeTypes::Money ? SubForm::YEN(value) : String(u"");
}

// The change blinks beside the old value, and then both roll away upward before the new one.
void DrawFigure(const SubForm& w, const State& state, Graphics& g, const WindowInfo& window, Figure figure,
                const String& caption) {
    const int32_t y = window.Box.Bottom - 37 + 16 * figure, right = window.Area.Right() - 40;
    const int32_t change = state.change[figure];
    const bool rolls = change != 0 && state.frame >= kRoll;
    // At frame 90 the old value is 7 above the line and the new one 7 below. At 97 the old one is
    // 14 up, outside the clipped height of 13, and the new one is in place.
    const int32_t oldY = rolls ? y - (state.frame - kRoll) : y;
    DrawCaption(g, caption, window.Area.X + 30, y);
    const auto line = pushed::Clip(g, 0, y, 2 * kMiddle, 13, rolls);
    g.DrawString(ValueText(w, figure, state.before[figure]), right, oldY, kFromRight, kInk);
    // Subtracting kBurst and 1 starts the blinking with its dark part: the change is hidden from
    // frame 43 to 48 and first seen at 49.
    if (change == 0 || state.frame <= kBurst || (!rolls && !Blinks(state.frame - kBurst - 1))) return;
    g.DrawString((change < 0 ? String(u"") : String(u"+")) + String::Of(change), right + 10, oldY, kFromLeft,
                 change < 0 ? Graphics::RED : Graphics::BLUE);
    if (!rolls) return;
    g.DrawString(ValueText(w, figure, state.before[figure] + change), right,
                 y + std::max(kSummed - state.frame, 0), kFromRight, kInk);
}

// What the secretary says about the result.
void DrawVerdict(const SubForm& w, const State& state, Graphics& g, const WindowInfo& window) {
    // Indexed by the number of the grade, so the order must follow ItemUseEffects; at() throws for
    // a value beyond the five.
    static const std::array<String, 5> kVerdicts{u"やっちゃいました…", u"効果はありませんでした…",
                                                 u"<0>が少し良くなりました", u"<0>が良くなりました!!",
                                                 u"素晴らしい組み合わせです!!"};
    ui::AppDraw::DrawResident(g, window.Area.X + 6, window.Footer.Y + 14, R::Resident::BUSTUP, 0,
                              Character::Get(Character::ID_TAVISA));
    const auto small = pushed::FontSize(g, kRowFont);
    g.SetColor(state.grade == Grade::Bad ? Graphics::GetColorOfRGB(255, 56, 56)
                                         : Graphics::GetColorOfRGB(12, 69, 251));
    ui::Fukidashi::ShowSideFukidashi(g, window.Area.X + 16, window.Footer.Y, window.Area.Width - 20,
                                     SubForm::LT(kVerdicts.at(static_cast<size_t>(state.grade)), NameOf(w)));
}

// If one figure has risen and the other has fallen, only the rise is mentioned.
String Summary(const SubForm& w, const State& state) {
    static const std::array<String, 5> kHowMuch{u"ﾀﾞｳﾝ…", u"", u"少しｱｯﾌﾟ", u"ｱｯﾌﾟ!!", u"大幅にｱｯﾌﾟ!!"};
    const bool anyRose = state.change[kCharge] > 0 || state.change[kQuality] > 0;
    // With the price up 3 and the quality down 2, only the price is named. If both moved the same
    // way, both are.
    const auto isMentioned = [&](Figure figure) {
        return anyRose ? state.change[figure] > 0 : state.change[figure] < 0;
    };
    // When the price isn't mentioned, the quality must be. That holds because this is called only
    // after a figure has changed.
    const String subject = !isMentioned(kCharge)   ? String(u"人気が")
                           : isMentioned(kQuality) ? String(u"人気と<0>が")
                                                   : String(u"<0>が");
    return SubForm::LT(subject, w.chipModel_->GetChargeName()) +
           SubForm::LT(kHowMuch.at(static_cast<size_t>(state.grade)));
}

void DrawOutcome(const SubForm& w, const State& state, Graphics& g, const WindowInfo& window) {
    // This is the case in which the page moves on by itself, so it shows neither a text nor the
    // mark that asks for a press.
    if (!HasChanged(state) && IsMoreToCome(state)) return;
    // The secretary speaks only on the first use of this item on the model. Later uses get a short
    // footnote once the figures have settled.
    if (w.chipModel_->GetItemUseNum(*w.item_) == 1) {
        if (state.frame >= kBurst) DrawVerdict(w, state, g, window);
    } else if (state.frame >= (HasChanged(state) ? kSummed : 50)) {
        DrawFootnote(g, window, HasChanged(state) ? Summary(w, state) : String(u"効果がありませんでした…"),
                     kInk);
    }
    // The same limits as in UpdateFirstPage, so the mark appears when a press begins to count.
    if (state.frame >= (HasChanged(state) ? kRead : kNothingRead)) DrawPushMark(g, window);
}

// ---- The further pages

void DrawZone(const SubForm& w, const State& state, Graphics& g, const hearts::Cell& cell) {
    // The model doesn't have the gain yet, since TakeEffect runs when the page is left, so it is
    // added here for the display.
    const int32_t now = w.chipModel_->customerZoneAffinity_[cell.zone],
                  gain = state.affinityToCome[cell.zone];
    // Both are rounded down to whole units before they are compared. If the unit were 10, 18 with
    // a gain of 5 would go from 1 to 2 and show +1, although the gain is only half a unit.
    const int32_t before = now / ChipModel::AFFINITY_UNIT, after = (now + gain) / ChipModel::AFFINITY_UNIT;
    if (gain == 0) return hearts::Draw(g, cell.left, cell.y, before);
    if (state.frame >= kExtraRoll) {
        const auto line = pushed::Clip(g, 0, cell.y - 1, 2 * kMiddle, 13);
        // Starts 14 too low at frame 40, hidden by the clip, and is in place at 54.
        return hearts::Draw(g, cell.left, cell.y + std::max(kExtraRoll + 14 - state.frame, 0), after);
    }
    if (!Blinks(state.frame)) return;
    g.DrawString(u"+" + String::Of(after - before), cell.right, cell.y + 1, kFromRight, Graphics::BLUE);
}

void DrawAffinities(const SubForm& w, const State& state, Graphics& g, const WindowInfo& window) {
    hearts::DrawGrid(g, window, 38, [&](const hearts::Cell& cell) { DrawZone(w, state, g, cell); });
}

void DrawMood(const SubForm& w, const State& state, Graphics& g, const WindowInfo& window) {
    constexpr int32_t kStep = 14;
    const int32_t y = window.Box.Bottom - 26, now = w.chipModel_->GetMood();
    // Both numbers below move up by the same amount: at frame 47 the old one is 7 above its line
    // and the new one 7 below. From 54 on, only the new one is inside the clip.
    const int32_t rolled = std::clamp(state.frame - kExtraRoll, 0, kStep);
    DrawCaption(g, u"景色", 110, y - 1, kFromRight);
    if (state.frame < kExtraRoll && Blinks(state.frame))
        GUtil::DrawNumImage(g, R::Com::Num21(), u"a", state.moodToCome, nullptr, 155, y, 0, kFromLeft);
    const auto line = pushed::Clip(g, 0, y - 1, 2 * kMiddle, 13);
    GUtil::DrawNumImage(g, R::Com::Num21(), now, 125, y - rolled, 0, kFromLeft);
    GUtil::DrawNumImage(g, R::Com::Num21(), now + state.moodToCome, 125, y + kStep - rolled, 0, kFromLeft);
}

void Draw(const SubForm& w, const State& state, Graphics& g) {
    const WindowInfo window = Window::Draw2(&g, SubForm::LT(u"施設<0>の強化", NameOf(w)));
    // The test of the page is needed because the affinities are already waiting during the first
    // page, which has to show the facility.
    const bool showsAffinities = w.page_ != 0 && !state.affinityToCome.IsNull();
    g.DrawString(w.item_->name_, kMiddle, window.Header.Y, kAround, Graphics::BLACK);
    GameView::AddTouch(GameView::ID_DLGCMD);
    // The grid of zones takes the place of the picture; the mood page keeps it.
    if (!showsAffinities) DrawFacility(w, state, g, window);
    if (w.page_ == 0) {
        DrawFigure(w, state, g, window, kCharge, w.chipModel_->GetChargeName());
        DrawFigure(w, state, g, window, kQuality, u"人気");
        return DrawOutcome(w, state, g, window);
    }
    (showsAffinities ? DrawAffinities : DrawMood)(w, state, g, window);
    // Matches the wait in Update, so the text and the mark appear when a press can close the page.
    if (state.frame < kExtraRead) return;
    DrawFootnote(g, window,
                 showsAffinities ? String(u"相性がアップしました!!") : String(u"景色がアップしました!!"),
                 kInk);
    DrawPushMark(g, window);
}

}  // namespace

extern constexpr WindowKind kWindow{.prepare = WithState<Prepare>,
                                    .update = WithState<Update>,
                                    .draw = WithState<Draw>,
                                    .finish = WithState<Finish>};

}  // namespace tarnwick::form::item_effect
