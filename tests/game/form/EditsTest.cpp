// Whatever the player does to the first map, in any order: only what the verdict says happens, and what the
// map works out from it is what a load would.
#include <random>
#include <sstream>

#include "base/java/io/ByteArrayOutputStream.h"
#include "framework/map/data/ModelCore.h"
#include "game/data/facilities/ChipArea.h"
#include "game/form/play/build/Works.h"
#include "game/map/EntryPointInfo.h"
#include "tests/game/GameFixture.h"

namespace tarnwick::form::build {
namespace {

using M = ChipModel;

// Makes random edits through the same judging and carrying out for every kind of building, and
// compares the result with what was announced. The generator has its default seed and is new for
// each test, so a run starts from the same numbers as the last one.
class Edits : public GameFixture {
protected:
    Edits() {
        SilenceEvents();
        for (M& model : M::data()) {
            // Models without a build category cannot be chosen by a player and stay out of the
            // draw.
            if (model.buildCategory_ == -1) continue;
            model.ChangeState(M::STATE_FINDED);
            models_.push_back(&model);
        }
        RunWay::Area().ChangeState(data::ChipArea::STATE_FINDED);
    }

    // Draws from 0 to count - 1. The count must be above zero, as it is the divisor.
    int32_t Below(int32_t count) { return static_cast<int32_t>(chance_() % static_cast<uint32_t>(count)); }
    Location AnyCell() {
        // Two cells beyond the lot on each side, so that edits across the border and off the land
        // are judged too.
        const Rect land = Grown(airport().Lot().Range(), 2);
        const int32_t x = land.X + Below(land.Width);
        return {x, land.Y + Below(land.Height)};
    }
    M& AnyModel() { return *models_.at(Below(static_cast<int32_t>(models_.size()))); }
    static int32_t Turned(const M& model, int32_t dir) {
        // A model without a frame for this direction keeps its own frame, so whatever direction is
        // drawn can be used.
        const int32_t frame = model.Core()->GetRotationFrame(dir);
        return frame == -1 ? model.frame_ : frame;
    }

    // What the player might miss: walls, fences and street lamps that come and go with his buildings.
    static std::vector<Ref<Building>> Facilities() {
        std::vector<Ref<Building>> facilities;
        for (const Ref<Building>& facility : airport().GetBuildings())
            if (Real(facility->Model()).IsBuildEnable()) facilities.push_back(facility);
        return facilities;
    }

    // True when it was done. The places are few, so each is tried where it may fit.
    bool Try(const Placing& placing) {
        const Verdict verdict = Judge(placing);
        // A refusal must come with an explanation for the player, and an allowed placing with
        // none.
        EXPECT_EQ(verdict.IsAllowed(), Explain(verdict.refusal, placing.model).IsNull()) << Of(placing);
        if (!verdict.IsAllowed()) return false;
        // Taken before the work is carried out. The references keep demolished buildings readable,
        // so that they can still be asked whether they are disposed.
        const auto before = Facilities();
        MapChip& chip = CarryOut(placing, verdict);
        ExpectLosses(before, verdict, placing.moved, Of(placing));
        // Two of three draws finish the building at once; the third leaves it under construction,
        // so later edits meet both kinds.
        if (chip.Building() && Below(3) > 0) chip.Building()->CompleteWorking();
        return true;
    }
    // FormAt settles which form of the model belongs on this cell, so the model placed may differ
    // from the one passed in. Without a building to move, it is a new one.
    bool TryAt(M& model, int32_t frame, const Location& cell, Building* moved = nullptr) {
        return Try({*FormAt(&model, cell), frame, cell, moved});
    }
    // Checks both directions: what the verdict names must be gone, and what it does not name must
    // still stand. The building being moved is left out, since its old place is given up on
    // purpose.
    void ExpectLosses(const std::vector<Ref<Building>>& before, const Verdict& verdict, const Building* moved,
                      const std::string& doing) {
        // Adds up over the whole test, which later asks for enough losses to have checked
        // anything.
        lost_ += verdict.lost.size();
        for (const Ref<Building>& facility : before) {
            if (facility.Get() == moved) continue;
            const bool isSaid = std::ranges::count(verdict.lost, facility) > 0;
            EXPECT_EQ(facility->IsDisposed(), isSaid) << doing << " and " << facility->ToString().ToUtf8();
        }
    }
    static std::string Of(const Placing& placing) {
        std::ostringstream text;
        text << placing.model.name_.ToUtf8() << " " << placing.frame << " at " << placing.at.Xi << ","
             << placing.at.Yi << (placing.moved ? " moved from " + placing.moved->ToString().ToUtf8() : "");
        return text.str();
    }

