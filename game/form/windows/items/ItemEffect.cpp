// item_ is used on chipModel_, whose figures are those of building_ if there is one. Charge and quality
// change at once, and the first page shows it; what it adds to the affinities and to the mood has a page
// each, and counts when that has been read. frame_ is the time on a page.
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
using Ints = Array<int32_t>;

enum Figure : int32_t { kCharge, kQuality, kFigures };

// Frames of the first page, and of the others.
constexpr int32_t kLanded = 40, kBurst = 42, kRoll = 83, kSummed = 97, kRead = 103, kNothingRead = 55;
constexpr int32_t kExtraRoll = 40, kExtraRead = 60;

Grade GradeOf(const SubForm& w) {
    return static_cast<Grade>(w.value1_);
}
int32_t Before(const SubForm& w, Figure figure) {
    return w.list3_[figure];
}
int32_t Change(const SubForm& w, Figure figure) {
    return w.list1_[figure];
}
Ints& AffinityToCome(SubForm& w) {
    return w.list2_;  // by zone; null for none
}
int32_t& MoodToCome(SubForm& w) {
    return w.value2_;
}

bool HasChanged(const SubForm& w) {
    return Change(w, kCharge) != 0 || Change(w, kQuality) != 0;
}
bool IsMoreToCome(SubForm& w) {
    return !AffinityToCome(w).IsNull() || MoodToCome(w) > 0;
}

std::array<int32_t, kFigures> Figures(const SubForm& w) {
    if (w.building_) return {w.building_->GetCharge(), w.building_->GetQuality()};
    return {w.chipModel_->GetCharge(), w.chipModel_->GetQuality()};
}

void Prepare(SubForm& w) {
    ChipModel& model = *w.chipModel_;
    const ChipModel::ItemUseEffect effect = model.GetItemUseEffect(*w.item_);
    const auto before = Figures(w);
    model.chargeUp_ += effect.ChargeUp;
    model.qualityUp_ += effect.QualityUp;
    const auto after = Figures(w);
    w.value1_ = static_cast<int32_t>(effect.Rating);
    w.list3_ = Ints::Of(before);
    w.list1_ = Ints::Of({after[kCharge] - before[kCharge], after[kQuality] - before[kQuality]});
    AffinityToCome(w) = effect.AffinityUp;
    MoodToCome(w) = effect.MoodUp;
    model.AddItemUseNum(*w.item_, 1);
    w.item_->useNum_++;
}

void GoOn(SubForm& w) {
    if (IsMoreToCome(w)) {
        w.page_ = 1;
        w.frame_ = 0;
        return;
    }
    w.apdat_->map_().UpdateMood(false);
    w.apdat_->UpdatePopularity();
    w.Pop();
}

// A key that is held skips to `end` from the frames between `first` and `last`.
void Hurry(SubForm& w, int32_t first, int32_t last, int32_t end) {
    if (w.frame_ >= first && w.frame_ <= last && Canvas::GetInstance().CheckKeyState(Canvas::KEY_SELECT))
        w.frame_ = end;
}

int32_t SoundOf(SubForm& w) {
    if (!HasChanged(w) && !IsMoreToCome(w)) return R::Sound::OFF;
    return GradeOf(w) == Grade::Great ? R::Sound::BOMB
           : GradeOf(w) == Grade::Bad ? R::Sound::BREAK
                                      : R::Sound::COUNT;
}

void UpdateFirstPage(SubForm& w) {
    constexpr int32_t kEcho = 48, kEnd = 110;
    const int32_t last = w.frame_++;
    const int32_t read = HasChanged(w) ? kRead : kNothingRead;
    const bool isRead = w.frame_ >= read;  // so the press that skips doesn't close as well
    Hurry(w, 50, read - 1, kEnd);
    Hurry(w, 0, 44, 45);
    if (last < kLanded && w.frame_ >= kLanded) AppData::PlaySe(SoundOf(w));
    if (w.frame_ == kEcho && HasChanged(w) && GradeOf(w) == Grade::Great) AppData::PlaySe(R::Sound::COUNT);
    if (isRead && ((!HasChanged(w) && IsMoreToCome(w)) || Selects())) GoOn(w);
}

void RaiseAffinities(SubForm& w, const Ints& gains) {
    for (int32_t zone = 0; zone < gains.Length(); zone++)
        w.chipModel_->customerZoneAffinity_[zone] += gains[zone];
    for (const Ref<map::Building>& facility : w.apdat_->map_().GetModelList(w.chipModel_->id_, false))
        facility->UpdateAroundAffinity();
}

void Update(SubForm& w) {
    if (w.page_ == 0) return UpdateFirstPage(w);
    w.frame_++;
    Hurry(w, 0, 51, 52);
    if (w.frame_ < kExtraRead || !Selects()) return;
    if (AffinityToCome(w).IsNull()) {
        w.chipModel_->moodUp_ = std::max(w.chipModel_->moodUp_ + std::exchange(MoodToCome(w), 0), 0);
    } else {
        RaiseAffinities(w, std::exchange(AffinityToCome(w), nullptr));
    }
    GoOn(w);
}

