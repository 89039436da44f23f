// What the game draws itself: every balloon, number style, gauge, icon, pose and aircraft, page by page.
#include "base/teskel/type/Dir.h"
#include "base/teskel/ui/draw/Pushed.h"
#include "base/teskel/ui/input/Canvas.h"
#include "base/teskel/ui/text/Balloon.h"
#include "framework/surface/VfGameView.h"
#include "game/R.h"
#include "game/data/facilities/ChipModel.h"
#include "game/data/flights/AirlineData.h"
#include "game/data/flights/AirplaneData.h"
#include "game/data/items/GoodsData.h"
#include "game/data/items/ItemData.h"
#include "game/data/items/PartsData.h"
#include "game/data/people/Character.h"
#include "game/ui/AppDraw.h"
#include "game/ui/BodySet.h"
#include "game/ui/Fukidashi.h"
#include "game/ui/GUtil.h"
#include "tools/demo/InGame.h"
#include "tools/demo/kit/Sheet.h"

namespace tarnwick::demo::kit {
namespace {

using namespace data;
using ui::AppDraw;
using ui::GUtil;
using velto::framework::surface::VfGameView;
using velto::teskel::type::Dir;
using velto::teskel::type::Point;
using velto::teskel::ui::Balloon;
using velto::teskel::ui::Canvas;
using velto::teskel::ui::Graphics;

// Hands out the corners of equal cells, row by row.
struct Cells {
    // The size of one cell, and the number of cells handed out so far.
    int32_t width, height, used = 0;

