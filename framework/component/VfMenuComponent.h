// A menu of commands: items in columns, each with at most one level of children. Entries are registered once
// for the whole run; a menu is put together from their ids. An entry either opens a form in place of the
// menu's, or waits in DecidedItem for the menu's owner:
//
//     menu->AddMenu(ID_SYSTEM, true);
//     menu->AddMenu(ID_SYSTEM, ID_SAVE, true);
//     if (const auto item = menu->DecidedItem) { …; menu->CancelDecide(); }
//
// Only the backgrounds of items are drawn here; a subclass adds captions and marks. VfMenuComponent.cpp has
// the items, MenuInput.cpp keys and touches, MenuDraw.cpp layout and drawing.
#pragma once

#include <cstdint>
#include <functional>
#include <utility>
#include <vector>

#include "base/TypeInfo.h"
#include "base/teskel/type/Rect.h"
#include "base/teskel/ui/app/Id.h"
#include "framework/component/ComponentBase.h"

namespace tarnwick::velto::framework::component {

class VfMenuComponent : public ComponentBase {
public:
    using Graphics = teskel::ui::Graphics;
    using Id = teskel::ui::Id;
    using Point = teskel::type::Point;
    using Rect = teskel::type::Rect;
    using TouchEvent = teskel::surface::TouchEvent;

    enum class Styles : int32_t {
        Classic,  // in the upper left corner, with children to its right
        Icon,     // slides in at the lower right, with children to its left
        Sub,      // looks like the children of the others
        Command   // a narrow one at the lower edge
    };
    enum class MenuStates : int32_t { Normal, Active, Dark };
    static constexpr int32_t OPEN_LENGTH = 3;  // updates in which a list opens
    static constexpr int32_t kMostColumns = 10;

    // ---- The entries
    using OnDecideDelegate = std::function<Ref<teskel::form::FormBase>()>;  // the form to open, or null
    struct MenuData {
        teskel::ui::Id Id;
        String Name;
        int32_t Icon;  // -1 for none
        OnDecideDelegate OnDecide;
    };
    static Id Regist(const String& name, int32_t icon, OnDecideDelegate onDecide);
    static Id Regist(const String& name, OnDecideDelegate onDecide) {
        return Regist(name, -1, std::move(onDecide));
    }

    static void ClearEntries() { menuData_.clear(); }

    // These ask the game's menu class, through a sample without items.
    static bool IsVisible(const Id& id);
    static bool IsNew(const Id& id) { return GetSample().CheckParam(id, u"new"); }
    static bool IsGuide(const Id& id) { return GetSample().CheckParam(id, u"guide"); }
    static VfMenuComponent& GetSample();

    // ---- A menu
    struct MenuItem {
        String name_;
        MenuItem* Parent = nullptr;
        teskel::ui::Id Id;
        int32_t Icon = -1;
        bool Enable = true;  // a disabled one can be selected, but neither decided nor expanded
        std::vector<Ref<MenuItem>> Childs;
        int32_t Column = 0;
        // Of the last paint.
        bool Visible = false;
        Rect DisplayRect;
        Styles DisplayStyle = Styles::Classic;

        String Name() const;  // translated
        String ToString() const;
    };
    using Items = std::vector<Ref<MenuItem>>;

    static const TypeInfo& Type();
    const TypeInfo* GetType() const override { return &Type(); }

    VfMenuComponent() : ComponentBase(u"") {}  // for GetSample, which needs no pictures
    VfMenuComponent(String name, Styles style);

    // Entries that are not visible are left out, and so are their children.
    void AddMenu(const Id& id, bool enable) { AddMenu(0, id, enable); }
    void AddMenu(int32_t column, const Id& id, bool enable);
    void AddMenu(const Id& parentId, const Id& id, bool enable);
    void Clear() { menuItems_.clear(); }

    Styles Style = Styles::Classic;
    Point Offset;
    teskel::type::PointF Scale{1, 1};  // of the items
    bool Focused = true;               // else it is dimmed, and takes no keys
    bool RestoreSubMenu = false;       // the next menu begins at the child where this one ended
    int32_t BorderShadowColor = static_cast<int32_t>(0xFF331912);
    int32_t BorderColor = static_cast<int32_t>(0xFF6C392E);
    int32_t BorderUpperColor = static_cast<int32_t>(0xFF5A2B20);