// ---- The first page

String NameOf(const SubForm& w) {
    return w.chipArea_ ? w.chipArea_->name_ : w.chipModel_->name_;
}

bool Blinks(int32_t frame) {
    return frame % 14 > 5;
}

void DrawBurst(SubForm& w, Graphics& g, int32_t bottom) {
    const int32_t time = w.frame_ - kBurst;
    const auto once = [&](const auto& effect, int32_t y, int32_t frame) {
        if (frame < effect->Length()) effect->Draw(g, kMiddle, y, frame, -1);
    };
    if (!HasChanged(w) && !IsMoreToCome(w)) {
        const auto& failure = R::Effect::ItemUseFailure();
        return once(failure, bottom - 70, std::min(time, failure->Length() - 1));
    }
    if (GradeOf(w) == Grade::Bad) return once(R::Effect::Debuff00(), bottom - 66, time / 3);
    once(GradeOf(w) == Grade::Great ? R::Effect::ItemeffectLarge() : R::Effect::ItemeffectSmall(),
         bottom - 78, time / 2);
}

void DrawFacility(SubForm& w, Graphics& g, const WindowInfo& window) {
    const auto& box = window.Box;
    const velto::teskel::type::Rect stage(box.Left + 5, box.Top + 10, box.Width() - 10, box.Height() - 58);
    const auto inside = pushed::Clip(g, stage.X, stage.Y, stage.Width, stage.Height);
    DrawModelWithin(g, *w.chipModel_, std::max(w.building_ ? w.building_->Frame() : w.chipModel_->frame_, 0),
                    stage);
    if (w.page_ != 0) return;
    if (w.frame_ >= kBurst) return DrawBurst(w, g, box.Bottom);
    if (w.frame_ >= kLanded || (w.frame_ >= 29 && w.frame_ <= 37 && w.frame_ % 4 == 3)) return;
    const int32_t height = velto::teskel::graph::Graph::Easing(-50, 0, 30, w.frame_, 50);
    ui::AppDraw::DrawIcon(g, kMiddle - 8, box.Bottom - 86 + height, *w.item_);
}

String ValueText(const SubForm& w, Figure figure, int32_t value) {
    const auto type = figure == kQuality ? ChipModel::ChargeTypes::Point : w.chipModel_->chargeType_;
    if (type == ChipModel::ChargeTypes::Point) return SubForm::POINT(value, false);
    return type == ChipModel::ChargeTypes::Money ? SubForm::YEN(value, true) : String(u"");
}

// The change blinks beside the old value, and then both roll away upward before the new one.
void DrawFigure(SubForm& w, Graphics& g, const WindowInfo& window, Figure figure, const String& caption) {
    const int32_t y = window.Box.Bottom - 37 + 16 * figure, right = window.Area.Right() - 40;
    const int32_t change = Change(w, figure);
    const bool rolls = change != 0 && w.frame_ >= kRoll;
    const int32_t oldY = rolls ? y - (w.frame_ - kRoll) : y;
    DrawCaption(g, caption, window.Area.X + 30, y);
    const auto line = pushed::Clip(g, 0, y, 2 * kMiddle, 13, rolls);
    g.DrawString(ValueText(w, figure, Before(w, figure)), right, oldY, kFromRight, kInk);
    if (change == 0 || w.frame_ <= kBurst || (!rolls && !Blinks(w.frame_ - kBurst - 1))) return;
    g.DrawString((change < 0 ? String(u"") : String(u"+")) + String::Of(change), right + 10, oldY, kFromLeft,
                 change < 0 ? Graphics::RED : Graphics::BLUE);
    if (!rolls) return;
    g.DrawString(ValueText(w, figure, Before(w, figure) + change), right, y + std::max(kSummed - w.frame_, 0),
                 kFromRight, kInk);
}

// The secretary's, after the first try.
void DrawVerdict(SubForm& w, Graphics& g, const WindowInfo& window) {
    static const std::array<String, 5> kVerdicts{u"やっちゃいました…", u"効果はありませんでした…",
                                                 u"<0>が少し良くなりました", u"<0>が良くなりました!!",
                                                 u"素晴らしい組み合わせです!!"};
    ui::AppDraw::DrawResident(g, window.Area.X + 6, window.Footer.Y + 14, R::Resident::BUSTUP, 0,
                              Character::Get(Character::ID_TAVISA));
    const auto small = pushed::FontSize(g, kRowFont);
    g.SetColor(GradeOf(w) == Grade::Bad ? Graphics::GetColorOfRGB(255, 56, 56)
                                        : Graphics::GetColorOfRGB(12, 69, 251));
    ui::Fukidashi::ShowSideFukidashi(g, window.Area.X + 16, window.Footer.Y, window.Area.Width - 20,
                                     SubForm::LT(kVerdicts.at(w.value1_), NameOf(w)));
}

