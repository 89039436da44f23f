// The game's save manager. The framework says when a game begins, is saved or loaded; this class knows what
// an airport consists of. It holds nothing itself: all of that lies in ui::AppData and the records.
//
//     SaveManager.cpp   the hooks, and the repairs after a load
//     Blocks.cpp        the blocks of the record that no content table owns
//     NewGame.cpp       the first morning
#pragma once

#include "game/savedata/SlotManager.h"

namespace tarnwick::savedata {

class SaveManager : public SlotManager {
public:
    static const TypeInfo& Type();
    const TypeInfo* GetType() const override { return &Type(); }

    static SaveManager& GetInstance();  // throws before the start

    // What the player has chosen for a new game: three texts and a number.
    enum Choice { kCityName, kAirportName, kAirlineCode, kOwner, kChoices };

    // Somebody may still ask for a place on the map, though the player can't choose it any more. That choice
    // isn't saved.
    static void ForgetQuestionsForPlaces();

protected:
    void OnLoadSystem() override;
    void OnSaveSystem() override;

    void OnLeaveGame() override;
    void OnInitGame() override;
    void OnNewGame(const Arguments& choices) override;
    void OnLoadGame() override;

    void OnPrePack() override;
    Bytes OnPack(int32_t binId) override;
    void OnPostPack(const Array<Bytes>& blocks) override;
    void OnPostSaveGame() override;

    String Describe(const velto::teskel::util::Property& slots) const override;

private:
    void BeginSession() const;

    static Bytes WriteBlock(int32_t binId);  // empty for a slot that nothing uses
    static void ReadBlocks();
};

}  // namespace tarnwick::savedata
