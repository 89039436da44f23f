// Something has happened: a picture, a jingle and a text for each page_ of eventTypes_ and eventTexts_.
#include <algorithm>

#include "framework/component/EventDialogComponent.h"
#include "game/data/story/EventMessageData.h"
#include "game/form/windows/WindowKind.h"

namespace tarnwick::form {

using velto::framework::component::EventDialogComponent;

namespace {

// Shows one page after another, each with the look that its style selects in EVENTPARAMS. The
// MakeEvent overloads all end in the one that takes arrays, which stores a style and a finished
// text for each page. ShowPage passes the current page to SetEvent, and Update moves page_ on once
// the component reports that it is finished.
constexpr int32_t kBright = 0, kGloomy = 1;  // frames of the background
constexpr int32_t kNone = -1;

// Only the two large figures have a motion of their own; another picture, such as MINI_HAPPY, gets
// Play.
EventDialogComponent::CharaStyles MotionOf(int32_t charas) {
    using enum EventDialogComponent::CharaStyles;
    return charas == R::Event::CHARA0 ? LargeHappy : charas == R::Event::CHARA1 ? LargeSad : Play;
}

}  // namespace

// The style is the index, so the order of the rows must match the numbering of the styles. kNone
// as jingle means silence, and as charas no figure.
constexpr std::array<SubForm::EventLook, SubForm::EVENT_END> SubForm::EVENTPARAMS{{
    {kBright, R::Sound::SUCCESS, R::Event::CHARA0},
    {kGloomy, R::Sound::FAILURE, R::Event::CHARA1},
    {kBright, R::Sound::SUCCESS, R::Event::MINI_HAPPY},
    {kBright, kNone, kNone},
    {kBright, R::Sound::SUCCESS, kNone},
    {kBright, R::Sound::SUCCESS, kNone},
    {kBright, kNone, kNone},
    {kBright, R::Sound::SUCCESS, R::Event::MINI_HAPPY},
}};

Ref<SubForm> SubForm::MakeEvent(int32_t style, const String& text) {
    return MakeEvent(Ints::Of({style}), Array<String>::Of({text}), nullptr);
}

Ref<SubForm> SubForm::MakeEvent(const data::EventMessageData& message, const String& arg) {
    return MakeEvent(message.type_, message.text_, arg);
}

Ref<SubForm> SubForm::MakeEvent(const Ints& styles, const Array<String>& texts, const String& arg) {
    const auto window = New<SubForm>(TYPE_EVENT);
    // The shorter array decides: three styles with two texts give two pages, so ShowPage finds
    // both entries for each page.
    const int32_t pages = std::min(styles.Length(), texts.Length());
    window->eventTypes_ = Ints(pages);
    window->eventTexts_ = Array<String>(pages);
    for (int32_t page = 0; page < pages; page++) {
        window->eventTypes_[page] = styles[page];
        // The one arg is filled into the texts of all pages here; ShowPage uses them as they are.
        window->eventTexts_[page] = LT(texts[page], arg);
    }
    return window;
}

Ref<EventDialogComponent> SubForm::SetEvent(int32_t style, const String& text) {
    return SetEvent(style, Array<String>::Of({text}));
}

Ref<EventDialogComponent> SubForm::SetEvent(int32_t style, const Array<String>& texts) {
    constexpr int32_t kLines = 3;
    // Must come before the lookup, because indexing a std::array checks nothing and the style can
    // come straight from message data.
    if (style < 0 || style >= EVENT_END) ThrowIndexOutOfRange(style, EVENT_END);
    const EventLook& look = EVENTPARAMS[style];
    // Later pages reuse the component of the first, so that turning the page does not stack a
    // second one on the window.
    auto page = GetComponent<EventDialogComponent>();
    if (!page) page = AddComponent(New<EventDialogComponent>(u"event"));
    page->Init(R::Event::Bg(), look.background,
               look.jingle == kNone ? nullptr : R::Sound::sound()[look.jingle]);
    if (look.charas != kNone) page->SetChara(R::Event::seb()[look.charas], MotionOf(look.charas));
    page->SetText(texts, kLines);
    return page;
}

namespace event {
namespace {

void ShowPage(SubForm& w) {
    // Also covers an event without pages, which closes as soon as it is prepared.
    if (w.page_ >= w.eventTypes_.Length()) return w.Close();
    w.SetEvent(w.eventTypes_[w.page_], w.eventTexts_[w.page_]);
}

void Update(SubForm& w) {
    if (!w.GetComponent<EventDialogComponent>()->IsFinished()) return;
    w.page_++;
    ShowPage(w);
}

}  // namespace

extern constexpr WindowKind kWindow{.prepare = ShowPage, .update = Update};

}  // namespace event
}  // namespace tarnwick::form
