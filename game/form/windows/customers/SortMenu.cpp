// A small menu beside the invitation to a fair (sort_), which sorts the customers there by city or by fans.
// Choosing the same order again reverses it.
#include <algorithm>

#include "base/teskel/surface/TouchEvent.h"
#include "framework/form/FormManager.h"
#include "game/component/MenuComponent.h"
#include "game/data/people/Character.h"
#include "game/form/windows/customers/Roster.h"

namespace tarnwick::form::sort_menu {
namespace {

using Menu = component::MenuComponent;
using velto::framework::form::FormManager;
using velto::teskel::surface::TouchEvent;
using velto::teskel::surface::TouchOption;

struct State {
    bool isLastCityFirst = false, areFewestFansFirst = false;
};

Ints ByFans(bool fewestFirst) {
    const Ints rows = roster::MakeFairCustomerList(false);
    std::ranges::stable_sort(
        rows, {}, [&](int32_t id) { return data::Character::Get(id).repeater_ * (fewestFirst ? 1 : -1); });
    return rows;
}

Ints ByCity(bool lastFirst) {
    const Ints rows = roster::MakeFairCustomerList(true);
    if (!lastFirst) return rows;
    // Reversing the whole list puts each heading behind its group. So each group is then reversed once more.
    std::ranges::reverse(rows);
    for (int32_t* group = rows.begin(); group != rows.end();) {
        int32_t* const next = std::find_if(group, rows.end(), roster::IsHeading) + 1;
        std::reverse(std::exchange(group, next), next);
    }
    return rows;
}

void Prepare(SubForm& w) {
    w.SetFormStyle(SubForm::FormStyles::Popup);
    Menu::AddTo(w, Menu::Styles::Command, {Menu::ID_SORT_CITY, Menu::ID_SORT_FANS});
}

void Update(SubForm& w, State& state) {
    const auto menu = w.GetComponent<Menu>();
    if (menu->DecidedItem) {
        const bool byFans = menu->DecidedItem->Id == Menu::ID_SORT_FANS;
        bool& isTurned = byFans ? state.areFewestFansFirst : state.isLastCityFirst;
        isTurned = !isTurned;
        w.sort_->list1_ = byFans ? ByFans(isTurned) : ByCity(isTurned);
        w.sort_->select_ = byFans ? 0 : 1;
        w.sort_->scrollValue_ = 0;
        menu->CancelDecide();
    }
    if (Soft::MODORU) w.Close();
}

void Draw(const SubForm& w, Graphics& g) {
    // A touch area lasts until the next paint, so the menu may already be closed when it is touched.
    const auto dismiss = [](const TouchEvent& touch) {
        const auto menu = As<SubForm>(FormManager::Top());
        if (touch.type == TouchEvent::TYPE_CLICK && SubForm::Is(menu, SubForm::TYPE_SORT_MENU)) menu->Close();
    };
    GameView::AddTouch(GameView::ID_DLGSEL,
                       TouchOption::Create(TouchOption::FLAG_MIN_PRIORITY)->OnTouchEvent(dismiss));
    w.GetComponent<Menu>()->Draw(g);
}

}  // namespace

extern constexpr WindowKind kWindow{.prepare = Prepare, .update = WithState<Update>, .draw = Draw};

}  // namespace tarnwick::form::sort_menu
