// What the tests of the map share.
#pragma once

#include <gmock/gmock.h>

#include "host/Log.h"
#include "tests/TemporaryFolder.h"
#include "tests/framework/map/TestMap.h"

namespace tarnwick::velto::framework::map {

class MapFixture : public testing::Test {
protected:
    using enum TestFolder::Id;

    // Many tests cause errors on purpose, so the log is quiet.
    MapFixture() {
        host::SetLogSink([](std::string_view) {});
    }

    static data::ModelCore& Model(int32_t id) { return TestFolder::Model(id); }
    Ref<TestBuilding> Raise(int32_t model, int32_t xi, int32_t yi, int32_t frame = 0, bool skip = true) {
        map_->Build(model, xi, yi, frame, skip);
        return map_->GetBuildingFromLocation(xi, yi);
    }
    VfMapChip& Chip(int32_t xi, int32_t yi) const { return map_->GetMapchip(xi, yi); }

    const TemporaryFolder assets_;
    const TestFolder folder_{assets_.Path()};
    Ref<TestMap> map_ = folder_.MakeMap(12, 12);
};

}  // namespace tarnwick::velto::framework::map
