/*
 * Draws the build window and registers its touch areas in the same pass, so what is seen and what
 * can be touched come from the same rectangles. Draw sets up the drawing area and makes a Sheet
 * for this one frame; its constructor fixes the geometry, and then the frame, cells, tabs, scroll
 * bar and arrows follow in that order. The bar with the name and price of the chosen entry is
 * drawn afterwards over the whole view. The cursor, tab and scroll position are only read here,
 * but the point for the tutorial's finger is written back to the window.
 */
#include "base/teskel/graph/Graph.h"
#include "base/teskel/ui/input/Joystick.h"
#include "game/data/facilities/BuildCategoryData.h"
#include "game/data/facilities/ChipArea.h"
#include "game/data/facilities/ChipModel.h"
#include "game/form/windows/facilities/catalogue/Catalogue.h"
#include "game/surface/GamePad.h"
#include "game/ui/GUtil.h"

namespace tarnwick::form::catalogue {
namespace {

using data::BuildCategoryData;
using data::ChipArea;
using data::ChipModel;
using map::GameMap;
using map::Point;
using map::Rect;
using map::Size;
using ui::DataPack;
using ui::GUtil;
using velto::framework::surface::KeyModes;
using velto::teskel::surface::TouchOption;

// ---- Drawing an entry

constexpr int32_t kRightBottom = kFromRight | Graphics::ANCHOR_BOTTOM;

// A model that is laid in blocks of four is shown as such a block.
void DrawBlock(Graphics& g, const ChipModel& model, const Point& middle) {
    constexpr float kScale = 0.5f;
    const auto smaller = pushed::Scale(g, kScale);
    // The feet form a diamond, one step apart. The steps shrink by the same factor as the pieces,
    // so that these still fit together. Taxiway pieces alternate between frames 0 and 1 in the
    // order of the list.
    for (int32_t piece = 0; const Point& foot : {Point(0, 0), Point(-1, 1), Point(1, 1), Point(0, 2)})
        DrawModel(g, model, model.id_ == ChipModel::ID_TAXIWAY ? piece++ % 2 : model.frame_,
                  middle + Point(ToInt(foot.X * GameMap::STEP_X * kScale),
                                 ToInt(foot.Y * GameMap::STEP_Y * kScale)));
}

// The commands must be dealt with first: an entry that is no model is taken for an area and
// dereferenced without a check.
void DrawPicture(Graphics& g, const DataPack& entry, const Rect& cell) {
    const Point middle = cell.Center();
    if (entry == kDemolish) return R::Game::Destruct2()->DrawAnchor(g, middle.X, middle.Y + 8, kCentred);
    if (entry == kRearrange) return R::Game::Change()->DrawAnchor(g, middle.X, middle.Y + 2, kCentred);
    const auto model = entry.Get<ChipModel>();
    if (!model) return DrawPreviewWithin(g, *entry.Get<ChipArea>(), cell);
    if (model->id_ == ChipModel::ID_SPOT) {
        R::Buildui::Spot()->DrawAnchor(g, middle.X, middle.Y, kCentred);
    } else if (model->Check(ChipModel::FLAG_LARGE_BUILD)) {
        DrawBlock(g, *model, middle);
    } else {
        DrawModelWithin(g, *model, model->frame_, map::Grown(cell, -2));
    }
    // Only models get this far, since commands and areas have returned above.
    if (model->chargeType_ == ChipModel::ChargeTypes::Point)
        R::Com::Point()->DrawAnchor(g, cell.X + 4, cell.Bottom() - 2, Graphics::ANCHOR_BOTTOM);
}

void DrawStock(Graphics& g, int32_t stock, const Rect& cell) {
    GUtil::DrawNumImage(g, stock > 0 ? R::Com::Num20() : R::Com::Num19(), stock > 0 ? u"a " : u"c ", stock,
                        u"", cell.Right() - 3, cell.Y + 3, 0, kFromRight);
}

// While the garden is in season, an arrow stands beside its mood.
void DrawMood(Graphics& g, const ChipModel& garden, const Rect& cell) {
    constexpr int32_t kLeaf = Graphics::GetColorOfRGB(190, 255, 145),
                      kBark = Graphics::GetColorOfRGB(50, 72, 33);
    // With a usual mood of 10, a mood of 12 gets number and arrow, 10 just the number, and 0 or
    // less nothing at all.
    const int32_t mood = garden.GetMood();
    if (mood < 1) return;
    const auto small = pushed::FontSize(g, 8);
    g.SetColor(kLeaf);
    g.DrawStringBold(ChipModel::GetMoodName(), cell.Right() - 21, cell.Bottom() - 3.5f, kBark, kRightBottom);
    GUtil::DrawNumMood(g, mood, cell.Right() - 3, cell.Bottom() - 2.5f, kRightBottom, 0.82f);
    if (mood <= garden.GetUsualMood()) return;
    const auto smaller = pushed::Scale(g, 0.8f);
    R::Game::UpDown()->DrawAnchor(g, cell.Right() - 7, cell.Bottom() - 14, 0, kStanding);
}

// Commands are never new. The tabs use this too, to show a badge if one of their entries is new.
bool IsNew(const Ref<DataPack>& entry) {
    const auto model = entry->Get<ChipModel>();
    const auto area = entry->Get<ChipArea>();
    return (model && !model->builded_) || (area && !area->builded_);
}

void DrawLabels(Graphics& g, const Ref<DataPack>& entry, const Rect& cell) {
    const auto model = entry->Get<ChipModel>();
    // The stock is a limit only for unique models, so others show no number.
    if (model && model->Check(ChipModel::FLAG_UNIQUE)) DrawStock(g, model->GetStockNum(), cell);
    if (model && model->Check(ChipModel::FLAG_GARDEN)) DrawMood(g, *model, cell);
    // The tabs are drawn later, so the mark stays far enough inside the cell not to be covered by them.
    if (IsNew(entry)) AppData::DrawNew(g, cell.X + 2, cell.Y + 2, 0, 0.35f);
}

// ---- Drawing the window

// The window in the middle of the view, in the size to which it has grown so far.
class Sheet {
public:
    // In a narrow view the soft keys would cover the corners of the last row, and in a low one, the bar below
    // would cover its lower part. So the grid moves up to the top bar, and if that isn't enough, its rows
    // become a little lower. Only the window's edge may lie behind the keys.
    Sheet(const SubForm& w, const State& state, Graphics& g) : w_(w), state_(state), g_(g) {
        // The plate around the keys is higher than they are.
        constexpr int32_t kTop = 24, kPlate = 7, kEdge = 4;
        // Each column takes its box and a line of one pixel: 5 boxes of 40 give 13 + 5 * 41 = 218.
        // The room below depends on whether the left edge reaches into the width of the soft keys.
        const int32_t width = 13 + grid_.Width * (box_.Width + 1),
                      left = w.view_->GetGameWidth() / 2 - width / 2,
                      centred = w.view_->GetGameHeight() / 2 - Height() / 2,
                      below = left < GameView::GetSideSoftWidth()
                                  ? GameView::GetSideSoftHeight() + kPlate - kEdge
                                  : R::Buildui::BuildBar()->GetBoundingRect().Height,
                      bottom = w.view_->GetGameHeight() - below;
        // Each pass takes one pixel from every row. With 4 rows, a tab height of 15 and room for
        // 180, boxes of 40 need 187, 39 need 183, and 38 fit with 179. The check for zero ends the
        // loop in a view that is too low for any size.
        while (box_.Height > 0 && Height() > bottom - kTop)
            box_.Height--;
        // The lower limit is applied last and wins over centring. In the example, a centred top of
        // 27 and a bottom of 204 give 25, so that the window ends at 204.
        frame_ = {left, std::min(std::max(centred, kTop), bottom - Height()), width, Height()};
    }

