// Items as subjects of the laboratory: what their research costs, and its course.
#include "base/Number.h"
#include "base/teskel/graph/Graph.h"
#include "framework/script/ScriptEngine.h"
#include "framework/util/VfUtil.h"
#include "game/Macro.h"
#include "game/R.h"
#include "game/S.h"
#include "game/data/Rules.h"
#include "game/data/items/ItemData.h"
#include "game/data/people/Character.h"
#include "game/formula/CustomFormula.h"
#include "game/ui/AppData.h"

namespace tarnwick::data {

using formula::CustomFormula;

namespace {

bool BringsAircraft(const ItemData& item) {
    return ArgumentOf(item.execsScript_, CustomFormula::AIRPLANE) != -1;
}

// A new model is delivered at once. While another aircraft is still to come, the last step waits.
bool MustWait(const ItemData& item) {
    return item.researchProgress_ + 1 >= item.GetResearchTime() && BringsAircraft(item) &&
           ui::AppData::IsPurchasePending();
}

}  // namespace

// The first subject that is found costs 20 points, and the last 1,100. Recipes cost less.
int32_t ItemData::GetResearchCost() const {
    if (researchCost_ != -1) return researchCost_;
    const auto last = static_cast<float>(std::ssize(researchItems2_) - 1);
    const float place =
        velto::teskel::graph::Graph::Easing(0.0f, 10.0f, last, static_cast<float>(researchFindNo_), 0.0f);
    int32_t cost = ToInt(30 * place + 20 + 8 * place * place);
    if (ArgumentOf(execsScript_, CustomFormula::GOODS) != -1) cost = cost * 70 / 100;
    return velto::framework::util::VfUtil::GetRoundValue(cost / 5 * 5);
}

void ItemData::StartResearch() {
    researchProgress_ = 0;
    ChangeState(STATE_RESEARCH);
    ui::AppData::PlaySe(R::Sound::RESEARCH);
    BeginLaboWork(LaboWork::Research, id_);
}

void ItemData::UpdateResearches() {
    for (ItemData* item : researchItems_)
        if (item->state_ == STATE_RESEARCH && !MustWait(*item) &&
            ++item->researchProgress_ >= item->GetResearchTime())
            return item->CompleteResearch();
}

void ItemData::CompleteResearch() {
    if (BringsAircraft(*this)) S::SetBuyPlaneLock(1);
    const int32_t delay = TellFinished(
        Character::ID_MOCHIPON, form::Macro::LT(u"『<co=60,100,200><0></co>』の研究が完了しました", name_));
    velto::framework::script::ScriptEngine::instance().Execute(execsScript_, nullptr, nullptr, 0, delay);
    EndLaboWork(LaboWork::Research, id_);
    researchCount_++;
    ChangeState(STATE_COMPLETE);
}

}  // namespace tarnwick::data