    Point Next() {
        // A margin of 4 is kept on both sides. With a game width of 240 and cells of 76 by 21
        // there are 232 / 76 = 3 columns, so the fifth call has cell 4 and returns {80, 27}. The
        // game width must be at least the cell width plus 8, or columns is 0 and the division
        // fails.
        const int32_t columns = (VfGameView::Instance().GetGameWidth() - 8) / width, cell = used++;
        return {4 + cell % columns * width, 6 + cell / columns * height};
    }
};

// As they would stand in a world, with their decorations.
template <int32_t kFirst, int32_t kEnd>
void PaintBalloons(Graphics& g, int32_t time) {
    // The using-declaration makes OnMakeBalloon public in this local type, so that the loop below
    // can call it from outside the class.
    struct Catalogue : ui::Fukidashi {
        using Fukidashi::OnMakeBalloon;
    };
    Cells cells{76, 21};
    for (int32_t id = kFirst; id < kEnd; id++) {
        const Point at = cells.Next();
        Balloon balloon(ui::Fukidashi::GetText(id), ui::Fukidashi::Get(id).Color);
        Catalogue().OnMakeBalloon(balloon, id, 1250);
        // Every balloon on the page gets the same frame, which runs from 0 to 29 and starts over.
        balloon.SetFrame(time % 30);
        // The point passed is the middle of the cell's lower edge.
        balloon.Draw(g, at.X + cells.width / 2, at.Y + cells.height);
    }
}

void PaintNumbers(Graphics& g, int32_t) {
    constexpr int32_t kRight = Graphics::ANCHOR_RIGHT;
    Cells cells{110, 16};
    // Gives each style two cells, one with a long number and one with a short one. It holds cells
    // by reference, so the calls below continue one grid. With a game width of 240 there are two
    // columns, and each style fills a row of its own.
    const auto twice = [&](auto draw) {
        for (const int64_t value : {1'234'567, 890}) {
            const Point at = cells.Next();
            // This is the right edge of the number, as the styles are drawn with kRight; 10 units
            // of the cell stay free beside it.
            draw(value, at.X + 100, at.Y);
        }
    };
    twice([&](int64_t n, float x, float y) { GUtil::DrawNumGold(g, n, x, y, kRight); });
    twice([&](int64_t n, float x, float y) { GUtil::DrawNumGoldCost(g, n, x, y, kRight); });
    twice([&](int64_t n, float x, float y) { GUtil::DrawNumPoint(g, n, x, y, kRight, true, 1, 1); });
    twice([&](int64_t n, float x, float y) { GUtil::DrawNumPointCost(g, n, x, y, kRight, true); });
    twice([&](int64_t n, float x, float y) { GUtil::DrawNumQuality(g, n, x, y, kRight, 1); });
    twice([&](int64_t n, float x, float y) { GUtil::DrawNumMood(g, n, x, y, kRight, 1); });
    twice([&](int64_t n, float x, float y) { GUtil::DrawAddNumImage(g, n, x, y, kRight); });
    // The same style again with the sign turned, as the sample values are both positive.
    twice([&](int64_t n, float x, float y) { GUtil::DrawAddNumImage(g, -n, x, y, kRight); });
    for (const int32_t sheet : {R::Com::NUM_MONEY, R::Com::NUM_MONEY_RED})
        twice([&](int64_t n, float x, float y) { AppDraw::DrawMoney(g, x, y, n, kRight, sheet, true); });
    for (const int32_t sheet : {R::Com::NUM18, R::Com::NUM20, R::Com::NUM21, R::Com::NUM22, R::Com::NUM_LEVEL,
                                R::Com::NUM_WATCH, R::Com::NUM_CALENDAR, R::Com::NUM_FRIENDSHIP})
        twice([&](int64_t n, float x, float y) {
            GUtil::DrawNumImage(g, R::Com::seb()[sheet], n, x, y, 0, kRight);
        });
}

void PaintGauges(Graphics& g, int32_t) {
    constexpr int32_t kWidth = 60;
    Cells cells{76, 19};
    // Shows each gauge almost empty, partly filled and full. The calls below convert the
    // percentage to the range their gauge takes.
    const auto thrice = [&](auto draw) {
        for (const int32_t percent : {1, 45, 100}) {
            const Point at = cells.Next();
            draw(percent, at.X + 10, at.Y + 4);
        }
    };
    using N = int32_t;
    thrice([&](N p, N x, N y) { AppDraw::DrawBuildTime(g, x + kWidth / 2, y + 7, p, 100, 0, kWidth); });
    thrice([&](N p, N x, N y) { AppDraw::DrawBuildGauge(g, x, y, p, 100, 0, kWidth); });
    // 45 percent becomes 2,700,000 of 6,000,000.
    thrice([&](N p, N x, N y) { AppDraw::DrawTime(g, x, y, kWidth, p * 60'000, 6'000'000, 0); });
    for (const int32_t color : {0, 1, 2})
        thrice([&](N p, N x, N y) { AppDraw::DrawGauge(g, x, y, kWidth, p, color); });
    thrice([&](N p, N x, N y) { AppDraw::DrawFairGauge(g, x, y, kWidth, p); });
    thrice([&](N p, N x, N y) { AppDraw::DrawStaminaGauge(g, x, y, p / 10.f, 10, 0); });
    // The integer division turns 1, 45 and 100 into 0, 2 and 5 of 5 steps.
    thrice([&](N p, N x, N y) { AppDraw::DrawTuneGauge(g, x, x + kWidth, y, p / 20, 5, true); });
    thrice([&](N p, N x, N y) {
        AppDraw::DrawHumanBar(g, x + 30, y, 40, R::Com::SMILE, p, 100, Graphics::RED);
    });
    thrice([&](N p, N x, N y) {
        AppDraw::DrawPlainBar(g, x, y, kWidth, 8, p, 100, Graphics::BLACK, Graphics::WHITE, Graphics::LIME);
    });
    thrice([&](N p, N x, N y) { AppDraw::DrawMeter(g, x, y, p, 100, 20, false, 0, 14); });
    // The values here come out as 0, 33 and 75.
    thrice([&](N p, N x, N y) { AppDraw::DrawHorizontallScroll(g, x, y, kWidth, 3, p * 3 / 4, 99, 25); });
}

void PaintIcons(Graphics& g, int32_t) {
    Cells cells{19, 19};
    // The record type and the extra arguments choose the DrawIcon overload. As cells is shared,
    // each table goes on in the cell after the last icon of the one before.
    const auto all = [&](const auto& records, const auto&... rest) {
        for (const auto& record : records) {
            const Point at = cells.Next();
            AppDraw::DrawIcon(g, at.X, at.Y, record, rest...);
        }
    };
    all(ItemData::data());
    all(GoodsData::data(), nullptr, -1);
    all(PartsData::data(), 2);
    all(AirlineData::data());
    all(AirplaneData::data(), -1, 16);
}

void PaintFacilities(Graphics& g, int32_t) {
    Cells cells{19, 21};
    for (const ChipModel& model : ChipModel::data()) {
        // The test stands before Next(), so a model that is left out leaves no hole in the grid.
        if (model.seb_ == -1) continue;
        const Point at = cells.Next();
        AppDraw::DrawIcon(g, at.X, at.Y, model);
    }
}

void PaintPeople(Graphics& g, int32_t) {
    Cells cells{25, 32};
    for (const Character& chara : Character::data()) {
        const Point at = cells.Next();
        AppDraw::DrawChara(g, at.X + 12, at.Y + 30, R::Body::STAND_D, 0, chara);
    }
}

void PaintPoses(Graphics& g, int32_t time) {
    Cells cells{28, 34};
    const Character& guard = Character::Get(Character::ID_GUARDMAN);
    for (int32_t pose = 0; pose < R::Body::seb().Length(); pose++) {
        const Point at = cells.Next();
        // Poses differ in length, so the frame is wrapped by the pose's own: frame 6 of a pose
        // with 4 becomes 2. A pose must have at least one frame, or the remainder divides by zero.
        const int32_t frame = ui::BodySet::GetFrame(pose, time) % R::Body::seb()[pose]->Length();
        AppDraw::DrawChara(g, at.X + 14, at.Y + 30, pose, frame, guard);
    }
}

// Each in another paint and direction, and every other one in the air.
void PaintAircraft(Graphics& g, int32_t time) {
    Cells cells{110, 68};
    for (const AirplaneData& model : AirplaneData::data()) {
        const Point at = cells.Next();
        // Everything is derived from the id, and the remainders keep direction and paint in range
        // however many models the table has. Id 5, for example, is odd and gets 5 % 2 * 21 = 21,
        // while even ids get 0. The argument 1 + time % 2 switches between 1 and 2 at each count.
        AppDraw::DrawPlane(g, at.X + 55, at.Y + 52, model.id_ % 2 * 21, model.id_ % Dir::END, 1 + time % 2,
                           model, model.id_ % model.COLOR_END, AppDraw::PlaneBits::All, -1);
    }
}

// The order here is the order of the pages. All entries share one signature, so the pages that
// stand still take the time without naming it. The balloon ranges leave out their end: id 48 is on
// the second page alone, and 94 is the last id shown, so a further balloon needs a higher bound.
constexpr void (*kPages[])(Graphics& g, int32_t time) = {
    PaintBalloons<0, 48>, PaintBalloons<48, 95>, PaintNumbers, PaintGauges,  PaintIcons,
    PaintFacilities,      PaintPeople,           PaintPoses,   PaintAircraft};

class Drawings : public Sheet {
    static constexpr int32_t kCount = std::size(kPages);

    bool Init() override {
        StartGame();  // icons and costs ask it
        return true;
    }

    void Step() override {
        const int32_t step =
            Pressed(Canvas::KEY_SELECT) + Pressed(Canvas::KEY_RIGHT) - Pressed(Canvas::KEY_LEFT);
        // kCount is added first because the remainder of a negative number is negative in C++:
        // from page 0 the left key gives (0 + 9 - 1) % 9 = 8.
        page_ = (page_ + kCount + step) % kCount;
    }

    void Paint(Graphics& g) override {
        // The form's draw_ serves as the time of the moving pages.
        kPages[page_](g, draw_);
        VfGameView::AddTouch(VfGameView::ID_DLGCMD, 0);
    }

    int32_t page_ = 0;
};

}  // namespace

Ref<Form> OpenDrawings() {
    return New<Drawings>();
}

}  // namespace tarnwick::demo::kit
