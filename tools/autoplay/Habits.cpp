#include <stdexcept>

#include "base/teskel/ui/app/IApplication.h"
#include "framework/form/FormManager.h"
#include "game/form/GameFormBase.h"
#include "game/form/SaveForm.h"
#include "game/form/SubForm.h"
#include "tools/autoplay/Player.h"

namespace tarnwick::autoplay {

using form::GameFormBase;
using form::SaveForm;
using savedata::SaveInfo;
using velto::framework::form::FormManager;
using velto::teskel::form::FormBase;

namespace {

// Escape isn't used, because where the player can't go back, it asks whether to quit.
constexpr char kBack[] = "Backspace";

std::optional<int32_t> LatestSlot() {
    std::optional<SaveInfo> latest;
    for (int32_t slot = 0; slot < 2 * SaveForm::PAGE_MAX; slot++)
        if (const auto info = SaveInfo::Find(slot); info && (!latest || info->date_ > latest->date_))
            latest = info;
    return latest ? std::optional(latest->id_) : std::nullopt;
}

// Whether the window stays open and asks a question.
bool Asks(const Ref<FormBase>& window) {
    const auto top = As<form::SubForm>(FormManager::Top());
    return top && top != window && top->type_ == form::SubForm::TYPE_DIALOG && window->IsAlive();
}

void Require(bool holds, const char* otherwise) {
    if (!holds) throw std::runtime_error(otherwise);
}

void ChooseSlot(Session& game, int32_t slot) {
    constexpr int32_t kTitleFrames = 70;
    game.Frames(kTitleFrames);
    game.Press("Return");
    const auto slots = As<SaveForm>(FormManager::Top());
    Require(!!slots, "The title doesn't lead to the saved games");
    if (slots->SaveSlot() % SaveForm::PAGE_MAX != slot % SaveForm::PAGE_MAX) game.Press("Right");
    if (slots->SaveSlot() != slot) game.Press("Up");
    game.Press("Return");
}

}  // namespace

bool IsPlaying() {
    const auto screen = As<GameFormBase>(FormManager::Top());
    return screen && screen->IsMainState();
}

// Tries the back key first, because the select key would buy things. But some windows know only the select
// key, and one wants its cursor moved before that.
void GoBack(Session& game) {
    // In a text field the usual key deletes a letter, and an empty name is never accepted.
    if (velto::teskel::ui::IApplication::GetCurrentApp()->IsOpenGUI()) return game.Press("Escape");
    const auto top = FormManager::Top();
    game.Press(kBack);
    if (Asks(top)) {  // whether he means it
        game.Press("Left");
        game.Press("Return");
    }
    for (const char* key : {"Return", "Right"}) {
        if (FormManager::Top() != top || As<GameFormBase>(top)) return;
        game.Press(key);
    }
}

void Enter(Session& game) {
    constexpr int32_t kLongestLoad = 3000;
    const std::optional<int32_t> saved = LatestSlot();
    ChooseSlot(game, saved.value_or(0));
    if (!saved) {
        game.Press("Up");
        game.Press("Return");
    }
    game.Press("Return");
    const auto hasBegun = [] { return !!As<GameFormBase>(FormManager::GetInstance().GetDownForm()); };
    Require(game.Until(hasBegun, kLongestLoad), "The game doesn't begin");
}

std::unique_ptr<Player> MakeIdle() {
    class Idle : public Player {
        void Move(Session& game) override { IsPlaying() ? game.Frames() : GoBack(game); }
    };
    return std::make_unique<Idle>();
}

}  // namespace tarnwick::autoplay
