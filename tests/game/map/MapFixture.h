// The first map of a new game, and ways to look at it.
#pragma once

#include <gmock/gmock.h>

#include "base/java/io/ByteArrayInputStream.h"
#include "base/java/io/ByteArrayOutputStream.h"
#include "base/teskel/util/stream/StreamUtil.h"
#include "tests/game/RulesFixture.h"

namespace tarnwick::map {

using data::ChipModel;
using testing::ElementsAre;

class MapFixture : public RulesFixture {
protected:
    static constexpr int32_t kFenceRow = 40;
    static constexpr int32_t kFlowerBox = 111;  // for the open air

    // As the play screen does it.
    static Ref<Building> Place(int32_t modelId, int32_t xi, int32_t yi) {
        const GameMap::Batch batch(airport());
        if (airport().ModelAt(xi, yi) == ChipModel::ID_WALL) airport().Destruct(airport().GetMapchip(xi, yi));
        return RulesFixture::Place(modelId, xi, yi);
    }
    static void Remove(int32_t xi, int32_t yi) { airport().Destruct(airport().GetMapchip(xi, yi)); }

    // The frames of one model, row by row; -1 where it isn't.
    static std::vector<int32_t> FramesOf(int32_t modelId, const Rect& area) {
        std::vector<int32_t> frames;
        for (const auto [x, y] : CellsOf(area))
            frames.push_back(airport().ModelAt(x, y) == modelId ? airport().GetMapchip(x, y).Frame() : -1);
        return frames;
    }
    // Whether the group gets there without a step that is barred or meant for others.
    static bool Leads(ChipModel::RouteGroups group, const Location& from, const Location& to) {
        using velto::framework::map::route::RouteGroup;
        airport().Route()->Update(from.Xi, from.Yi, RouteGroup::Only(static_cast<int32_t>(group)));
        return airport().Route()->Get(to.Xi, to.Yi).IsFix();
    }
    static bool CanWalk(const Location& from, const Location& to) {
        return Leads(ChipModel::RouteGroups::Human, from, to);
    }

    static Bytes Pack(const GameMap& of) {
        java::io::ByteArrayOutputStream stream;
        of.Serialize(stream);
        return stream.ToByteArray();
    }
    // A second map beside the game's.
    template <class Map = GameMap>
    static Ref<Map> Unpack(const Bytes& record) {
        S::SetSavedataVersion(savedata::SlotManager::kVersion);
        const auto copy = New<Map>();
        copy->SetWorld(airport().World());
        java::io::ByteArrayInputStream stream(record);
        StreamUtil::LoadScope load;
        copy->Deserialize(stream);
        load.Finish();
        return copy;
    }

    // Each cell as a line: what stands there, and all that follows from it.
    static std::vector<std::string> Survey(const GameMap& of) {
        std::vector<std::string> lines;
        for (const VfMapChip* chip : of.Mapchips()) {
            const bool isGrass = chip->ModelId() == ChipModel::ID_GRASS;  // which grows as it likes
            std::string& line = lines.emplace_back(chip->ToString().ToUtf8());
            line += " frame " + std::to_string(isGrass ? 0 : chip->Frame()) + " lane " +
                    std::to_string(of.planeCorrectMap_[chip->Yi()][chip->Xi()]) + " light " +
                    std::to_string(chip->GetSurfaceColor(0)) + (chip->borderLeft_ ? " L" : " ") +
                    (chip->borderRight_ ? "R" : "") + " steps";
            for (const auto& step : chip->Neighbor())
                line += " " + std::to_string(step.Cost);
        }
        return lines;
    }
    static void ExpectSame(const std::vector<std::string>& a, const std::vector<std::string>& b) {
        const auto [inA, inB] = std::ranges::mismatch(a, b);
        if (inA != a.end()) ADD_FAILURE() << *inA << "\n" << *inB;
    }
    // What the edits have updated cell by cell must be the same as what a load works out anew.
    static void ExpectAsIfLoaded() { ExpectSame(Survey(airport()), Survey(*Unpack(Pack(airport())))); }
};

}  // namespace tarnwick::map
