// The real game on its real content, without a window, on the first morning of a new airport. The title stays
// on the screen and nobody runs the clock, so only what the test does happens.
//
//     TEST_F(GameFixture, ACafeCostsUpkeep) {
//         Place(ChipModel::ID_CAFE, 30, 35);
//         SaveAndLoad();
//         EXPECT_GT(app().GetTotalUpkeep(), 0);
//     }
#pragma once

#include "base/teskel/io/RecordStore.h"
#include "framework/util/VfUtil.h"
#include "game/S.h"
#include "game/data/facilities/ChipModel.h"
#include "game/data/story/EventData.h"
#include "game/form/SubForm.h"
#include "game/form/TitleForm.h"
#include "game/main/Main.h"
#include "game/map/Building.h"
#include "game/map/GameMap.h"
#include "game/savedata/SaveManager.h"
#include "game/trial/Controls.h"
#include "game/ui/AppData.h"
#include "host/Errors.h"
#include "tests/ApplicationFixture.h"

namespace tarnwick {

class GameFixture : public ApplicationFixture<main::Main> {
protected:
    static constexpr int32_t kSlot = 0, kAutoSlot = 2;

    GameFixture() {
        Boot();
        NewGame();
    }
    // An error that the game has survived fails the test, unless that has added it to `errors_`.
    ~GameFixture() override { EXPECT_EQ(host::Errors::Count(), errors_); }

    // Ends the game if it runs, and starts it anew up to the title.
    void Boot() {
        Start();
        Until(IsOnTop<form::TitleForm>);
    }
    // Every one takes the same course.
    static void NewGame(int32_t slot = kSlot, const String& airport = u"Tarnwick", const String& code = u"") {
        velto::framework::util::VfUtil::SetRandomSeed(1);
        ui::AppData::NewGame(slot, {String(u"Tarn"), airport, code, 0});
        velto::framework::util::VfUtil::SetRandomSeed(1);
    }

    static ui::AppData& app() { return ui::AppData::GetInstance(); }
    static map::GameMap& airport() { return app().map_(); }
    static savedata::SaveManager& saves() { return savedata::SaveManager::GetInstance(); }

    // Events are marked as run, but tell and give nothing.
    static void SilenceEvents() {
        for (data::EventData& event : data::EventData::data())
            event.execsScript_ = nullptr;
    }
    // Only the clock: no rule hears of it.
    static void SetTime(int32_t year, int32_t month, int32_t hour, int32_t minute = 0) {
        S::SetGametime(ui::AppData::GetGameTime(year, month, hour, minute));
    }
    // A finished facility, whatever was there. As part of a batch it opens without a word.
    static Ref<map::Building> Place(int32_t modelId, int32_t xi, int32_t yi) {
        const map::GameMap::Batch batch(airport());
        airport().Build(modelId, xi, yi, true);
        return airport().GetBuildingFromLocation(xi, yi);
    }

    void Keys(std::initializer_list<const char*> keys) {
        for (const char* key : keys)
            Play(std::string("key ") + key);
    }
    // A click on a touch area of the last paint, which must be there and in reach.
    void Tap(int32_t id, std::optional<int32_t> value = std::nullopt) {
        const auto control = trial::FindControl(id, value);
        ASSERT_TRUE(control) << "no control " << id << " with the value " << value.value_or(-1);
        Play(control->TapLine());
    }
    static bool Shows(const form::SubForm::Id& type) { return form::SubForm::Is(forms().GetTopForm(), type); }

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
};

}  // namespace tarnwick
