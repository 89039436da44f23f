// The saved games, over the title: a page for each of the two airports, with its automatic save above the one
// made by hand. From here a game is begun, deleted, or chosen for the title to load.
#pragma once

#include <array>
#include <optional>

#include "game/form/PagedForm.h"
#include "game/savedata/SaveInfo.h"

namespace tarnwick {

namespace velto::framework::ui {
struct WindowInfo;
}

namespace form {

class SaveForm : public PagedForm {
public:
    static const TypeInfo& Type();
    const TypeInfo* GetType() const override { return &Type(); }

    static constexpr int32_t PAGE_MAX = 2;
    static constexpr int32_t kAutoRow = 0, kManualRow = 1;
    static constexpr int32_t kContinue = 1;  // its result when SaveSlot is to be loaded

    SaveForm() : PagedForm(FormStyles::Dialog, kManualRow) {}

    static constexpr int32_t GetSaveSlot(int32_t page, int32_t row) {
        return row == kAutoRow ? page + PAGE_MAX : page;
    }
    int32_t SaveSlot() const { return GetSaveSlot(page_, select_); }
    void SetSaveSlot(int32_t slot);

    static void DrawSaveIcon(Graphics& g, int32_t x, int32_t y, int32_t slot);

    bool Init() override;
    bool Update() override;
    void Draw(Graphics& g) override;

protected:
    using MyFormBase::OnUpdateSoftLabel;
    void OnUpdateSoftLabel(int32_t& left, int32_t& right) override;

private:
    using WindowInfo = velto::framework::ui::WindowInfo;

    const std::optional<savedata::SaveInfo>& InfoOf(int32_t row) const {
        return saveInfo_.at(GetSaveSlot(page_, row));
    }
    void OnMenuClosed(int32_t choice);
    void AskThen(const std::function<void()>& play);
    void NewGame();

    void DrawRow(Graphics& g, const WindowInfo& window, int32_t row, int32_t y) const;
    void DrawLabel(Graphics& g, const WindowInfo& window, int32_t row, int32_t top, int32_t y,
                   const String& text, int32_t least) const;

    std::array<std::optional<savedata::SaveInfo>, 2 * PAGE_MAX> saveInfo_;  // empty where there is no game

    // What the player had typed when he backed out of a new game. It is there again when he tries once more.
    String newGameCity_, newGameName_, newGameCode_;
    int32_t newGameColor_ = 0;
};

}  // namespace form
}  // namespace tarnwick
