/*
 * Draws the panels that surround the open main menu and makes them touchable. PrepareBoards takes
 * a snapshot into State, namely the indices of the next flights and a random choice of guests, and
 * DrawBoards reads it on each drawing without changing it. Stock, popularity and the progress of
 * the laboratory jobs are instead read afresh while drawing. Touch areas are registered as part of
 * drawing, so a panel that isn't drawn can't be touched. PrepareBoards has to run first, and the
 * window must already own its MenuComponent when DrawBoards is called.
 */
#include "game/form/windows/menus/Boards.h"

#include <algorithm>

#include "base/teskel/graph/Graph.h"
#include "base/teskel/ui/input/Joystick.h"
#include "base/teskel/util/text/GraphicsFont.h"
#include "framework/form/FormManager.h"
#include "framework/util/GraphicsUtil.h"
#include "framework/util/VfUtil.h"
#include "game/S.h"
#include "game/component/MenuComponent.h"
#include "game/data/flights/AirlineData.h"
#include "game/data/flights/AirplaneData.h"
#include "game/data/flights/CityData.h"
#include "game/data/items/ItemData.h"
#include "game/data/items/PartsData.h"
#include "game/data/people/Titles.h"
#include "game/game/Parts.h"
#include "game/game/flights/TimeTable.h"
#include "game/surface/GamePad.h"
#include "game/ui/AppDraw.h"

