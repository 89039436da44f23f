/*
 * Lists the saves of one airport slot per page and turns the player's choice into a result, a new
 * game or a deletion. Slots 0 and 1 hold the saves made by hand and slots 2 and 3 the automatic
 * ones, so page_ and select_ together name a slot. Init reads all four into saveInfo_, and Update
 * and Draw work from that copy. A filled row opens a MenuForm, whose result comes back to
 * OnMenuClosed; an empty one leads to NewGame.
 */
#include "game/form/SaveForm.h"

#include <algorithm>

#include "framework/form/FormManager.h"
#include "framework/util/GraphicsUtil.h"
#include "game/S.h"
#include "game/data/flights/AirplaneData.h"
#include "game/data/flights/CityData.h"
#include "game/form/MenuForm.h"
#include "game/form/windows/WindowKind.h"

namespace tarnwick::form {

using data::AirplaneData;
using savedata::SaveInfo;

namespace {

// The difference leaves a gap of 6 between the rows.
constexpr int32_t kRowPitch = 47, kRowHeight = 41;
constexpr int32_t kManualIcon = 0, kAutoIcon = 1;  // frames of R::Com::Saveload

}  // namespace

const TypeInfo& SaveForm::Type() {
    static const TypeInfo type = TypeInfo::Class<SaveForm>(u"form.SaveForm", &VfFormBase::Type());
    return type;
}

// The reverse of GetSaveSlot: slot 3 gives page 1 and the automatic row, slot 1 the same page and
// the manual row.
void SaveForm::SetSaveSlot(int32_t slot) {
    page_ = slot % PAGE_MAX;
    select_ = slot < PAGE_MAX ? kManualRow : kAutoRow;
}

bool SaveForm::Init() {
    MyFormBase::Init();
    newGameCity_ = data::CityData::Get(data::CityData::ID_MY).name_;
    newGameName_ = LT(u"わくわく空港") + u"\b";  // the mark at the end says that it is translated already
    newGameCode_ = u"AIR";
    newGameColor_ = AirplaneData::COLOR_BLUE;
    for (int32_t slot = 0; slot < std::ssize(saveInfo_); slot++)
        saveInfo_[slot] = SaveInfo::Find(slot);
    // The lowest bit is the page for both kinds of save: 3 becomes 1, which is page 1 with the
    // cursor on the manual row.
    SetSaveSlot(S::System::CurrentSave() & 1);
    const auto &automatic = InfoOf(kAutoRow), &manual = InfoOf(kManualRow);
    // Prefers the automatic save if it is the newer or the only one. InfoOf depends on page_, so
    // this has to follow SetSaveSlot.
    if (automatic && (!manual || automatic->IsNewerThan(*manual))) select_ = kAutoRow;
    return true;
}

bool SaveForm::Update() {
    formMan_->DrawAllForms();
    UpdateComponents();
    if (Repeats(Canvas::KEY_LEFT) || Repeats(Canvas::KEY_RIGHT)) page_ = 1 - page_;
    // The cursor can't rest on an empty automatic row. The check follows the page change because
    // the other page may lack such a save, and it runs in each update because deleting one leaves
    // the cursor on it.
    if (!InfoOf(kAutoRow)) {
        select_ = kManualRow;
    } else if (Repeats(Canvas::KEY_UP) || Repeats(Canvas::KEY_DOWN)) {
        select_ = 1 - select_;
    }

    if (!Selects()) {
        if (Soft::MODORU) Pop();
    } else if (InfoOf(select_)) {
        Push(New<MenuForm>(MenuForm::TYPE_SAVE_MENU),
             [this](VfFormBase& menu) { OnMenuClosed(menu.result_); });
    } else {
        // Only an empty manual row gets here, since the cursor has been moved off an empty
        // automatic one.
        AskThen([this] { NewGame(); });
    }
    return true;
}

void SaveForm::OnMenuClosed(int32_t choice) {
    // The two constants differ: the menu reports 0, while the kContinue popped here is this form's
    // own, 1.
    if (choice == MenuForm::kContinue) AskThen([this] { Pop(kContinue); });
    // No question here, as the menu has already asked before giving this result.
    if (choice == MenuForm::kStartOver) NewGame();
    if (choice != MenuForm::kDelete) return;
    SaveInfo::Forget(SaveSlot());
    // The copy has to be emptied too, or the row would go on showing the deleted game.
    saveInfo_.at(SaveSlot()).reset();
    AppData::SaveSystem();
}

// Another airport that has its automatic save on this page will soon lose it.
void SaveForm::AskThen(const std::function<void()>& play) {
    const auto &automatic = InfoOf(kAutoRow), &chosen = InfoOf(select_);
    // With slot 0 chosen on page 0, the automatic save is that of slot 2. If the chosen row is
    // empty, any automatic save there counts as another airport's; if it is the automatic row
    // itself, both are the same entry and play runs at once.
    if (automatic && (!chosen || automatic->airport_ != chosen->airport_)) {
        Ask(u"中断データが\n上書きされます", kNo, play);
    } else {
        play();
    }
}

void SaveForm::NewGame() {
    const auto& colors = AirplaneData::MAINCOLORS;
    const auto window = New<SubForm>(SubForm::TYPE_NEWGAME);
    window->textAry_ = Array<String>::Of({newGameCity_, newGameName_, newGameCode_});
    // The window works with the position in MAINCOLORS rather than the colour; the callback turns
    // it back.
    window->value1_ = static_cast<int32_t>(std::ranges::find(colors, newGameColor_) - colors.begin());
    window->value3_ = SaveSlot();
    Push(window, [this](VfFormBase& closed) {
        const auto& typed = static_cast<SubForm&>(closed);
        // The order must match the array above: city, name, code.
        newGameCity_ = typed.textAry_[0];
        newGameName_ = typed.textAry_[1];
        newGameCode_ = typed.textAry_[2];
        newGameColor_ = AirplaneData::MAINCOLORS.at(typed.value1_);
    });
}

void SaveForm::OnUpdateSoftLabel(int32_t&, int32_t& right) {
    right = Soft::MODORU.Id;
}

// ---- The picture

void SaveForm::Draw(Graphics& g) {
    constexpr int32_t kHintGreen = Graphics::GetColorOfRGB(125, 158, 116);
    const WindowInfo window = Window::Draw2(&g, u"セーブスロット",
                                            {.wider = -21,
                                             .taller = -50,
                                             .header = -4,
                                             .flags = Window::Flags::HideBox,
                                             .page = page_,
                                             .pages = PAGE_MAX});
    g.DrawString(select_ == kManualRow ? String(u"セーブデータを読込") : String(u"中断データから再開"),
                 window.Header.X, window.Header.Y, Graphics::ANCHOR_CENTER, kHeadingBlue);
    // The row numbers double as positions: the automatic row lies at the top of the box, the
    // manual one 47 below.
    for (const int32_t row : {kAutoRow, kManualRow})
        DrawRow(g, window, row, window.Box.Top + kRowPitch * row);
    g.DrawString(u"データを選択してください", window.Footer.X, window.Footer.Y, Graphics::ANCHOR_CENTER,
                 kHintGreen);

    // An open menu is moved beside the selected row. It draws without this window's shifted
    // origin, so the origin is added; for row 1 the menu lies 47 + 24 = 71 below the top of the
    // box.
    if (const auto menu = formMan_->GetForm<MenuForm>())
        menu->SetMenuPosition({g.GetOriginFX() + window.Box.Right - 78,
                               g.GetOriginFY() + window.Box.Top + kRowPitch * select_ + 24});
    DrawComponents(g);
}

void SaveForm::DrawRow(Graphics& g, const WindowInfo& window, int32_t row, int32_t y) const {
    const int32_t left = window.Box.Left, width = window.Box.Width(),
                  icon = row == kAutoRow ? kAutoIcon : kManualIcon;
    // The finger disappears while a menu or dialog lies over this form.
    const bool pointed = row == select_ && AppData::IsTopForm(*this);
    const auto small = pushed::FontSize(g, 10);
    R::Com::Wndbox()->DrawRect(g, left, y, width, kRowHeight, 0);

    if (const std::optional<SaveInfo>& info = InfoOf(row)) {
        R::Com::Saveload()->Draw(g, left + 10, y + 6, icon, -1);
        DrawLabel(g, window, row, y, y + 7, info->name_, 84);
        g.SetColor(kInk);
        g.DrawString(info->DateText(), window.Area.X, y + 25);
        g.DrawString(YEN(info->money_), window.Area.Right(), y + 25, Graphics::ANCHOR_RIGHT);
        if (pointed) R::Com::FingerL()->Draw(g, left + (Jp() ? 152 : 172), y + 12);
    } else if (row == kManualRow) {
        R::Com::Saveload()->Draw(g, left + 10, y + 13, icon, -1);
        // An empty manual row gets a label that can be touched, since a new game can begin there.
        // The empty automatic row below gets none.
        DrawLabel(g, window, row, y, y + 14, u"空きスロット", 72);
        if (pointed) R::Com::FingerL()->Draw(g, left + width - (Jp() ? 33 : 9), y + 21);
    } else {
        R::Com::Saveload()->Draw(g, left + 10, y + 15, icon, -1);
        g.DrawString(u"中断データなし", window.Box.Center() + 7, y + 15, Graphics::ANCHOR_CENTER, kInk);
        const auto shaded = pushed::Opacity(g, 128);
        // Painted last, so that it darkens the icon and text already drawn.
        g.FillRect(left, y, width, kRowHeight, Graphics::BLACK);
    }
}

// The row begins at `top` and can be touched. Its label at y is at least `least` wide, and at most 30 more.
void SaveForm::DrawLabel(Graphics& g, const WindowInfo& window, int32_t row, int32_t top, int32_t y,
                         const String& text, int32_t least) const {
    constexpr int32_t kPressed = Graphics::GetColorOfRGB(255, 255, 255, 128);
    // With a least width of 84, a text 40 wide gets 84, one of 100 keeps its 100, and one of 150
    // is held to 114.
    const int32_t width = std::clamp(g.StringWidth(text), least, least + 30),
                  x = window.Box.Center() + 7 - width / 2;
    const int32_t value = Tv(GameView::VALUE_SELECT, row);
    if (row == select_) g.FillRect(x - 5, y, width + 10, 14, Window::SelectBackColor());
    // The area reaches 5 beyond the row above and below. At 51 high and 47 apart, the areas of the
    // two rows overlap by 4.
    GameView::AddTouch(&g, GameView::ID_DLGSEL, window.Box.Left, top - 5, window.Box.Width(), kRowHeight + 10,
                       value);
    // A selected row without a save keeps the normal ink, though its background is marked.
    g.SetColor(row == select_ && InfoOf(row) ? Window::SelectTextColor() : kInk);
    g.DrawText(text, x, y + 2, width, Graphics::ANCHOR_CENTER);
    // Must use the same id and value as AddTouch above, or the press wouldn't be found. Half
    // transparent, it lies over the text.
    if (view_->CheckTouch(GameView::ID_DLGSEL, value)) g.FillRect(x - 5, y, width + 10, 14, kPressed);
}

// Uses the manual icon whatever the slot. The number on it counts from 1, so slot 0 shows 1.
void SaveForm::DrawSaveIcon(Graphics& g, int32_t x, int32_t y, int32_t slot) {
    const auto icon = R::Com::Saveload()->GetBRect(kManualIcon);
    R::Com::Saveload()->Draw(g, x, y, kManualIcon, -1);
    const auto small = pushed::Scale(g, 0.67f);
    velto::framework::util::GraphicsUtil::DrawNumImage(g, R::Com::Num18(), slot + 1, x + icon.Width / 2,
                                                       y + icon.Height / 2 + 2, 0, kCentred);
}

}  // namespace tarnwick::form
