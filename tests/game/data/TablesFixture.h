// The game's own tables, with saves that have no airport. This is enough for all rules that only calculate.
#pragma once

#include <gmock/gmock.h>

#include "base/teskel/io/AssetReader.h"
#include "base/teskel/io/RecordStore.h"
#include "framework/data/DataManager.h"
#include "game/S.h"
#include "game/data/Records.h"
#include "game/resource/Resource.h"
#include "game/savedata/SlotManager.h"
#include "host/Clock.h"
#include "host/files/Files.h"
#include "tests/TemporaryFolder.h"

namespace tarnwick::data {

class TablesFixture : public testing::Test {
protected:
    using DataManager = velto::framework::data::DataManager;
    using RecordStore = velto::teskel::io::RecordStore;

    TablesFixture() {
        host::Files::SetDataFolder(folder_);
        RecordStore::Setup();
        RecordStore::SetResourceFiles(nullptr);
        host::Clock::StartFrameTime();  // records note when they were found
        resource::Resource::OpenContent();
        RegisterRecords();
        DataManager::Init();
        Load();
        saves_.NewSystem();
    }
    ~TablesFixture() override {
        DataManager::Init({});
        RecordStore::SetResourceFiles(nullptr);
        velto::teskel::io::AssetReader::SetSecurity(nullptr, false);
    }

    static void Load() {
        DataManager::LoadAllData(RecordStore::ReadRecord(1, resource::Resource::RSRES_XLS));
    }

    const TemporaryFolder folder_;
    savedata::SlotManager saves_;
};

}  // namespace tarnwick::data
