// After any edits, a map must be the same as one that is set up anew. Whatever is done to its record, reading
// it must not crash.
#include <random>
#include <sstream>

#include "base/teskel/util/pack/JarInflater.h"
#include "framework/map/Door.h"
#include "tests/framework/map/MapFixture.h"

namespace tarnwick::velto::framework::map {
namespace {

// All that is worked out, a line for each chip and each model.
std::vector<std::string> Describe(const VfMap& map) {
    std::vector<std::string> lines;
    for (const VfMapChip* chip : map.Mapchips()) {
        std::ostringstream line;
        line << chip->ToString().ToUtf8() << " height " << chip->GetFloorHeight() << " walls "
             << chip->borderLeft_ << chip->borderRight_ << " depth " << chip->Depth.Left << " "
             << chip->Depth.Right;
        for (const auto& way : chip->Neighbor()) {
            // Only the first group is written; -1 stands for a way whose group list is null and so
            // has no element 0 to read.
            line << " | " << way.OK() << " " << way.Cost << " " << way.ProhibitCost << " " << way.PermitCost
                 << " " << (way.Groups.IsNull() ? -1 : way.Groups[0]);
        }
        lines.push_back(line.str());
    }
    // One string for each model, empty if it has no buildings. Buildings are joined in list order,
    // so the same buildings in another order count as a difference too.
    for (const auto& list : map.ModelTable()) {
        lines.emplace_back();
        for (const auto& building : list)
            lines.back() += building->ToString().ToUtf8();
    }
    return lines;
}

bool Same(const Bytes& a, const Bytes& b) {
    return std::ranges::equal(a, b);
}

class SoundnessTest : public MapFixture {
protected:
    // Gives 0 to count - 1, so count must be above zero.
    int32_t Below(int32_t count) { return static_cast<int32_t>(chance_() % static_cast<uint32_t>(count)); }
    VfMapChip& AnyChip() {
        // x is drawn in a statement of its own because C++ leaves the order of two arguments open,
        // and a seed has to lead to the same chip with every compiler.
        const int32_t x = Below(map_->Width());
        return Chip(x, Below(map_->Height()));
    }
    int32_t AnyFrame() {
        constexpr int32_t kFrames[] = {0, 1, 10, 20, 31, 10000, 10001, 10010};
        return kFrames[Below(std::size(kFrames))];
    }

    // The handler spans the whole body, so an edit may stop halfway and the map is still compared
    // afterwards. Only the error for a place beyond the map is accepted; other exceptions go on to
    // the test.
    void Edit() try {
        VfMapChip &from = AnyChip(), &to = AnyChip();
        // Five kinds of twelve build, and 0 to 2 pass true as the last argument. Model and frame
        // are drawn for every kind, even where they go unused.
        const int32_t kind = Below(12), model = Below(kModels), frame = AnyFrame();
        if (kind < 5) map_->Build(model, to.Xi(), to.Yi(), frame, kind < 3);
        // All these fences stand in column 2, so they often meet above or below each other and
        // have to join.
        if (kind == 5) map_->BuildAtOnce(kFence, 2, to.Yi());
        if (kind == 6 && from.Core())
            map_->Replace(from.Xi(), from.Yi(), to.Xi(), to.Yi(), Below(2) ? frame : -1);
        if (kind == 7) map_->ReplaceAll(from.Xi(), from.Yi(), to.Xi(), to.Yi());
        if ((kind == 8 || kind == 9) && from.Core()) map_->Destruct(from);
        if (kind == 10) map_->OnUpdate();
        // The temporary Ref holds the building until the call returns, even if the map lets go of
        // it meanwhile.
        if (kind == 11 && from.Building()) Ref(from.Building())->CancelWorking();
    } catch (const IndexOutOfRangeException& error) {
        ASSERT_TRUE(error.Message().Contains(u"beyond the map")) << error.what();
    }

    // A small map with something of everything that a record can hold.
    void Furnish() {
        map_ = folder_.MakeMap(4, 3);
        // A building is placed by its last cell: the 3 x 2 shop at (2, 1) covers (0, 0) to (2, 1),
        // and the 2 x 1 counter at (3, 2) covers (2, 2) and (3, 2).
        const auto shop = Raise(kShop, 2, 1, 0, false);
        shop->name_ = u"店";
        shop->SetParameter(u"open", 3);
        shop->Objects()[0]->AddTask(data::ChipObject::Task::SetAlpha(0, 9));
        map_->AddDoor(shop, {0, 0}, {10, 5}, 4, u"slide");
        map_->GetUpdateBuildings().push_back(Raise(kCounter, 3, 2, 1));
        map_->BuildAtOnce(kFence, 0, 2);
        map_->Lot().SetItem(1, 1, true);
        map_->OnUpdate();
    }

    // Changes each byte in a few ways, and cuts the record at every length.
    static void Damage(const Bytes& sound, size_t stride, const std::function<void(const Bytes&)>& load) {
        for (int32_t at = 0; at < sound.Length(); at += static_cast<int32_t>(stride)) {
            // Flips the lowest bit, the highest bit or all eight: 0x05 becomes 0x04, 0x85 or 0xFA.
            for (const int32_t flipped : {0x01, 0x80, 0xFF}) {
                // Needs a copy of its own, or the changes would pile up in the sound record.
                const Bytes changed = sound.Clone();
                changed[at] = static_cast<uint8_t>(changed[at] ^ flipped);
                try {
                    load(changed);
                } catch (const Exception&) {
                }
            }
            // A changed byte may still give a valid record, but a shortened one has to throw. The
            // first cut, at 0, leaves nothing at all.
            EXPECT_THROW(load(Bytes::Of(std::span<const uint8_t>(sound.Span(0, at)))), Exception) << at;
        }
    }

