/*
 * Runs a list page whose rows are built anew at each draw. PreDraw empties the list and paints the
 * background, the form's Draw adds its rows, and PostDraw finds the page they belong to, corrects
 * the selection and the scroll bar, and draws the rows with their touch areas. PreUpdate then lets
 * keys work on the rows of the last draw, while touches set the selection through SetTouchValue.
 * Values live with the form behind getters and setters, or in the engine's own table by row name.
 */
#include "framework/form/engine/VfDebugFormEngine.h"

#include "base/teskel/surface/TouchOption.h"
#include "base/teskel/ui/draw/Graphics.h"
#include "base/teskel/ui/draw/Pushed.h"
#include "base/teskel/ui/input/Canvas.h"
#include "base/teskel/util/text/StringUtil.h"
#include "framework/component/ScrollComponent.h"
#include "framework/form/VfFormBase.h"
#include "framework/surface/VfGamePad.h"
#include "framework/surface/VfGameView.h"

namespace tarnwick::velto::framework::form::engine {

using component::ScrollComponent;
using surface::VfGameView;
using teskel::surface::TouchOption;
using teskel::ui::Canvas;
using teskel::util::StringUtil;

namespace {

// Where the texts begin, and what they leave of the width.
constexpr int32_t kLeft = 14, kMargins = 29;
constexpr int32_t kShared = -1;
constexpr int32_t kAnchor = teskel::ui::Graphics::ANCHOR_DEFAULT;

int32_t Width() {
    return VfGameView::GetInstance()->GetGameWidth();
}

int32_t Height() {
    return VfGameView::GetInstance()->GetGameHeight();
}

int32_t ListBottom() {
    const int32_t keys = VfGameView::GetSideSoftHeight();
    // At a height of 240, soft keys 20 high end the list at 210; without soft keys it ends at 220.
    // The notice is drawn below that.
    return Height() - (keys > 0 ? keys + 10 : 20);
}

// -1 for the first key, 1 for the second.
int32_t StepBy(int32_t less, int32_t more) {
    Canvas& canvas = Canvas::GetInstance();
    return canvas.CheckKeyRepeat(less) ? -1 : canvas.CheckKeyRepeat(more) ? 1 : 0;
}

}  // namespace

const TypeInfo& VfDebugFormEngine::Type() {
    static const TypeInfo type = TypeInfo::Class<VfDebugFormEngine>(
        u"velto.framework.form.engine.VfDebugFormEngine", &FormEngine::Type());
    return type;
}

// ---- Rows

void VfDebugFormEngine::AddLabel(std::vector<String> labels) {
    // The list must not be empty: at(0) throws if it is. The first label doubles as the row's name
    // and so becomes part of the page's key.
    records_.push_back({.Name = labels.at(0), .Style = Record::Styles::Label, .Labels = labels});
}

void VfDebugFormEngine::AddButton(const String& name, OnClickDelegate onClick) {
    records_.push_back({.Name = name, .Clickable = true, .OnClick = std::move(onClick)});
}

void VfDebugFormEngine::AddIndex(const String& name, const String& indexName, int32_t maximum,
                                 OnIndexChangedDelegate onIndexChanged) {
    // With no getter, IndexOf reads the choice from indexTable_, and with no setter, Change writes
    // it there. Rows of the same name therefore share one choice.
    AddIndex(name, indexName, maximum, nullptr, nullptr);
    records_.back().OnIndexChanged = std::move(onIndexChanged);
}

void VfDebugFormEngine::AddIndex(const String& name, const String& indexName, int32_t maximum,
                                 GetValueDelegate getter, SetValueDelegate setter) {
    // Here the maximum is a count, not the highest value: Change keeps an index between 0 and
    // maximum - 1.
    AddValue(name, indexName, 0, maximum, 1, std::move(getter), std::move(setter));
    records_.back().Style = Record::Styles::Index;
}

void VfDebugFormEngine::AddIndexButton(const String& name, const String& indexName, int32_t maximum,
                                       GetValueDelegate getter, SetValueDelegate setter,
                                       OnClickIndexDelegate onClickIndex) {
    AddIndex(name, indexName, maximum, std::move(getter), std::move(setter));
    records_.back().Clickable = true;
    records_.back().OnClickIndex = std::move(onClickIndex);
}

void VfDebugFormEngine::AddValue(const String& name, const String& valueName, int64_t minimum,
                                 int64_t maximum, int64_t increment, GetValueDelegate getter,
                                 SetValueDelegate setter) {
    records_.push_back({.Name = name,
                        .Style = Record::Styles::Value,
                        .Value = valueName,
                        .Minimum = minimum,
                        .Maximum = maximum,
                        .Increment = increment,
                        .GetValue = std::move(getter),
                        .SetValue = std::move(setter)});
}

void VfDebugFormEngine::AddValueButton(const String& name, const String& valueName, int64_t minimum,
                                       int64_t maximum, int64_t increment, GetValueDelegate getter,
                                       SetValueDelegate setter, OnClickDelegate onClick) {
    AddValue(name, valueName, minimum, maximum, increment, std::move(getter), std::move(setter));
    records_.back().Clickable = true;
    records_.back().OnClick = std::move(onClick);
}

int32_t VfDebugFormEngine::GetIndex(const String& name) const {
    // Looked up with find, so that asking for an unknown name gives 0 without adding an entry.
    const auto found = indexTable_.find(name);
    return found == indexTable_.end() ? 0 : found->second;
}

int32_t VfDebugFormEngine::IndexOf(const Record& row) const {
    return row.GetValue ? static_cast<int32_t>(row.GetValue()) : GetIndex(row.Name);
}

const VfDebugFormEngine::Record* VfDebugFormEngine::Selected() const {
    // The pointer goes into records_ and holds only until the list next changes. Null covers an
    // empty list and a selection that is out of range until PostDraw corrects it.
    return select_ >= 0 && select_ < Rows() ? &records_[static_cast<size_t>(select_)] : nullptr;
}

String VfDebugFormEngine::Current() const {
    return Selected() ? Selected()->Name : nullptr;
}

void VfDebugFormEngine::SetNotice(const String& text) {
    // Counted in draws, as DrawNotice does the counting down.
    constexpr int32_t kNoticeFrames = 20;
    noticeText_ = text;
    noticeWait_ = kNoticeFrames;
}

// ---- Life

void VfDebugFormEngine::PostInit() {
    // The range, page size and position are replaced by PlaceScrollBar at each draw.
    scroll_ = New<ScrollComponent>(u"debug_scroll", ScrollComponent::Orientations::Vertical,
                                   ScrollComponent::ScrollStyles::ScrollBar, 0, 100, 10);
    scroll_->reduceTouchMargin = true;
    Form->AddComponent(scroll_, ScrollComponent::DisplayModes::Float, 0);
    pageTable_.clear();
    surface::VfGamePad::GetInstance()->CloseDebugPanel();
}

void VfDebugFormEngine::PreFinish() {
    surface::VfGamePad::GetInstance()->ShowDebugPanel();
}

// ---- Keys and touches

bool VfDebugFormEngine::PreUpdate() {
    MoveSelection(StepBy(Canvas::KEY_UP, Canvas::KEY_DOWN));
    // Before the first draw there are no rows yet.
    if (!Selected()) return true;
    // A copy, so that the row and its callbacks stay whole even if one of them changes the list.
    const Record row = *Selected();
    if (row.Style == Record::Styles::Index || row.Style == Record::Styles::Value)
        Change(row, StepBy(Canvas::KEY_LEFT, Canvas::KEY_RIGHT));
    if (row.Clickable && Canvas::GetInstance().GetKeyPulse(Canvas::KEY_SELECT)) Click(row);
    return true;
}

// Labels can't be selected, so they are passed over.
void VfDebugFormEngine::MoveSelection(int32_t step) {
    // Rows() tries lead once around the list, so the loop ends even if it holds nothing but
    // labels. With an empty list it doesn't run, and the remainder is never taken by zero.
    for (int32_t tries = 0; tries < Rows(); tries++) {
        // Adding Rows() keeps the sum from going negative: of 5 rows, one step up from row 0 gives
        // (0 - 1 + 5) % 5 = 4.
        select_ = (select_ + step + Rows()) % Rows();
        if (Selected()->Style != Record::Styles::Label) return;
    }
}

void VfDebugFormEngine::Change(const Record& row, int32_t step) {
    if (row.Style == Record::Styles::Value) {
        // A value row without both delegates can only be looked at.
        if (!row.GetValue || !row.SetValue) return;
        // Stops at the limits: with a maximum of 100 and an increment of 10, 95 goes to 100 and
        // not to 105. This also runs with step 0, so selecting a row is enough to bring a value
        // from outside back into its range.
        const int64_t value =
            std::max(std::min(row.GetValue() + step * row.Increment, row.Maximum), row.Minimum);
        if (value != row.GetValue()) row.SetValue(value);
        return;
    }
    if (step == 0 || row.Maximum < 1) return;
    // Goes round at both ends: of 3 choices, a step down from 0 gives (0 - 1 + 3) % 3 = 2, and a
    // step up from 2 gives 0.
    const auto index = static_cast<int32_t>((IndexOf(row) + step + row.Maximum) % row.Maximum);
    // With a single choice the index comes back unchanged, and nobody is told.
    if (index == IndexOf(row)) return;
    // A setter replaces both the engine's table and OnIndexChanged.
    if (row.SetValue) return row.SetValue(index);
    SetIndex(row.Name, index);
    if (row.OnIndexChanged) row.OnIndexChanged(index);
}

void VfDebugFormEngine::Click(const Record& row) {
    SetNotice(row.Name);
    // OnClick goes first; a row from AddIndexButton has none and gets its present index instead.
    if (row.OnClick) return row.OnClick();
    if (row.OnClickIndex) row.OnClickIndex(IndexOf(row));
}

VfDebugFormEngine::TouchValue VfDebugFormEngine::GetTouchValue(int32_t type, int32_t) {
    return type == VfGameView::VALUE_SELECT ? TouchValue(select_) : TouchValue::Empty;
}

bool VfDebugFormEngine::SetTouchValue(int32_t type, int32_t value) {
    // Taken unchecked: Selected() guards the use of it, and PostDraw clamps it before the next
    // rows are drawn.
    if (type == VfGameView::VALUE_SELECT) select_ = value;
    return type == VfGameView::VALUE_SELECT;
}

// ---- Layout

int32_t VfDebugFormEngine::GetColumnHeight() const {
    return columns_.empty() ? 0 : 14;
}

int32_t VfDebugFormEngine::ShowNum() const {
    // With a list bottom of 220 and no columns, 217 / 16 gives 13 rows; column headings take 14
    // and leave 12.
    return (ListBottom() - GetColumnHeight() - 3) / STEP;
}

teskel::type::Rect VfDebugFormEngine::SafeArea() const {
    // Counts the rows added so far in this draw, so the form should ask after its last row. Five
    // rows without columns give 5 * 16 + 20 = 100.
    const int32_t top = GetColumnHeight() + std::min(Rows(), ShowNum()) * STEP + 2 * TOP;
    return {0, top, Width(), ListBottom() - top};
}

void VfDebugFormEngine::TurnToPage() {
    String key = u"";
    // The key is made of the names alone, so a changing number belongs in a row's value: in its
    // name it would make a new page each time.
    for (const Record& row : records_)
        key = key + row.Name + u",";
    if (key == pageKey_) return;
    // Still the old page's position, kept under the old key before that is replaced.
    if (!pageKey_.IsNullOrEmpty()) pageTable_[pageKey_] = {select_, scroll_->Value()};
    pageKey_ = key;
    noticeText_ = nullptr;
    if (key.IsNullOrEmpty()) {
        scroll_->Reset();
        // A page seen for the first time falls through both branches and keeps the present
        // selection and scroll value, which PostDraw then fits to its rows.
        select_ = 0;
    } else if (const auto page = pageTable_.find(key); page != pageTable_.end()) {
        scroll_->SetValue(page->second.scroll_);
        select_ = page->second.select_;
    }
}

void VfDebugFormEngine::PlaceScrollBar() {
    const int32_t top = GetColumnHeight();
    scroll_->SetMaximum(Rows());
    scroll_->LargeChange = ShowNum();
    scroll_->SetPosition(1, top + 1, Width() - 5, ListBottom() - top - 2);
    // Moves the list just far enough to show the selected row. With 13 rows shown, selecting row
    // 20 from the top gives 8, so rows 8 to 20 are seen; selecting row 3 from there gives 3.
    scroll_->SetValue(std::min(std::max(scroll_->Value(), select_ - ShowNum() + 1), select_));
}

// ---- Drawing

bool VfDebugFormEngine::PreDraw(Graphics& g) {
    // Has to happen before the form's Draw, which adds the rows again.
    records_.clear();
    g.FillRect(0, 0, Width(), Height(), BackColor);
    return true;
}

void VfDebugFormEngine::PostDraw(Graphics& g) {
    TurnToPage();
    // Only after TurnToPage, or the old page would remember a selection cut to the new page's
    // length. The inner max keeps the upper limit at 0 for an empty list, as clamp needs limits in
    // order.
    select_ = std::clamp(select_, 0, std::max(Rows() - 1, 0));
    PlaceScrollBar();
    Draw(g);
    DrawNotice(g);
}

void VfDebugFormEngine::Draw(Graphics& g) {
    const auto font = teskel::ui::pushed::FontSize(g, FONT_HEIGHT);
    std::vector<String> headings;
    for (const Column& column : columns_)
        headings.push_back(column.label_);
    g.SetColor(78, 130, 255);
    DrawColumns(g, headings, TOP);

    const int32_t first = scroll_->Value();
    for (int32_t number = first; number < std::min(first + ShowNum(), Rows()); number++)
        DrawRow(g, number, GetColumnHeight() + TOP + (number - first) * STEP);
}

void VfDebugFormEngine::DrawColumns(Graphics& g, const std::vector<String>& texts, float y) const {
    // With a width of 240 and columns of 60, -1 and -1, 211 - 60 = 151 is left and each sharing
    // column gets 75. The division is reached only for a shared column, so sharing is then at
    // least 1.
    int32_t rest = Width() - kMargins, sharing = 0;
    for (const Column& column : columns_) {
        if (column.width_ == kShared) {
            sharing++;
        } else {
            rest -= column.width_;
        }
    }
    int32_t x = kLeft;
    for (size_t i = 0; i < std::min(texts.size(), columns_.size()); i++) {
        const int32_t width = columns_[i].width_ == kShared ? rest / sharing : columns_[i].width_;
        g.DrawText(texts[i], x, y, width, kAnchor);
        x += width;
    }
}

void VfDebugFormEngine::DrawRow(Graphics& g, int32_t number, int32_t y) const {
    constexpr int32_t kNameWidth = 77, kIndexX = 112, kValueRight = 204, kLineAlpha = 32;
    const Record& row = records_[static_cast<size_t>(number)];
    const bool inColumns = !row.Labels.empty() && !columns_.empty();
    const String name = StringUtil::Format(number + 1, 2) + u" " + row.Name;
    // Without columns a label row still shows its second text, in the place of a value; further
    // texts are not drawn.
    const String value = !inColumns && row.Labels.size() > 1 ? row.Labels[1] : row.Value;
    String index = u"";
    if (row.Style == Record::Styles::Index) {
        const String count = String::Of(row.Maximum);
        // Shown counting from 1: index 2 of 12 appears as 3, formatted to the two places of the
        // count.
        index = u"[" + StringUtil::Format(IndexOf(row) + 1, count.Length()) + u"/" + count + u"]";
    }
    // A name with nothing beside it gets the whole width, and its touch area grows with it.
    const int32_t nameWidth =
        value.IsNullOrEmpty() && index.IsNullOrEmpty() ? Width() - kMargins : kNameWidth;
    const float textY = y + 1.5f;

    g.SetColor(FontColor);
    if (number == select_) g.DrawString(u"○", 2, textY);
    if (inColumns) {
        std::vector<String> cells = row.Labels;
        cells.front() = name;
        DrawColumns(g, cells, textY);
    } else {
        g.DrawText(name, kLeft, textY, nameWidth, kAnchor);
    }
    if (!index.IsNullOrEmpty()) g.DrawString(index, kIndexX, textY);
    // The value begins behind the index text and ends at 204, short of the right arrow: an index
    // 40 wide leaves it 204 - 154 = 50.
    const int32_t valueX = kIndexX + 2 + g.StringWidth(index);
    if (!value.IsNullOrEmpty()) g.DrawText(value, valueX, textY, kValueRight - valueX, kAnchor);
    AddTouches(g, number, y, nameWidth);
    // The font's colour with its alpha replaced by 32, so white becomes 0x20FFFFFF.
    g.FillRect(0, y + 14, Width() - 15, 0.5f, (FontColor & 0xFFFFFF) | kLineAlpha << 24);
}

void VfDebugFormEngine::AddTouches(Graphics& g, int32_t number, int32_t y, int32_t nameWidth) const {
    constexpr int32_t kNameHeight = 12, kSwayFrames = 5, kOuterMargin = -25;
    const Record& row = records_[static_cast<size_t>(number)];
    if (row.Style == Record::Styles::Label) return;
    // Carries the row's number along with the kind of value; SetTouchValue takes the number as the
    // new selection.
    const int32_t value = VfGameView::VALUE_SELECT | number;
    const int32_t flags = row.Clickable ? TouchOption::FLAG_MARKER | TouchOption::FLAG_TOUCH_LIGHT : 0;
    VfGameView::AddTouch(&g, VfGameView::ID_DLGSEL, kLeft, y, nameWidth, kNameHeight, value,
                         TouchOption::Create(flags));
    if (row.Style == Record::Styles::Plain) return;
    // Changes between 0 and 1 every five updates, which moves the two arrows apart and back
    // together.
    const int32_t sway = Frame / kSwayFrames % 2;
    VfGameView::AddTouch(&g, VfGameView::ID_ARROWPRESS_L, 102 - sway, y + 5.5f, value,
                         TouchOption::Create()->Margin(kOuterMargin, 0, 0, 0));
    VfGameView::AddTouch(&g, VfGameView::ID_ARROWPRESS_R, 209 + sway, y + 5.5f, value,
                         TouchOption::Create()->Margin(0, kOuterMargin, 0, 0));
}

void VfDebugFormEngine::DrawNotice(Graphics& g) {
    if (noticeText_.IsNull()) return;
    const int32_t keys = VfGameView::GetSideSoftWidth();
    g.SetColor(FontColor);
    g.DrawText(noticeText_, keys, Height() - (VfGameView::GetSideSoftHeight() > 0 ? 6 : 1),
               Width() - 2 * keys, Graphics::ANCHOR_CENTER | Graphics::ANCHOR_BOTTOM);
    // Counted after drawing, so a wait of 20 shows the text in 20 draws unless the page changes
    // first.
    if (--noticeWait_ < 1) noticeText_ = nullptr;
}

}  // namespace tarnwick::velto::framework::form::engine
