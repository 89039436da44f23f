// The airport has reached the rank of rankup_: a crowd cheers, the number lands, and a second page_ shows the
// prizes. Only closing it makes the rank count.
#include <algorithm>

#include "base/teskel/graph/Graph.h"
#include "base/teskel/ui/text/TextLayout.h"
#include "framework/component/ConfettiComponent.h"
#include "game/data/items/ItemData.h"
#include "game/data/story/RankupData.h"
#include "game/form/windows/shared/Lines.h"
#include "game/ui/AppDraw.h"
#include "game/ui/GUtil.h"

namespace tarnwick::form::rank_up {
namespace {

using data::RankupData;
using ui::GUtil;
using velto::framework::component::ConfettiComponent;
using velto::teskel::graph::Graph;

constexpr int32_t kTextPage = 0, kPrizePage = 1;
constexpr int32_t kNumberLands = 6, kCheerBegins = 10, kTextHeight = 30;  // the text unrolls a row a frame
// The frame in which the text is completely open, 10 + 30 = 40. From here on a choice goes forward
// instead of skipping.
constexpr int32_t kRevealed = kCheerBegins + kTextHeight;

// The frame runs on when the page turns, so the crowd keeps moving and the landing of the number
// is not repeated.
struct State {
    int32_t frame = 0;
};

void Prepare(SubForm& w) {
    // DrawPicture fetches this component by its type in each frame and uses it untested, so it
    // must be there before the first drawing.
    w.AddComponent(New<ConfettiComponent>(u"confeti"))->MakeConfettis();
    AppData::PlayJingle(R::Sound::SUCCESS);
}

void Update(SubForm& w, State& state) {
    state.frame++;
    if (!Selects()) return;
    // An early choice only brings the scene to its end; the next shows the prizes and one more
    // closes the window.
    if (state.frame < kRevealed) {
        state.frame = kRevealed;
    } else if (w.page_ == kTextPage) {
        w.page_ = kPrizePage;
    } else {
        w.Close();
    }
}

void Finish(SubForm& w) {
    w.rankup_->Reach();
}

// Staff on the left, guests on the right, and the owner between them.
void DrawCrowd(Graphics& g, int32_t left, int32_t right, int32_t ground, int32_t time) {
    // From the outer edges' far side towards them: insets of 55, 40 and 25, each pair standing 2
    // lower than the last and painted over it.
    for (int32_t place = 0; place < 3; place++) {
        const int32_t inset = 55 - 15 * place, y = ground - 5 + 2 * place;
        // Still until the cheer begins, then the two clapping pictures change every other frame:
        // time 10 gives 2 and time 12 gives 1.
        const int32_t clap = time < kCheerBegins ? 0 : time / 2 % 2 + 1;
        // Each person has three pictures in a row, standing and two of clapping. Place 0 uses 6 to
        // 8, place 1 uses 3 to 5 and place 2 uses 0 to 2.
        R::Rankup::Chara2()->Draw(g, left + inset, y, 6 - 3 * place + clap, -1);
        R::Rankup::Chara1()->Draw(g, right - inset, y, 2 * place + time / 10 % 2, -1);
    }
    constexpr int32_t kFirstCheer = 3;
    const int32_t x = (left + right) / 2, jump = time % R::Event::MiniHappy2()->Length();
    R::Event::MiniHappy2()->Draw(g, x - 17, ground, jump, -1);
    R::Event::MiniHappy3()->Draw(g, x + 17, ground, jump, -1);
    auto& owner = *AppData::GetOwner();
    // Skips the owner's first three pictures and repeats the rest: with 7 in all it goes through 3
    // to 6. There must be more than three, because the remainder is taken by what is left.
    owner.Draw(g, x, ground, kFirstCheer + time % (owner.Length() - kFirstCheer), -1);
}

// The number is large and white at first.
void DrawNumber(Graphics& g, int32_t x, int32_t y, int32_t rank, int32_t age) {
    constexpr int32_t kFrames = 4;
    // The flash starts once the number has its final size, and is drawn first so that it lies
    // behind it. Its three pictures last two frames each.
    if (age >= kFrames) R::Rankup::Flash()->DrawAnchor(g, x, y, age / 2 % 3, kCentred);
    // DrawPicture passes the frame minus kNumberLands, so the age is negative until the number is
    // due.
    if (age < 0) return;
    const int32_t white = Graph::Easing(255, 0, kFrames, age, 80);
    const auto large = pushed::Scale(g, Graph::Easing(200, 100, kFrames, age, 80) / 100.0f);
    // The last argument switches the effect off when no white is left, and the number then has its
    // own colours.
    const auto glow =
        pushed::BlendMode(g, Graphics::BLEND_COLOR, Graphics::GetColorOfRGB(255, 255, 255, white), white > 0);
    GUtil::DrawNumImage(g, R::Com::NumRank(), rank, x, y, 0, kCentred);
}

// The result is its lower edge.
int32_t DrawPicture(const SubForm& w, const State& state, Graphics& g, const WindowInfo& window) {
    const auto size = R::Rankup::Bg()->GetBRect();
    const int32_t left = window.Box.Center() - size.Width / 2, top = window.Box.Top + 1;
    R::Rankup::Bg()->Draw(g, left, top, 0, -1);
    // The confetti gets the same area as the clip below, inside the border of the picture.
    w.GetComponent<ConfettiComponent>()->SetPosition(left + 3, top + 3, size.Width - 6, size.Height - 8);
    const auto inside = pushed::Clip(g, left + 3, top + 3, size.Width - 6, size.Height - 8);
    // Drawn before the crowd, which therefore stands in front of the number and its flash.
    DrawNumber(g, window.Box.Center(), top + 32, w.rankup_->rank_, state.frame - kNumberLands);
    DrawCrowd(g, left, left + size.Width, top + 95, state.frame);
    return top + size.Height;
}

void DrawText(const SubForm& w, const State& state, Graphics& g, const WindowInfo& window, int32_t y) {
    // Opens one row a frame: none at frame 10, 15 at frame 25 and the full 30 at frame 40, which
    // is kRevealed. The clamp prevents a negative height before the cheer begins.
    const auto unrolled = pushed::Clip(g, window.Box.Left, y, window.Box.Width(),
                                       std::clamp(state.frame - kCheerBegins, 0, 100));
    // The two arguments are parted by a tab. The first completes the tag that picks the picture of
    // the number, and the second is the name in colour.
    const String text =
        SubForm::LT(u"<pic=rank><pic=num_color,<0>> <co=60,100,200><1></co> に\nランクアップしました!!",
                    String::Of(w.rankup_->rank_) + u"\t" + w.rankup_->name_);
    velto::teskel::ui::TextLayout::Draw(g, text, window.Box.Left + 5, y, window.Box.Width() - 10, kTextHeight,
                                        kInk, 6, kCentred);
}

void DrawPrizes(const RankupData& rank, Graphics& g, const WindowInfo& window, int32_t y) {
    constexpr float kSmall = 0.67f;
    const int32_t x = window.Box.Left + 30;
    ui::AppDraw::DrawIcon(g, x, y - 1, data::ItemData::Get(data::ItemData::ID_MONEY));
    GUtil::DrawNumGold(g, rank.prizeMoney_, x + 18, y + 1, 0);
    ui::AppDraw::DrawIcon(g, x, y + 17, data::ItemData::Get(data::ItemData::ID_POINT));
    GUtil::DrawNumPoint(g, rank.prizePoints_, x + 19.5f, y + 19, kFromLeft, false, kSmall, kSmall);
    // Both rows, money at y and points 18 below, get the same mark at the right.
    for (const int32_t line : {y, y + 18})
        R::Com::Get()->DrawAnchor(g, window.Box.Right - 30, line, 0, kFromRight);
}

void Draw(const SubForm& w, const State& state, Graphics& g) {
    const WindowInfo window = Window::Draw2(&g, u"ランクアップ", {.wider = -16, .header = -1, .footer = -1});
    const int32_t y = DrawPicture(w, state, g, window) + 14;
    w.page_ == kTextPage ? DrawText(w, state, g, window, y) : DrawPrizes(*w.rankup_, g, window, y);
    // Shown from the frame in which a choice begins to go forward, so it does not invite a press
    // that would only skip.
    if (state.frame >= kRevealed) DrawPushMark(g, window);
    TakeAnyTap();
}

}  // namespace

extern constexpr WindowKind kWindow{
    .prepare = Prepare, .update = WithState<Update>, .draw = WithState<Draw>, .finish = Finish};

}  // namespace tarnwick::form::rank_up
