/*
 * Lets the player continue, start over or delete one saved game, and closes with the choice as its
 * result, leaving it to the SaveForm beneath to act on it. Update takes the decided item from the
 * menu component, and the two choices that lose data pass through Confirm first.
 */
#include "game/form/MenuForm.h"

#include "game/component/MenuComponent.h"
#include "game/ui/Soft.h"

namespace tarnwick::form {

using Menu = component::MenuComponent;
using ui::Soft;

const TypeInfo& MenuForm::Type() {
    static const TypeInfo type = TypeInfo::Class<MenuForm>(u"form.MenuForm", &VfFormBase::Type());
    return type;
}

const MenuForm::Settings* MenuForm::GetSetting() const {
    static const Settings settings = Settings().Type(TYPE_SAVE_MENU, Soft::NONE, Soft::MODORU);
    return &settings;
}

Ref<Menu> MenuForm::AddSaveMenu(MyFormBase& form) {
    return Menu::AddTo(form, Menu::Styles::Sub, {Menu::ID_CONTINUE, Menu::ID_NEWGAME, Menu::ID_DELETE});
}

bool MenuForm::Init() {
    MyFormBase::Init();
    menu_ = AddSaveMenu(*this);
    return true;
}

void MenuForm::SetMenuPosition(const velto::teskel::type::PointF& position) {
    menuPosition_ = position;
    if (menu_) menu_->SetPosition(position);
}

bool MenuForm::Update() {
    UpdateComponents();
    // Taking the item out of the component leaves null behind, so one decision is acted on once,
    // even if the player answers no.
    const auto decided = std::exchange(menu_->DecidedItem, nullptr);
    if (!decided) {
        if (Soft::MODORU) Pop();
    } else if (decided->Id == Menu::ID_CONTINUE) {
        Pop(kContinue);
    } else if (decided->Id == Menu::ID_NEWGAME) {
        Confirm(u"このスロットのデータが\nすべて上書きされます", kStartOver);
    } else {
        Confirm(u"今のセーブデータは\n消えてしまいます", kDelete);
    }
    return true;
}

void MenuForm::Confirm(const String& warning, int32_t result) {
    // "No" is preselected. Any answer but yes leaves this menu open.
    Ask(warning, kNo, [this, result] { Pop(result); });
}

void MenuForm::Draw(Graphics& g) {
    // The form beneath supplies the position while it draws; until then the menu stays hidden.
    if (!menuPosition_.IsEmpty()) menu_->Draw(g);
}

}  // namespace tarnwick::form
