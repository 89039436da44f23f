/*
 * Keeps the registered entries in one static list and builds each menu's items from their ids. An
 * entry must be registered before AddMenu names it, and a parent added before its children.
 * Whether an entry is visible is asked of a sample menu, which has no items and so answers for the
 * bare id. DecideMenu runs the entry's delegate and either opens a form or leaves the item in
 * DecidedItem. The selection outlives the menu in static fields: OnDispose writes them, and
 * AddMenu and RestoreSelection read them for the next menu.
 */
#include "framework/component/VfMenuComponent.h"

#include <algorithm>
#include <array>
#include <iterator>

#include "base/common/cfg/Config.h"
#include "base/teskel/form/FormBase.h"
#include "base/teskel/form/FormManagerBase.h"
#include "base/teskel/util/text/Language.h"
#include "framework/R/Framework/Component.h"
#include "framework/VeltoEngine.h"

namespace tarnwick::velto::framework::component {

using common::cfg::Config;
using common::cfg::Platforms;
using teskel::ui::Id;
using MenuItem = VfMenuComponent::MenuItem;

namespace {

Ref<MenuItem> Find(const VfMenuComponent::Items& items, int32_t idValue) {
    const auto found = std::ranges::find_if(items, [&](const auto& item) { return item->Id == idValue; });
    return found == items.end() ? nullptr : *found;
}

}  // namespace

String MenuItem::Name() const {
    return teskel::util::Language::LT(name_).Trim();
}

String MenuItem::ToString() const {
    return u"MenuItem [" + String::Of(Id.Value) + u":" + Name() + u"]";
}

const TypeInfo& VfMenuComponent::Type() {
    static const TypeInfo type =
        TypeInfo::Class<VfMenuComponent>(u"velto.framework.component.VfMenuComponent");
    return type;
}

VfMenuComponent::VfMenuComponent(String name, Styles style)
    : ComponentBase(std::move(name)), Style(style), hasKeyPad_(IsKeyMode()) {
    constexpr int32_t kSwatches = 4;
    const teskel::ui::Seb& set = *R::Framework::Component::Menu();
    BorderShadowColor = set.GetTextureColor(kSwatches, 0);
    BorderColor = set.GetTextureColor(kSwatches, 1);
    BorderUpperColor = set.GetTextureColor(kSwatches, 2);
    KeyInputMode = KeyInputModes::Modeless;
}

// ---- The entries

Id VfMenuComponent::Regist(const String& name, int32_t icon, OnDecideDelegate onDecide) {
    // The id is the entry's index in menuData_, which is how EntryOf finds it again. Ids from
    // before ClearEntries must not be used afterwards.
    const Id id(static_cast<int32_t>(menuData_.size()));
    menuData_.push_back({id, name, icon, std::move(onDecide)});
    return id;
}

const VfMenuComponent::MenuData& VfMenuComponent::EntryOf(const Id& id) {
    const auto count = static_cast<int32_t>(menuData_.size());
    if (id.Value < 0 || id.Value >= count) ThrowIndexOutOfRange(id.Value, count);
    return menuData_[id.Value];
}

bool VfMenuComponent::IsVisible(const Id& id) {
    // On a console the player leaves a game through the system.
    if (Config::Platform() == Platforms::NSwitch || Config::Platform() == Platforms::PS4 ||
        Config::IsXboxConsole()) {
        const String& name = EntryOf(id).Name;
        // The same caption in half-width and in full-width katakana.
        if (name == u"ｹﾞｰﾑ終了" || name == u"ゲーム終了") return false;
    }
    return GetSample().CheckParam(id, u"visible");
}

VfMenuComponent& VfMenuComponent::GetSample() {
    const auto& role = VeltoEngine::Types::MenuComponent;
    // The sample is made anew when the game has put another menu class in this role.
    if (!menu_ || menu_->GetType() != &role.Type()) menu_ = role.Create();
    return *menu_;
}

// ---- Its items

Ref<MenuItem> VfMenuComponent::MakeItem(const Id& id, bool enable) {
    const MenuData& entry = EntryOf(id);
    return New<MenuItem>(MenuItem{.name_ = entry.Name, .Id = id, .Icon = entry.Icon, .Enable = enable});
}

void VfMenuComponent::AddMenu(int32_t column, const Id& id, bool enable) {
    if (column < 0 || column >= kMostColumns) ThrowIndexOutOfRange(column, kMostColumns);
    if (!IsVisible(id)) return;
    menuItems_.push_back(MakeItem(id, enable));
    menuItems_.back()->Column = column;
    // The first visible item is selected until the remembered one turns up. With 7 remembered,
    // adding 3, 7 and 9 selects 3, then 7, and leaves it there.
    if (menuItems_.size() == 1 || id == mainMenuSelect_) select_ = id;
}

void VfMenuComponent::AddMenu(const Id& parentId, const Id& id, bool enable) {
    // Only the top level is searched, so children can't have children of their own. If the parent
    // is missing or was left out, the child is dropped silently.
    const Ref<MenuItem> parent = Find(menuItems_, parentId);
    if (!parent || !IsVisible(parentId) || !IsVisible(id)) return;
    parent->Childs.push_back(MakeItem(id, enable));
    parent->Childs.back()->Parent = parent.Get();
}

Ref<MenuItem> VfMenuComponent::GetMenuItem(int32_t idValue) const {
    if (const Ref<MenuItem> item = Find(menuItems_, idValue)) return item;
    // Children come second: an id that occurs on both levels yields the top item.
    for (const auto& item : menuItems_)
        if (const Ref<MenuItem> child = Find(item->Childs, idValue)) return child;
    return nullptr;
}

void VfMenuComponent::GetItemCellNum(int32_t& columns, int32_t& rows) const {
    std::array<int32_t, kMostColumns> counts{};
    columns = rows = 0;
    for (const auto& item : menuItems_) {
        columns = std::max(columns, item->Column + 1);
        // Hidden items count too, and so do empty columns before the last used one. Items in
        // columns 0, 0 and 2 give 3 columns and 2 rows.
        rows = std::max(rows, ++counts.at(item->Column));
    }
}

int32_t VfMenuComponent::Columns() const {
    int32_t columns, rows;
    GetItemCellNum(columns, rows);
    return columns;
}

int32_t VfMenuComponent::Rows() const {
    int32_t columns, rows;
    GetItemCellNum(columns, rows);
    return rows;
}

VfMenuComponent::Items VfMenuComponent::DrawnItems(int32_t column) const {
    Items drawn;
    std::ranges::copy_if(menuItems_, std::back_inserter(drawn),
                         [&](const auto& item) { return item->Visible && item->Column == column; });
    return drawn;
}

void VfMenuComponent::GetCell(const Id& id, int32_t& column, int32_t& row) const {
    column = row = -1;
    const Ref<MenuItem> item = Find(menuItems_, id);
    if (!item) return;
    column = item->Column;
    // Counts the visible items above it in its column, so the row fits GetItemId. If the first of
    // three is hidden, the third is in row 1.
    row = static_cast<int32_t>(
        std::count_if(menuItems_.begin(), std::ranges::find(menuItems_, item),
                      [&](const auto& above) { return above->Visible && above->Column == column; }));
}

Id VfMenuComponent::GetItemId(int32_t column, int32_t row) const {
    const Items drawn = DrawnItems(column);
    return row >= 0 && row < std::ssize(drawn) ? drawn[row]->Id : Id::Empty;
}

bool VfMenuComponent::CheckParam(const Id& id, const String& key) {
    if (menuItems_.empty()) return OnCheckParam(id, key);
    const Ref<MenuItem> item = GetMenuItem(id);
    // An open item no longer answers for its children, and not for itself either.
    if (!item || item == expand_) return false;
    return OnCheckParam(id, key) ||
           std::ranges::any_of(item->Childs, [&](const auto& child) { return OnCheckParam(child->Id, key); });
}

// ---- Choosing

Id VfMenuComponent::SelectedItemId() const {
    const Ref<MenuItem> item = SelectedItem();
    return item ? item->Id : Id::Empty;
}

void VfMenuComponent::Expand(int32_t idValue) {
    const Ref<MenuItem> item = GetMenuItem(idValue);
    if (item == expand_) return;
    expand_ = item && !item->Childs.empty() ? item : nullptr;
    if (!expand_) return;
    // The main list counts as fully open at once; only the list of children starts its opening
    // from 0.
    openMainFrame_ = kFullyOpen;
    openSubFrame_ = 0;
}

void VfMenuComponent::Collapse() {
    expand_ = nullptr;
    expandOfTouch_ = false;
    // The children go out of sight, so a selected child hands the selection to its parent.
    if (const Ref<MenuItem> item = SelectedItem(); item && item->Parent) select_ = item->Parent->Id;
}

bool VfMenuComponent::DecideMenu(const Ref<MenuItem>& item) {
    // A copy, because a delegate that registers entries could make menuData_ grow and move the
    // original while it runs.
    const OnDecideDelegate onDecide = EntryOf(item->Id).OnDecide;
    if (const auto opened = onDecide ? onDecide() : nullptr) {
        teskel::form::FormManagerBase::GetInstance()->Push(opened);
        if (Form()) Form()->Pop();
        return true;
    }
    // Set before Decide is called, so that an override can already read or cancel it.
    DecidedItem = item;
    Decide(item->Id);
    return false;
}

// ---- From one menu to the next

void VfMenuComponent::OnDispose() {
    const Ref<MenuItem> item = SelectedItem();
    if (!item || (Style != Styles::Classic && Style != Styles::Icon)) return;
    // Clears the old child first, or it would be restored under a main item it doesn't belong to.
    // Without RestoreSubMenu, only the parent of a selected child is remembered.
    ForgetSelection();
    mainMenuSelect_ = item->Parent ? item->Parent->Id : item->Id;
    if (!item->Parent || !RestoreSubMenu) return;
    subMenuSelect_ = item->Id;
    lastExpandOfTouch_ = expandOfTouch_;
}

void VfMenuComponent::RestoreSelection() {
    // The items must have been added by now, since both ids are looked up among them. With no
    // child remembered there is nothing to do, as AddMenu has already selected the main item. If
    // only the child is gone, its parent's list still opens.
    if (subMenuSelect_ == -1 || !GetMenuItem(mainMenuSelect_)) return;
    Expand(mainMenuSelect_);
    if (GetMenuItem(subMenuSelect_)) select_ = subMenuSelect_;
    if (lastExpandOfTouch_) expandOfTouch_ = true;
}

void VfMenuComponent::ForgetSelection() {
    mainMenuSelect_ = subMenuSelect_ = -1;
    lastExpandOfTouch_ = false;
}

}  // namespace tarnwick::velto::framework::component