    // ---- Its items. What is not there is null, the empty id, or -1.
    Items GetMenus() const { return menuItems_; }
    Ref<MenuItem> GetMenuItem(int32_t idValue) const;
    void GetItemCellNum(int32_t& columns, int32_t& rows) const;
    int32_t Columns() const;
    int32_t Rows() const;
    void GetCell(const Id& id, int32_t& column, int32_t& row) const;  // rows count drawn items only
    Id GetItemId(int32_t column, int32_t row) const;
    Rect GetMenuRect() const { return GetMenuRect(openMainFrame_); }
    bool IsMoving() const { return openMainFrame_ < OPEN_LENGTH; }

    // An item answers for its children too, while they can't be seen.
    bool CheckParam(const Id& id, const String& key);

    // ---- Choosing
    Ref<MenuItem> SelectedItem() const { return GetMenuItem(select_); }
    Id SelectedItemId() const;
    void Select(int32_t idValue) { select_ = idValue; }
    void Expand(int32_t idValue);  // an item without children only closes the open list
    void Collapse();
    bool IsExpand() const { return !!expand_; }
    bool IsExpand(const Id& id) const { return expand_ && expand_->Id == id; }

    bool DecideMenu(const Ref<MenuItem>& item);  // whether a form was opened
    Ref<MenuItem> DecidedItem;
    void CancelDecide() { DecidedItem = nullptr; }
    Ref<MenuItem> ClickedItem;  // in this update, even a disabled one

    // Classic and icon menus begin where the last one ended, until this is called.
    static void ForgetSelection();

    static inline int32_t TID_MAINMENU = -1, TID_SUBMENU = -1;  // all menus share them

protected:
    // Draws over the item's background. `textRect` is the room for its caption.
    virtual void OnDrawMenuItem(Graphics&, int32_t /*x*/, int32_t /*y*/, int32_t /*width*/,
                                int32_t /*height*/, MenuItem&, const Rect& /*textRect*/, Styles, MenuStates) {
    }
    virtual void Decide(const Id&) {}  // for entries that open no form
    virtual bool OnCheckParam(const Id&, const String& key) { return key == u"visible"; }
    virtual teskel::type::Size GetMenuSize(Styles style) const;

    void OnUpdate() override;
    void OnDraw(Graphics& g, float x, float y, float width, float height) override;
    void OnDispose() override;

private:
    static constexpr int32_t kFullyOpen = 100;

    static const MenuData& EntryOf(const Id& id);
    static Ref<MenuItem> MakeItem(const Id& id, bool enable);
    Items DrawnItems(int32_t column) const;

    // ---- Keys
    static bool IsKeyMode();
    static bool StaysOpen();
    void FollowKeyMode();
    void RestoreSelection();
    void ReadKeys();
    void Navigate(int32_t down, int32_t back, bool decides);
    void MoveInList(const Ref<MenuItem>& item, int32_t down);
    void MoveToColumn(const Ref<MenuItem>& item, int32_t step);
    void Click(const Ref<MenuItem>& item);
    void Enter(const MenuItem& item);

    // ---- Touches
    friend void CreateTouchKinds();
    void OnTouchMainMenu(const TouchEvent& e);
    void OnTouchSubMenu(const TouchEvent& e);

    // ---- Layout and drawing
    Rect Bounds() const;
    teskel::type::Size GetMenuMargin() const;
    Rect GetMenuRect(int32_t openFrame) const;
    Rect GetSubRect() const;
    bool IsDimmed() const;
    MenuStates StateOf(const MenuItem& item, Styles style) const;
    void DrawMenus(Graphics& g, const Rect& box, const Items& items, Styles style, int32_t openFrame);
    void DrawIcon(Graphics& g, MenuItem& item, const Point& at);
    void DrawRow(Graphics& g, MenuItem& item, const Point& at, int32_t boxLeft, Styles style);
    void DrawScaled(Graphics& g, MenuItem& item, Point at, const Rect& caption, Styles style);
    void DrawMenuItem(Graphics& g, int32_t x, int32_t y, int32_t width, int32_t height, MenuItem& item,
                      const Rect& textRect, Styles style, MenuStates state);
    void JumpScreenCursor() const;
    void DrawFinger(Graphics& g) const;

    static inline std::vector<MenuData> menuData_;
    static inline Ref<VfMenuComponent> menu_;
    static inline int32_t mainMenuSelect_ = -1, subMenuSelect_ = -1;
    static inline bool lastExpandOfTouch_ = false;
    static inline Point mainMenuTouchPoint_ = Point::Null;  // until the finger that went down there moves

    Items menuItems_;
    Ref<MenuItem> expand_;
    int32_t select_ = -1;
    bool expandOfTouch_ = false;
    int32_t frame_ = 0, openMainFrame_ = 0, openSubFrame_ = 0;
    bool hasKeyPad_ = false;
    bool resetJumpScreenCursor_ = true;
};

}  // namespace tarnwick::velto::framework::component