    void Place() {
        M& model = AnyModel();
        const int32_t frame = Turned(model, Below(Dir::END));
        // Tries up to 60 cells with the same model and frame and stops at the first that is
        // allowed. If none is, the edit simply does nothing.
        for (int32_t tries = 0; tries < 60 && !TryAt(model, frame, AnyCell()); tries++) {
        }
    }
    void LayFloor() {
        const Location from = AnyCell();
        // The second corner lies 0 to 5 cells further on either axis, so the floor can be a single
        // cell or a large patch that runs over buildings.
        const Filling floor{M::Get(M::ID_FLOOR), 0, from, from + Location(Below(6), Below(6))};
        const Verdict verdict = Judge(floor);
        if (!verdict.IsAllowed()) return;
        const auto before = Facilities();
        CarryOut(floor, verdict);
        ExpectLosses(before, verdict, nullptr, "floor from " + from.ToString().ToUtf8());
    }
    void MoveOne() {
        // There has to be at least one facility, because the draw cannot be made from an empty
        // list.
        const auto facilities = Facilities();
        const Ref<Building>& facility = facilities.at(Below(static_cast<int32_t>(facilities.size())));
        // Asks at the building's right bottom cell whether it may be moved at all, before any
        // place is tried for it.
        if (WhyNotMove(*ChipAt(facility->RightBottom())) != Refusal::None) return;
        M& model = Real(facility->Model());
        const int32_t frame = Turned(model, Below(Dir::END));
        for (int32_t tries = 0; tries < 60 && !TryAt(model, frame, AnyCell(), facility.Get()); tries++) {
        }
    }
    void DemolishOne() {
        MapChip* chip = ChipAt(AnyCell());
        // The cell may lie outside the map and have no chip. Runways are left to ChangeRunways,
        // which removes them as a whole.
        if (chip && WhyNotDemolish(*chip) == Refusal::None &&
            !airport().GetRunway(Location(chip->Xi(), chip->Yi())))
            map::Demolish(*chip);
    }
    void ChangeRunways() {
        auto& runways = airport().runways_;
        // Removes one of the first two only if there are at least two, so the last runway is never
        // taken. Otherwise it looks for room to build another.
        if (runways.size() > 1) return airport().Destruct(*runways.at(Below(2)));
        for (int32_t tries = 0; tries < 60; tries++) {
            const RunwayPlan plan{Below(RunWay::kPatterns), AnyCell()};
            if (!Judge(plan).IsAllowed()) continue;
            airport().BuildRunway(plan.pattern, plan.end);
            return;
        }
    }
    void Edit() {
        // Of twenty draws, nine place a building, four lay floor, three move, three demolish and
        // one changes the runways: 45, 20, 15, 15 and 5 percent.
        const int32_t kind = Below(20);
        if (kind < 9) return Place();
        if (kind < 13) return LayFloor();
        if (kind < 16) return MoveOne();
        kind < 19 ? DemolishOne() : ChangeRunways();
    }
    // Walls follow each edit by themselves, so updating them once more changes nothing.
    static void ExpectWallsInPlace() {
        // Compares the packed map byte for byte, so a wall that the edit left out or left behind
        // shows up as a difference.
        const Bytes before = Pack();
        airport().UpdateWalls();
        EXPECT_TRUE(std::ranges::equal(Pack(), before));
    }
    static Bytes Pack() {
        java::io::ByteArrayOutputStream stream;
        airport().Serialize(stream);
        return stream.ToByteArray();
    }

