/*
 * Runs the part of a window that doesn't depend on its type. Windows.def is expanded into the type
 * ids, their numbers, the soft key settings and the table kKinds, in which Kind finds a window's
 * entry by type_. Init, Update, Draw and OnClose do the common work in a fixed order and call the
 * entry's hooks in between, passing over a hook that is null. A touch reaches the position fields
 * by way of TouchedField, and SetTouchValue adds what a new page or category entails.
 */
#include "game/form/SubForm.h"

#include <bit>

#include "base/teskel/form/UnaskedForms.h"
#include "framework/component/ScrollComponent.h"
#include "framework/form/FormManager.h"
#include "game/form/GameForm.h"
#include "game/form/windows/WindowKind.h"
#include "game/map/GameMap.h"
#include "game/ui/DataPack.h"
#include "game/ui/TouchGuide.h"

namespace tarnwick::form {

using velto::framework::component::ScrollComponent;
using velto::framework::form::FormStyles;
using velto::framework::form::ThreadController;
using velto::teskel::type::Point;

// WINDOW is defined anew before each include, with other parameters and no #undef in between, so
// Windows.def has to undefine it at its end.
#define WINDOW(TYPE, left, right, space) \
    namespace space {                    \
    extern const WindowKind kWindow;     \
    }
#include "game/form/windows/Windows.def"

namespace {

enum Number : int32_t {
#define WINDOW(TYPE, ...) k##TYPE,
#include "game/form/windows/Windows.def"
};

// Expanded from the same list as Number, so an entry's place here equals its type's number, and
// type_ can serve as the index.
constexpr const WindowKind* kKinds[] = {
#define WINDOW(TYPE, left, right, space) &space::kWindow,
#include "game/form/windows/Windows.def"
};

// Whether the play screen or the chart lies below all windows.
bool IsOverGame(const SubForm& w) {
    const auto bottom = As<MyFormBase>(w.formMan_->GetForm(0));
    return bottom && bottom->FormStyle == FormStyles::Game;
}

bool HoldsTwoArrows() {
    constexpr uint32_t kArrows = Canvas::KEY_UP | Canvas::KEY_DOWN | Canvas::KEY_LEFT | Canvas::KEY_RIGHT;
    // A push up and to the left sets two of the four bits, so popcount gives 2.
    return std::popcount(Canvas::GetInstance().GetKeyState() & kArrows) >= 2;
}

}  // namespace

// constinit has the ids ready before any dynamic initialisation, so other static objects may use
// them.
#define WINDOW(TYPE, ...) constinit const SubForm::Id SubForm::TYPE{k##TYPE, u"form.SubForm", u"" #TYPE};
#include "game/form/windows/Windows.def"

const TypeInfo& SubForm::Type() {
    static const TypeInfo type = TypeInfo::Class<SubForm>(u"form.SubForm", &VfFormBase::Type());
    return type;
}

const SubForm::Settings* SubForm::GetSetting() const {
    static const Settings settings = Settings()
#define WINDOW(TYPE, left, right, space) .Type(TYPE, Soft::left, Soft::right)
#include "game/form/windows/Windows.def"
        ;
    return &settings;
}

SubForm::SubForm(const Id& type) : MyFormBase(FormStyles::Dialog) {
    type_ = type;
}

SubForm::~SubForm() = default;

const WindowKind& SubForm::Kind() const {
    // ssize keeps the comparison signed; a negative type_ is caught by the first test.
    if (type_ < 0 || type_ >= std::ssize(kKinds)) ThrowIndexOutOfRange(type_, std::size(kKinds));
    return *kKinds[type_];
}

bool SubForm::Is(const Ref<velto::teskel::form::FormBase>& form, const Id& type) {
    const auto window = As<SubForm>(form);
    return window && window->type_ == type;
}

bool SubForm::IsMenu() const {
    return type_ == TYPE_MAIN_MENU || type_ == TYPE_SORT_MENU || type_ == TYPE_COMMAND_MENU;
}

void SubForm::GiveWayTo(const Id& type) {
    GiveWayTo(New<SubForm>(type));
}

void SubForm::GiveWayTo(const Ref<SubForm>& next) {
    // Pop takes away this window, as in Close, not the one that has just been pushed.
    Push(next);
    Pop();
}

std::vector<Value> SubForm::Rows() const {
    // The first source that exists wins, even if it has no rows: an empty dataList_ still hides
    // list1_.
    if (Kind().rows) return Kind().rows(*this);
    if (dataList_) return {dataList_->List.begin(), dataList_->List.end()};
    return list1_.IsNull() ? std::vector<Value>() : std::vector<Value>(list1_.begin(), list1_.end());
}

bool SubForm::IsShowLowerForm() const {
    return type_ == TYPE_COMMAND_MENU || type_ == TYPE_SORT_MENU || MyFormBase::IsShowLowerForm();
}

// ---- Life cycle

bool SubForm::Init() {
    // This has to come first: the lines below use apdat_, and OnClose takes a null apdat_ to mean
    // that Init hasn't run.
    MyFormBase::Init();
    AppData::StopPropellerSound();
    if (apdat_->world_ && IsOverGame(*this)) apdat_->map_().ResetQualityCache();
    Thread = New<ThreadController>(*this);
    const bool showsPeople = type_ != TYPE_DIALOG && type_ != TYPE_TALK && type_ != TYPE_MAIN_MENU;
    if (showsPeople) apdat_->SetCharaHumans();
    if (Kind().spendsAtOnce) velto::teskel::form::UnaskedForms::Add(*this, true);
    // Comes last, so the hook finds Thread and the shared data already set up.
    if (Kind().prepare) Kind().prepare(*this);
    return true;
}

bool SubForm::Update() {
    // Two arrows at once, as from a stick pushed at a slant, don't move the cursor.
    if (HoldsTwoArrows()) canvas_().ClearKeyBuffer();
    // Runs from 0 to INT32_MAX - 1 and then starts again at 0, so adding 1 can't overflow.
    loopCounter_ = (loopCounter_ + 1) % INT32_MAX;
    UpdateComponents();
    if (Kind().update) Kind().update(*this);
    return true;
}

// A window must not cover the play screen's top bar, its own popups, or the sort menu.
Point SubForm::PlaceOnScreen() {
    constexpr int32_t kTopBar = 9, kPopups = 22, kSortMenu = 25;
    constexpr int32_t kListWidth = 224;  // with a little room beside it
    const bool canBeSorted = type_ == TYPE_FACILITY_LIST || type_ == TYPE_FAIR_CUSTOMER;
    Point offset;
    // The shifts add up: over the play screen and with a popup, Y is 9 - 22 = -13.
    if (As<GameForm>(formMan_->GetDownForm())) offset.Y += kTopBar;
    if (GetComponent(u"popup")) offset.Y -= kPopups;
    // A view 240 wide leaves (240 - 224) / 2 = 8 to move by; one 300 wide would leave 38, which is
    // cut to 25, and one narrower than the list gives 0.
    if (canBeSorted && Is(formMan_->GetTopForm(), TYPE_SORT_MENU))
        offset.X += std::clamp((view_->GetGameWidth() - kListWidth) / 2, 0, kSortMenu);
    return offset;
}

void SubForm::Draw(Graphics& g) {
    constexpr int32_t kBehind = -1, kLastLayer = 9;
    Window::WindowOffset = PlaceOnScreen();
    // The offset is static and so shared by all windows. It is put back even if a hook throws, or
    // the next form would be drawn shifted.
    const Finally putBack([] { Window::WindowOffset = {}; });
    touchGuidePoint_ = Point::Null;
    DrawComponents(g, kBehind);
    if (Kind().draw) Kind().draw(*this, g);
    DrawComponents(g, 0, kLastLayer);
    DrawTouchGuide(g);
}

void SubForm::DrawTouchGuide(Graphics& g) const {
    // Taking the point out means the finger is drawn once: if a draw hook has already called this,
    // the call at the end of Draw finds nothing.
    const Point point = std::exchange(touchGuidePoint_, Point::Null);
    if (!point.IsEmpty()) apdat_->touchGuide_()->DrawTouchGuide(g, point.X, point.Y);
}

// A window that was closed in the frame in which it was opened was never prepared, but takes effect, too.
void SubForm::OnClose() {
    // Tested before the late Init, so a window with nothing to finish isn't set up merely to be
    // closed.
    if (!Kind().finish) return;
    if (!apdat_) Init();
    Kind().finish(*this);
}

void SubForm::OnUpdateSoftLabel(int32_t& left, int32_t& right, int32_t& third) {
    // Until Init has run, the labels stay as the caller passed them.
    if (apdat_ && Kind().softKeys) Kind().softKeys(*this, {left, right, third});
}

// ---- Touches

int32_t* SubForm::TouchedField(int32_t kind) {
    switch (kind) {
        case GameView::VALUE_SELECT:
            return &select_;
        case GameView::VALUE_SELECT2:
            return &select2_;
        case GameView::VALUE_SCROLL:
            return &scrollValue_;
        case GameView::VALUE_PAGE:
            return &page_;
        case GameView::VALUE_FOCUS:
            return &focus_;
        // Both kinds are kept in tab_, but only a category also sends the list back to its top, in
        // SetTouchValue.
        case GameView::VALUE_CATEGORY:
        case GameView::VALUE_TAB:
            return &tab_;
        default:
            return nullptr;
    }
}

void SubForm::SetTouchValue(int32_t type, int32_t value) {
    // Compared after the base has stored the value, so touching the page already in sight doesn't
    // call the hook.
    const int32_t before = page_;
    MyFormBase::SetTouchValue(type, value);
    if (page_ != before && Kind().onPageTouched) Kind().onPageTouched(*this);
    if (GameView::TypeOf(type) != GameView::VALUE_CATEGORY) return;
    // Another category has other rows, perhaps fewer, so the old cursor and scroll position mean
    // nothing there. This also happens when the same category is touched again.
    select_ = 0;
    if (const auto scroll = GetComponent<ScrollComponent>()) scroll->Reset();
}

}  // namespace tarnwick::form
