/*
 * Carries out the purchase, sale and renaming of an aircraft. BuyPlane acts at once and checks
 * nothing, so its callers must first test money and hangars. Purchase only asks, and Sell does the
 * work when the player agrees. Rename likewise leaves the change to the callback of its text
 * panel.
 */
#include "game/form/windows/aircraft/Dealings.h"

#include "game/S.h"
#include "game/data/Rules.h"
#include "game/data/flights/TourData.h"
#include "game/data/people/Character.h"
#include "game/data/story/QuestData.h"
#include "game/form/windows/shared/Answers.h"
#include "game/panel/MainPanel.h"
#include "game/ui/appdata/Flights.h"

namespace tarnwick::form::dealings {

using namespace travel;

namespace {

const data::TourData* TourFlownBy(const Ref<Airplane>& plane) {
    const data::QuestData* quest = AppData::GetChallengeQuest();
    // The type is tested before Tour() is called, so other quests are never asked for a tour.
    const bool isOnTour =
        quest && quest->type_ == data::QuestData::Types::Tour && quest->Tour().airplane_ == plane;
    return isOnTour ? &quest->Tour() : nullptr;
}

void Sell(SubForm& w, const Ref<Airplane>& plane) {
    ui::flights::Sell(plane);
    AppData::PlaySe(R::Sound::COIN);
    w.Push(w.LT(u"<0>を\n<1>で売却しました", plane->GetName() + u"\t" + w.YEN(plane->GetPurchasePrice())));
    // The fleet list still has other pages to show, while other windows are about the aircraft
    // just sold.
    if (w.type_ != SubForm::TYPE_PLANE_LIST) w.Close();
}

}  // namespace

void BuyPlane(AirplaneData& model) {
    AppData::GetInstance().SubMoney(model.GetPrice(), AppData::REPORT_SHOP);
    // The stock stops at 0.
    if (IsBalloon(model)) S::SetTakeVeltoballoon(std::max(S::TakeVeltoballoon() - 1, 0));
    ui::flights::SendFor(model);
}

void Purchase(SubForm& w, const Ref<Airplane>& plane) {
    if (plane->sold_) return;
    if (const data::TourData* tour = TourFlownBy(plane))
        return Refuse(w, w.LT(u"<0>が終わるまで\n売却出来ません", tour->name_));
    // The aircraft is captured by value, which keeps its record alive until the answer comes.
    w.Ask(w.LT(u"<0>を売却します", plane->GetName()), SubForm::kNo, [&w, plane] { Sell(w, plane); });
}

void Rename(SubForm& w, const Ref<Airplane>& plane) {
    constexpr int32_t kLetters = 10;
    // An aircraft may have come with a name that is longer than the limit. The player must be able to keep
    // that.
    const int32_t letters = std::max(kLetters, panel::MainPanel::GetStringLength(plane->GetName()));
    New<panel::MainPanel>(w.LT(u"飛行機の名前変更"), plane->GetName(), letters)
        ->Show(w.canvas_(), [plane](const String& name) {
            // A null name changes nothing.
            if (!name.IsNull() && name != plane->GetName()) plane->name_ = name;
        });
}

}  // namespace tarnwick::form::dealings