    // Cells come before tabs because the first guided point wins: an entry in sight is pointed at
    // itself, and only otherwise the tab that holds it.
    void Draw() {
        DrawFrame();
        for (const auto [column, row] : map::CellsOf({0, 0, grid_.Width, grid_.Height}))
            DrawCell(column, row);
        for (int32_t tab = 0; tab < TabsOf(state_); tab++)
            DrawTab(tab);
        if (HasGrown()) AddScrollBar();
        AddTabArrows();
        w_.DrawTouchGuide(g_);
    }

private:
    // The values are positions in the Color picture, so their order has to match it.
    enum Ink : int32_t { kOutline, kShine, kShade, kPaper };

    // Follows box_, so the result changes while the constructor lowers the rows.
    int32_t Height() const { return 8 + tabHeight_ + grid_.Height * (box_.Height + 1); }
    static int32_t ColorOf(Ink ink) { return R::Buildui::Color()->GetTextureColor(0, ink); }
    bool HasGrown() const { return w_.loopCounter_ >= kGrowFrames; }
    // Eases from 0 to the full length over kGrowFrames updates. It is applied to widths and
    // heights while left and top stay, so each part grows from its own upper left corner.
    int32_t Grown(int32_t length) const {
        return velto::teskel::graph::Graph::Easing(0, length, kGrowFrames, w_.loopCounter_, 0);
    }
    int32_t GridTop() const { return frame_.Y + tabHeight_ + 5; }
    void Fill(const Rect& area) {
        g_.FillRect(area.X, area.Y, Grown(area.Width), Grown(area.Height), ColorOf(kPaper));
    }
    // The contents are laid out in full size from the start and only uncovered by the growing
    // clip. It is kept until the end of the scope that holds the returned object.
    pushed::Pop WhileGrowing(const Rect& area) {
        return pushed::Clip(g_, area.X, area.Y, Grown(area.Width), Grown(area.Height), !HasGrown());
    }
    // Does nothing while the window grows or once a point is set, so later calls in the same frame
    // can't move the finger.
    void GuideTo(const Point& point) {
        if (HasGrown() && w_.touchGuidePoint_.IsEmpty()) w_.touchGuidePoint_ = point;
    }

