// The first page: a facility's picture and its figures. One that people visit has them side by side; any
// other stands large in the middle.
#include <algorithm>

#include "base/teskel/graph/Graph.h"
#include "base/teskel/ui/app/IApplication.h"
#include "base/teskel/ui/image/Image.h"
#include "base/teskel/ui/text/Balloon.h"
#include "framework/map/data/ModelCore.h"
#include "game/S.h"
#include "game/data/facilities/ChipArea.h"
#include "game/data/flights/AirplaneData.h"
#include "game/data/items/ItemData.h"
#include "game/data/items/PartsData.h"
#include "game/form/windows/facilities/info/Info.h"
#include "game/form/windows/goods/Goods.h"
#include "game/form/windows/research/Research.h"
#include "game/game/Parts.h"
#include "game/map/GameMap.h"
#include "game/map/PlaneSearch.h"
#include "game/map/building/grounds/Spot.h"
#include "game/map/building/services/Labo.h"
#include "game/ui/AppDraw.h"
#include "game/ui/GUtil.h"
#include "game/ui/TouchGuide.h"

namespace tarnwick::form::facility_info {
namespace {

using data::ChipModel;
using data::GoodsData;
using map::Building;
using map::building::Labo;
using ui::AppDraw;
using velto::teskel::graph::Graph;
using velto::teskel::surface::TouchOption;
using velto::teskel::type::Point;
using velto::teskel::type::Rect;
using velto::teskel::ui::Balloon;

// What stands on the map shows its own frame. Otherwise the model's is taken, and a negative one
// becomes 0.
int32_t ModelFrame(const SubForm& w) {
    return w.mapchip_ ? w.mapchip_->Frame() : std::max(w.chipModel_->frame_, 0);
}

int32_t Mood(const SubForm& w) {
    return w.building_ ? Scenery(*w.building_) : w.chipModel_->GetMood();
}

// Null before it is built and for a model that takes no parts, as well as when nothing is fitted.
// Callers have to check for it.
Ref<game::Parts> FittedPart(const SubForm& w) {
    return w.building_ && w.chipModel_->HasParts() ? w.building_->parts_ : nullptr;
}

void Explain(Graphics& g, const WindowInfo& window, const String& text) {
    const int32_t margin = SubForm::Jp() ? 8 : 2;
    DrawExplanation(g, text, window.Box.Left + margin, window.Area.Bottom() - 18,
                    window.Box.Width() - 2 * margin, 24);
}

// ---- Side by side

void DrawFittingBalloon(Graphics& g, const Ints& effect, const Point& at) {
    // The drawing is handed over as a function that holds its own copy of the effect variable, so
    // it does not depend on the parameter. The balloon passes in the room where the icon goes.
    Balloon balloon(u"", Balloon::COLOR_BLUE);
    balloon.SetSpace(16, 0, 7, 0, [effect](Graphics& g, float, const auto& room, const auto&) {
        // The sparkle has its own count, which starts kFittedSparkle frames late. At frame 6 it is
        // 0 and nothing is drawn yet; at frame 7 it is 1, and from there it runs until the
        // animation has no more frames.
        const int32_t x = ToInt(room.left), y = ToInt(room.top),
                      sparkle = effect[kFittedFrame] - kFittedSparkle;
        AppDraw::DrawIcon(g, x, y, data::PartsData::Get(effect[kFittedPart]), effect[kFittedLevel]);
        if (sparkle > 0 && sparkle < R::Effect::ItemUseSuccess()->Length())
            R::Effect::ItemUseSuccess()->Draw(g, x + 8, y + 8, sparkle, -1);
    });
    balloon.Draw(g, at.X, at.Y - Graph::Easing(0, 3, 3, effect[kFittedFrame], 80));
}

void DrawPictureBox(const SubForm& w, Graphics& g, const WindowInfo& window, int32_t right) {
    constexpr int32_t kPink = Graphics::GetColorOfRGB(255, 128, 200),
                      kSky = Graphics::GetColorOfRGB(0, 200, 255), kLawn = Graphics::GetColorOfRGB(0, 200, 0);
    // Keeps 10 pixels free on either side: the box starts at Left + 10 and ends at right - 10.
    const Rect box(window.Box.Left + 10, window.Box.Top + 15, right - window.Box.Left - 20,
                   window.Area.Bottom() - window.Box.Top - 39);
    // The frame is made of full rectangles, each covering the middle of the one before. The order
    // matters: pink shows as the outer pixel, white as the inner one, and the picture's background
    // fills the rest.
    g.FillRect(box.X - 2, box.Y - 2, box.Width + 4, box.Height + 4, kPink);
    g.FillRect(box.X - 1, box.Y - 1, box.Width + 2, box.Height + 2, Graphics::WHITE);
    ui::GUtil::FillGradientRect(g, box.X, box.Y, box.Width, box.Height, kSky, kSky, kLawn, kLawn);
    {
        // The clipping keeps a large picture within the frame. It ends with this block, as does
        // the dimming, so the balloon below may reach over the edge and keeps its full colour.
        const auto inside = pushed::Clip(g, box.X, box.Y, box.Width, box.Height);
        const auto dimmed = pushed::RenderMode(g, Graphics::OP_REPL, 128, 128, IsBusy(w));
        if (!w.chipArea_) {
            // An area is shown by its image instead of a model. If there is no image, just the
            // background remains.
            DrawModelWithin(g, *w.chipModel_, ModelFrame(w), box);
        } else if (const auto& image = w.chipArea_->tmpImage_) {
            g.DrawImage(image, box.Center().X - image->GetWidth() / 2,
                        box.Center().Y - image->GetHeight() / 2);
        }
    }
    if (!w.equipEffect_.IsNull()) DrawFittingBalloon(g, w.equipEffect_, box.Center());
}

void DrawFigures(const SubForm& w, Graphics& g, const Rect& area) {
    const ChipModel& model = *w.chipModel_;
    const Ref<Building>& facility = w.building_;
    // A facility that stands shows its own figures; before that, those of the model are shown, and
    // there is no best profit yet.
    const int32_t quality = facility ? facility->GetTotalQuality() : model.GetQuality();
    const int32_t best = facility ? facility->bestProfit_ : 0;
    // Both numbers end at the same place, so one with three digits moves the two of them by 6.
    // With a quality of 120 and a mood of 35 in the Japanese layout, both end at area.X + 46
    // instead of area.X + 40.
    const int32_t digitsEnd = area.X + (SubForm::Jp() ? 40 : 46) + (std::max(quality, Mood(w)) > 99 ? 6 : 0);
    const int32_t second = area.X + 55, upper = area.Y + 12, lower = area.Y + 30;
    DrawFitted(g, u"人気", area.X, upper, 31, kFromLeft, kHeadingBlue);
    DrawFitted(g, u"景色", area.X, lower, 25, kFromLeft, kHeadingBlue);
    g.SetColor(kInk);
    DrawQuality(g, quality, digitsEnd, upper);
    DrawMood(g, Mood(w), digitsEnd, lower);
    // Without a charge there is neither a price nor a record to name, so the right half stays
    // empty.
    if (model.chargeType_ == ChipModel::ChargeTypes::None) return;
    DrawCaption(g, model.GetChargeName(), second, upper);
    DrawCaption(g, u"最高", second, lower);
    const int32_t room = area.Right() - second - (SubForm::Jp() ? 21 : 27);
    // The value ends at the right edge and may take what the caption leaves over. A best profit of
    // 0 means that there is no record yet and is written as dashes below.
    DrawFitted(g, model.GetChargeValue(facility ? facility->GetCharge() : model.GetCharge()), area.Right(),
               upper, room, kFromRight, kInk);
    DrawFitted(g, best > 0 ? model.GetChargeValue(best) : String(u"--"), area.Right(), lower, room,
               kFromRight, best > 0 ? Graphics::BLUE : kInk);
}

// The bar behind the goods or the part. It also takes taps on them.
void DrawSlotBar(const SubForm& w, Graphics& g, const Rect& bar) {
    constexpr int32_t kMargin = 5;
    if (w.select_ == kSlotRow) {
        g.FillRect(bar.X, bar.Y, bar.Width, bar.Height, Window::SelectBackColor());
        R::Com::FingerL()->Draw(g, bar.Right() + 1, bar.Y + 9);
    }
    // While the facility is working the bar still shows the selection but takes no taps.
    if (IsBusy(w)) return;
    // The value carries the row, numbered as in select_. The margin adds 5 pixels on each side, so
    // a bar 16 high can be hit over 26.
    GameView::AddTouch(
        &g, GameView::ID_DLGSEL, bar.X, bar.Y, bar.Width, bar.Height, GameView::VALUE_SELECT | kSlotRow,
        TouchOption::Create(TouchOption::FLAG_TOUCH_F_RECT)->Margin(kMargin, kMargin, kMargin, kMargin));
}

void DrawPart(const SubForm& w, Graphics& g, const Rect& area) {
    // The bar lies 44 below the top, as that of the goods does. The two would cover each other, so
    // a model is expected to have one or the other.
    const Rect bar(area.X + 31, area.Y + 44, area.Width - 30, 16);
    const int32_t ink = w.select_ == kSlotRow ? Window::SelectTextColor() : kInk;
    DrawFitted(g, u"用品", area.X, bar.Y + 4, 29, kFromLeft, kHeadingBlue);
    DrawSlotBar(w, g, bar);
    const Ref<game::Parts> part = FittedPart(w);
    if (!part) return g.DrawString(u"------", bar.Center().X, bar.Y + 3, kAround, ink);
    AppDraw::DrawIcon(g, bar.X + 1, bar.Y, *part);
    DrawFitted(g, part->GetName(), bar.X + 19, bar.Y + 3, bar.Width - 20, kFromLeft, ink);
}

void DrawGoodsSlot(const SubForm& w, Graphics& g, int32_t slot, int32_t x, int32_t y) {
    constexpr int32_t kFirstAura = 10;
    // Before it is built, each slot shows the default goods, or is empty if there are none.
    // Afterwards the facility's own goods count: with 3 slots and 2 entries in goods_, the third
    // is drawn empty.
    const GoodsData* goods = GoodsData::Find(w.chipModel_->goodsDefault_);
    if (w.building_) goods = slot < w.building_->goods_.Length() ? w.building_->goods_[slot] : nullptr;
    DrawSlot(g, x, y, goods ? kGoodsSlot : kEmptySlot);
    if (!goods) return;
    // Rating and aura come from a facility that stands, so a model just gets the plain icon.
    if (!w.building_) return AppDraw::DrawIcon(g, x, y, *goods, w.chipModel_, -1);
    goods::DrawRatedIcon(g, x, y, *goods, *w.chipModel_);
    const Ints info = w.building_->GetGoodsInfo(goods->id_);
    if (info.IsNull() || info[Building::GINFO_AURA] < 1) return;
    // Runs 0, 0, 1, 1 over four frames, so each picture stays for two. An aura of 1 switches
    // between the frames 12 and 13, one of 2 between 14 and 15.
    const int32_t flicker = velto::teskel::ui::IApplication::TotalFrames() % 4 / 2;
    R::Com::Aura()->Draw(g, x + 8, y + 16, kFirstAura + 2 * info[Building::GINFO_AURA] + flicker, -1);
}

void DrawGoods(const SubForm& w, Graphics& g, const Rect& area) {
    constexpr int32_t kPitch = 18;
    const int32_t slots = w.chipModel_->GetGoodsSlotNum();
    // Grows with the number of slots: 3 of them take 3 * 18 + 2 = 56 pixels. The icons start 2
    // pixels in.
    const Rect bar(area.X + 53, area.Y + 44, kPitch * slots + 2, 18);
    DrawFitted(g, u"販売商品", area.X, bar.Y + 4, 51, kFromLeft, kHeadingBlue);
    DrawSlotBar(w, g, bar);
    for (int32_t slot = 0; slot < slots; slot++)
        DrawGoodsSlot(w, g, slot, bar.X + 2 + kPitch * slot, bar.Y + 1);
    if (S::TouchguideGoods() == 1) w.apdat_->touchGuide_()->DrawTouchGuide(g, bar.Right() - 6, bar.Y + 7);
}

// Puts one thing at most into the footer, and the order decides which. What is not finished can
// just be closed, then come the states that rule out a command, and the use of items is offered
// last.
void DrawStatus(const SubForm& w, const State& state, Graphics& g, const WindowInfo& window) {
    const bool isChosen = w.select_ == kCommandRow;
    if (!w.building_ || w.building_->IsConstructing()) {
        DrawFooterCommand(w, g, window, u"閉じる", isChosen);
        return;
    }
    // Has to be asked before IsBusy. If that holds during the change as well, its bare return
    // would leave the footer empty instead of giving the reason.
    if (w.building_->WorkingMode() == static_cast<int32_t>(Building::WorkingModes::Upgrade))
        return DrawFootnote(
            g, window,
            w.chipModel_->HasGoods() ? String(u"商品の入れ替え中です") : String(u"設定の変更中です"));
    if (IsBusy(w)) return;
    if (!state.isReached) return DrawFootnote(g, window, u"入り口から辿りつけません", Graphics::RED);
    // This is for facilities that come to this layout by TYPE_PRODUCTS alone. They have no further
    // pages and get no command for items.
    if (!HasPages(w)) return;
    const Rect command =
        DrawFooterCommand(w, g, window, u"アイテムを使う", isChosen, GameView::VALUE_SELECT | kCommandRow);
    // The place of the command is known once it has been drawn, so the guide's point is set here,
    // in the middle of the drawing.
    if (w.apdat_->touchGuide_()->IsShow(ui::TouchGuide::ID_ITEM)) w.touchGuidePoint_ = command.Center();
}

void DrawSideBySide(const SubForm& w, const State& state, Graphics& g, const WindowInfo& window) {
    const ChipModel& model = *w.chipModel_;
    constexpr int32_t kPicture = 68;
    const Rect figures(window.Area.X + kPicture, window.Area.Y, window.Area.Width - kPicture,
                       window.Area.Height);
    DrawPictureBox(w, g, window, figures.X);
    {
        // The small font is for the figures and the explanation. The block ends it before
        // DrawStatus, so the footer is not drawn with it.
        const auto small = pushed::FontSize(g, kRowFont);
        DrawFigures(w, g, figures);
        if (model.HasParts()) DrawPart(w, g, figures);
        if (model.HasGoods()) DrawGoods(w, g, figures);
        // The part is explained while its row is selected and something is fitted there. Otherwise
        // the text is that of the area, or of the model if there is no area.
        const Ref<game::Parts> part = w.select_ == kSlotRow ? FittedPart(w) : nullptr;
        Explain(g, window, part ? part->GetExplain() : w.chipArea_ ? w.chipArea_->explain_ : model.Explain());
    }
    DrawStatus(w, state, g, window);
}

// ---- Large. `foot` is the lowest corner of the ground under it.

// With its own number on the sign.
void DrawGate(const SubForm& w, Graphics& g, const Point& foot) {
    // The floor under the gate is optional: without a ground to be found, a null is passed on for
    // it.
    const ChipModel* floor = ChipModel::Find(w.chipModel_->sampleGround_);
    w.chipModel_->Core()->Draw(g, foot.X, foot.Y, 0, ModelFrame(w), w.apdat_->map_(), kStanding,
                               floor ? floor->Core() : nullptr, true, w.mapchip_.Get());
}

// At this scale even the bus at the far corner fits.
void DrawStand(const Building& stand, Graphics& g, const Point& foot) {
    // The marshaller has ten frames for each direction, so direction 2 begins at frame 20. The
    // tractor and the bus share one set with a frame for each direction, the bus from 4 on: in
    // direction 2 they are frames 2 and 6.
    constexpr int32_t kPoses = 10, kFirstBus = 4;
    constexpr float kScale = 0.7f;
    struct Figure {
        velto::teskel::ui::Seb* set;
        int32_t frame;
        Point at;
    };
    // The extension is used without a check, so the building must be a stand. DrawLarge makes sure
    // of it by the id.
    const auto spot = stand.GetExtension<map::building::Spot>();
    const int32_t dir = spot->marshallerDir_;
    std::vector<Figure> crew;
    if (spot->IsShowMarshaller())
        crew.push_back({R::Game::MarshallerSpot().Get(), dir * kPoses, spot->GetMarshallerPosition()});
    if (spot->IsShowTractor()) crew.push_back({R::Game::SpotCar().Get(), dir, spot->GetTractorPosition()});
    if (spot->IsShowBus())
        crew.push_back({R::Game::SpotCar().Get(), kFirstBus + dir, spot->GetBusPosition()});
    // Whoever is further down the picture is drawn later and covers those behind. At the same
    // height the order stays marshaller, tractor, bus.
    std::ranges::stable_sort(crew, {}, [](const Figure& figure) { return figure.at.Y; });
    const auto smaller = pushed::Scale(g, kScale);
    DrawModel(g, stand.Model(), stand.Frame(), foot);
    // The crew's positions are those on the map. This point of the map corresponds to foot, and
    // the distances from it are scaled by hand to match the smaller model: someone 20 to the right
    // of it is drawn 14 to the right of foot.
    const Point origin(stand.GetCenter().X, stand.GetCenter().Y + map::GameMap::SIZE_H);
    for (const auto& [set, frame, at] : crew)
        set->Draw(g, foot.X + (at.X - origin.X) * kScale, foot.Y + (at.Y - origin.Y) * kScale, frame, -1);
}

void DrawScenery(const SubForm& w, Graphics& g, int32_t x, int32_t y) {
    const ChipModel& model = *w.chipModel_;
    const bool givesMood = model.Check(ChipModel::FLAG_GARDEN) && model.id_ != ChipModel::ID_STOOL;
    DrawCaption(g, ChipModel::GetMoodName(), x - 5, y, kFromRight);
    ui::GUtil::DrawNumImage(g, R::Com::Num21(), givesMood ? String(u"a") : String(u""), Mood(w), u"", x + 5,
                            y - 1, 0, kFromLeft);
    // The mark is for a model whose mood is above its usual one; at the usual value or below it
    // there is none.
    if (model.GetMood() <= model.GetUsualMood()) return;
    // Reckons with one character more than the number has, whether or not there is a sign in
    // front. At a digit width of 8, a mood of 25 takes 24 pixels, so the mark stands at x + 39.
    const int32_t digitsWidth = R::Com::Num21()->GetBRect(0).Width * (String::Of(Mood(w)).Length() + 1);
    R::Game::UpDown()->Draw(g, x + digitsWidth + 15, y - 3);
}

void DrawMerits(const SubForm& w, Graphics& g, int32_t y) {
    constexpr int32_t kSecondColumn = 135, kFirstColumn = 85, kRight = 218;
    const ChipModel& model = *w.chipModel_;
    const auto draw = [&](const String& caption, const String& value) {
        // If both are too long, the caption gets smaller, not the value.
        constexpr int32_t kGap = 10;
        // Of the 73 pixels for both, the value is served first. If it is 40 wide, a caption of 50
        // is pressed into 33 and the value starts at 178. The caption keeps at least 10, though:
        // beside a value of 70 it gets those, and the value then has to fit into 63.
        const int32_t room = kRight - kSecondColumn - kGap - g.StringWidth(value);
        const int32_t width = std::min(g.StringWidth(caption), std::max(room, kGap));
        const int32_t x = kSecondColumn + width + kGap;
        DrawFitted(g, caption, kSecondColumn, y, width, kFromLeft, kHeadingBlue);
        DrawFitted(g, value, x, y, kRight - x, kFromLeft, kInk);
    };
    const bool isStand = model.id_ == ChipModel::ID_SPOT;
    // The data must not be empty, because the amount of healing is read from its first entry
    // below.
    const bool isSeat = model.type_ == ChipModel::TYPE_BENCH && !model.data_.IsNullOrEmpty();
    if (isStand)
        draw(SubForm::LT(u"着陸料"),
             SubForm::YEN(w.building_ ? w.building_->GetTotalCharge() : model.GetCharge()));
    if (isSeat) {
        const int32_t bonus = w.building_ ? w.building_->GetHealBonus() : 0;
        // The bonus is a percentage, multiplied before dividing so that it isn't lost to whole
        // numbers. 20 with a bonus of 15 gives 20 + 300 / 100 = 23; fractions are dropped, so 5
        // with the same bonus stays 5.
        draw(SubForm::LT(u"回復量"), String::Of(model.data_[0] + model.data_[0] * bonus / 100));
    }
    // Moves to the left when the fee or the healing already takes the second column, and has the
    // middle to itself otherwise.
    if (model.GetMood() > 0) DrawScenery(w, g, isStand || isSeat ? kFirstColumn : kMiddle, y);
}

// Returns the name of the job.
String DrawJobIcon(Graphics& g, const Labo& labo, int32_t x, int32_t y) {
    // What is being researched is either a single id or a list of numbers, and the type tells how
    // to read it. A single id is an airplane for an improvement, which gets no icon, and an item
    // otherwise. In a list, the first entry is an item to be taken apart, or else a part, whose
    // second number goes along with it. If it is neither, the name is empty.
    if (const int32_t* id = std::get_if<int32_t>(&labo.researchObject_)) {
        if (labo.researchType_ == Labo::Types::Improve)
            return SubForm::LT(u"<0>の改良", data::AirplaneData::Get(*id).GetModelAndName());
        AppDraw::DrawIcon(g, x, y, data::ItemData::Get(*id));
        return data::ItemData::Get(*id).name_;
    }
    const Ints* job = std::get_if<Ints>(&labo.researchObject_);
    if (!job) return u"";
    if (labo.researchType_ == Labo::Types::Analyze) {
        const data::ItemData& item = data::ItemData::Get((*job)[0]);
        AppDraw::DrawIcon(g, x, y, item);
        return SubForm::LT(u"<0>の分解", item.name_);
    }
    const game::Parts part(data::PartsData::Get((*job)[0]), (*job)[1]);
    AppDraw::DrawIcon(g, x, y, part);
    return SubForm::LT(u"<0>の作成", part.GetName());
}

// Needs a laboratory that stands, as it reads building_ and its extension unchecked. If no
// research is going on, it tells how many more could be started instead.
void DrawResearch(const SubForm& w, Graphics& g, const Rect& area) {
    const auto labo = w.building_->GetExtension<Labo>();
    const int32_t y = area.Bottom() - 11;
    if (!labo->IsResearching()) {
        const int32_t idle = research::IdleLaboratories(w);
        return g.DrawString(SubForm::LT(u"あと <0>件研究出来ます", idle), kMiddle, y - 1, kAround, kInk);
    }
    DrawFitted(g, u"研究中", area.X, y, 38, kFromLeft, kHeadingBlue);
    // The icon is drawn while the arguments are worked out, and the name it returns is then fitted
    // in beside it. The width leaves 26 pixels at the right for the percentage.
    DrawFitted(g, DrawJobIcon(g, *labo, area.X + 40, y - 3), area.X + 60, y, area.Width - 86, kFromLeft,
               kInk);
    const auto [done, total] = labo->GetProgress();
    g.DrawString(String::Of(Percent(done, total)) + u"%", area.Right(), y, kFromRight, kInk);
}

String TextOf(const SubForm& w) {
    const Building* facility = w.building_.Get();
    // The warning about the missing apron replaces the explanation once the building is finished.
    // During construction a missing way is not yet reported.
    const bool isCutOff = facility && map::HoldsAircraft(facility->ModelId()) &&
                          !facility->IsConstructing() && !facility->HasWay();
    return isCutOff ? SubForm::LT(u"エプロンがつながっていないので、飛行機が入れません")
                    : w.chipModel_->Explain();
}

void DrawLarge(const SubForm& w, const State& state, Graphics& g, const WindowInfo& window) {
    const ChipModel& model = *w.chipModel_;
    // Goes by the same cases as DrawMerits and has to be changed along with it. If something is
    // written under the picture, the ground is raised by 15 pixels, and foot.Y is also the line on
    // which DrawMerits writes.
    const bool hasFiguresBelow =
        model.GetMood() > 0 || model.id_ == ChipModel::ID_SPOT || model.type_ == ChipModel::TYPE_BENCH;
    const Point foot(window.Area.Center().X, window.Area.Bottom() - (hasFiguresBelow ? 37 : 22));
    // The id alone is not enough: the special drawings read the building or its place on the map.
    // A gate, stand or laboratory that is not built yet is shown like any other model, with its
    // explanation.
    const auto isPlaced = [&](int32_t id) { return w.building_ && model.id_ == id; };
    if (isPlaced(ChipModel::ID_BOARDING_GATE)) {
        DrawGate(w, g, foot);
    } else if (isPlaced(ChipModel::ID_SPOT)) {
        DrawStand(*w.building_, g, foot);
    } else {
        const int32_t top = window.Box.Top + 3;
        DrawModelWithin(g, model, ModelFrame(w), {window.Box.Left, top, window.Box.Width(), foot.Y - top});
    }
    {
        const auto small = pushed::FontSize(g, kRowFont);
        DrawMerits(w, g, foot.Y);
        isPlaced(ChipModel::ID_LABO) ? DrawResearch(w, g, window.Area) : Explain(g, window, TextOf(w));
    }
    // The warning takes the place of the command, so it has to return before that is drawn.
    if (!state.isReached) return DrawFootnote(g, window, u"入り口から辿りつけません", Graphics::RED);
    const bool leadsOn = isPlaced(ChipModel::ID_LABO) && !IsBusy(w);
    DrawFooterCommand(w, g, window, leadsOn ? String(u"研究内容へ") : String(u"閉じる"));
}

}  // namespace

// The name and the upkeep are taken from the same source, the area before the building and the
// building before the model. chipModel_ must be set even for an area, as both layouts read it.
void DrawPortrait(const SubForm& w, const State& state, Graphics& g, const WindowInfo& window) {
    if (w.chipArea_) {
        DrawNameAndUpkeep(g, window, w.chipArea_->name_, w.chipArea_->GetUpkeep());
    } else if (w.building_) {
        DrawNameAndUpkeep(g, window, w.building_->GetModelName(), w.building_->GetUpkeep());
    } else {
        DrawNameAndUpkeep(g, window, w.chipModel_->name_, w.chipModel_->GetUpkeep());
    }
    // Facilities of TYPE_PRODUCTS are laid out side by side too, even when they have no further
    // pages.
    const bool isVisited = HasPages(w) || w.chipModel_->type_ == ChipModel::TYPE_PRODUCTS;
    isVisited ? DrawSideBySide(w, state, g, window) : DrawLarge(w, state, g, window);
}

}  // namespace tarnwick::form::facility_info
