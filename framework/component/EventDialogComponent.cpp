/*
 * Runs an event window with a picture, characters, a jingle and pages of text. Init and SetText
 * fill it, updates advance the counters, start the waiting jingle and handle the select key, and
 * painting lays everything out from the window's box. The two sides share switch_: either a key
 * press or a paint that shows the whole page sets it. DrawPicture has to run before DrawCharas,
 * which clips to the BackGroundArea it stores.
 */
#include "framework/component/EventDialogComponent.h"

#include <algorithm>
#include <utility>

#include "base/teskel/ui/draw/Pushed.h"
#include "base/teskel/ui/input/Canvas.h"
#include "base/teskel/ui/sound/SoundPlayer.h"
#include "base/teskel/ui/text/TextLayout.h"
#include "framework/R/Framework/Component.h"
#include "framework/surface/VfGameView.h"
#include "framework/ui/Window.h"

namespace tarnwick::velto::framework::component {

namespace pushed = teskel::ui::pushed;
using surface::VfGameView;
using teskel::type::Rect;
using teskel::ui::Canvas;
using teskel::ui::Seb;
using teskel::ui::Sprite;

namespace {

constexpr int32_t kEventSide = 8, kEventHeader = 2, kEventFooter = 8;
constexpr teskel::type::Size kUsualPicture{180, 81};
constexpr int32_t kUnrollSpeed = 3;  // units an update

// How far the characters stand below the picture's lower edge, in every second update.
constexpr std::array CHARA_UP{10, 9, 8, 7, 6, 5, 4, 3, 2, 1, 0, 0, 0, 0, 0, 0, 1, 2, 3, 4, 4, 3, 2, 1, 0};
constexpr std::array CHARA_DOWN{0, 0, 1, 1, 2, 2, 3, 4, 4, 5, 5, 6, 6, 7, 7, 6, 5, 4, 3, 2, 1, 1, 1, 2, 3};

// Compares the ring's four sides with its upper left corner pixel. Ring 0 is the outermost, and
// the pixels lie row by row.
bool IsPlainRing(const Array<int32_t>& pixels, int32_t width, int32_t height, int32_t ring) {
    const int32_t right = width - 1 - ring, bottom = height - 1 - ring;
    const auto plain = [&](int32_t x, int32_t y) {
        return pixels[y * width + x] == pixels[ring * width + ring];
    };
    for (int32_t x = ring; x <= right; x++)
        if (!plain(x, ring) || !plain(x, bottom)) return false;
    for (int32_t y = ring; y <= bottom; y++)
        if (!plain(ring, y) || !plain(right, y)) return false;
    return true;
}

// How many rings of one colour each lie around the picture.
int32_t BorderWidth(const Seb& picture, int32_t frame) {
    for (const Sprite& sprite : picture.GetSprites(frame)) {
        // A sprite without a texture has no pixels to read. The first one with a texture decides
        // the result.
        if (sprite.TexId < 0) continue;
        const Ref<teskel::ui::Image> image = picture.GetImage(sprite.TexId);
        image->Use();
        const Array<int32_t> pixels = image->GetARGBPixels(sprite.U, sprite.V, sprite.W, sprite.H);
        int32_t rings = 0;
        // The limit leaves at least two pixels inside, even if the picture has a single colour:
        // with a shorter side of 10, at most 4 rings count.
        while (rings < std::min(sprite.W, sprite.H) / 2 - 1 && IsPlainRing(pixels, sprite.W, sprite.H, rings))
            rings++;
        return rings;
    }
    return 0;
}

}  // namespace

EventDialogComponent::EventDialogComponent(String name)
    : DialogComponent(std::move(name), u"イベント", kEventHeader, kEventFooter) {
    SetSize(DefaultWindowSize);
}

EventDialogComponent::EventDialogComponent(String name, const Ref<Seb>& picture, int32_t frame,
                                           const Sound& jingle)
    : EventDialogComponent(std::move(name)) {
    Init(picture, frame, jingle);
}

void EventDialogComponent::Init(const Ref<Seb>& picture, int32_t frame, const Sound& jingle) {
    charaSeb_ = nullptr;
    KeyInputMode = KeyInputModes::Modal;
    // The same arguments leave text and counters running and don't repeat the jingle. The
    // comparison needs argJingle_, since jingle_ is emptied once it has been played.
    if (picture == backgroundSeb_ && frame == backgroundFrame_ && jingle == argJingle_) return;
    padding_ = picture ? BorderWidth(*picture, frame) : 0;
    backgroundSeb_ = picture;
    backgroundFrame_ = frame;
    jingle_ = argJingle_ = jingle;
    frame_ = 0;
    RestartText();
}

void EventDialogComponent::RestartText() {
    textFrame_ = 0;
    switch_ = false;
}

void EventDialogComponent::SetText(const Array<String>& pages, int32_t lines) {
    // Unrolls from the top when there was no text before. A text that replaces a visible one keeps
    // textFrame_ and switch_, so it doesn't start from nothing again.
    if (textList_.IsNull() || (Pages() == 1 && textList_[0].IsNullOrEmpty())) RestartText();
    textList_ = pages;
    textLines_ = lines;
    TextIndex = 0;
    // An empty list leaves no text, and IsFinished() is true at once, as 0 >= 0.
    Text = Pages() > 0 ? pages[0] : u"";
}

void EventDialogComponent::SetChara(const Ref<Seb>& charas, CharaStyles style) {
    charaSeb_ = charas;
    charaStyle_ = style;
}

void EventDialogComponent::Flush() {
    constexpr int32_t kUsualPage = 20;
    // 20 updates unroll 20 * 3 = 60 units. Taking the larger value keeps a page that is further
    // along from rolling back.
    textFrame_ = std::max(textFrame_, kUsualPage);
}

void EventDialogComponent::OnUpdate() {
    constexpr int32_t kAnyPage = 100;  // enough updates to unroll any page
    if (!IsPlaying) return;
    frame_++;
    textFrame_++;
    // Emptied as it is read, so the jingle starts once, in the first update with IsPlaying set.
    if (const Sound jingle = std::exchange(jingle_, nullptr))
        teskel::ui::SoundPlayer::GetInstance().PlayJingle(jingle);

    if (!PushOffset || KeyInputMode == KeyInputModes::Disable) return;
    if (!Canvas::GetInstance().CheckKeyPulse(Canvas::KEY_SELECT)) return;
    // If the page is still unrolling, the key completes it. Otherwise it goes on: with two pages,
    // TextIndex becomes 1 and the second text is set; the next press makes it 2, which is
    // finished, and the last text stays visible until the form closes.
    if (!std::exchange(switch_, true)) {
        textFrame_ = kAnyPage;
    } else if (!IsFinished() && ++TextIndex < Pages()) {
        Text = textList_[TextIndex];
    }
}

void EventDialogComponent::OnDraw(Graphics& g, float, float, float width, float height) {
    const Rect bounds = backgroundSeb_ ? backgroundSeb_->GetBRect(backgroundFrame_)
                                       : Rect(0, 0, kUsualPicture.Width, kUsualPicture.Height);
    // The component's size is meant for the usual picture, header and footer, so the window grows
    // by what differs from them. A picture of 200 by 100 turns 202 by 163 into 222 by 182.
    const int32_t margins = HeaderSize + FooterSize - (kEventHeader + kEventFooter);
    WindowInfo = ui::Window::Draw(&g, ToInt(width) + bounds.Width - kUsualPicture.Width,
                                  ToInt(height) + bounds.Height - kUsualPicture.Height + margins + TextExpand,
                                  Title, kEventSide, HeaderSize, FooterSize);
    const ui::Edges& box = WindowInfo.Box;
    const Rect picture(box.Center() - bounds.Width / 2, box.Top + 4, bounds.Width, bounds.Height);
    DrawPicture(g, picture);
    DrawPage(g, picture.Bottom() + TextPadding.Top);
    if (charaSeb_) DrawCharas(g, picture);

    // The mark waits for the whole page. With key input disabled it is still drawn, but no touch
    // area is added.
    if (!switch_ || !PushOffset) return;
    R::Framework::Component::Push()->Draw(g, box.Right + PushOffset.X - 7, box.Bottom + PushOffset.Y - 4);
    if (KeyInputMode != KeyInputModes::Disable) VfGameView::AddTouch(VfGameView::ID_DLGCMD);
}

void EventDialogComponent::DrawPicture(Graphics& g, const Rect& picture) {
    const int32_t x = picture.X + BackGroundOffset.X, y = picture.Y + BackGroundOffset.Y;
    BackGroundArea = {x + padding_, y + padding_, picture.Width - 2 * padding_,
                      picture.Height - 2 * padding_};
    if (!backgroundSeb_) return;
    // Stands out by one unit on each side, which gives the picture a thin black frame.
    g.FillRect(x - 1, y - 1, picture.Width + 2, picture.Height + 2, Graphics::BLACK);
    backgroundSeb_->DrawAnchor(g, x, y, backgroundFrame_, Graphics::ANCHOR_DEFAULT);
}

void EventDialogComponent::DrawPage(Graphics& g, int32_t top) {
    constexpr int32_t kClipMargin = 5, kLineSpace = 4;
    const ui::Edges& box = WindowInfo.Box;
    TextArea = {box.Left + TextPadding.Left, top, box.Width() - TextPadding.Size().Width,
                box.Bottom - top - TextPadding.Bottom};
    const int32_t shown = std::min(textFrame_ * kUnrollSpeed, TextArea.Height);
    // An empty page counts as shown, so the first key press already moves on.
    if (shown == TextArea.Height || Text.IsNullOrEmpty()) switch_ = true;
    if (Text.IsNullOrEmpty()) return;
    // The text is laid out at its full height in every paint and the clip alone grows, so the
    // lines don't move while they unroll.
    const auto clip = pushed::Clip(g, box.Left + kClipMargin, top, box.Width() - 2 * kClipMargin, shown);
    teskel::ui::TextLayout::Draw(g, Text, TextArea.X, TextArea.Y, TextArea.Width, TextArea.Height, kTextColor,
                                 kLineSpace, Graphics::ANCHOR_CENTER | Graphics::ANCHOR_MIDDLE, true);
}

void EventDialogComponent::DrawCharas(Graphics& g, const Rect& picture) const {
    constexpr int32_t kNarrowestColumn = 46;
    const int32_t count = charaSeb_->Length();
    if (charaStyle_ == CharaStyles::Play)
        return charaSeb_->Draw(g, picture.X, picture.Y, Mod(frame_, count), -1);

    // All columns are as wide as the widest frame, so the characters don't overlap.
    int32_t column = kNarrowestColumn;
    for (int32_t i = 0; i < count; i++)
        column = std::max(column, charaSeb_->GetBRect(i).Width);
    const auto& drops = charaStyle_ == CharaStyles::LargeHappy ? CHARA_UP : CHARA_DOWN;
    // Each entry lasts two updates. The last of the 25 is reached at frame_ 48 and then held.
    const int32_t y = picture.Bottom() + drops[std::clamp<int32_t>(frame_ / 2, 0, drops.size() - 1)];
    const auto clip =
        pushed::Clip(g, BackGroundArea.X, BackGroundArea.Y, BackGroundArea.Width, BackGroundArea.Height);
    // Spreads the columns evenly around the middle: three of 46 stand at -46, 0 and 46.
    for (int32_t i = 0; i < count; i++)
        charaSeb_->Draw(g, picture.Center().X - (count - 1) * column / 2 + i * column, y, i, -1);
}

// The pictures of events are large, and seldom needed again.
void EventDialogComponent::OnDispose() {
    // Without a picture folder is null, and nothing is released.
    if (const auto folder = backgroundSeb_ ? backgroundSeb_->Resource() : nullptr) folder->UnuseAllImages();
}

}  // namespace tarnwick::velto::framework::component