    // Three nested outlines: the last is one pixel shorter than the one before, which leaves the
    // shade visible only at the right and bottom.
    void DrawFrame() {
        const int32_t width = Grown(frame_.Width), height = Grown(frame_.Height);
        g_.DrawRect2(frame_.X, frame_.Y, width, height, ColorOf(kOutline));
        g_.DrawRect2(frame_.X + 1, frame_.Y + 1, width - 2, height - 2, ColorOf(kShade));
        g_.DrawRect2(frame_.X + 1, frame_.Y + 1, width - 3, height - 3, ColorOf(kShine));
    }

    void DrawCell(int32_t column, int32_t row) {
        // With 5 columns and one row scrolled away, column 3 of row 2 is entry 18. Behind the end
        // of the list entry is null, and the cell is drawn empty.
        const int32_t index = (w_.scrollValue_ + row) * grid_.Width + column;
        const Ref<DataPack>* entry = EntryAt(Shown(w_, state_), index);
        const Rect cell(frame_.X + 4 + column * (box_.Width + 1), GridTop() + row * (box_.Height + 1),
                        box_.Width, box_.Height);
        // The paper also fills the gaps between cells. The outer ones reach further, to 2 pixels
        // before the frame's edges, and on the right this includes the strip for the scroll bar.
        const int32_t left = column == 0 ? 2 : 1, right = column == grid_.Width - 1 ? 8 : 1;
        Fill({cell.X - left, cell.Y - 1, cell.Width + left + right,
              cell.Height + (row == grid_.Height - 1 ? 3 : 2)});
        DrawBox(cell, entry, index == w_.select_);
        if (entry && IsGuidedTo(*entry)) GuideTo(cell.Center());
        const auto option =
            TouchOption::Create(TouchOption::FLAG_MARKER | (entry ? 0 : TouchOption::FLAG_CANCEL_TOUCH));
        // The usual margins of a row would cover part of the cell to its left.
        GameView::AddTouch(&g_, GameView::ID_SLIST, cell.X, cell.Y, cell.Width, cell.Height,
                           SubForm::Tv(GameView::VALUE_SELECT, index),
                           option->Margin(column == 0 ? 10 : 0, 0, 0, 0));
    }

    // If the cell is lower than the picture of its frame, some of the picture's middle is left out.
    void DrawBoxFrame(const Rect& cell, bool isChosen) {
        // For a cell of 30 and a picture of 40, the upper 15 pixels come from the picture's top
        // and the lower 15 from its bottom, so the middle 10 are missing. An odd height gives the
        // extra pixel to the lower part.
        const int32_t whole = R::Buildui::Box()->GetBoundingRect().Height, half = cell.Height / 2;
        if (cell.Height == whole) return R::Buildui::Box()->Draw(g_, cell.X, cell.Y, isChosen, -1);
        for (const auto& [part, top] : {std::pair(Rect(cell.X, cell.Y, cell.Width, half), cell.Y),
                                        std::pair(Rect(cell.X, cell.Y + half, cell.Width, cell.Height - half),
                                                  cell.Bottom() - whole)}) {
            const auto inside = pushed::Clip(g_, part.X, part.Y, part.Width, part.Height);
            R::Buildui::Box()->Draw(g_, cell.X, top, isChosen, -1);
        }
    }

