// The morning news: a headline, a greeting, and what there is to say about gameEvent_, comment by comment.
// The event takes effect when the last has been read.
#include <algorithm>

#include "base/teskel/graph/Graph.h"
#include "base/teskel/ui/text/TextLayout.h"
#include "game/data/flights/CityData.h"
#include "game/data/story/GameEventData.h"
#include "game/form/windows/shared/Lines.h"

namespace tarnwick::form::tv_news {
namespace {

using velto::teskel::graph::Graph;
using velto::teskel::type::Rect;
using velto::teskel::ui::TextLayout;

enum Scene { kHeadline, kGreeting, kComments };
// The text begins after the fade has ended, so the two do not overlap.
constexpr int32_t kFadeFrames = 10, kTextBegins = 20;

// A single text layout serves the greeting and then each comment in turn. comment is the index of
// the one on show and stays 0 during the headline and the greeting.
struct State {
    Scene scene = kHeadline;
    int32_t frame = 0;
    int32_t comment = 0;
    Ref<TextLayout> text;
};

// Prepare calls this without Graphics to learn the width for the text, and Draw calls it to draw.
// Sharing the options keeps the measured window equal to the drawn one.
WindowInfo DrawFrame(Graphics* g, Window::Flags flags) {
    return Window::Draw2(g, u"", {.wider = -10, .header = -1, .footer = -1, .flags = flags});
}

void Prepare(SubForm&, State& state) {
    const int32_t width = DrawFrame(nullptr, Window::Flags::InvalidTouchClose).Area.Width - 10;
    state.text = New<TextLayout>(true, true);
    state.text->SetFontSize(10);
    state.text->SetLineSpace(4);
    state.text->SetSize(width, 38);
    state.text->SetTextFormat(true);
    state.text->SetColor(kInk);
    // The greeting is set before the headline is shown, but it does not advance until Update calls
    // Frame.
    state.text->SetText(SubForm::LT(u"おはようございます。\nニュースをお伝えします。"));
}

void GoOn(SubForm& w, State& state) {
    const data::GameEventData& event = *w.gameEvent_;
    // Leaving the greeting keeps comment at 0, so the first comment is not skipped. With two
    // comments, the calls show 0, then 1, and the third finds 2 and closes.
    if (state.scene == kGreeting) {
        Enter(state, kComments);
    } else {
        state.comment++;
    }
    if (state.comment >= event.tvComment_.Length()) return w.Close();  // a language pack may have none
    // An event without a known city puts an empty name into the comment.
    const data::CityData* city = data::CityData::Find(event.cityId_);
    state.text->SetText(SubForm::LT(event.tvComment_[state.comment], city ? city->name_ : u""));
}

void Update(SubForm& w, State& state) {
    constexpr int32_t kChime = 10, kHeadlineFrames = 40;
    state.frame++;
    if (state.scene == kHeadline) {
        // Compared for equality, so that the sound is played once and not in each later frame.
        if (state.frame == kChime) AppData::PlaySe(R::Sound::STAMP);
        if (state.frame < kHeadlineFrames) return;
        Enter(state, kGreeting);
    }
    // Before this frame the text stands still and presses are ignored. Going from one comment to
    // the next leaves frame alone, so there is no second wait.
    if (state.frame < kTextBegins) return;
    state.text->Frame();
    if (!Selects()) return;
    // The first press completes a text that is still running, and the next one goes on.
    state.text->IsEnd() ? GoOn(w, state) : state.text->Flush();
}

void Finish(SubForm& w) {
    // Tied to the end of the window rather than to the last comment, so an event without comments
    // is executed in the same way.
    w.gameEvent_->Execute();
}

// For the greeting, the camera is close to the speaker. Then it moves back to make room for the event's
// picture.
void DrawScreen(const SubForm& w, const State& state, Graphics& g, const Rect& screen) {
    const int32_t close =
        state.scene == kGreeting ? 100 : Graph::Easing(100, 0, 5, state.frame, 80);  // percent
    // At 100 percent the picture is shifted 18 to the right and a quarter of the screen's height
    // up, at 1.5 times the size; at 50 percent it is 9, an eighth and 1.25. At 0 it fits the
    // screen exactly.
    const float x = screen.X + 18 * close / 100.0f, y = screen.Y - screen.Height / 4 * close / 100.0f;
    g.FillRect(screen.X - 1, screen.Y - 1, screen.Width + 2, screen.Height + 2, Graphics::BLACK);
    const auto inside = pushed::Clip(g, screen.X, screen.Y, screen.Width, screen.Height);
    const auto zoom = pushed::Scale(g, 1 + close / 200.0f);
    R::Tv::Tv_()->Draw(g, x, y, 0, -1);
    // The event's picture waits until the camera has moved back, and -1 means that it has none.
    if (state.scene == kComments && state.frame >= kTextBegins && w.gameEvent_->tvImage_ != -1)
        R::Tv::Contents()->Draw(g, x, y, w.gameEvent_->tvImage_, -1);
}

void DrawText(const State& state, Graphics& g, const WindowInfo& window, bool isShown) {
    TextLayout& text = *state.text;
    const int32_t width = text.GetRenderingWidth(), height = text.GetRenderingHeight();
    const int32_t x = window.Box.Center() - width / 2, y = window.Box.Bottom - height - 14;
    DrawCard(g, x - 8, y - 8, width + 16, height + 16);
    // During the fade the card is drawn empty; the text follows when the window is fully opaque.
    if (!isShown) return;
    text.Draw(g, x, y);
    // The mark appears when the text is complete, which is when a press leads on instead of
    // completing it.
    if (text.IsEnd()) R::Com::Push()->Draw(g, x + width + 1, window.Box.Bottom - 12);
}

void DrawHeadline(const State& state, Graphics& g, const Rect& screen, int32_t alpha) {
    constexpr int32_t kOpen = 2;
    const int32_t x = screen.Center().X, y = screen.Center().Y;
    const auto fading = pushed::Opacity(g, alpha);
    // The box opens by one picture every two frames: 0, then 1 from frame 2, and 2 from frame 4.
    // In the greeting it stays open while it fades.
    R::Tv::Newsbox()->DrawAnchor(g, x, y, state.scene == kHeadline ? std::min(state.frame / 2, kOpen) : kOpen,
                                 kCentred);
    if (state.scene != kHeadline) return;
    const auto font = pushed::FontSize(g, 16);
    g.DrawString(u"ニュース速報", x, y, kCentred,
                 Graphics::GetColorOfRGB(0, 0, 0, Graph::Easing(0, 255, 2, state.frame - 3, 0)));
}

void Draw(const SubForm& w, const State& state, Graphics& g) {
    // The greeting fades in while the headline fades out with the rest: at 100 for the window, the
    // headline has 155.
    const int32_t alpha = state.scene == kGreeting ? Graph::Easing(0, 255, kFadeFrames, state.frame, 0) : 255;
    Rect screen = R::Tv::Tv_()->GetBRect(0);
    // With a left edge of -18 and a width of 118, for example, the right edge is 100, and that
    // becomes the width. It must be done before X is replaced below.
    screen.Width = screen.Right();  // what lies left of 0 is only for the close view
    {
        const auto fading = pushed::Opacity(g, alpha);
        // The window is hidden during the headline but still laid out, because the headline is
        // centred on the screen's position inside it.
        const WindowInfo window =
            DrawFrame(&g, state.scene == kHeadline ? Window::Flags::HideAll : Window::Flags::Default);
        screen.X = window.Box.Center() - screen.Width / 2;
        screen.Y = window.Box.Top + 9;
        if (state.scene != kHeadline) {
            DrawScreen(w, state, g, screen);
            DrawText(state, g, window, alpha == 255);
        }
    }
    // Drawn after the block, so that the window's opacity no longer applies and the headline has
    // its own.
    if (state.scene == kHeadline || alpha < 255)
        DrawHeadline(state, g, screen, state.scene == kHeadline ? 255 : 255 - alpha);
    TakeAnyTap();
}

}  // namespace

extern constexpr WindowKind kWindow{
    .prepare = WithState<Prepare>, .update = WithState<Update>, .draw = WithState<Draw>, .finish = Finish};

}  // namespace tarnwick::form::tv_news
