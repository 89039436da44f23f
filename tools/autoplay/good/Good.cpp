// Plays like somebody who knows the game and likes it. Every hour he goes through his chores, the most urgent
// first. In between he watches, and answers questions.
#include "framework/form/FormManager.h"
#include "tools/autoplay/good/Chores.h"

namespace tarnwick::autoplay {
namespace good {
namespace {

constexpr struct Chore {
    bool (&tend)(Hands&);
    int32_t most;  // times in an hour
} kChores[] = {{CatchThief, 2},   {RankUp, 1},        {BuildAirfield, 6}, {BuildCheckpoints, 4},
               {SignAirline, 1},  {PlanFlights, 4},   {Research, 2},      {BuildNovelty, 4},
               {Invest, 2},       {TakeChallenge, 1}, {HoldFair, 1},      {RenewFleet, 1},
               {PickTip, 3},      {Restock, 1},       {FitPart, 2},       {Shop, 3},
               {UseItem, 6},      {SpendMedals, 1},   {Plant, 2},         {BuildAnother, 2},
               {FollowFinger, 1}, {LookAround, 1}};

// He spends most nights over the chart, which is far quicker to paint than a crowded airport.
bool IsEveningOff() {
    constexpr int32_t kEvening = 18, kNightShifts = 5;  // he watches the airport on one evening in so many
    const auto now = HotelTime::Calender();
    const bool isLate = now.Hour() >= kEvening || now.Hour() < HotelTime::OPEN_HOUR;
    return isLate && now.DayNumber() % kNightShifts != 0 && AppData::Check(SaveData::FLAG_CHART);
}

class Good : public Player {
public:
    void Move(Session& game) override {
        Hands hands(game);
        try {
            if (!IsPlaying()) {
                Answer(game, hands);
            } else if (As<GameForm>(FormManager::Top())) {
                GoOn(hands);
            } else if (!IsEveningOff()) {
                hands.Press(kBack);
            }
        } catch (const Thwarted&) {
            // Whatever came between is dealt with first, and the chore looked at anew.
        }
        game.Frames();
    }

private:
    using FormManager = velto::framework::form::FormManager;

    void GoOn(Hands& hands) {
        const int32_t hour = HotelTime::Calender().Hour();
        if (chore_ == std::size(kChores)) {
            if (IsEveningOff()) return hands.Press(kLeftSoftKey);
            if (std::exchange(hour_, hour) == hour || hour < HotelTime::OPEN_HOUR) return;
            chore_ = times_ = 0;
        }
        while (chore_ < std::size(kChores)) {
            if (times_++ < kChores[chore_].most && kChores[chore_].tend(hands)) return;
            chore_++;
            times_ = 0;
        }
    }

    static void Answer(Session& game, Hands& hands) {
        const Ref<SubForm> window = TopWindow();
        if (!window) return GoBack(game);
        if (window->type_ == SubForm::TYPE_SPECIAL_SHOP) return Haggle(hands, *window);
        if (window->type_ == SubForm::TYPE_RANKING) return AttendAward(hands);
        if (window->type_ == SubForm::TYPE_LANDING_DIALOG ||
            window->type_ == SubForm::TYPE_AIRPLANE_COLOR_SELECT || window->type_ == SubForm::TYPE_TALK)
            return hands.Press(kSelect);
        GoBack(game);
    }

    // How far he has got with this hour's chores. If that were lost, he would only begin them anew.
    size_t chore_ = 0;
    int32_t times_ = 0, hour_ = -1;
};

}  // namespace
}  // namespace good

std::unique_ptr<Player> MakeGood() {
    return std::make_unique<good::Good>();
}

}  // namespace tarnwick::autoplay
