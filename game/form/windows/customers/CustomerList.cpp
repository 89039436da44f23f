// The customers who have been found, or only the people of city_. The first page_ shows their fans, the
// second what more fans will bring.
#include "game/data/flights/CityData.h"
#include "game/data/items/ItemData.h"
#include "game/data/people/Character.h"
#include "game/form/windows/customers/Roster.h"
#include "game/form/windows/shared/Answers.h"
#include "game/form/windows/shared/Lines.h"
#include "game/ui/AppDraw.h"
#include "game/ui/GUtil.h"

namespace tarnwick::form::customer_list {
namespace {

using data::Character;
using data::ItemData;
using roster::kRows;

constexpr int32_t kFansPage = 0, kPages = 2;

struct State {
    Ints rows;
};

void Prepare(SubForm& w, State& state) {
    if (w.city_) {
        // The residents of home are kept in Character, those of the other cities in the city
        // itself.
        const bool isHome = w.city_->id_ == data::CityData::ID_MY;
        state.rows = roster::Make(isHome ? Character::residents_ : w.city_->residents_, false);
    } else {
        state.rows = roster::Make(Character::customers_, true);
        w.select_ = 1;
    }
}

void Update(SubForm& w, State& state) {
    roster::MoveCursor(w, state.rows);
    TurnWithArrows(w.page_, kPages);
    // A row need not have a character, as some are headings; then chara is null and a press opens
    // nothing.
    if (Character* chara = roster::ChosenCharacter(w, state.rows); Selects() && chara) {
        const auto info = New<SubForm>(SubForm::TYPE_CUSTOMER_INFO);
        info->chara_ = chara;
        w.Push(info);
    } else if (Soft::MODORU) {
        w.Close();
    }
}

void DrawHeader(const SubForm& w, Graphics& g, const WindowInfo& window) {
    const int32_t y = window.Header.Y;
    g.SetColor(kHeadingBlue);
    if (w.page_ != kFansPage) return g.DrawString(u"ファンの数値でイベント発生", window.Header.X, y, kAround);
    g.DrawString(u"ファン", window.Area.Right() - 20, y, kFromRight);
    // The full list belongs to no city, so its header ends here.
    if (!w.city_) return;
    R::Com::CityIcon()->Draw(g, window.Box.Left + 10, y, w.city_->icon_, -1);
    g.DrawString(w.city_->name_, window.Box.Left + 28, y, kFromLeft, kInk);
}

void DrawFansAndPrize(Graphics& g, const Character& chara, int32_t right, int32_t y) {
    roster::DrawFans(g, chara, right - 58, y, 40);
    // -1 means that no prize is set, and ItemData must not be asked for it.
    if (chara.clearPrize_ == -1) return;
    // A prize that wasn't acquired yet is grey and faint. Both settings last until the end of the
    // method, so the icon has to be drawn last.
    const auto grey =
        pushed::BlendMode(g, Graphics::BLEND_GRAYSCALE, Graphics::WHITE, !chara.clearPrizeAcquired_);
    const auto faint = pushed::Opacity(g, 100, !chara.clearPrizeAcquired_);
    ui::AppDraw::DrawIcon(g, right - 14, y - 2, ItemData::Get(chara.clearPrize_));
}

void DrawMilestones(Graphics& g, const Character& chara, int32_t right, int32_t y) {
    constexpr int32_t kLocked = 214, kReached = 215, kStep = 18;
    // Sets the icons against the right edge: with three milestones x starts at right - 44, and
    // they are drawn at right - 52, right - 34 and right - 16.
    int32_t x = right + 10 - kStep * chara.satisfactionEvents_.Length();
    for (const Array<int32_t>& milestone : chara.satisfactionEvents_) {
        // Two numbers per milestone: its request, or -1 when a gift takes its place, and the fans
        // that it needs.
        const int32_t request = milestone[0], fans = milestone[1];
        const int32_t reached = request == -1 ? ItemData::Get(ItemData::ID_GIFT_BOX).icon_ : kReached;
        // With exactly as many fans as needed the milestone counts as reached: at 10 of 10 it
        // shows its reward, at 9 the locked icon with the number 10.
        ui::AppDraw::DrawIcon(g, x - 8, y - 2, chara.repeater_ < fans ? kLocked : reached);
        if (chara.repeater_ < fans) {
            const auto small = pushed::Scale(g, 0.67f);
            ui::GUtil::DrawNumImage(g, R::Com::Num18(), fans, x, y + 8, 0, kAround);
        }
        x += kStep;
    }
}

void Draw(const SubForm& w, const State& state, Graphics& g) {
    const WindowInfo window = Window::Draw2(&g, u"お客の一覧", {.page = w.page_, .pages = kPages});
    SubForm::DrawScroll(g, window, state.rows.Length(), kRows.rows, 0, GameView::VALUE_SELECT);
    DrawHeader(w, g, window);
    DrawFootnote(g, window, u"選択して詳細を見ます");

    const auto font = pushed::FontSize(g, kRowFont);
    for (const Row& row : RowsInSight(w, window, kRows, state.rows.Length())) {
        // Has to come before Character::Get, as a heading's entry isn't the id of a character.
        if (roster::IsHeading(state.rows[row.index])) {
            roster::DrawHeading(g, window, row, state.rows[row.index]);
            continue;
        }
        Character& chara = Character::Get(state.rows[row.index]);
        // The order is from the back to the front: the row, the customer, his numbers, and the
        // finger on top.
        BeginRow(g, window, kRows, row);
        roster::DrawCustomer(g, window, row, chara, row.ink);
        (w.page_ == kFansPage ? DrawFansAndPrize : DrawMilestones)(g, chara, window.Area.Right(), row.y + 1);
        DrawFinger(w, g, window, kRows, row);
    }
}

}  // namespace

extern constexpr WindowKind kWindow{.prepare = WithState<Prepare>,
                                    .update = WithState<Update>,
                                    .draw = WithState<Draw>,
                                    .rows = RowsOf<&State::rows>};

}  // namespace tarnwick::form::customer_list
