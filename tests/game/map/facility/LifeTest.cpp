// Facilities are built, turned, moved, saved and demolished on the first map.
#include "framework/map/data/ModelCore.h"
#include "game/data/items/ItemData.h"
#include "game/data/items/PartsData.h"
#include "game/game/Parts.h"
#include "game/game/Store.h"
#include "game/map/building/services/Labo.h"
#include "game/map/building/terminal/CheckInCounter.h"
#include "game/ui/Fukidashi.h"
#include "tests/game/map/facility/FacilityFixture.h"

namespace tarnwick::map {
namespace {

// The facilities whose staff want to present their goods.
struct Openings : Listener {
    // Each call is kept, even for the same facility, so a list of exactly one also shows that it
    // was told only once.
    void TellGoodsReady(const Ref<Building>& facility) override { ready.push_back(facility); }

    std::vector<Ref<Building>> ready;
};

class FacilityLifeTest : public FacilityFixture {
protected:
    // All that follows from what stands near each facility.
    static std::vector<int32_t> Standing() {
        // The numbers follow the order of GetBuildings, so two lists can be compared only while
        // the same facilities stand in the same order.
        std::vector<int32_t> numbers;
        for (const Ref<Building>& facility : airport().GetBuildings()) {
            if (!facility->Check(ChipModel::FLAG_VISIT | ChipModel::FLAG_MOOD_EFFECT)) continue;
            numbers.push_back(facility->GetMood());
            if (!facility->affinityBonus_.IsNull())
                numbers.insert(numbers.end(), facility->affinityBonus_.begin(),
                               facility->affinityBonus_.end());
        }
        return numbers;
    }
    // Works everything out from the beginning and expects no change: what was updated step by step
    // must agree with a full calculation.
    static void ExpectSettled() {
        const std::vector<int32_t> before = Standing();
        airport().UpdateAroundCombination();
        airport().UpdateMood();
        airport().UpdateAffinity();
        EXPECT_EQ(Standing(), before);
    }