namespace tarnwick::form::main_menu {
namespace {

using namespace data;
using game::TimeTable;
using ui::AppDraw;
using velto::framework::form::FormManager;
using velto::framework::util::GraphicsUtil;
using velto::teskel::surface::TouchEvent;
using velto::teskel::surface::TouchOption;
using velto::teskel::type::Rect;
using velto::teskel::ui::Joystick;
using Flights = std::vector<Ref<TimeTable>>;

// The values also index the table of windows in AddBoardTouch, so the two orders must agree.
enum Board : int32_t { kFlightBoard, kCustomerBoard, kStockButton, kLaboBoard };  // the values of their areas
constexpr auto kStretched = velto::teskel::ui::Seb::WrapModes::Scale;

// ---- What they show

int32_t NextOfToday(const Flights& flights) {
    // Returns an index into the given timetable, or -1 if nothing is left today. It holds only as
    // long as the timetable isn't reordered.
    const auto now = AppData::GetGameCalendar();
    int32_t next = -1;
    for (int32_t i = 0; i < std::ssize(flights); i++) {
        const int64_t time = flights[i]->time_;
        const bool isToday = AppData::GetGameCalendar(time).DayNumber() == now.DayNumber();
        // A flight due at this very moment still counts. Tomorrow's flights don't, so late in the
        // day the row can stay blank.
        if (!isToday || time < now.GetTimeInMillis() || !flights[i]->IsExpected()) continue;
        // The strict comparison keeps the earlier entry when two flights share a time.
        if (next == -1 || time < flights[next]->time_) next = i;
    }
    return next;
}

// People from the cities of the airlines under contract, and from the neighbourhood.
std::vector<int32_t> ListRegulars(const AppData& game) {
    std::vector<int32_t> ids;
    const auto add = [&](const Character& chara) {
        // Someone with a repeater_ of 1 and no satisfaction yet isn't a regular.
        const bool stranger = chara.repeater_ == 1 && chara.satisfaction_ < 1;
        // The count prevents duplicates: two airlines may serve the same city, and a resident may
        // also belong to one of these cities.
        if (IsFound(chara) && !stranger && std::ranges::count(ids, chara.id_) == 0) ids.push_back(chara.id_);
    };
    for (const int32_t airline : game.landingSlot_) {
        // -1 marks a slot without an airline and an airline without a city; both must be ruled out
        // before the lookups below.
        if (airline == -1 || AirlineData::Get(airline).city_ == -1) continue;
        for (const int32_t chara : CityData::Get(AirlineData::Get(airline).city_).charas_)
            if (chara != -1) add(Character::Get(chara));
    }
    // Residents drop out once they reach REPEATER_MAX, a limit that the people from the cities
    // above don't have.
    for (const Character& chara : Character::data())
        if (chara.Check(chara.FLAG_RESIDENT) && chara.repeater_ < chara.REPEATER_MAX) add(chara);
    return ids;
}

// ---- How they look

void AddBoardTouch(Graphics& g, Board board, const Rect& area, const Ref<TouchOption>& option) {
    const SubForm::Id* const opens[] = {&SubForm::TYPE_TIMETABLE, &SubForm::TYPE_CUSTOMER_LIST,
                                        &SubForm::TYPE_STOCK, &SubForm::TYPE_LABORATORY};
    const int32_t gesture = board == kLaboBoard ? TouchEvent::TYPE_UP : TouchEvent::TYPE_CLICK;
    option->Flag(TouchOption::FLAG_TOUCH_LIGHT |
                 (board == kStockButton ? 0 : TouchOption::FLAG_MIN_PRIORITY));
    // Gesture and window are captured by value because the handler runs after this function has
    // returned and its table is gone.
    option->OnTouchEvent([gesture, type = opens[board]](const TouchEvent& e) {
        // The top window is looked up at the moment of the touch: if something else has opened
        // over the menu by then, the touch does nothing.
        const auto menu = As<SubForm>(FormManager::Top());
        if (e.type == gesture && SubForm::Is(menu, SubForm::TYPE_MAIN_MENU)) menu->GiveWayTo(*type);
    });
    GameView::AddTouch(&g, GameView::ID_DLGSEL, area.X, area.Y, area.Width, area.Height, board, option);
}

Ref<TouchOption> WithButton(Joystick::Buttons button, int32_t x, int32_t y) {
    return TouchOption::Create()->Button(static_cast<int32_t>(button), x, y, kCentred, 100);
}

void DrawStockButton(const SubForm& w, Graphics& g, int32_t x, int32_t y) {
    // While pressed, the whole button moves down by one pixel, its number and touch area included,
    // since all of them use y.
    if (w.view_->CheckTouch(GameView::ID_DLGSEL, kStockButton)) y++;
    g.FillRoundRect(x, y, 50, 16, 3, Graphics::BLACK);
    g.FillRoundRect(x, y, 50, 15, 3, Graphics::GRAY);
    g.FillRoundRect(x + 1, y + 1, 48, 13, 2, Graphics::GetColorOfRGB(230, 245, 250));
    {
        // The scale ends with this block, so the number below keeps its full size.
        const auto small = pushed::Scale(g, 0.67f);
        R::Game::Store()->Draw(g, x + 3, y + 2);
    }
    GraphicsUtil::DrawNumImage(g, R::Com::Num18(), AppData::GetStock(), x + 47, y + 3, 0, kFromRight);
    AddBoardTouch(g, kStockButton, {x, y, 50, 16},
                  WithButton(Joystick::Buttons::ZL, x, y)->Margin(20, 20, 20, 10));
}

void DrawBottomBar(const SubForm& w, Graphics& g) {
    constexpr int32_t kHeight = 17;
    const int32_t y = w.view_->GetGameHeight() - kHeight;
    int32_t left = 0, width = 0;
    GameView::GetBottomSize(left, width);
    g.BeginStretchArea(left, width, 2 * kMiddle);
    // Closes the stretch area on the early returns below as well as at the end.
    const Finally end([&] { g.EndStretchArea(); });
    const int32_t right = left + width;
    R::Com::Btminfobar()->DrawRect(g, left, y, width, kHeight, 0, kStretched, kStretched);
    R::Com::Btminfobar()->DrawAnchor(g, right, y, 1, kFromRight);
    DrawStockButton(w, g, left + 5, y + 1);
    if (AppData::Check(savedata::SaveData::FLAG_FAIR)) {
        R::Com::FairGauge()->DrawAnchor(g, left + 98, y - 1, 0, kFromRight);
        AppDraw::DrawFairGauge(g, left + 100, y + 5, 40, Percent(S::FairGauge(), AppData::GetFairGaugeMax()));
    }
    const auto small = pushed::Scale(g, 0.8f);
    GraphicsUtil::DrawNumImage(g, R::Com::Num22(), AppData::GetPopularity(), right - 8, y + 4, 0, kFromRight);
    if (w.Jp()) return R::Com::HotelPopularity()->Draw(g, right - 88, y + 4);
    // Outside Japanese the label is first tried as a font picture; only if that draws nothing is
    // it written as text, squeezed into 62 pixels.
    if (velto::teskel::util::GraphicsFont::Draw(g, u"port_pop", right - 88, y + 3.5f, 50,
                                                Graphics::ANCHOR_DEFAULT))
        return;
    g.SetColor(Graphics::WHITE);
    g.DrawTextBold(u"空港人気", right - 88, y + 3.5f, 62, Graphics::GetColorOfRGB(70, 108, 140), kFromLeft);
}

void DrawRegular(Graphics& g, const Character& chara, int32_t left, int32_t right, int32_t y) {
    g.FillRect(left + 1, y - 12, right - left - 2, 12, Graphics::GetColorOfRGB(215, 231, 234));
    {
        float x = left + 10, ground = y;
        // Characters with a group are drawn smaller. The block ends the scale before the name and
        // the numbers are drawn.
        const auto small = pushed::Scale(g, chara.group_.Length() > 0 ? 0.65f : 0.8f);
        const auto together = pushed::LocalCoordinates(g, x, ground);
        AppDraw::DrawChara(g, x, ground, R::Body::BUSTUP, 0, chara);
    }
    g.SetColor(kInk);
    // The name starts at left + 20, so 57 pixels end at left + 77, just before the flag at left +
    // 80.
    const int32_t room = chara.city_ != -1 ? 57 : 75;  // up to its flag, or to the number of visits
    g.DrawText(NameBesideFlag(chara), left + 20, y - 11, room, kFromLeft);
    if (chara.city_ != -1)
        R::Com::CityIcon()->Draw(g, left + 80, y - 12, CityData::Get(chara.city_).icon_, -1);
    GraphicsUtil::DrawNumImage(g, R::Com::Num20(), chara.repeater_, right - 42, y - 11, 0, kFromRight);
    {
        // Converts the satisfaction into a bar of up to 25 pixels, which fits inside the frame of
        // 30 drawn below.
        const int32_t filled =
            velto::teskel::graph::Graph::Easing(0, 25, chara.GetSatisfactionMax(), chara.satisfaction_, 0);
        const auto flat = pushed::Transform(g, velto::teskel::ui::Matrix::Scale(1, 0.8f, 0, 0));
        R::Com::EstimationGague()->DrawHorizontalLayer(g, right - 40, y - 11, 30, 0, 0);
        R::Com::EstimationGague()->DrawRepeat(g, right - 38, y - 9, filled, -1, 1);
    }
    // True in the second half of each ten visits: 15 to 19 show the icon, 10 to 14 don't, and from
    // REPEATER_MAX on it is gone.
    const bool nearPresent = chara.repeater_ < chara.REPEATER_MAX && chara.repeater_ % 10 >= 5;
    // The test for empty also protects front() below.
    if (!nearPresent || ItemData::boxItems_.empty()) return;
    const auto small = pushed::Scale(g, 0.5f);
    AppDraw::DrawIcon(g, right - 9, y - 10, *ItemData::boxItems_.front());
}

void DrawCustomerBoard(const State& state, Graphics& g, int32_t left, int32_t right, int32_t bottom) {
    constexpr int32_t kPitch = 13;
    const int32_t rows = state.regulars.Length();
    // With nobody to show, neither the panel nor its touch area exists.
    if (rows == 0) return;
    // The panel grows upwards from a fixed lower edge. Five rows make it 66 high, starting at
    // bottom - 84 and ending at bottom - 18.
    const Rect board(left, bottom - kPitch * rows - 19, right - left, kPitch * rows + 1);
    g.FillRect(board.X, board.Y, board.Width, board.Height, Graphics::GetColorOfRGB(111, 128, 173));
    for (int32_t i = 0; i < rows; i++) {
        const int32_t top = board.Y + kPitch * i;
        if (i > 0) g.FillRect(left + 1, top, board.Width - 2, 1, Graphics::GetColorOfRGB(211, 214, 220));
        DrawRegular(g, Character::Get(state.regulars[i]), left, right, top + kPitch);
    }
    AddBoardTouch(g, kCustomerBoard, board, TouchOption::Create());
}

void DrawFlight(Graphics& g, const String& label, const Flights& flights, int32_t index, int32_t left,
                int32_t right, int32_t y) {
    // The empty fields are drawn before the index is checked, so the board keeps its shape when
    // there is no flight.
    g.FillRect(left, y, right - left, 14, Graphics::BLACK);
    g.SetColor(kHeadingBlue);
    g.DrawText(label, left + 2, y + 2, 31, kAround);
    g.SetColor(40, 40, 40);
    g.FillRect(left + 35, y + 1, 32, 12);
    g.FillRect(left + 68, y + 1, 57, 12);
    g.FillRect(left + 126, y + 1, right - left - 127, 12);
    // The upper bound matters too: the index was taken when the menu was prepared, and the
    // timetable may have become shorter since.
    if (index < 0 || index >= std::ssize(flights)) return;

    const TimeTable& flight = *flights[index];
    const auto time = AppData::GetGameCalendar(flight.time_);
    g.SetColor(230, 230, 230);
    g.DrawText(flight.flightNo_, left + 36, y + 2, 30, kFromLeft);
    if (flight.city_) g.DrawText(flight.city_->name_, left + 69, y + 2, 55, kAround);
    // Only the minutes are padded, so five past nine reads 9:05.
    g.DrawText(String::Of(time.Hour()) + u":" + SubForm::Format(time.Minute(), 2, u'0'), left + 126, y + 2,
               right - left - 129, kFromRight);
}

void DrawFlightBoard(const SubForm& w, const State& state, Graphics& g, int32_t left, int32_t right,
                     int32_t bottom) {
    // Departures stand 13 pixels above arrivals. The rows are 14 high and so share one line of
    // pixels, and a single touch area covers both.
    DrawFlight(g, u"到着", w.apdat_->arriveTimeTable_, state.nextArrival, left, right, bottom - 32);
    DrawFlight(g, w.Jp() ? String(u"出発") : String(u"出発_"), w.apdat_->depatureTimeTable_,
               state.nextDeparture, left, right, bottom - 45);
    AddBoardTouch(g, kFlightBoard, {left, bottom - 46, right - left - 1, 27},
                  WithButton(Joystick::Buttons::X, left, bottom - 46));
}

// A row for each job, beside the laboratory's entry.
void DrawLaboBoard(const SubForm& w, Graphics& g, const Rect& entry) {
    constexpr int32_t kLeft = 80, kIcon = 82, kPitch = 20;
    // The right edge is at most 236: a view 240 wide gives a row of 156, one 200 wide gives 116.
    Rect row(kLeft, w.pad_->IsOverlapStyle() ? 22 : entry.Y + 3,
             std::min(w.view_->GetGameWidth() - 4, 236) - kLeft, entry.Height - 6);
    // Draws one job and then moves the shared row down for the next. Drawing the icon has to come
    // before that step, because the icon functions read row.Y when called, not when made.
    const auto draw = [&](const String& text, const String& name, int64_t done, int64_t total,
                          const auto& drawIcon) {
        const int32_t middle = row.Y + row.Height / 2;
        R::Com::Menuprgbar()->DrawRect(g, row.X, row.Y, row.Width, row.Height, 0, kStretched, kStretched);
        drawIcon();
        g.SetColor(Graphics::WHITE);
        g.DrawText(SubForm::LT(text, name), 98, middle, 100, Graphics::ANCHOR_MIDDLE);
        g.DrawString(String::Of(Percent(done, total)) + u"%", row.Right() - 6, middle,
                     kFromRight | Graphics::ANCHOR_MIDDLE);
        // Each row adds an area with the same number, so a touch on whichever job opens the
        // laboratory.
        AddBoardTouch(g, kLaboBoard, row, TouchOption::Create());
        row.Y += kPitch;
    };
    const auto iconOf = [&](const auto& record) {
        return [&] { AppDraw::DrawIcon(g, kIcon, row.Y + 2, record); };
    };

    for (const ItemData* item : ItemData::researchItems_)
        if (item->state_ == item->STATE_RESEARCH)
            draw(u"『<0>』の研究", item->name_, item->researchProgress_, item->GetResearchTime(),
                 iconOf(*item));
    for (const AirplaneData& model : AirplaneData::data())
        if (model.improveType_ != AirplaneData::ImproveTypes::None)
            draw(u"『<0>』の改良", model.name_, model.improveProgress_, model.GetImproveTime(),
                 [&] { AppDraw::DrawIcon(g, kIcon, row.Y - 1, model, -1, 14); });
    // A job here holds the item's id and its progress.
    for (const Ints& job : w.apdat_->analyzeItems_) {
        const ItemData& item = ItemData::Get(job[0]);
        draw(u"『<0>』の分解", item.name_, job[1], item.GetAnalyzeTime(), iconOf(item));
    }
    // A job here holds the part's id, a value that selects both the name and the time needed, and
    // the progress.
    for (const Ints& job : w.apdat_->upgradeParts_) {
        const PartsData& parts = PartsData::Get(job[0]);
        draw(u"『<0>』の作成", game::Parts::GetName(parts, job[1]), job[2],
             game::Parts::GetUpgradeTime(parts, job[1]), iconOf(parts));
    }
}

}  // namespace

void PrepareBoards(SubForm& w, State& state) {
    constexpr int32_t kMostRegulars = 5;
    state.nextDeparture = NextOfToday(w.apdat_->depatureTimeTable_);
    state.nextArrival = NextOfToday(w.apdat_->arriveTimeTable_);
    std::vector<int32_t> ids = ListRegulars(*w.apdat_);
    // Removes guests at random one by one, so those who stay keep their order: eight become five
    // after three draws.
    while (std::ssize(ids) > kMostRegulars)
        ids.erase(ids.begin() + velto::framework::util::VfUtil::Random(static_cast<int32_t>(ids.size())));
    state.regulars = Ints::Of(ids);
}

void DrawBoards(const SubForm& w, const State& state, Graphics& g) {
    constexpr int32_t kFlightsHeight = 32;
    DrawBottomBar(w, g);
    // The boards are 156 wide where there is room, as in a view 320 wide, from 160 to 316. In a
    // narrow view the left edge stops at 80.
    const int32_t left = std::max(80, w.view_->GetGameWidth() - 160), right = w.view_->GetGameWidth() - 4;
    // Only an overlap-style pad covers the boards; they give way by 24 pixels, or by 52 if the
    // fourth soft key has a label.
    const int32_t keys = !w.pad_->IsOverlapStyle() ? 0 : w.GetSoftLabel4().IsNull() ? 24 : 52;
    const int32_t bottom = w.view_->GetGameHeight() - 4 - keys;
    const auto small = pushed::FontSize(g, kRowFont);
    // The customers move up as soon as FirstPlane isn't 0, while the flight board appears only at
    // 1.
    DrawCustomerBoard(state, g, left, right, S::FirstPlane() == 0 ? bottom : bottom - kFlightsHeight);
    if (S::FirstPlane() == 1) DrawFlightBoard(w, state, g, left, right, bottom);
    // No laboratory entry in the menu means no board, as its rows take their height from that
    // entry.
    if (const auto labo =
            w.GetComponent<component::MenuComponent>()->GetMenuItem(component::MenuComponent::ID_LABO))
        DrawLaboBoard(w, g, labo->DisplayRect);
}

}  // namespace tarnwick::form::main_menu
