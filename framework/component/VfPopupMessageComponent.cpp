/*
 * Keeps one queue of popup messages for all instances and decides, update by update, which of them
 * age, run their script and leave. Add and AddFixedMessage place a message according to the
 * instance's style. OnUpdate then leads either to UpdateStacked, where bars age side by side, or
 * to UpdateFloating, where those that aren't fixed take turns. Frame is each message's clock:
 * negative while delayed, 0 when the script is due. Scripts may change the queue while it is
 * walked, so both walks hold on to the message and ask IndexAfter where to go on.
 */
#include "framework/component/VfPopupMessageComponent.h"

#include <algorithm>
#include <utility>

#include "base/teskel/ui/app/IApplication.h"
#include "base/teskel/ui/draw/Graphics.h"
#include "base/teskel/ui/input/Canvas.h"
#include "base/teskel/util/stream/StreamUtil.h"
#include "framework/VeltoEngine.h"
#include "framework/script/ScriptEngine.h"
#include "framework/ui/VfDataPack.h"

namespace tarnwick::velto::framework::component {

using java::io::InputStream;
using java::io::OutputStream;
using teskel::util::StreamUtil;
using Message = VfPopupMessageComponent::Message;

namespace {

// The age is counted first, because a script that fails would otherwise run again in every frame.
void Age(Message& message) {
    // With a delay of 3, Frame starts at -3: three updates only count, and the fourth finds 0 and
    // runs the script.
    if (message.Frame++ == 0 && message.Script) script::ScriptEngine::instance().Execute(message.Script);
}

}  // namespace

// ---- A message

Message::Message(int32_t id, String text, Pack chara)
    : Id(id), Chara(std::move(chara)), Text(std::move(text)) {
    // An id without a setting, such as -1, leaves Image at 0.
    if (id >= 0 && id < std::ssize(settings_)) Image = settings_[id].image_;
}

void Message::Serialize(OutputStream& stream) const {
    StreamUtil::WriteInt(stream, Id);
    StreamUtil::WriteInt(stream, Image);
    StreamUtil::WriteInt(stream, Frame);
    StreamUtil::WriteString(stream, Key);
    StreamUtil::WriteObject(stream, Chara);
    StreamUtil::WriteObject(stream, Script);
    StreamUtil::WriteString(stream, Text);
    StreamUtil::WriteArray(stream, Option);
    StreamUtil::WriteBoolean(stream, Reserve);
    StreamUtil::WriteBoolean(stream, Fixed);
}

void Message::Deserialize(InputStream& stream) {
    Id = StreamUtil::ReadInt(stream);
    Image = StreamUtil::ReadInt(stream);
    // Bars 0 to 9 pass, 10 already throws.
    if (Image < 0 || Image >= kStackedBars)
        throw FormatException(u"a popup with the bar " + String::Of(Image));
    Frame = StreamUtil::ReadInt(stream);
    Key = StreamUtil::ReadString(stream);
    Chara = StreamUtil::ReadBoolean(stream) ? VeltoEngine::Types::DataPack.Create() : nullptr;
    if (Chara) Chara->Deserialize(stream);
    Script = StreamUtil::ReadObject<script::ScriptData>(stream);
    Text = StreamUtil::ReadString(stream);
    Option = StreamUtil::ReadArray<Array<int32_t>>(stream);
    Reserve = StreamUtil::ReadBoolean(stream);
    Fixed = StreamUtil::ReadBoolean(stream);
}

// ---- The queue

const TypeInfo& VfPopupMessageComponent::Type() {
    static const TypeInfo type =
        TypeInfo::Class<VfPopupMessageComponent>(u"velto.framework.component.VfPopupMessageComponent");
    return type;
}

VfPopupMessageComponent::VfPopupMessageComponent(String name, PopupStyles style)
    : ComponentBase(std::move(name)), style_(style) {
    SetSize({0, 0});
    ForeColor = Graphics::BLACK;
}

int32_t VfPopupMessageComponent::Regist(int32_t image) {
    // The id is the index of the new entry, so the first call returns 0. Message's constructor
    // looks the bar up by that index, so entries must keep their places.
    settings_.push_back({static_cast<int32_t>(settings_.size()), image});
    return settings_.back().id_;
}

Ref<Message> VfPopupMessageComponent::Add(int32_t id, const String& text, const Pack& chara,
                                          const Code& script, const Array<int32_t>& option, const String& key,
                                          int32_t delay) {
    const auto message = New<Message>(id, text, chara);
    message->Script = script;
    message->Option = option;
    message->Key = key;
    message->Frame = -delay;
    // Only a message with a script has to wait, and UpdateFloating doesn't look at this.
    message->Reserve = !!script;
    // In a stack, the last message is the lowest. That place belongs to the fixed ones.
    const auto firstFixed = std::ranges::find_if(messages_, [](const auto& other) { return other->Fixed; });
    // Without a fixed message, firstFixed is the end and both styles append.
    messages_.insert(style_ == PopupStyles::BottomUp ? firstFixed : messages_.end(), message);
    return message;
}

Ref<Message> VfPopupMessageComponent::AddFixedMessage(int32_t id, const String& text, const Pack& chara,
                                                      const Code& script, const Array<int32_t>& option,
                                                      const String& key) {
    const Ref<Message> message = Add(id, text, chara, script, option, key);
    // Add has put the message last, so [a, b, new] becomes [new, a, b]. UpdateFloating stops at
    // the first message that isn't fixed; behind one, this message would not age.
    if (style_ == PopupStyles::Float) std::rotate(messages_.begin(), messages_.end() - 1, messages_.end());
    message->Fixed = true;
    return message;
}

Ref<Message> VfPopupMessageComponent::Get(const String& key) {
    const auto found =
        std::ranges::find_if(messages_, [&](const auto& message) { return message->Key == key; });
    return found == messages_.end() ? nullptr : *found;
}

// Delayed and reserved messages count too.
int32_t VfPopupMessageComponent::Count() {
    return static_cast<int32_t>(
        std::ranges::count_if(messages_, [](const auto& message) { return !message->Fixed; }));
}

void VfPopupMessageComponent::Remove(const String& key) {
    // The key is copied, since the caller may pass the Key of a message that is erased here.
    std::erase_if(messages_, [key](const auto& message) { return message->Key == key; });
}

void VfPopupMessageComponent::Clear() {
    std::erase_if(messages_, [](const auto& message) { return !message->Script; });
}

void VfPopupMessageComponent::ClearAll() {
    messages_.clear();
}

void VfPopupMessageComponent::Serialize(OutputStream& stream) const {
    const auto saved = [](const Ref<Message>& message) { return !!message->Script; };
    // The count must match the records that follow, so both use the same test. A message whose
    // script has run is saved with a Frame above 0, so it doesn't run again after loading.
    StreamUtil::WriteInt(stream, static_cast<int32_t>(std::ranges::count_if(messages_, saved)));
    for (const auto& message : messages_)
        if (saved(message)) message->Serialize(stream);
}

void VfPopupMessageComponent::Deserialize(InputStream& stream) {
    constexpr int32_t kLeastBytes = 28;
    // The records gather in a list of their own, so an exception in one of them comes before
    // messages_ is touched.
    std::vector<Ref<Message>> read(StreamUtil::ReadCount(stream, kLeastBytes));
    for (Ref<Message>& message : read) {
        message = New<Message>();
        message->Deserialize(stream);
    }
    messages_ = std::move(read);
}

// ---- Ageing: once a frame, however often the screen is updated in it

void VfPopupMessageComponent::OnUpdate() {
    const int32_t frame = teskel::ui::IApplication::TotalFrames();
    // The exchange notes the current frame even when the update is left out.
    if (std::exchange(lastAppFrame_, frame) == frame && !teskel::ui::Canvas::IsGameSkip()) return;
    if (wait_ > 0) {
        wait_--;
    } else if (style_ == PopupStyles::BottomUp) {
        UpdateStacked();
    } else {
        UpdateFloating();
    }
}

bool VfPopupMessageComponent::IsOver(const Message& message) const {
    // With the defaults, 44 + 2 * 8 = 60, so a message is over in the update that takes Frame to
    // 61.
    return message.Text.IsNull() || (!message.Fixed && message.Frame > ShowTimeOf(message) + 2 * MoveTime);
}

void VfPopupMessageComponent::UpdateStacked() {
    const auto showing = [](const auto& m) { return !m->Fixed && m->Frame >= 0 && !m->Reserve; };
    // Delayed and fixed bars hold nobody back. At most one reserved message is let go per update,
    // and the loop below ages it at once.
    if (std::ranges::none_of(messages_, showing)) {
        const auto next = std::ranges::find_if(messages_, [](const auto& m) { return m->Reserve; });
        if (next != messages_.end()) (*next)->Reserve = false;
    }
    for (size_t i = 0; i < messages_.size();) {
        // This reference keeps the message alive when its script takes it out of the queue.
        const Ref<Message> message = messages_[i];
        if (!message->Reserve) {
            Age(*message);
            OnUpdateMessage(*message);
        }
        // A message that has only a script has a null text and would be over at once, so one that
        // still waits must not be asked.
        i = IndexAfter(message, i, !message->Reserve && IsOver(*message));
    }
}

void VfPopupMessageComponent::UpdateFloating() {
    for (size_t i = 0; i < messages_.size();) {
        const Ref<Message> message = messages_[i];
        Age(*message);
        const bool over = IsOver(*message);
        // The next three updates only count down, which halts the fixed messages too.
        if (over) wait_ = WAIT;
        i = IndexAfter(message, i, over);
        if (!message->Fixed) return;
    }
}

// Where to continue in the queue after a message. Its script may have added and removed others.
size_t VfPopupMessageComponent::IndexAfter(const Ref<Message>& message, size_t was, bool remove) {
    const auto found = std::ranges::find(messages_, message);
    // If the script of b in [a, b, c] removes b, c has moved to index 1, so the old index is
    // right. If it removes a instead, b is found at 0 and the walk goes on at 1, again with c.
    if (found == messages_.end()) return was;
    const size_t index = found - messages_.begin();
    if (!remove) return index + 1;
    messages_.erase(found);
    return index;
}

}  // namespace tarnwick::velto::framework::component