    // The picture is clipped to the inside of the box, while labels may use all of the cell. The
    // finger comes last and only on a grown window, because it sticks out to the left and the
    // growing clip would cut it.
    void DrawBox(const Rect& cell, const Ref<DataPack>* entry, bool isChosen) {
        const auto growing = WhileGrowing(cell);
        DrawBoxFrame(cell, isChosen);
        if (entry) {
            const auto inside =
                pushed::Clip(g_, cell.X + 1, cell.Y + 1, Grown(cell.Width) - 2, Grown(cell.Height) - 2);
            DrawPicture(g_, **entry, cell);
        }
        if (entry) DrawLabels(g_, *entry, cell);
        if (HasGrown() && isChosen) R::Com::FingerR()->Draw(g_, cell.X - 5, cell.Bottom() - 15);
    }

    void DrawTab(int32_t index) {
        const ui::DataList& list = *map::At(state_.tabs, index);
        // Called once per tab, so the divisor is never zero. The division may leave a few pixels
        // over, which is why the last tab's background runs on to the right edge of the frame's
        // inside.
        const int32_t width = (frame_.Width - 9) / TabsOf(state_);
        const Rect tab(frame_.X + 3 + index * (width + 1), frame_.Y + 3, width, tabHeight_);
        Fill({tab.X - 1, tab.Y - 1, (index == TabsOf(state_) - 1 ? frame_.Right() - 3 - tab.X : width) + 2,
              tab.Height + 2});
        {
            const auto growing = WhileGrowing(tab);
            R::Buildui::Tab()->DrawHorizontalLayer(g_, tab.X, tab.Y, width, index == w_.page_, 0);
            g_.SetColor(Graphics::BLACK);
            g_.DrawText(BuildCategoryData::Get(list.Id).name_, tab.X + 3, tab.Center().Y, width - 6,
                        kCentred);
        }
        // Badge and guide are outside the growing clip; the badge rises above the tab's upper
        // edge.
        if (std::ranges::any_of(list.List, IsNew)) DrawNewBadge(g_, tab.X + 3, tab.Y - 5);
        if (std::ranges::any_of(list.List, IsGuidedTo)) GuideTo(tab.Center());
        GameView::AddTouch(&g_, GameView::ID_DLGSEL, tab.X - 1, tab.Y, width + 2, tab.Height,
                           SubForm::Tv(GameView::VALUE_PAGE, index),
                           TouchOption::Create()->Margin(0, 0, 30, 3)->Keys(0));
    }

    void AddScrollBar() {
        const Rect bar(frame_.Right() - 8, GridTop() + 1, 3, frame_.Bottom() - 6 - GridTop());
        // The order of the values matters: all lines, lines in sight, the value to select by, and
        // columns.
        const auto option = TouchOption::Create(
            Array<int32_t>::Of({LinesOf(w_, state_), grid_.Height, GameView::VALUE_SELECT, grid_.Width}));
        // The usual margin to the left would cover the ends of the last tab and of the last column.
        GameView::AddTouch(&g_, GameView::ID_VSCROLLBAR, bar.X, bar.Y, bar.Width, bar.Height,
                           GameView::VALUE_SCROLL, option->Margin(2, 40, 0, 0));
        // Lies on the same rectangle as the bar, with the lowest priority, so that it doesn't
        // compete with it.
        GameView::AddTouch(
            &g_, GameView::ID_SCROLLBG, bar.X, bar.Y, bar.Width, bar.Height, 0,
            TouchOption::Create(Array<int32_t>::Of({grid_.Width}), TouchOption::FLAG_MIN_PRIORITY));
    }

