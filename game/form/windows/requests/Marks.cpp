/*
 * Draws the marks for requests and decides when a fair needs its own question: a caller asks
 * PlansFair first, and pushes the window from MakeFairChoice if it is true.
 */
#include "game/form/windows/requests/Marks.h"

#include "game/S.h"
#include "game/data/story/QuestData.h"

namespace tarnwick::form::requests {

using data::QuestData;

void DrawAttempted(Graphics& g, const QuestData& quest, int32_t x, int32_t y, int32_t width) {
    // One id is compared, so just one request can carry the band.
    if (S::ChallengeQuest() != quest.id_) return;
    g.FillRect(x, y, width, 8, Graphics::GetColorOfRGB(220, 0, 0, 200));
    const auto font = pushed::FontSize(g, 7);
    g.SetColor(Graphics::WHITE);
    g.DrawText(u"挑戦中", x, y + 0.5f, width, kAround);
}

void DrawFulfilled(Graphics& g, int32_t right, int32_t y) {
    const auto small = pushed::Scale(g, 0.67f);
    R::Game::Ok()->DrawAnchor(g, right, y, 0, kFromRight);
}

bool PlansFair(const QuestData& quest) {
    // Once its state has moved on, the fair opens like any other request.
    return quest.id_ == QuestData::ID_FAIR && quest.state_ == QuestData::STATE_FINDED;
}

Ref<SubForm> MakeFairChoice(QuestData& quest) {
    const auto choice = New<SubForm>(SubForm::TYPE_FAIR_FACILITY);
    choice->quest_ = &quest;
    return choice;
}

}  // namespace tarnwick::form::requests
