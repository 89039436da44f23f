// The morning news: a headline, a greeting, and what there is to say about gameEvent_, comment by comment
// (textIdx_). The event takes effect when the last has been read.
#include <algorithm>

#include "base/teskel/graph/Graph.h"
#include "base/teskel/ui/text/TextLayout.h"
#include "game/data/flights/CityData.h"
#include "game/data/story/GameEventData.h"
#include "game/form/windows/WindowKind.h"

namespace tarnwick::form::tv_news {
namespace {

using velto::teskel::graph::Graph;
using velto::teskel::type::Rect;
using velto::teskel::ui::TextLayout;

constexpr int32_t kHeadline = 0, kGreeting = 1, kComments = 2;  // mode_
constexpr int32_t kFadeFrames = 10, kTextBegins = 20;

WindowInfo DrawFrame(Graphics* g, Window::Flags flags) {
    return Window::Draw2(g, u"", {.wider = -10, .header = -1, .footer = -1, .flags = flags});
}

void Prepare(SubForm& w) {
    const int32_t width = DrawFrame(nullptr, Window::Flags::InvalidTouchClose).Area.Width - 10;
    w.textLay_ = New<TextLayout>(true, true);
    w.textLay_->SetFontSize(10);
    w.textLay_->SetLineSpace(4);
    w.textLay_->SetSize(width, 38);
    w.textLay_->SetColor(kInk);
    w.textLay_->SetText(SubForm::LT(u"おはようございます。\nニュースをお伝えします。"));
}

void GoOn(SubForm& w) {
    data::GameEventData& event = *w.gameEvent_;
    if (w.mode_ == kGreeting) {
        w.mode_ = kComments;
        w.frame_ = 0;
    } else if (++w.textIdx_ >= event.tvComment_.Length()) {
        event.Execute();
        return void(w.Pop());
    }
    const data::CityData* city = data::CityData::Find(event.cityId_);
    w.textLay_->SetText(SubForm::LT(event.tvComment_[w.textIdx_], city ? city->name_ : u""));
}

void Update(SubForm& w) {
    constexpr int32_t kChime = 10, kHeadlineFrames = 40;
    w.frame_++;
    if (w.mode_ == kHeadline) {
        if (w.frame_ == kChime) AppData::PlaySe(R::Sound::STAMP);
        if (w.frame_ < kHeadlineFrames) return;
        w.mode_ = kGreeting;
        w.frame_ = 0;
    }
    if (w.frame_ < kTextBegins) return;
    w.textLay_->Frame();
    if (Selects()) w.textLay_->IsEnd() ? GoOn(w) : w.textLay_->Flush();
}

// Close on the speaker for the greeting; then it draws back, to make room for the event's picture.
void DrawScreen(const SubForm& w, Graphics& g, const Rect& screen) {
    const int32_t close = w.mode_ == kGreeting ? 100 : Graph::Easing(100, 0, 5, w.frame_, 80);  // percent
    const float x = screen.X + 18 * close / 100.0f, y = screen.Y - screen.Height / 4 * close / 100.0f;
    g.FillRect(screen.X - 1, screen.Y - 1, screen.Width + 2, screen.Height + 2, Graphics::BLACK);
    const auto inside = pushed::Clip(g, screen.X, screen.Y, screen.Width, screen.Height);
    const auto zoom = pushed::Scale(g, 1 + close / 200.0f);
    R::Tv::Tv_()->Draw(g, x, y, 0, -1);
    if (w.mode_ == kComments && w.frame_ >= kTextBegins && w.gameEvent_->tvImage_ != -1)
        R::Tv::Contents()->Draw(g, x, y, w.gameEvent_->tvImage_, -1);
}

void DrawText(const SubForm& w, Graphics& g, const WindowInfo& window, bool isShown) {
    TextLayout& text = *w.textLay_;
    const int32_t width = text.GetRenderingWidth(), height = text.GetRenderingHeight();
    const int32_t x = window.Box.Center() - width / 2, y = window.Box.Bottom - height - 14;
    R::Com::RoundBox()->DrawRectLayer(g, x - 8, y - 8, width + 16, height + 16, 0, 0);
    if (!isShown) return;
    text.Draw(g, x, y);
    if (text.IsEnd()) R::Com::Push()->Draw(g, x + width + 1, window.Box.Bottom - 12);
}

void DrawHeadline(const SubForm& w, Graphics& g, const Rect& screen, int32_t alpha) {
    constexpr int32_t kOpen = 2;
    const int32_t x = screen.Center().X, y = screen.Center().Y;
    const auto fading = pushed::Opacity(g, alpha);
    R::Tv::Newsbox()->DrawAnchor(g, x, y, w.mode_ == kHeadline ? std::min(w.frame_ / 2, kOpen) : kOpen,
                                 kCentred);
    if (w.mode_ != kHeadline) return;
    const auto font = pushed::FontSize(g, 16);
    g.DrawString(u"ニュース速報", x, y, kCentred,
                 Graphics::GetColorOfRGB(0, 0, 0, Graph::Easing(0, 255, 2, w.frame_ - 3, 0)));
}

void Draw(SubForm& w, Graphics& g) {
    const int32_t alpha = w.mode_ == kGreeting ? Graph::Easing(0, 255, kFadeFrames, w.frame_, 0) : 255;
    Rect screen = R::Tv::Tv_()->GetBRect(0);
    screen.Width = screen.Right();  // it reaches further left, for the close view
    {
        const auto fading = pushed::Opacity(g, alpha);
        const WindowInfo window =
            DrawFrame(&g, w.mode_ == kHeadline ? Window::Flags::HideAll : Window::Flags::Default);
        screen.X = window.Box.Center() - screen.Width / 2;
        screen.Y = window.Box.Top + 9;
        if (w.mode_ != kHeadline) {
            DrawScreen(w, g, screen);
            DrawText(w, g, window, alpha == 255);
        }
    }
    if (w.mode_ == kHeadline || alpha < 255)
        DrawHeadline(w, g, screen, w.mode_ == kHeadline ? 255 : 255 - alpha);
    TakeAnyTap();
}

}  // namespace

extern constexpr WindowKind kWindow{.prepare = Prepare, .update = Update, .draw = Draw};

}  // namespace tarnwick::form::tv_news