    std::mt19937 chance_;
    size_t lost_ = 0;

private:
    std::vector<M*> models_;
};

TEST_F(Edits, NothingGoesThatTheVerdictDidNotName) {
    // Stops at the first failure, as later edits would only build on a map that is already wrong.
    for (int32_t edit = 0; edit < 400 && !HasFailure(); edit++) {
        Edit();
        ExpectWallsInPlace();
    }
    // Guards against a test that passes by doing nothing: the map must still be well filled, and
    // more than ten buildings must have been lost on the way.
    EXPECT_GT(Facilities().size(), 40u);
    EXPECT_GT(lost_, 10u);
}

// All that the map works out from its chips and buildings, a line for each of them.
std::vector<std::string> Derived(const GameMap& map) {
    std::vector<std::string> lines;
    // Writes any number of parts into one line, so that a mismatch shows the whole chip or
    // building instead of a bare value.
    const auto add = [&lines](const auto&... parts) {
        std::ostringstream line;
        (line << ... << parts);
        lines.push_back(line.str());
    };
    for (const map::VfMapChip* chip : map.Mapchips()) {
        std::ostringstream ways;
        for (const auto& way : chip->Neighbor())
            ways << way.OK() << " " << way.Cost << " " << way.ProhibitCost << " " << way.PermitCost << "|";
        add(chip->ToString().ToUtf8(), " frame ", chip->Frame(), " height ", chip->GetFloorHeight(),
            " walls ", chip->borderLeft_, chip->borderRight_, " depth ", chip->Depth.Left, " ",
            chip->Depth.Right, " light ", int32_t{chip->SurfaceColor()}, " ", chip->GetPointColor(),
            " owned ", map.CheckLot(chip->Xi(), chip->Yi()), " lane ",
            map.planeCorrectMap_[chip->Yi()][chip->Xi()], " ways ", ways.str());
    }
    for (const Ref<Building>& facility : map.GetBuildings()) {
        std::ostringstream bonuses;
        // The bonuses may be null, which gives the same text as an empty list.
        if (!facility->affinityBonus_.IsNull())
            for (const int32_t bonus : facility->affinityBonus_)
                bonuses << " " << bonus;
        add(facility->ToString().ToUtf8(), " mood ", facility->GetMood(), " affinity", bonuses.str());
    }
    for (const Ref<RunWay>& runway : map.runways_)
        add("runway ", runway->GetId(), " mood ", runway->GetMood());
    for (const auto& routes : map.entryPoints_)
        for (const auto& route : routes)
            add("route ", route->enter_.ToString().ToUtf8(), " ", route->exit_.ToString().ToUtf8(), " gates ",
                route->gates_.size());
    for (const Location& gate : map.entranceGatePoints_)
        add("gate ", gate.ToString().ToUtf8());
    for (size_t id = 0; id < map.combinations_.size(); id++)
        add("combination ", id, " ", map.combinations_[id]);
    add("mood ", map.envMood_, " view ", map.ViewRange().ToString().ToUtf8());
    return lines;
}

// Eight rounds of 25 edits, each going on from the map just loaded, so an error that only shows
// after a load and further edits is caught as well.
TEST_F(Edits, TheMapAsPlayedIsTheMapAsLoaded) {
    for (int32_t round = 0; round < 8 && !HasFailure(); round++) {
        for (int32_t edit = 0; edit < 25; edit++)
            Edit();
        // Plain text, so it outlasts the load that follows. The airport is asked for again
        // afterwards.
        const auto played = Derived(airport());
        SaveAndLoad();
        const auto loaded = Derived(airport());
        // Ends the test here if a line is missing, because the loop below reads both lists by the
        // same index.
        ASSERT_EQ(played.size(), loaded.size());
        for (size_t i = 0; i < played.size(); i++)
            EXPECT_EQ(played[i], loaded[i]) << "round " << round;
    }
}

}  // namespace
}  // namespace tarnwick::form::build
