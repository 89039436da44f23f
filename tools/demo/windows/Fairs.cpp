/*
 * Puts game data in place for the fair, TV news and landing windows, then opens them. The openers
 * write to shared tables or AppData, or fill in the SubForm that Open returns. FairScenes pairs
 * names with these openers, and scenes that share an opener differ in their keys or number.
 */
#include "framework/component/WorldComponent.h"
#include "game/data/story/EventData.h"
#include "game/data/story/FairData.h"
#include "game/data/story/GameEventData.h"
#include "game/data/story/QuestData.h"
#include "game/game/Human.h"
#include "game/game/events/Fair.h"
#include "tools/demo/windows/Scene.h"

namespace tarnwick::demo::windows {
namespace {

using namespace data;

void OpenChoice() {
    FindAllCustomers();
    // Both advice events lose their script before the window opens, so neither has one to run by
    // then.
    for (const int32_t advice : {EventData::ID_FAIR_CUSTOMER_SELECT_F, EventData::ID_FAIR_CUSTOMER_SELECT})
        EventData::Get(advice).execsScript_ = nullptr;
    FairData::Get(0).count_ = 12;
    Open(SubForm::TYPE_FAIR_FACILITY).quest_ = &QuestData::Get(QuestData::ID_FAIR);
}

void OpenFairResult() {
    const auto fair = AppData::GetInstance().fair_ = New<game::Fair>();
    fair->fairId_ = 0;
    // Row 2 is skipped, and just the first entry of each chosen row joins the fair.
    for (const int32_t row : {0, 1, 3})  // the last of them doesn't like it
        fair->customers_.push_back(FairData::Get(0).charaAffinity_[row][0]);
    fair->visitors_ = 148;
    fair->profit_ = 12'345'678;
    Open(SubForm::TYPE_FAIR_RESULT);
}

void OpenNews() {
    GameEventData& event = GameEventData::Get(GameEventData::ID_GOURMAND_CITY);
    // This writes the city into the table's own event, which the window then points to.
    event.cityId_ = 1;
    Open(SubForm::TYPE_TV_NEWS).gameEvent_ = &event;
}

void OpenLanding() {
    SubForm& window = Open(SubForm::TYPE_LANDING_DIALOG);
    // There is no break, so the last plane found wins. Without a plane, human_ stays as Open left
    // it.
    for (const auto& agent : AppData::GetInstance().world_->GetObjects<game::Human>())
        if (agent->type_ == game::Human::TYPE_PLANE) window.human_ = agent;
}

}  // namespace

Scenes FairScenes() {
    return {
        {"fair-choice", OpenChoice},
        {"fair-choice-facilities", OpenChoice, "Down Right"},
        {"fair-invitation", OpenChoice, "Return Return Down Down Return Down"},
        {"fair-invitation-sorted", OpenChoice, "Return LeftShift +10 Down Return"},
        {"fair-plan", OpenChoice, "Return Return Down Return Right Return"},
        {"fair-result-counting", OpenFairResult},
        {"fair-result", OpenFairResult, "Return Return"},
        {"tv-headline", OpenNews, "", 10},
        {"tv-greeting", OpenNews, "+60 Return", 5},
        {"tv-comment", OpenNews, "+150 Return", 150},
        {"landing", OpenLanding},
        {"landing-permitted", OpenLanding, "+10 Return", 5},
    };
}

}  // namespace tarnwick::demo::windows