    Openings openings_;
};

TEST_F(FacilityLifeTest, EveryModelIsBuiltTurnedMovedAndDemolishedAndItsNeighboursFollow) {
    const auto vendor = Place(ChipModel::ID_VENDOR, 31, 35);
    Place(ChipModel::ID_CAFE, 31, 37);
    const std::vector<int32_t> alone = Standing();
    const int32_t mood = vendor->GetMood(), doors = airport().GetDoorsNum();
    // Counts the models that changed the vendor's mood or gave it a bonus other than zero. Without
    // the check at the end, a test in which no neighbour had any effect would pass too.
    int32_t noticed = 0;

    for (const ChipModel& model : ChipModel::data()) {
        if (!model.Check(ChipModel::FLAG_BUILDING) || !model.IsBuildEnable()) continue;
        SCOPED_TRACE(model.name_.ToUtf8());
        const int32_t side = std::max(model.sizeWidth_, model.sizeHeight_);
        // The terminal's walls would push anything else out of the hall.
        const bool isInHall = model.Check(ChipModel::FLAG_INDOOR) || model.id_ == ChipModel::ID_BOARDING_EXIT;
        // An indoor facility with a side of 1 goes to 32, 35, next to the vendor at 31, 35; with a
        // side of 2 it goes to 33, 36, so larger ones do not run into the vendor.
        const Location site = Location(isInHall ? 31 : 37, 34) + Location(side, side);
        const auto facility = airport().Build(model.id_, site.Xi, site.Yi, model.frame_).Building();
        if (facility->IsConstructing()) {
            // A facility under construction must not affect its neighbours yet; its effect comes
            // with CompleteWorking.
            EXPECT_EQ(vendor->GetMood(), mood);
            facility->CompleteWorking();
        }
        const int32_t ownDoors = airport().GetDoorsNum() - doors;
        noticed += vendor->GetMood() != mood || std::ranges::any_of(vendor->affinityBonus_, std::identity());
        if (isInHall && model.Check(ChipModel::FLAG_GARDEN) && model.mood_ >= 2 && !model.moodLowHeight_) {
            EXPECT_GT(vendor->GetMood(), mood);
        }

        for (int32_t dir = 0; dir < Dir::END; dir++) {
            const int32_t frame = facility->Core()->GetRotationFrame(dir);
            // Directions without a frame of their own are skipped, as are facilities that cannot
            // be turned.
            if (frame == -1 || !facility->Core()->CheckRotate()) continue;
            airport().Replace(facility->xi_, facility->yi_, facility->xi_, facility->yi_, frame);
            facility->ReplaceEnd();
            EXPECT_EQ(facility->GetRotation(), dir);
        }
        // Far from the vendor the effect must vanish, except for models that reach the whole map.
        // The doors move along, so their number stays the same.
        airport().Replace(facility->xi_, facility->yi_, 43, 25, -1);
        facility->ReplaceEnd();
        EXPECT_EQ(airport().GetDoorsNum(), doors + ownDoors);
        if (!model.moodAllRange_) {
            EXPECT_EQ(vendor->GetMood(), mood);
        }

        airport().Destruct(facility->Mapchip());
        EXPECT_TRUE(facility->IsDisposed());
        // Stops at the first difference, because every later model is measured against the same
        // starting state.
        ASSERT_EQ(Standing(), alone);
    }
    EXPECT_GT(noticed, 10);
    ExpectSettled();
}

TEST_F(FacilityLifeTest, AFinishedShopPresentsItsGoodsAndADemolishedOneGivesBackWhatItHeld) {
    const auto cafe = airport().Build(ChipModel::ID_CAFE, 34, 37, 0).Building();
    EXPECT_TRUE(cafe->RoadCheck());
    while (cafe->IsConstructing())
        cafe->Update();
    EXPECT_TRUE(cafe->Model().buildFinished_);
    // Takes the list and leaves it empty, so that an opening told later could not be mistaken for
    // this one.
    EXPECT_THAT(std::exchange(openings_.ready, {}), ElementsAre(cafe));

    GoodsData& coffee = *cafe->GetBuildSetting();
    // The goods are made to count their stock, so that the one on offer can be seen coming back as
    // stock + 1.
    coffee.flag_ |= GoodsData::FLAG_STOCK;
    const auto part = cafe->parts_ = New<game::Parts>(*data::PartsData::data().begin(), 2);
    const auto barista = cafe->humans_.emplace_back(Customer());
    barista->home_ = cafe;
    const int32_t stock = coffee.stock_;
    airport().Destruct(cafe->Mapchip());
    EXPECT_EQ(coffee.stock_, stock + 1);
    EXPECT_EQ(game::Store::GetInstance().GetStock(*part), 1);
    EXPECT_TRUE(barista->IsDisposed());
}

TEST_F(FacilityLifeTest, AShopThatGetsRoomForMoreGoodsKeepsThoseItHas) {
    const auto open = InHall(ChipModel::ID_CAFE),
               unfinished = airport().Build(ChipModel::ID_CAFE, 30, 37, 0).Building();
    const Ints& all = open->Model().goods_;
    // The last two goods of the model, in reverse, so that keeping them cannot be confused with
    // filling the slots from the front of its list.
    const std::array goods{all[all.Length() - 1], all[all.Length() - 2]};
    for (const auto& cafe : {open, unfinished})
        cafe->SetGoods(goods);

    // The item adds a third slot. The open cafe receives it when it is replaced, the unfinished
    // one when its work completes, and in both the new slot stays null behind the two goods.
    data::ItemData::Get(data::ItemData::ID_DISH_SLOT_UP).buyNum_ = 1;
    airport().Replace(open->xi_, open->yi_, open->xi_, open->yi_, open->Core()->GetRotationFrame(Dir::RIGHT));
    unfinished->CompleteWorking();
    for (const auto& cafe : {open, unfinished})
        EXPECT_THAT(cafe->goods_.Span(),
                    ElementsAre(&GoodsData::Get(goods[0]), &GoodsData::Get(goods[1]), nullptr));
}

TEST_F(FacilityLifeTest, AFacilityThatIsTurnedKeepsItsVisitorsAndItsWork) {
    const auto cafe = InHall(ChipModel::ID_CAFE), desk = Place(ChipModel::ID_CHECKIN_COUNTER, 30, 37),
               labo = Place(ChipModel::ID_LABO, 41, 35);
    cafe->AddVisitorRecord(*Customer(), 500, 8);
    desk->GetExtension<building::CheckInCounter>()->baggageList_ = {{Customer(), 1, 2}};
    labo->GetExtension<building::Labo>()->researchType_ = building::LaboTypes::Item;
    for (const auto& facility : {cafe, desk, labo}) {
        const auto before = Record(*facility);
        // Both frames are read before the first turn, so the second is the original one and the
        // facility ends as it began. Otherwise the records could differ by the frame alone.
        for (const int32_t frame : {facility->Core()->GetRotationFrame(Dir::RIGHT), facility->Frame()})
            airport().Replace(facility->xi_, facility->yi_, facility->xi_, facility->yi_, frame);
        EXPECT_EQ(Record(*facility), before) << facility->Model().name_.ToUtf8();
    }
}

TEST_F(FacilityLifeTest, WhatIsFinishedAtOnceOpensLikeAnyOtherUnlessItIsPartOfABatch) {
    EXPECT_EQ(InHall(ChipModel::ID_CAFE)->showBuildEnd_, -1);
    EXPECT_FALSE(ChipModel::Get(ChipModel::ID_CAFE).buildFinished_);

    // The last argument finishes the work at once, but still as an ordinary opening, unlike the
    // cafe from InHall.
    const auto cafe = airport().Build(ChipModel::ID_CAFE, 30, 37, 0, true).Building();
    EXPECT_EQ(cafe->showBuildEnd_, 0);
    EXPECT_TRUE(cafe->Model().buildFinished_);
    // Nothing has emptied the list before, so this also shows that the first cafe was never
    // presented.
    EXPECT_THAT(std::exchange(openings_.ready, {}), ElementsAre(cafe));
}

TEST_F(FacilityLifeTest, ASpotNeedsTheApronOrATaxiwayThatBranchesOffToIt) {
    const auto spot = Place(ChipModel::ID_SPOT, 41, 31);
    // The constructor marks every event as executed, so this one must be armed again before the
    // failed check can set it off.
    Await(data::EventData::ID_FIRST_SPOT_NOWAY);
    airport().BuildAtOnce(ChipModel::ID_TAXIWAY, 41, 29, 2);
    EXPECT_FALSE(spot->RoadCheck());
    EXPECT_EQ(spot->GetFukidashiId(), ui::Fukidashi::MICHIGANAI);
    EXPECT_TRUE(app().CheckAlreadyEvent(data::EventData::ID_FIRST_SPOT_NOWAY));

    // Same cell, other frame: only the shape of the taxiway changes, and that alone connects the
    // spot and removes its balloon.
    airport().BuildAtOnce(ChipModel::ID_TAXIWAY, 41, 29, 11);
    EXPECT_TRUE(spot->RoadCheck());
    EXPECT_EQ(spot->GetFukidashiId(), -1);
    EXPECT_TRUE(Place(ChipModel::ID_SPOT, 36, 30)->RoadCheck());

    // In the corner of the hall, between two walls and two others.
    const auto vendor = Place(ChipModel::ID_VENDOR, 26, 33);
    EXPECT_TRUE(vendor->RoadCheck());
    Place(ChipModel::ID_VENDOR, 27, 33);
    Place(ChipModel::ID_VENDOR, 26, 34);
    // The two new vendors take the last open sides, so a facility that could be reached a moment
    // ago no longer can.
    EXPECT_FALSE(vendor->RoadCheck());
}

TEST_F(FacilityLifeTest, NamesHaveANumberUnlessThePlayerGaveOneOrItIsAGarden) {
    const auto vendor = Place(ChipModel::ID_VENDOR, 21, kLawn), planter = Place(kPlanter, 23, kLawn);
    vendor->number_ = 2;
    vendor->Model().namingFormat_ = u"";
    EXPECT_EQ(vendor->GetModelName(), vendor->Model().name_ + u" #2");
    // The number goes in place of <0>, so 2 gives "2号". With the empty format above, it is
    // appended to the model's name instead.
    vendor->Model().namingFormat_ = u"<0>号";
    EXPECT_EQ(vendor->GetName(), u"2号");
    EXPECT_EQ(planter->GetName(), u"");
    EXPECT_EQ(planter->GetModelName(), planter->Model().name_);
    planter->name_ = u"Rosa";
    // A name given by the player replaces both results, and without a number; joining them checks
    // the two at once.
    EXPECT_EQ(planter->GetName() + planter->GetModelName(), u"RosaRosa");
}

TEST_F(FacilityLifeTest, AGuestRoomComesBackFromASaveWithItsPeopleAndThings) {
    // The cafe's model is turned into a guest room, so that one facility can hold people, a part,
    // items and visitors together.
    ChipModel::Get(ChipModel::ID_CAFE).type_ = ChipModel::TYPE_GUEST_ROOM;
    const auto room = InHall(ChipModel::ID_CAFE);
    const data::ItemData& seed = data::ItemData::Get(data::ItemData::ID_SEED_QUALITY);
    room->humans_ = {Customer(), Customer()};
    room->reserver_ = Customer();
    room->parts_ = New<game::Parts>(*data::PartsData::data().begin(), 3);
    room->SetItemUseNum(seed, 1200);
    room->AddTip(seed);
    room->AddVisitorRecord(*room->reserver_, 450, 31);
    room->number_ = 3, room->bestProfit_ = 7, room->lastMonthProfit_ = -5;
    // Taken before the load, since the airport then holds other objects; the check that loaded is
    // not room makes sure that the comparison is a real one.
    const auto record = Record(*room);

    SaveAndLoad();
    const auto loaded = airport().GetBuildingFromLocation(34, 37);
    ASSERT_NE(loaded, room);
    EXPECT_EQ(Record(*loaded), record);
    // 1200 is capped at 999. As the records are equal, the cap already applies to what is written,
    // not first to what is read.
    EXPECT_EQ(loaded->GetItemUseNum(seed), 999);
    EXPECT_EQ(loaded->humans_.size(), 2u);
    const auto guest = loaded->reserver_;
    // Set by hand so that there is a link for the demolition to undo.
    guest->reservedRoom_ = loaded;
    airport().Destruct(loaded->Mapchip());
    EXPECT_EQ(guest->reservedRoom_, nullptr);
}

TEST_F(FacilityLifeTest, OldSavesHaveABookOfVisitorsForAnAtmAndNoneForANapRoom) {
    // Writes a record with the visit flag as it was then, flips the flag and reads the bytes as an
    // old version. The reader has to judge by the version whether a book of visitors follows:
    // going by the present flag, it would look for the wrong layout, and 77 would be lost or bytes
    // left over.
    const auto readAs = [](int32_t modelId, bool visitedThen, int32_t version) {
        ChipModel& model = ChipModel::Get(modelId);
        const auto setVisited = [&](bool visited) {
            model.flag_ =
                visited ? model.flag_ | ChipModel::FLAG_VISIT : model.flag_ & ~ChipModel::FLAG_VISIT;
        };
        setVisited(visitedThen);
        const auto old = InHall(modelId);
        old->bestProfit_ = 77;
        const auto record = Record(*old);
        setVisited(!visitedThen);
        S::SetSavedataVersion(version);
        const auto loaded = New<Building>();
        loaded->Init(&airport(), 0, 0);
        Read(*loaded, record);
        return loaded->bestProfit_;
    };
    EXPECT_EQ(readAs(ChipModel::ID_ATM, true, 16), 77);
    EXPECT_EQ(readAs(ChipModel::ID_NAP_ROOM, false, 19), 77);
}

}  // namespace
}  // namespace tarnwick::map