// When one figure has risen and the other fallen, only the rise is told.
String Summary(const SubForm& w) {
    static const std::array<String, 5> kHowMuch{u"ﾀﾞｳﾝ…", u"", u"少しｱｯﾌﾟ", u"ｱｯﾌﾟ!!", u"大幅にｱｯﾌﾟ!!"};
    const bool anyRose = Change(w, kCharge) > 0 || Change(w, kQuality) > 0;
    const auto isTold = [&](Figure figure) {
        return anyRose ? Change(w, figure) > 0 : Change(w, figure) < 0;
    };
    const String subject = !isTold(kCharge)   ? String(u"人気が")
                           : isTold(kQuality) ? String(u"人気と<0>が")
                                              : String(u"<0>が");
    return SubForm::LT(subject, w.chipModel_->GetChargeName()) + SubForm::LT(kHowMuch.at(w.value1_));
}

void DrawOutcome(SubForm& w, Graphics& g, const WindowInfo& window) {
    if (!HasChanged(w) && IsMoreToCome(w)) return;
    if (w.chipModel_->GetItemUseNum(*w.item_) == 1) {
        if (w.frame_ >= kBurst) DrawVerdict(w, g, window);
    } else if (w.frame_ >= (HasChanged(w) ? kSummed : 50)) {
        DrawFootnote(g, window, HasChanged(w) ? Summary(w) : String(u"効果がありませんでした…"), kInk);
    }
    if (w.frame_ >= (HasChanged(w) ? kRead : kNothingRead)) DrawPushMark(g, window);
}

// ---- The further pages

void DrawZone(SubForm& w, Graphics& g, const hearts::Cell& cell) {
    const int32_t now = w.chipModel_->customerZoneAffinity_[cell.zone], gain = AffinityToCome(w)[cell.zone];
    const int32_t before = now / ChipModel::AFFINITY_UNIT, after = (now + gain) / ChipModel::AFFINITY_UNIT;
    if (gain == 0) return hearts::Draw(g, cell.left, cell.y, before);
    if (w.frame_ >= kExtraRoll) {
        const auto line = pushed::Clip(g, 0, cell.y - 1, 2 * kMiddle, 13);
        return hearts::Draw(g, cell.left, cell.y + std::max(kExtraRoll + 14 - w.frame_, 0), after);
    }
    if (!Blinks(w.frame_)) return;
    g.DrawString(u"+" + String::Of(after - before), cell.right, cell.y + 1, kFromRight, Graphics::BLUE);
}

void DrawAffinities(SubForm& w, Graphics& g, const WindowInfo& window) {
    hearts::DrawGrid(g, window, 38, [&](const hearts::Cell& cell) { DrawZone(w, g, cell); });
}

void DrawMood(SubForm& w, Graphics& g, const WindowInfo& window) {
    constexpr int32_t kStep = 14;
    const int32_t y = window.Box.Bottom - 26, now = w.chipModel_->GetMood(true);
    const int32_t rolled = std::clamp(w.frame_ - kExtraRoll, 0, kStep);
    DrawCaption(g, u"景色", 110, y - 1, kFromRight);
    if (w.frame_ < kExtraRoll && Blinks(w.frame_))
        GUtil::DrawNumImage(g, R::Com::Num21(), u"a", MoodToCome(w), nullptr, 155, y, 0, kFromLeft);
    const auto line = pushed::Clip(g, 0, y - 1, 2 * kMiddle, 13);
    GUtil::DrawNumImage(g, R::Com::Num21(), now, 125, y - rolled, 0, kFromLeft);
    GUtil::DrawNumImage(g, R::Com::Num21(), now + MoodToCome(w), 125, y + kStep - rolled, 0, kFromLeft);
}

void Draw(SubForm& w, Graphics& g) {
    const WindowInfo window = Window::Draw2(&g, SubForm::LT(u"施設<0>の強化", NameOf(w)));
    const bool showsAffinities = w.page_ != 0 && !AffinityToCome(w).IsNull();
    g.DrawString(w.item_->name_, kMiddle, window.Header.Y, kAround, Graphics::BLACK);
    GameView::AddTouch(GameView::ID_DLGCMD);
    if (!showsAffinities) DrawFacility(w, g, window);
    if (w.page_ == 0) {
        DrawFigure(w, g, window, kCharge, w.chipModel_->GetChargeName());
        DrawFigure(w, g, window, kQuality, u"人気");
        return DrawOutcome(w, g, window);
    }
    (showsAffinities ? DrawAffinities : DrawMood)(w, g, window);
    if (w.frame_ < kExtraRead) return;
    DrawFootnote(g, window,
                 showsAffinities ? String(u"相性がアップしました!!") : String(u"景色がアップしました!!"),
                 kInk);
    DrawPushMark(g, window);
}

}  // namespace

extern constexpr WindowKind kWindow{.prepare = Prepare, .update = Update, .draw = Draw};

}  // namespace tarnwick::form::item_effect