    std::mt19937 chance_;
};

TEST_F(SoundnessTest, WhatWasRecomputedPieceByPieceEqualsAFreshSetUp) {
    for (uint32_t seed = 0; seed < 6; seed++) {
        chance_.seed(seed);
        map_ = folder_.MakeMap(7, 6);
        map_->ground = seed % 2 == 0 ? kGrass : -1;
        for (int32_t step = 0; step < 120; step++) {
            // One step in four brackets 1 to 4 edits between BeginUpdate and EndUpdate. In the
            // others batch is 0, and max makes that a single edit without a bracket.
            const int32_t batch = Below(4) == 0 ? 1 + Below(4) : 0;
            if (batch > 0) map_->BeginUpdate();
            for (int32_t i = 0; i < std::max(batch, 1); i++)
                Edit();
            if (batch > 0) map_->EndUpdate();

            // Taken after EndUpdate, when the work put off by a batch must be done.
            const Bytes saved = map_->Save();
            const auto fresh = TestMap::Restore(saved);
            const auto have = Describe(*map_), want = Describe(*fresh);
            for (size_t i = 0; i < want.size(); i++)
                ASSERT_EQ(have[i], want[i]) << "seed " << seed << ", step " << step;
            // Restore starts with the default ground, so the answer of the hook has to be carried
            // over before a change is reported.
            fresh->ground = map_->ground;
            fresh->ReportChange(fresh->Bounds());  // nothing is left to join either
            ASSERT_TRUE(Same(fresh->Save(), saved)) << "seed " << seed << ", step " << step;
        }
    }
}

TEST_F(SoundnessTest, ASavedMapGoesOnAsTheMapItselfDoes) {
    Furnish();
    // Counted before the copy exists and again after its block, so a restored map that keeps any
    // of its objects alive is noticed.
    const int64_t living = Object::Living();
    {
        const auto copy = TestMap::Restore(map_->Save());
        EXPECT_TRUE(copy->WarningSetup());
        EXPECT_EQ(copy->GetDoor(0)->build_, copy->GetBuildingFromLocation(0, 0));
        // Compares addresses: the shop must stand on the chip of the copy, not on that of the
        // first map.
        EXPECT_EQ(&copy->GetBuildingFromLocation(0, 0)->Mapchip(), &copy->GetMapchip(2, 1));
        for (int32_t frame = 0; frame < 12; frame++) {
            ASSERT_TRUE(Same(copy->Save(), map_->Save())) << frame;
            copy->OnUpdate();
            map_->OnUpdate();
        }
    }
    EXPECT_EQ(Object::Living(), living);

    // Later content may have fewer objects.
    const Bytes saved = map_->Save();
    // The save still lists two objects for the shop while its model now has one, so the second
    // must come back with frame -1.
    Model(kShop).Structure()->Frames[0].Objects.pop_back();
    EXPECT_EQ(TestMap::Restore(saved)->GetBuilding(0)->Objects()[1]->InitialFrame(), -1);
}

TEST_F(SoundnessTest, ADamagedSaveIsAnErrorOrAMap) {
    Furnish();
    // A record that loads is also used, since bad values may only show in an update, a save, a
    // lookup or a removal.
    Damage(map_->Save(), 1, [](const Bytes& saved) {
        const auto map = TestMap::Restore(saved);
        map->OnUpdate();
        map->Save();
        map->GetCell(10, 10, true);
        map->Destruct(map->GetMapchip(0, 0));
    });
}

TEST_F(SoundnessTest, ADamagedArchiveIsAnErrorOrAMap) {
    Grid<data::MapWriter::Stack> cells(3, 4, {{kFence, 0}, {kGrass, 0}});
    // Rows come first: this is x 2, y 1, where the shop just fits into the corner.
    cells[1][2] = {{kShop, 0}};
    cells[3][1] = {{kCounter, 1}};
    folder_.MakeMap(cells);
    map_ = nullptr;
    for (const auto& [entry, stride] :
         {std::pair<std::string, size_t>("test.mab", 1), {"merge.sys", 1}, {"chip.sys", 37}}) {
        const Bytes sound = data::MapFolder::OpenArchive(TestFolder::kName).GetData(String::FromUtf8(entry));
        Damage(sound, stride, [&, &name = entry](const Bytes& bytes) {
            data::MapFolder& folder = data::MapFolder::Of(TestFolder::kName);
            // Emptied so that the load has to go to the damaged file and not to the table in
            // memory.
            if (name == "merge.sys") folder.MergeSets.clear();
            if (name == "chip.sys") folder.Structures.clear();
            folder_.Write(name, bytes);
            New<TestMap>()->Load(TestFolder::kName, u"test.mab");
        });
        // Puts the sound bytes back, so that just one entry is damaged at a time.
        folder_.Write(entry, sound);
    }
}

}  // namespace
}  // namespace tarnwick::velto::framework::map
