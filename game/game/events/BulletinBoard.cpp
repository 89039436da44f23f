/*
 * Steps an announcement through opening, typing, waiting and closing, one step with each Update,
 * while Draw only reads that state. A null message_ means closed. Three counters tell the phase:
 * frame_ runs from the opening, showEndFrame_ from the end of the typing, closeFrame_ from the
 * start of the closing. Show resets them all and drops the layout, so starting, replacing and
 * ending a message go through it. Only message_ and frame_ are described for a save, and the
 * layout is built again from the text.
 */
#include "game/game/events/BulletinBoard.h"

#include "base/teskel/graph/Graph.h"
#include "base/teskel/ui/draw/Pushed.h"
#include "base/teskel/ui/text/TextLayout.h"
#include "framework/surface/VfGameView.h"
#include "game/Macro.h"
#include "game/R.h"
#include "game/data/people/Character.h"
#include "game/game/Fields.h"
#include "game/ui/AppData.h"
#include "game/ui/AppDraw.h"

namespace tarnwick::game {

using namespace saved;
using namespace velto::teskel::ui;
using ui::AppData;
using velto::teskel::graph::Graph;

namespace {

// Durations in steps: opening or closing; the pause before the typing begins; how long a finished text can't
// be replaced; how long it is shown.
constexpr int32_t kSwingSteps = 12, kTypingStep = 20, kSafeSteps = 20, kShownSteps = 80;
constexpr int32_t kMostSteps = 1'000'000;  // a save can't have more, so the counters never overflow

constexpr int32_t kWidest = 280, kTextLeft = 36, kTextMargin = 4, kFontSize = 9;
constexpr float kShutHeight = 2, kOpenHeight = 13;

void DrawBand(Graphics& g, float middle, float width, float height, int32_t opacity) {
    constexpr int32_t kCap = 0, kBand = 1;
    constexpr float kCapWidth = 24;
    constexpr auto kStretched = Seb::WrapModes::Scale;
    const auto faint = pushed::Opacity(g, opacity);
    Seb& board = *R::Game::Board();
    // Centred on the middle line, so the band opens upwards and downwards alike.
    const float top = middle - height / 2;
    board.DrawRect(g, 0, top, kCapWidth, height, kCap, kStretched, kStretched);
    board.DrawRect(g, kCapWidth, top, width - kCapWidth, height, kBand, kStretched, kStretched);
}

// She is drawn as if she looked out of the band like out of a window.
void DrawAnnouncer(Graphics& g, float middle, float height) {
    constexpr float kX = 18, kFeetBelowMiddle = 15, kHeadroom = 4;
    // The headroom grows with the band: 4 at the full height of 13, about 0.6 at the shut height
    // of 2. The right edge is kTextLeft, so she never covers the text.
    const auto window = pushed::Clip(g, 0, middle - height / 2 - kHeadroom * height / kOpenHeight, kTextLeft,
                                     height + kHeadroom * height / kOpenHeight);
    const auto smaller = pushed::Scale(g, 0.9f);
    ui::AppDraw::DrawChara(g, kX, middle + kFeetBelowMiddle, R::Body::STAND_D, 0,
                           data::Character::Get(data::Character::ID_TAVISA));
}

}  // namespace

void BulletinBoard::SetMessage(const String& text) {
    // A message that comes too early is dropped, not queued. During closing showEndFrame_ is
    // already above kShownSteps, so a new text is accepted and opens the band afresh.
    if (message_.IsNull() || showEndFrame_ >= kSafeSteps) Show(text);
}

void BulletinBoard::Show(const String& text) {
    message_ = text;
    frame_ = showEndFrame_ = closeFrame_ = 0;
    textLay_ = nullptr;
}

void BulletinBoard::Update() {
    if (message_.IsNull()) return;
    if (++frame_ == 1) AppData::PlaySe(R::Sound::CHIME);
    // Closing starts at 1 and ends at 12 with Show(nullptr). That also sets frame_ to 0, so the
    // typing branch below can't start on a null text in the same step. Before closing,
    // showEndFrame_ grows only once the layout has ended, because && stops at the first false.
    if (closeFrame_ >= 1) {
        if (++closeFrame_ >= kSwingSteps) Show(nullptr);
    } else if (textLay_ && textLay_->IsEnd() && ++showEndFrame_ > kShownSteps) {
        closeFrame_ = 1;
    }
    // Typing begins at step 20, eight steps after the band has finished opening.
    if (textLay_)
        textLay_->Frame();
    else if (frame_ >= kTypingStep)
        BeginTyping();
}

void BulletinBoard::BeginTyping() {
    textLay_ = New<TextLayout>();
    textLay_->SetFontSize(kFontSize);
    textLay_->SetColor(Graphics::GetColorOfRGB(30, 30, 30));
    textLay_->SetText(message_);
    textLay_->SetSpeed(form::Macro::Jp() ? 300 : 150);
}

void BulletinBoard::Draw(Graphics& g) const {
    if (message_.IsNull()) return;
    const int32_t width =
        std::min(velto::framework::surface::VfGameView::GetInstance()->GetGameWidth(), kWidest);
    // The middle lies at 27, or at 49 while a challenge quest is shown.
    const float middle = (AppData::GetShowChallengeQuestId() == -1 ? 20.5f : 42.5f) + kOpenHeight / 2;
    const bool closing = closeFrame_ >= 1;
    // Closing runs the opening backwards: closeFrame_ 3 gives the height of opening step 9.
    const int32_t opened = closing ? kSwingSteps - closeFrame_ : frame_;
    const float height =
        Graph::Easing(kShutHeight, kOpenHeight, float{kSwingSteps}, static_cast<float>(opened), 0.0f);
    constexpr int32_t kOpacity = 160;
    const int32_t opacity = closing ? Graph::Easing(kOpacity, 0, kSwingSteps, closeFrame_, 80)
                                    : Graph::Easing(0, kOpacity, kSwingSteps, frame_, -80);

    DrawBand(g, middle, width, height, opacity);
    DrawAnnouncer(g, middle, height);
    if (textLay_ && !closing) DrawText(g, middle, width - kTextMargin);
}

void BulletinBoard::DrawText(Graphics& g, float middle, float right) const {
    // While a long text is typed, it moves to the left.
    const auto band = pushed::Clip(g, kTextLeft, middle - kOpenHeight / 2, right - kTextLeft, kOpenHeight);
    // With a full width of 280, right is 276. A text of up to 240 starts at 36; one of 300 starts
    // at -24, so its end stays at the right edge and the clip cuts off its beginning.
    textLay_->Draw(g, std::min<float>(kTextLeft, right - textLay_->StringWidth()),
                   middle - textLay_->GetHeight() / 2.0f);
}

void BulletinBoard::Describe(Fields& fields) {
    fields(message_);
    fields.Within(frame_, 0, kMostSteps);
}

}  // namespace tarnwick::game
