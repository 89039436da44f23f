/*
 * Prepares the pages of a talk one by one and paints the current one. SetText stores the pages and
 * has ShowPage set up the first: it takes out the speaker tags, keeps what they say in the fields
 * for the two speakers and gives the rest to the text layout. PreUpdate decides whether the window
 * shows and when TurnPage goes on; PreDraw paints from that state. The first ShowPage creates the
 * layout, so a text must be set before the first paint.
 */
#include "framework/form/engine/VfTalkFormEngine.h"

#include <utility>

#include "base/java/lang/JInteger.h"
#include "base/java/lang/JSystem.h"
#include "base/teskel/form/UnaskedForms.h"
#include "base/teskel/ui/app/IApplication.h"
#include "base/teskel/ui/draw/Graphics.h"
#include "base/teskel/ui/input/Canvas.h"
#include "base/teskel/ui/text/TextLayout.h"
#include "base/teskel/util/text/Language.h"
#include "framework/R/Framework/Component.h"
#include "framework/VeltoEngine.h"
#include "framework/data/ITalkData.h"
#include "framework/form/VfFormBase.h"
#include "framework/surface/VfGameView.h"
#include "framework/ui/VfDataPack.h"
#include "framework/ui/Window.h"

namespace tarnwick::velto::framework::form::engine {

using java::lang::JInteger;
using java::lang::JSystem;
using teskel::form::UnaskedForms;
using teskel::ui::Canvas;
using ui::Window;
using Pack = VfTalkFormEngine::Pack;

namespace {

// Speakers are compared by the data behind their packs. Two missing speakers both give null and
// count as the same.
const Object* DataOf(const Pack& pack) {
    return pack ? pack->Data.Get() : nullptr;
}

// -1 stands for no speaker, so "chr2,-1" in a tag takes the second one away.
Pack PackOfNumber(int32_t id) {
    if (id == -1) return nullptr;
    const Pack pack = VeltoEngine::Types::DataPack.Create();
    pack->Init(id, 1);
    return pack;
}

// Writers put a tag on a line of its own, which would stay behind empty.
String WithoutEmptyLines(String text) {
    const String lineBreak = u"<br>";
    if (const String trimmed = text.Trim(); trimmed.Length() < text.Length())
        text = trimmed.IsNullOrEmpty() ? trimmed : text.Substring(text.IndexOf(trimmed));
    while (text.ToLower().StartsWith(lineBreak))
        text = text.Substring(lineBreak.Length());
    return text;
}

Ref<teskel::ui::TextLayout> MakeLayout() {
    const auto layout = New<teskel::ui::TextLayout>(true, false);
    layout->SetRubyEnable(true);
    layout->SetTextFormat(true);
    layout->SetSize(172, 60);
    layout->SetSpeed(3000);
    layout->SetLineSpace(4);
    return layout;
}

}  // namespace

const TypeInfo& VfTalkFormEngine::Type() {
    static const TypeInfo type = TypeInfo::Class<VfTalkFormEngine>(
        u"velto.framework.form.engine.VfTalkFormEngine", &FormEngine::Type());
    return type;
}

// ---- Pages and their tags

void VfTalkFormEngine::SetText(const data::ITalkData& talk, const String& arguments) {
    // Kept by address, because TurnPage asks it for the next record, so the record must live at
    // least until then.
    TalkData = &talk;
    SetText(talk.GetChara(), talk.GetText(), arguments);
}

// Index and arguments must be in place before ShowPage, which reads them at once. The second
// speaker isn't reset, so he stays when TurnPage moves on to another record.
void VfTalkFormEngine::SetText(const Pack& chara, const Array<String>& pages, const String& arguments) {
    textList_ = pages;
    textIndex_ = 0;
    arguments_ = arguments;
    Chara = chara;
    ShowPage();
}

void VfTalkFormEngine::SetArgumentSetting(int32_t index, int32_t defaultValue, bool keep) {
    if (index < 0) ThrowIndexOutOfRange(index, static_cast<int32_t>(argumentSettings_.size()));
    // Gaps get a default of 0 that isn't kept: a first call for index 2 makes three settings.
    if (index >= std::ssize(argumentSettings_)) argumentSettings_.resize(index + 1);
    argumentSettings_[index] = {defaultValue, keep};
}

int32_t VfTalkFormEngine::ParseInt(const String& text, int32_t defaultValue) {
    if (text.IsNullOrEmpty()) return defaultValue;
    return text.StartsWith(u"0x") ? JInteger::ParseInt(text.Substring(2), 16) : JInteger::ParseInt(text);
}

void VfTalkFormEngine::ShowPage() {
    const String page = teskel::util::Language::LT(textList_[textIndex_], arguments_);
    // Taken before the tags change the speakers, to tell below who goes on. The main speaker's
    // override and the arguments of both are dropped with each page; the second speaker's pack
    // stays.
    const std::array speakersBefore{Speaker(kMain), Speaker(kSecond)};
    const auto argsBefore = std::exchange(overrideArgs_, {});
    overrideChara_[kMain] = nullptr;
    mainTalker_ = kNobody;

    const String text = TakeTags(page);
    for (const int32_t slot : {kMain, kSecond}) {
        // If a tag puts 31 at the right for one page and the next page has none, Chara returns
        // there, and the arguments of 31 aren't handed on to him.
        const bool goesOn =
            overrideArgs_[slot].IsNull() && DataOf(Speaker(slot)) == DataOf(speakersBefore[slot]);
        if (goesOn && !argumentSettings_.empty()) overrideArgs_[slot] = CarriedOver(argsBefore[slot]);
    }

    if (!textLay_) textLay_ = MakeLayout();
    textLay_->SetColor(ForeColor);
    textLay_->SetText(text);
    textLay_->SetTextCheckSize(-1);
}

String VfTalkFormEngine::TakeTags(String text) {
    const String opening = u"<chr";
    while (true) {
        // A tag without its closing bracket stays in the text. Each round removes a tag, so the
        // loop ends.
        const int32_t begin = text.IndexOf(opening), end = begin < 0 ? -1 : text.IndexOf(u'>', begin);
        if (end < 0) return text;
        const int32_t inside = begin + opening.Length();
        ApplyTag(text.Substring(inside, end - inside).Split(u','));
        const String rest = text.Substring(end + 1);
        // A tag at the very start may leave an empty line behind; one further in is cut out and
        // its surroundings stay.
        text = begin == 0 ? WithoutEmptyLines(rest) : text.Substring(0, begin) + rest;
    }
}

void VfTalkFormEngine::ApplyTag(const std::vector<String>& pieces) {
    // Texts also come from players' language packs, so the number may be anything.
    const String number = pieces.front().Trim();
    if (number != u"" && number != u"1" && number != u"2") return;
    const int32_t slot = number == u"2" ? kSecond : kMain;

    constexpr int32_t kFirstArgument = 2;
    // A tag with nothing but the slot leaves pack and arguments alone. "1,31,3,4" has four pieces:
    // 31 is the speaker, and the new array holds the two values 3 and 4.
    if (const auto count = static_cast<int32_t>(pieces.size()); count >= kFirstArgument) {
        overrideChara_[slot] = PackOfNumber(ParseInt(pieces[1].Trim(), -1));
        overrideArgs_[slot] = Array<int32_t>(count - kFirstArgument);
        for (int32_t i = kFirstArgument; i < count; i++)
            overrideArgs_[slot][i - kFirstArgument] = ParseInt(pieces[i].Trim(), 0);
    }
    mainTalker_ = slot == kSecond && !overrideChara_[kSecond] ? kNobody : slot;
}

Array<int32_t> VfTalkFormEngine::CarriedOver(const Array<int32_t>& before) const {
    const Array<int32_t> args(static_cast<int32_t>(argumentSettings_.size()));
    for (int32_t i = 0; i < args.Length(); i++) {
        // With the settings 5, not kept, and 0, kept, the former arguments 1 and 2 become 5 and 2.
        // What a shorter array lacks gets its default.
        const bool kept = argumentSettings_[i].keep && !before.IsNull() && i < before.Length();
        args[i] = kept ? before[i] : argumentSettings_[i].defaultValue;
    }
    return args;
}

// Gives Chara for a missing second speaker, too, which is why DrawSpeaker reads that override
// directly.
Pack VfTalkFormEngine::Speaker(int32_t slot) const {
    return overrideChara_[slot] ? overrideChara_[slot] : Chara;
}

// ---- Turning them

// A short gap between the windows of two speakers shows that another one has begun.
bool VfTalkFormEngine::IsHeldBack() const {
    constexpr int64_t kGapMillis = 250;
    // Negative when the clock was set back.
    const int64_t since = JSystem::CurrentTimeMillis() - lastTalkTime_;
    // After an update at 1000, a window with another main speaker waits until 1250.
    return DataOf(Chara) != lastTalkChara_ && since >= 0 && since < kGapMillis;
}

bool VfTalkFormEngine::PreUpdate() {
    // The flag is cleared first, so it turns one page; it works during the gap as well.
    if (std::exchange(processNext_, false)) return TurnPage();
    show_ = !IsHeldBack();
    if (!show_) {
        // The window's half second without keys begins only when it can be seen.
        if (UnaskedForms::IsDeaf(RefTo(Form))) UnaskedForms::Add(*Form);
        return false;
    }
    // Noted only while the window shows. A waiting window that entered its own speaker here would
    // end the gap at once.
    lastTalkChara_ = DataOf(Chara);
    lastTalkTime_ = JSystem::CurrentTimeMillis();

    // The case after TurnPage has popped the form, when the index stays at the length, and before
    // a text is set, when there is no layout to ask.
    if (textIndex_ >= textList_.Length()) return true;
    if (!Canvas::GetInstance().CheckKeyPulse(Canvas::KEY_SELECT) && !Canvas::IsMessageSkip()) return true;
    if (textLay_->IsEnd()) return TurnPage();
    textLay_->Flush();
    return true;
}

// False when the talk is over.
bool VfTalkFormEngine::TurnPage() {
    if (++textIndex_ < textList_.Length()) {
        ShowPage();
    } else if (const data::ITalkData* next = TalkData ? TalkData->GetNext() : nullptr) {
        SetText(*next);
    } else {
        Form->Pop();
        return false;
    }
    return true;
}

// ---- Drawing

bool VfTalkFormEngine::PreDraw(Graphics& g) {
    constexpr int32_t kSide = 8;
    if (!show_) return false;
    // A larger header or footer makes the window taller instead of taking room from the text: the
    // defaults give 123 + 10 + 28 - 38 = 123, a header of 20 gives 133.
    WindowInfo = Window::Draw(&g, ToInt(Size.Width),
                              ToInt(Size.Height) + HeaderSize + FooterSize - (kHeader + kFooter), Title,
                              kSide, HeaderSize, FooterSize, Window::Flags::HideBox);
    const ui::Edges& box = WindowInfo.Box;
    WindowInfo.DrawTalk(box.Left, box.Top, box.Width(), box.Height(),
                        {mainTalker_ == kSecond ? box.Left + 20 : box.Right - 50, box.Bottom + 8});

    textLay_->Draw(g, box.Center() - textLay_->GetRenderingWidth() / 2,
                   box.Top + box.Height() / 2 - textLay_->GetRenderingHeight() / 2);
    if (textLay_->IsEnd()) {
        teskel::ui::Seb& mark = *R::Framework::Component::Push();
        mark.Draw(g, box.Right - 10, box.Bottom - 8,
                  Mod(teskel::ui::IApplication::TotalFrames(), mark.Length()), -1);
    }
    DrawSpeaker(g, kMain);
    DrawSpeaker(g, kSecond);

    // Writing advances with each paint, so a window that is held back doesn't write yet.
    textLay_->Frame();
    surface::VfGameView::AddTouch(surface::VfGameView::ID_DLGCMD);
    return true;
}

void VfTalkFormEngine::DrawSpeaker(Graphics& g, int32_t slot) {
    constexpr int32_t kNameColor = Graphics::GetColorOfRGB(28, 61, 25);
    const ui::Edges& box = WindowInfo.Box;
    NameArea = {box.Left + 2, box.Bottom + 7, box.Width() - 42, g.GetFont().GetSize()};
    CharaPosition = {slot == kMain ? box.Right - 25 : box.Left + 15, WindowInfo.Bottom - 10};
    const Pack speaker = slot == kMain ? Speaker(kMain) : overrideChara_[kSecond];
    if (!speaker) return;

    // DrawChara gets its arguments through the pack, so they must be set before it.
    speaker->Argi = overrideArgs_[slot];
    g.SetColor(kNameColor);
    DrawChara(g, CharaPosition.X, CharaPosition.Y, speaker);
    g.SetColor(kNameColor);
    // At most one name is drawn; when nobody is marked as talking, it is the main speaker's.
    if (slot == (mainTalker_ == kNobody ? kMain : mainTalker_)) DrawName(g, NameArea, speaker);
}

void VfTalkFormEngine::DrawName(Graphics& g, const Rect& area, const Pack& pack) {
    DrawName(g, area, pack->Name());
}

void VfTalkFormEngine::DrawName(Graphics& g, const Rect& area, const String& name) {
    g.DrawText(name, area.X, area.Y, area.Width, Graphics::ANCHOR_CENTER);
}

}  // namespace tarnwick::velto::framework::form::engine
