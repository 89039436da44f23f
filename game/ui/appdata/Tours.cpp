// The tours that are under way.
#include "base/teskel/graph/Graph.h"
#include "game/data/flights/TourData.h"
#include "game/data/story/QuestData.h"
#include "game/game/flights/Airplane.h"
#include "game/game/tours/Tourism.h"
#include "game/ui/AppData.h"

namespace tarnwick::ui {

using data::QuestData;
using game::Tourism;
using velto::teskel::graph::Graph;

namespace {

// The strip slides in when its tour begins, and out during the last ten steps.
int32_t HeightOf(const Tourism& tour) {
    constexpr int32_t kFull = Tourism::STRIP_HEIGHT;
    if (tour.state_ == Tourism::STATE_START) return Graph::Easing(0, kFull, 30, tour.frame_, 0);
    if (tour.state_ == Tourism::STATE_END) return Graph::Easing(kFull, 0, 10, tour.frame_ - 30, 0);
    return kFull;
}

}  // namespace

Ref<Tourism> AppData::MakeTour(const Ref<game::Airplane>& plane) {
    const Ref<Tourism> tour = New<Tourism>();
    tour->charas_ = plane->crews_;
    tour->plane_ = plane;
    tour->city_ = plane->city_;
    tour->Init();
    tours_.push_back(tour);
    return tour;
}

void AppData::UpdateTour() {
    // A tour may run a script, which may change the list. So the loop goes over a copy.
    for (const Ref<Tourism>& tour : List<Tourism>(tours_)) {
        if (!tour->dispose_) tour->Update();
        if (tour->dispose_) std::erase(tours_, tour);
    }
}

int32_t AppData::GetTourViewHeight() const {
    int32_t height = 0;
    for (const Ref<Tourism>& tour : tours_)
        height = std::max(height, HeightOf(*tour));
    return height;
}

QuestData* AppData::GetTourPlane(const Ref<game::Airplane>& plane) {
    return QuestData::data().FirstWhere([&](const QuestData& quest) {
        return quest.type_ == QuestData::Types::Tour && quest.state_ == QuestData::STATE_CHALLENGE &&
               quest.Tour().airplane_ == plane;
    });
}

}  // namespace tarnwick::ui
