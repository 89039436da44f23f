// A new game, and ways to set a facility up so that a rule can be worked out by hand. Records that a test
// changes are loaded anew for the next.
#pragma once

#include "game/data/items/GoodsData.h"
#include "game/data/people/Character.h"
#include "game/data/story/EventData.h"
#include "game/game/Human.h"
#include "tests/game/game/Stored.h"

namespace tarnwick::map {

using data::ChipModel;
using data::GoodsData;
using game::Human;
using testing::ElementsAre;
using Ints = Array<int32_t>;

// An airport of rules alone, or for what is drawn one with screens.
template <class Airport>
class FacilitiesAt : public Airport {
protected:
    using Airport::airport, Airport::app;

    static constexpr int32_t kLawn = 31;  // a row of grass, from x 20 to 43
    static constexpr int32_t kPlanter = 110;

    // The story would put its windows over the airport.
    FacilitiesAt() {
        S::SetSavedataVersion(savedata::SlotManager::kVersion);  // as after a load
        for (data::EventData& event : data::EventData::data())
            event.executed_ = true;
    }

    // Lets the event run once more, in silence.
    static void Await(int32_t eventId) {
        data::EventData& event = data::EventData::Get(eventId);
        event.executed_ = false;
        event.execsScript_ = event.termsScript_;
    }

    static constexpr Location kInHall{34, 37}, kOutside{41, 35};

    static Ref<Building> InHall(int32_t modelId) { return Airport::Place(modelId, kInHall.Xi, kInHall.Yi); }
    template <class Behaviour>
    static Ref<Behaviour> Open(const Location& cell = kInHall) {
        return Airport::Place(Behaviour().GetDefinition().ModelIds[0], cell.Xi, cell.Yi)
            ->template GetExtension<Behaviour>();
    }

    static data::Character& SomeCustomer(int32_t nth = 0) {
        for (data::Character& chara : data::Character::data()) {
            if (chara.type_ == data::Character::TYPE_CUSTOMER && nth-- == 0) return chara;
        }
        throw InvalidOperationException(u"too few customers");
    }
    static Ref<Human> Customer() {
        const auto human = New<Human>(RefTo(&airport()), Human::TYPE_CUSTOMER, SomeCustomer().id_);
        human->Position = airport().GetCellCenter(30, 36);
        return app().world_->Add(human);
    }

    // A planter that takes no mood itself, and gives the same in every season.
    static ChipModel& Garden(int32_t mood, int32_t range) {
        ChipModel& model = ChipModel::Get(kPlanter);
        model.flag_ &= ~ChipModel::FLAG_MOOD_EFFECT;
        model.mood_ = mood;
        model.moodRange_ = range;
        model.moodReduce_ = true;
        model.moodLowHeight_ = model.moodAllRange_ = false;
        std::ranges::fill(model.seasonBonus_, ChipModel::SEASONBONUS_NORMAL);
        return model;
    }

    static std::vector<uint8_t> Record(const auto& object) {
        return game::Stored::Written([&](auto& stream) { object.Serialize(stream); });
    }
    // All of the bytes must be used.
    static void Read(auto& object, const std::vector<uint8_t>& record) {
        game::Stored::Load(record, [&](auto& stream) { object.Deserialize(stream); });
    }
    static std::vector<uint8_t> BytesOf(std::initializer_list<int32_t> numbers) {
        return game::Stored().Ints(numbers).data();
    }
    static void Step(auto& object, int32_t frames) {
        for (int32_t i = 0; i < frames; i++)
            object.Update();
    }
};

using FacilityFixture = FacilitiesAt<RulesFixture>;

}  // namespace tarnwick::map
