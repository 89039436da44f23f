// Windows that are nothing but a few commands.
#include "game/S.h"
#include "framework/component/WorldComponent.h"
#include "framework/form/FormManager.h"
#include "framework/world/Camera.h"
#include "game/component/MenuComponent.h"
#include "game/form/MenuForm.h"
#include "game/form/windows/WindowKind.h"
#include "game/game/Human.h"

namespace tarnwick::form {

using Menu = component::MenuComponent;

namespace {

void DrawMenu(const SubForm& w, Graphics& g) {
    w.GetComponent<Menu>()->Draw(g);
}

}  // namespace

// Opened over a customer's window: the player can follow human_, or have him searched.
namespace command_menu {
namespace {

void Prepare(SubForm& w) {
    w.SetFormStyle(SubForm::FormStyles::Popup);
    Menu::AddTo(w, Menu::Styles::Command, {Menu::ID_FOLLOW})
        ->AddMenu(Menu::ID_ARREST, AppData::Check(savedata::SaveData::FLAG_THIEF));
}

void Update(SubForm& w) {
    const auto decided = w.GetComponent<Menu>()->DecidedItem;
    if (!decided) {
        if (Soft::MODORU) w.Close();
        return;
    }
    w.formMan_->RemoveAllDialogs();
    if (decided->Id == Menu::ID_FOLLOW) {
        if (w.human_) w.apdat_->world_->Camera().SetFollowTarget(w.human_, 1, 6, 0);
        return;
    }
    S::SetTouchguideArrest(0);
    const auto search = New<SubForm>(SubForm::TYPE_THIEF_INFO);
    search->human_ = w.human_;
    w.Push(search);
}

}  // namespace

extern constexpr WindowKind kWindow{.prepare = Prepare, .update = Update, .draw = DrawMenu};

}  // namespace command_menu

// The entries of the MenuForm, which acts on them itself.
namespace save_menu {
extern constexpr WindowKind kWindow{.prepare = [](SubForm& w) { MenuForm::AddSaveMenu(w); },
                                    .draw = DrawMenu};
}

}  // namespace tarnwick::form
