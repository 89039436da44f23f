// Events, wares, customers and ranks that come as soon as their conditions are met.
#include "base/teskel/ui/app/IApplication.h"
#include "game/data/items/ItemData.h"
#include "game/data/story/RankupData.h"
#include "game/game/events/Visitor.h"
#include "game/ui/appdata/step/Rules.h"

namespace tarnwick::ui::step {

using data::CountDownToNotice;
using data::ItemData;
using data::RankupData;
using data::TermsHold;

namespace {

// If a popup announces a new ware, it comes some steps after the event that led to it.
int32_t StepsUntilSale(const auto& ware) {
    return ware.saleNumFirst_ < 1 ? 1 : 200;
}

void Release(ChipModel& model) {
    if (model.autoSaleWait_ > 0) {
        if (CountDownToNotice(model.autoSaleWait_)) model.SetSaleNum(model.saleNumFirst_, true);
    } else if (!model.sales_ && TermsHold(model.saleTerms_)) {
        model.autoSaleWait_ = StepsUntilSale(model);
    }
}

void Release(ItemData& item) {
    const bool hasShop = item.saleShop_ != -1;
    if (item.autoSalesWait_ > 0) {
        if (!CountDownToNotice(item.autoSalesWait_)) return;
        hasShop ? item.SetSaleNum(item.saleNumFirst_, true) : item.Find();
    } else if ((!hasShop || !item.sales_) && item.CheckAppear()) {
        item.autoSalesWait_ = StepsUntilSale(item);
    }
}

// The next rank; null before the story has ranks, and when the highest is reached.
RankupData* RankInReach() {
    return AppData::Check(savedata::SaveData::FLAG_RANKUP) ? RankupData::Find(S::Rank()) : nullptr;
}

}  // namespace

void SendFirstPlane(AppData& app) {
    constexpr int64_t kNotice = 200 * AppData::FRAME_TIME + 2 * GameCalender::TIME_HOUR;
    const Ref<TimeTable> arrival = app.AddFlightPlan(nullptr, HotelTime::Time() + kNotice);
    arrival->AddCrewPassenger(map::At(Character::initCustomers_, 0)->id_);
    app.AppearPlane(arrival, *app.map_().runways_.front());
}

// The player has turned away the first pilot, who asks again. He comes by day, when there is a runway.
void RetryFirstPlane(AppData& app) {
    const int32_t wait = S::RetryFirstPlane();
    if (wait <= 0 || HotelTime::IsNight() || (wait == 1 && app.map_().runways_.empty())) return;
    S::SetRetryFirstPlane(wait - 1);
    if (wait > 1) return;
    SendFirstPlane(app);
    app.ExecEvent(EventData::ID_FIRST_AIRPLANE);
}

// Once in a game, when the player has had almost no money for a while.
void RescueFromRuin() {
    constexpr int32_t kPoor = 1000, kSteps = 100;
    if (AppData::CheckAlreadyEvent(EventData::ID_SECRET_MONEY1)) return;
    S::SetRackMoneyCount(S::Money() < kPoor ? std::min(S::RackMoneyCount() + 1, kSteps) : 0);
    if (S::RackMoneyCount() == kSteps) AppData::ExecEvent(EventData::ID_SECRET_MONEY1);
}

bool RunAutomaticEvents(const velto::teskel::form::FormBase& screen) {
    for (const EventData* event : EventData::autoEvents_) {
        if (event->executed_ || !TermsHold(event->termsScript_)) continue;
        AppData::ExecEvent(event->id_);
        if (!AppData::IsTopForm(screen)) return true;
    }
    return false;
}

void ReleaseWares() {
    for (ChipModel* model : ChipModel::autoSales_)
        if (data::IsWorthBuying(*model)) Release(*model);
    for (ItemData* item : ItemData::autoSales_)
        if (item->state_ == ItemData::STATE_UNFINDED) Release(*item);
}

// From now on these customers may come. They count as found only when they have come.
void ExpectNewCustomers() {
    for (Character* chara : Character::autoFinds_)
        if (chara->state_ == Character::STATE_UNFINDED && !chara->stealthCome_)
            chara->stealthCome_ = TermsHold(chara->termsScript_);
}

// A visitor begins to speak when he has walked onto the screen.
void HearVisitors(AppData& app) {
    constexpr int32_t kEntrance = 40;
    const auto visitors = app.visitors_;
    for (auto visitor = visitors.rbegin(); visitor != visitors.rend(); ++visitor) {
        if (++(*visitor)->frame_ < kEntrance) continue;
        std::erase(app.visitors_, *visitor);
        S::SetTalkChara((*visitor)->charaId_);
        app.ExecEvent((*visitor)->eventId_);
    }
}

void RecheckRank() {
    if (RankupData* rank = RankInReach()) rank->Update(true);
}

void AnnounceRank() {
    static constexpr char16_t kKey[] = u"rankup";
    constexpr int32_t kInterval = 20;
    const RankupData* rank = RankInReach();
    if (!rank) return;
    if (velto::teskel::ui::IApplication::TotalFrames() % kInterval == 0) RecheckRank();
    if (rank->state_ == RankupData::STATE_OK) {
        data::KeepTelling(kKey, Wording::LT(u"<co=60,100,200>ランクアップ可能です!!</co>"));
    } else {
        data::StopTelling(kKey);
    }
}

}  // namespace tarnwick::ui::step
