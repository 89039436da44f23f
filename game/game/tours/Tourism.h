// The sightseeing of those whom one of the player's aircraft has flown to a city. A bus drives along a strip
// of the screen, past friendship points, treasures and the stories of the city.
//
//     Course.cpp    lays all of that out in advance
//     Tourism.cpp   the drive; Stories.cpp has what is told on it
//     Strip.cpp     its picture
//     Record.cpp    its record
#pragma once

#include <optional>

#include "base/teskel/type/FixedFloat.h"
#include "base/teskel/type/Point.h"
#include "game/game/GameRecord.h"

namespace tarnwick::ui {
class DataPack;
}
namespace tarnwick::velto::teskel::ui {
class Graphics;
}

namespace tarnwick::game {

class Tourism : public GameRecord {
    using Point = velto::teskel::type::Point;

public:
    static constexpr int32_t STATE_START = 0, STATE_MOVE = 1, STATE_END = 2, STATE_EVENT = 3;
    static constexpr int32_t START_EMPTY_DISTANCE = 80, GOAL_EMPTY_DISTANCE = 110;
    static constexpr int32_t STRIP_HEIGHT = 30;
    static constexpr int32_t GetTotalDistance() { return 1000; }

    // Something by the road.
    class TourEvent : public GameRecord {
    public:
        static constexpr int32_t TYPE_POINTS = 0, TYPE_ITEM = 1, TYPE_EVENT = 2, TYPE_GOAL_EVENT = 3;
        static constexpr int32_t STATE_UNFINDED = 0, STATE_OPEN = 1, STATE_CLOSE = 2;

        void ChangeState(int32_t state) { state_ = state, frame_ = 0; }
        void Describe(saved::Fields& fields) override;

        int32_t type_ = TYPE_POINTS;
        int32_t state_ = STATE_UNFINDED;
        int32_t pos_ = 0;
        int32_t value_ = 0;       // by type: the points, nothing, a CityEvent, an EventData
        Ref<ui::DataPack> data_;  // that it gives
        int32_t frame_ = 0;
        bool show_ = true;          // false: the bus doesn't stop for it
        int32_t satisfaction_ = 0;  // for a group that has asked for the tour
    };

    // Points on their flight to the counter.
    class Effect : public GameRecord {
    public:
        static constexpr int32_t TYPE_POINTS = 0;

        void Describe(saved::Fields& fields) override;

        int32_t type_ = TYPE_POINTS;
        int32_t chara_ = 0;
        Point begin_, pivot_, end_;  // only used by older saves; the strip works out the way by itself
        int32_t frame_ = 0;
        int32_t length_ = 0;  // in steps; then the points count
        velto::teskel::type::FixedFloat points_;
        int32_t pos_ = 0;
    };

    struct Gain {
        int32_t amount = 0;
        int32_t frame = 0;
    };

    void Init();  // once city_, charas_ and plane_ are set
    void Update();
    void Draw(velto::teskel::ui::Graphics& g, int32_t x, int32_t y, int32_t width, int32_t height) const;
    void ChangeState(int32_t state) { state_ = state, frame_ = 0; }
    void Focus() const;               // makes the strip show this tour
    data::TourData* GetTour() const;  // if this is the tour of the request under way

    // A place along the course: the points that lie there, or -1 for none, and how likely it gets more.
    struct Slot {
        int32_t amount = -1;
        int32_t weight = 100;
    };
    using EventMap = std::vector<Slot>;
    static int32_t GetChoiceEventMap(const EventMap& eventMap);  // -1 if no place can get any
    // Makes the places near `index` less likely, so that the next points don't lie too close to it.
    static void SetEventMapWait(EventMap& eventMap, int32_t index);

    void Describe(saved::Fields& fields) override;

    int32_t city_ = 0;
    std::vector<int32_t> charas_;
    Ref<Airplane> plane_;
    int32_t state_ = STATE_START;
    int32_t frame_ = 0;  // in that state
    float pos_ = 0;
    bool dispose_ = false;  // the tour is over

    std::vector<Ref<TourEvent>> events_;
    Ref<TourEvent> event_;        // for which the bus has stopped
    int32_t eventBusChara_ = -1;  // and who has got out
    std::vector<Ref<Effect>> effects_;
    int32_t points_ = 0;
    int32_t pointUp_ = 0;  // counts while the counter bounces
    std::vector<Ref<ui::DataPack>> pickItems_;

    int32_t tourSatisfaction_ = 0, tourSatisfactionMax_ = 0;  // of all members together
    int32_t tourSatisfactionUp_ = 0;                          // that they get in the end
    std::optional<Gain> tourSatisfactionEffect_;

private:
    void LandEffects();
    void Drive();
    void Finish();
    void Reach(const Ref<TourEvent>& event);
    void Play(TourEvent& event);
    void Pick(const ui::DataPack& pack);
};

}  // namespace tarnwick::game
