/*
 * Shows the game's short messages in a bar at the lower edge and adds arrows, level marks and
 * gains to them. Before each update and each drawing, it asks the top screen how much room that
 * screen's own bars take; without an answer, the messages are hidden. The base class supplies the
 * messages and their text, and the kind of message decides what is drawn besides.
 */
#include "game/component/PopupMessage.h"

#include "base/teskel/graph/Graph.h"
#include "base/teskel/ui/draw/Pushed.h"
#include "framework/component/WorldComponent.h"
#include "framework/form/FormManager.h"
#include "framework/surface/VfGameView.h"
#include "framework/ui/VfDataPack.h"
#include "game/R.h"
#include "game/data/items/GoodsData.h"
#include "game/data/people/Character.h"
#include "game/form/ChartForm.h"
#include "game/form/GameForm.h"
#include "game/form/MyFormBase.h"
#include "game/game/Human.h"
#include "game/game/events/Visitor.h"
#include "game/game/flights/TimeTable.h"
#include "game/ui/AppData.h"
#include "game/ui/AppDraw.h"
#include "game/ui/GUtil.h"

namespace tarnwick::component {

namespace pushed = velto::teskel::ui::pushed;
using form::MyFormBase;
using ui::GUtil;
using velto::teskel::ui::Graphics;

namespace {

constexpr char16_t kPlusMark[] = u"b";
constexpr int32_t kArrowBeyondText = 20;

// The arrow moves by one pixel every 14 frames: y - 1 for ages 0 to 13, y - 2 for 14 to 27, then
// back.
void DrawArrow(Graphics& g, int32_t x, int32_t y, int32_t age) {
    constexpr int32_t kBobFrames = 14;
    R::Com::Up()->Draw(g, x, y - 1 - age / kBobFrames % 2);
}

void DrawLevelMark(Graphics& g, int32_t right, int32_t y) {
    R::Com::Level()->DrawAnchor(g, right, y - 1, 0, Graphics::ANCHOR_RIGHT);
}

void DrawGain(Graphics& g, int32_t gain, float x, float y, int32_t anchor) {
    GUtil::DrawNumImage(g, R::Com::Num18(), kPlusMark, gain, nullptr, x, y, 0, anchor);
}

// The bar that tells about the person whom the camera follows. A passenger's ticket stands on it.
int32_t HeightOfBar(const game::Human& followed) {
    constexpr int32_t kTicket = 14;
    // Vehicles have no bar at all, so nothing is reserved for them.
    if (followed.type_ == game::Human::TYPE_VEHICLE) return 0;
    // Aircraft are excluded before the plan is looked at: they get the plain bar even with a
    // departure. Anyone else needs a plan of type Departure for the extra 14.
    const bool hasTicket = followed.type_ != game::Human::TYPE_PLANE && followed.plan_ &&
                           followed.plan_->type_ == game::TimeTable::Types::Departure;
    return form::GameForm::MAPINFO_BAR + (hasTicket ? kTicket : 0);
}

// How much of the lower edge the top screen needs for its own bars. None if it shows no messages now.
std::optional<int32_t> HeightOfBars() {
    using form::GameForm;
    const auto top = As<form::GameFormBase>(velto::framework::form::FormManager::Top());
    // No value means that messages are hidden; 0 would mean that they are shown and no bars are in
    // the way.
    if (!top || !top->IsActive()) return std::nullopt;
    const int32_t tours = top->apdat_->GetTourViewHeight();
    // Has to stand before the test of the state, which would otherwise hide the messages on the
    // chart whenever it isn't in its main state.
    if (As<form::ChartForm>(top)) return tours + GameForm::MAPINFO_BAR;
    if (!top->IsMainState() && top->state_ != GameForm::STATE_CATCH) return std::nullopt;
    // The camera may follow nothing, or something that isn't a Human. Then only the tours need
    // room.
    const auto followed = As<game::Human>(top->apdat_->world_->Camera().FollowTarget());
    return tours + (followed ? HeightOfBar(*followed) : 0);
}

// When a visitor appears in the corner, the bars make room for him.
int32_t LeftEnd() {
    constexpr int32_t kVisitorRoom = 26, kFrames = 4;
    const auto& visitors = ui::AppData::GetInstance().visitors_;
    if (visitors.empty()) return 0;
    int32_t left = 0, width = 0;
    velto::framework::surface::VfGameView::GetBottomSize(left, width);
    // Slides from 0 to 26 within the first 4 frames of the foremost visitor, so the bar doesn't
    // jump aside.
    return left + velto::teskel::graph::Graph::Easing(0, kVisitorRoom, kFrames, visitors.front()->frame_, 0);
}

}  // namespace

const TypeInfo& PopupMessage::Type() {
    static const TypeInfo type =
        TypeInfo::Class<PopupMessage>(u"component.PopupMessage", &VfPopupMessageComponent::Type());
    return type;
}

void PopupMessage::RegistAll() {
    constexpr int32_t kPlainBar = 0;
    // Registers kinds until ID_DISHUP is a valid one, so it must stay the highest id; a kind added
    // behind it wouldn't be registered. A second call adds nothing.
    while (Kinds() <= ID_DISHUP)
        Regist(kPlainBar);
}

// The time of a message only counts while it can be shown.
void PopupMessage::OnPreUpdate() {
    SetVisible(HeightOfBars().has_value());
}

void PopupMessage::OnPreDraw(Graphics&, velto::teskel::surface::SurfaceBase*) {
    const auto& view = velto::framework::surface::VfGameView::Instance();
    const std::optional<int32_t> bars = HeightOfBars();
    // Checked again although OnPreUpdate did so, because the top screen can change between update
    // and drawing.
    SetVisible(bars.has_value());
    const int32_t left = bars ? LeftEnd() : 0;
    // What is taken at the left also comes off the width, so the right edge stays put: with 26
    // taken from 240, the bar is 214 wide.
    SetPosition(left, 0, view.GetGameWidth() - left, view.GetGameHeight() - bars.value_or(0));
}

void PopupMessage::DrawChara(Graphics& g, int32_t x, int32_t y, const Pack& chara, const Message*) {
    if (const auto person = chara->Get<data::Character>())
        ui::AppDraw::DrawChara(g, x, y, R::Body::STAND_D, 0, *person);
}

// `message` may be null. Its kind is then -1, which ends in the default case before anything reads
// the message.
void PopupMessage::DrawText(Graphics& g, const String& text, const Rect& textRect, const Message* message) {
    constexpr int32_t kLevelRoom = 30;
    const int32_t kind = message ? message->Id : -1, right = textRect.Right(), y = textRect.Y;
    Rect room = textRect;
    // Keeps the text clear of the level mark and the number, which are drawn at the right end
    // inside the same rectangle.
    if (kind == ID_DISHUP) room.Width -= kLevelRoom;
    if (kind != ID_REPEATER) VfPopupMessageComponent::DrawText(g, text, room, message);

    switch (kind) {
        case ID_LVUP:
            DrawLevelMark(g, right - 15, y);
            break;
        case ID_REPEATER:
            DrawRegular(g, textRect, *message);
            break;
        case ID_MONEYUP:
            DrawGain(g, message->Option[0], right, y, Graphics::ANCHOR_RIGHT);
            break;
        case ID_DISHUP:
            DrawLevelMark(g, right - 17, y);
            GUtil::DrawNumImage(g, R::Com::NumLevel(), data::GoodsData::Get(message->Option[0]).level_,
                                right - 5, y - 1, 0, Graphics::ANCHOR_RIGHT);
            break;
        default:
            return;
    }
    // The arrow normally stands 20 beyond the text. With a dish it goes to the left end.
    DrawArrow(g, kind == ID_DISHUP ? textRect.X + 5 : right + kArrowBeyondText, y, message->Frame);
}

// Name, fans and money stand in columns, which get narrower if the bar is.
void PopupMessage::DrawRegular(Graphics& g, const Rect& line, const Message& message) {
    constexpr int32_t kFullWidth = 198, kGap = 3;
    constexpr int32_t kLabelColor = Graphics::GetColorOfRGB(60, 100, 200);
    // Widths are scaled in whole percent and never enlarged: a line of 99 gives 50, one of 250
    // stays at 100.
    const int32_t percent = std::min(line.Width * 100 / kFullWidth, 100);
    const auto scaled = [percent](int32_t length) { return percent * length / 100; };
    const auto font = pushed::FontSize(g, scaled(kFontSize));
    // Moves smaller letters down by half the height they lose, so they stay in the middle of the
    // line.
    const int32_t y = line.Y + (kFontSize - scaled(kFontSize)) / 2;
    const auto write = [&](const String& text, int32_t color, int32_t x, int32_t width, int32_t anchor) {
        g.SetColor(color);
        g.DrawText(text, x, y, width, anchor);
    };

    write(message.Chara->Name(), kTextColor, line.X, scaled(60), Graphics::ANCHOR_CENTER);

    // At full width, the label for fans covers 65 to 95 and its number starts at 98. The label for
    // money covers 125 to 165 and the sum starts at 168, which leaves it 30.
    const int32_t fans = line.X + scaled(60) + scaled(5), column = scaled(30);
    write(MyFormBase::LT(u"ファン"), kLabelColor, fans, column, Graphics::ANCHOR_RIGHT);
    {
        const bool shrunk = percent < 100;
        // The digits are pictures, which the font size doesn't change, so they are scaled
        // separately. The block ends the scaling before the money is written.
        const auto small = pushed::Scale(g, percent / 100.0f, shrunk);
        DrawGain(g, message.Option[0], fans + column + kGap, shrunk ? y : y - 0.5f, 0);
    }

    const int32_t money = fans + 2 * column, sum = money + scaled(40) + kGap;
    write(MyFormBase::LT(u"所持金"), kLabelColor, money, scaled(40), Graphics::ANCHOR_RIGHT);
    write(u"+" + MyFormBase::YEN(message.Option[1]), kTextColor, sum, line.Right() - sum, 0);
}

}  // namespace tarnwick::component
