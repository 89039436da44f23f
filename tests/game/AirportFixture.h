// The first morning of a new airport, for tests of rules and of screens. The clock doesn't run by itself, so
// only what the test does happens.
#pragma once

#include "base/teskel/io/RecordStore.h"
#include "framework/util/VfUtil.h"
#include "game/S.h"
#include "game/data/facilities/ChipModel.h"
#include "game/data/story/EventData.h"
#include "game/map/Building.h"
#include "game/map/GameMap.h"
#include "game/savedata/SaveManager.h"
#include "game/savedata/TakeData.h"
#include "game/ui/AppData.h"
#include "host/Errors.h"
#include "tests/ApplicationFixture.h"
#include "tests/Machine.h"
#include "tests/game/Sitting.h"

namespace tarnwick {

template <class Application>
class AirportFixture : public ApplicationFixture<Application> {
    using Sitting = tarnwick::Sitting<typename ApplicationFixture<Application>::Run>;

protected:
    static constexpr int32_t kSlot = 0, kAutoSlot = 2;

    static void SetUpTestSuite() { Sitting::Continue(); }

    // An error that the game has survived fails the test, unless that has added it to `errors_`.
    ~AirportFixture() override {
        if (IsShared()) saves().CancelAutoSave();  // the folder is emptied now
        EXPECT_EQ(host::Errors::Count(), errors_);
        if (IsShared() && !this->HasFailure()) Sitting::HandOn(std::move(this->run_));
    }

    // Goes on with the application of the test before, as if nobody had played yet. False if there is none.
    bool TakeOver() {
        this->run_ = Sitting::TakeOver();
        if (!this->run_) return false;
        shared_ = this->run_;
        saves().NewSystem();
        app().take_ = New<savedata::TakeData>();
        return true;
    }
    // The application that runs now is for the next test as well.
    void Share() {
        if (Sitting::Remember()) shared_ = this->run_;
    }
    bool IsShared() const { return this->IsRunning() && this->run_ == shared_.lock(); }

    // Every new game takes the same course.
    static void NewGame(int32_t slot = kSlot, const String& airport = u"Tarnwick", const String& code = u"") {
        saves().CancelAutoSave();  // a wait for its worker would move the clock
        SetOutAnew();
        velto::framework::util::VfUtil::SetRandomSeed(1);
        ui::AppData::NewGame(slot, {String(u"Tarn"), airport, code, 0});
        velto::framework::util::VfUtil::SetRandomSeed(1);
    }

    static ui::AppData& app() { return ui::AppData::GetInstance(); }
    static map::GameMap& airport() { return app().map_(); }
    static savedata::SaveManager& saves() { return savedata::SaveManager::GetInstance(); }

    // Events are marked as run, but tell and give nothing, unless it is this one.
    static void SilenceEvents(const data::EventData* except = nullptr) {
        for (data::EventData& event : data::EventData::data())
            if (&event != except) event.execsScript_ = nullptr;
    }
    // Only sets the clock; no rule runs.
    static void SetTime(int32_t year, int32_t month, int32_t hour, int32_t minute = 0) {
        S::SetGametime(ui::AppData::GetGameTime(year, month, hour, minute));
    }
    // A finished facility, whatever was there. As part of a batch it opens without a word.
    static Ref<map::Building> Place(int32_t modelId, int32_t xi, int32_t yi) {
        const map::GameMap::Batch batch(airport());
        airport().BuildAtOnce(modelId, xi, yi);
        return airport().GetBuildingFromLocation(xi, yi);
    }

    // Afterwards the maps and all in them are other objects.
    static void SaveAndLoad() {
        ui::AppData::SaveGame();
        ui::AppData::LoadGame(saves().GetSaveSlot(false));
    }
    static Bytes StoredRecord(int32_t slot = kSlot) {
        return velto::teskel::io::RecordStore::ReadRecord(ui::AppData::RS_SYSTEM,
                                                          ui::AppData::RSSYS_SAVE1 + slot);
    }

    int64_t errors_ = host::Errors::Count();

private:
    std::weak_ptr<typename ApplicationFixture<Application>::Run> shared_;  // gone once the test has booted
};

}  // namespace tarnwick
