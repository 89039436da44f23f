// Something is handed over (data_): a present from chara_ or tour_, a purchase, or the reward of quest_. The
// player gets it when he has read the text, and can't close the window before.
#include "base/teskel/util/text/Language.h"
#include "game/data/Rules.h"
#include "game/data/facilities/ChipArea.h"
#include "game/data/facilities/ChipModel.h"
#include "game/data/flights/TourData.h"
#include "game/data/items/ItemData.h"
#include "game/data/items/Present.h"
#include "game/data/people/Character.h"
#include "game/data/story/QuestData.h"
#include "game/form/windows/notices/Notice.h"
#include "game/form/windows/shared/Lines.h"
#include "game/form/windows/shared/ModelPicture.h"
#include "game/ui/AppDraw.h"
#include "game/ui/DataPack.h"
#include "game/ui/GUtil.h"

namespace tarnwick::form {
namespace {

using namespace data;
using ui::AppDraw;
using ui::DataPack;
using velto::teskel::type::Rect;
using velto::teskel::util::Language;

bool IsReward(const SubForm& w) {
    return w.type_ == SubForm::TYPE_QUEST_ACHIEVE;
}

// ---- The text

// What was given, and how many of it, in a form that fits into a sentence.
String Phrase(const DataPack& prize) {
    const auto item = prize.Get<ItemData>();
    String count = u"";
    if (prize.Num() > 1)
        count = item ? item->GetNumText(prize.Num()) : SubForm::LT(u"<0>個", SubForm::Comma(prize.Num()));
    const bool sumSaysAll =
        item && item->id_ == ItemData::ID_MONEY && Language::GetLanguage() == Language::Languages::French;
    if (sumSaysAll || prize.Name().IsNullOrEmpty()) return u"<co=3c64c8>" + count + u"</co>";
    return SubForm::LT(
        prize.Num() > 1 ? String(u"<co=3c64c8><0></co>を<co=3c64c8><1></co>") : u"<co=3c64c8><0></co>を",
        prize.Name() + u"\t" + count);
}

// The Japanese sentence is also used for goods. With "_" at its end it has another translation, which can say
// that the facility still has to be built.
String WordsForOneOfAKind() {
    return SubForm::Jp() ? String(u"<co=3c64c8><0></co>を<br>手に入れました!!")
                         : String(u"<co=3c64c8><0></co>を<br>手に入れました!!_");
}

String Announcement(const SubForm& w) {
    const DataPack& prize = *w.data_;
    const auto model = prize.Get<ChipModel>();
    if ((model && !model->Check(ChipModel::FLAG_UNIQUE)) || (IsReward(w) && prize.Get<ChipArea>()))
        return SubForm::LT(u"<co=3c64c8><0></co>が<br>建築出来るようになりました!!", prize.Name());
    if (IsReward(w) && model) return SubForm::LT(WordsForOneOfAKind(), prize.Name());
    if (IsReward(w)) return SubForm::LT(u"<0>\n受け取りました!!", Phrase(prize));

    const String giver = w.tour_ ? w.tour_->GetGroupName() : w.chara_ ? w.chara_->name_ : u"";
    if (w.arg1_ == SubForm::kPaidPresent)
        return SubForm::LT(u"<1>\n購入しました!!", giver + u"\t" + Phrase(prize));
    if (!w.chara_ || w.chara_->id_ == Character::ID_TAVISA)
        return SubForm::LT(u"<0>\n貰いました!!", Phrase(prize));
    return SubForm::LT(u"<0>さんから\n<1>\n貰いました!!", giver + u"\t" + Phrase(prize));
}

void Prepare(SubForm& w) {
    if (!w.data_) return;
    w.SetEvent(SubForm::EVENT_SPECIAL, Announcement(w));
    const auto model = w.data_->Get<ChipModel>();
    if (IsReward(w) && model && model->Check(ChipModel::FLAG_UNIQUE) && !model->sales_)
        model->SetSaleNum(0, true);
}

// ---- The picture

void DrawGiver(const SubForm& w, Graphics& g, int32_t x, int32_t y) {
    const auto& pose = w.chara_->talk_ == -1 ? R::Body::StandD() : R::Resident::Talk();
    AppDraw::DrawChara(g, x, y, R::Body::STAND_D, w.loopCounter_ / 12 % pose->Length(), *w.chara_);
    Say(g, x, y, 30, u"どうぞ", kInk);
}

void DrawCount(Graphics& g, const DataPack& prize, int32_t x, int32_t y) {
    const auto item = prize.Get<ItemData>();
    if (prize.Num() < 2 || (item && (item->id_ == ItemData::ID_MONEY || item->id_ == ItemData::ID_POINT)))
        return;
    ui::GUtil::DrawNumImage(g, R::Com::Num18(), u"c", prize.Num(), nullptr, x, y, 0, kStanding);
}

void Draw(const SubForm& w, Graphics& g) {
    constexpr int32_t kGiverRoom = 26;
    if (!w.data_) return;
    const DataPack& prize = *w.data_;
    const auto item = prize.Get<ItemData>();
    const ChipModel* model = item ? item->GetModel() : prize.Get<ChipModel>().Get();
    const bool showsGiver = w.chara_ && !(IsReward(w) && prize.Get<ChipModel>());
    const Rect box = notice::DrawBox(w, g);
    const Rect room(box.X + 2, box.Y + 2, box.Width - 4 - (showsGiver ? kGiverRoom : 0), box.Height - 4);
    const int32_t x = room.Center().X, y = room.Center().Y;
    if (model) {
        DrawModelWithin(g, *model, model->frame_, room);
    } else if (!prize.Get<ChipArea>()) {
        AppDraw::DrawIcon(g, x - 8, y - 4, prize);
    }
    if (showsGiver) DrawGiver(w, g, box.Right() - kGiverRoom / 2 - 4, box.Bottom() - 4);
    DrawCount(g, prize, x, y - 6);
}

}  // namespace

namespace gift {
namespace {

void Update(SubForm& w) {
    w.data_ ? notice::CloseOnceRead(w) : w.Close();
}

void HandOver(SubForm& w) {
    if (w.data_) Give(*w.data_, AppData::REPORT_ETC);
}

}  // namespace

extern constexpr WindowKind kWindow{.prepare = Prepare, .update = Update, .draw = Draw, .finish = HandOver};

}  // namespace gift

namespace request_prize {
namespace {

struct State {
    // The request is closed one update later. By then the player has read all windows that the reward has
    // opened.
    bool isGiven = false;
};

void HandOver(SubForm& w, State& state) {
    if (w.data_ && !std::exchange(state.isGiven, true)) Give(*w.data_, AppData::REPORT_QUEST);
}

void Update(SubForm& w, State& state) {
    if (state.isGiven || !w.data_) return w.Close();
    if (notice::PageOf(w).IsFinished()) HandOver(w, state);
}

void Finish(SubForm& w, State& state) {
    HandOver(w, state);
    w.quest_->Close();
}

}  // namespace

extern constexpr WindowKind kWindow{
    .prepare = Prepare, .update = WithState<Update>, .draw = Draw, .finish = WithState<Finish>};

}  // namespace request_prize
}  // namespace tarnwick::form