    void AddTabArrows() {
        if (SubForm::GetKeyMode() == KeyModes::Joystick)
            return velto::teskel::ui::Joystick::ShowOnceButtonZLZR(
                g_, frame_.X, frame_.Y + 11, frame_.Width, w_.type_.ToString() + u"_" + w_.state_.ToString());
        // Runs through 0, 1, 2 and 3, five updates each: a counter of 37 gives 17 / 5 = 3. Both
        // arrows move outwards by it.
        const int32_t drift = w_.loopCounter_ % 20 / 5;
        GameView::AddTouch(&g_, GameView::ID_ARROW, frame_.X - drift - 9, frame_.Y + 9, R::Com::Barw(),
                           map::Dir::LEFT, GameView::KEYID_LEFT,
                           TouchOption::Create()->Margin(50, -10, 20, 0));
        GameView::AddTouch(&g_, GameView::ID_ARROW, frame_.Right() + drift - 1, frame_.Y + 9, R::Com::Barw(),
                           map::Dir::RIGHT, GameView::KEYID_RIGHT,
                           TouchOption::Create()->Margin(-10, 50, 20, 0));
    }

    const SubForm& w_;
    const State& state_;
    Graphics& g_;
    const Size grid_ = SubForm::GetBuildTable();
    // Only the size is used. It isn't const because the constructor may lower the height, so the
    // cells must take theirs from here and not from the picture.
    Rect box_ = R::Buildui::Box()->GetBoundingRect();
    const int32_t tabHeight_ = R::Buildui::Tab()->GetBoundingRect().Height;
    Rect frame_;
};

String NameOf(const DataPack& entry) {
    if (entry == kDemolish) return SubForm::LT(u"撤去");
    if (entry == kRearrange) return SubForm::LT(u"配置換え");
    return entry.Name();
}

// Commands cost 0, which makes the bottom bar leave out coin and price.
int32_t PriceOf(const DataPack& entry) {
    if (const auto model = entry.Get<ChipModel>()) return model->GetBuildPrice();
    const auto area = entry.Get<ChipArea>();
    return area ? area->cost_ : 0;
}

void DrawBottomBar(const SubForm& w, const State& state, Graphics& g) {
    constexpr auto kStretched = velto::teskel::ui::Seb::WrapModes::Scale;
    Rect bar = R::Buildui::BuildBar()->GetBoundingRect();
    // Sets only the left edge and the width; the top follows from the view's height.
    GameView::GetBottomSize(bar.X, bar.Width);
    bar.Y = w.view_->GetGameHeight() - bar.Height;
    R::Buildui::BuildBar()->DrawRect(g, bar.X, bar.Y, bar.Width, bar.Height, 0, kStretched, kStretched);
    const Ref<DataPack>* entry = Chosen(w, Shown(w, state));
    if (!entry) return;
    g.SetColor(Graphics::WHITE);
    g.DrawText(NameOf(**entry), bar.X + 6, bar.Center().Y, 65, Graphics::ANCHOR_MIDDLE);

    // Keeps its place in proportion when the bar is stretched: a width of 320 gives 120.
    // Multiplying first matters, since 90 / 240 alone would be 0 in integers.
    const int32_t price = PriceOf(**entry), x = bar.X + bar.Width * 90 / 240;
    if (price <= 0) return;
    const auto small = pushed::FontSize(g, kRowFont);
    g.DrawString(SubForm::YEN(price), x + 15, bar.Y + 9, Graphics::ANCHOR_DEFAULT,
                 AppData::CheckMoney(price) ? Graphics::BLACK : Graphics::RED);
    // The scale lasts to the end of the function, so the coin is drawn after the text, which must
    // not shrink.
    const auto coin = pushed::Scale(g, 0.34f);
    R::Com::Money()->Draw(g, x, bar.Y + 7);
}

}  // namespace

void Draw(const SubForm& w, const State& state, Graphics& g) {
    const auto wholeView = pushed::NoOrigin(g);
    {
        const bool hasOwnArea = !w.pad_->IsOverlapStyle();
        if (hasOwnArea) w.BeginWindow(g);
        // Ends the window however the block is left. It is declared before inArea, so the origin
        // is restored first and the window ended after that.
        const Finally end([&] {
            if (hasOwnArea) w.EndWindow();
        });
        const auto inArea = pushed::NoOrigin(g);
        Sheet(w, state, g).Draw();
    }
    DrawBottomBar(w, state, g);
}

}  // namespace tarnwick::form::catalogue
