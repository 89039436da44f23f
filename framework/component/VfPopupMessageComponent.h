// Short notices on bars at the lower edge of the screen. There is one queue for the whole run, whichever
// instance and screen shows it; rules add to it from anywhere. A message may carry a script, which runs when
// its turn has come; only those are saved. UI thread only.
#pragma once

#include "base/TypeInfo.h"
#include "base/teskel/type/Rect.h"
#include "base/teskel/util/stream/ISerializable.h"
#include "framework/component/ComponentBase.h"

namespace tarnwick::velto::framework::script {
class ScriptData;
}
namespace tarnwick::velto::framework::ui {
class VfDataPack;
}

namespace tarnwick::velto::framework::component {

class VfPopupMessageComponent : public ComponentBase, public teskel::util::ISerializable {
public:
    using Graphics = teskel::ui::Graphics;
    using Rect = teskel::type::Rect;
    using Pack = Ref<ui::VfDataPack>;
    using Code = Ref<script::ScriptData>;

    enum class PopupStyles : int32_t {
        Float,    // one after the other, fading in and out
        BottomUp  // stacked from the lower edge, sliding in and out
    };

    // A kind of message, with the frame of its bar. The result is its id.
    static int32_t Regist(int32_t image);
    static int32_t Kinds() { return static_cast<int32_t>(settings_.size()); }

    class Message : public teskel::util::ISerializable {
    public:
        Message() = default;
        Message(int32_t id, String text, Pack chara);

        int32_t Id = -1;  // its kind, or none
        int32_t Image = 0;
        int32_t Frame = 0;  // its age in updates; negative while it is delayed
        String Key;         // by which it is found again
        Pack Chara;         // stands at the right end
        Code Script;
        String Text;            // null ends it at its next update
        Array<int32_t> Option;  // for the subclass that draws it
        bool Reserve = false;   // waits until the bars before it have gone
        bool Fixed = false;     // stays until it is removed
        int32_t ShowTime = -1;  // -1: the component's. Not saved.

        void Serialize(java::io::OutputStream& stream) const override;
        void Deserialize(java::io::InputStream& stream) override;
    };

    static const TypeInfo& Type();
    const TypeInfo* GetType() const override { return &Type(); }

    explicit VfPopupMessageComponent(String name = u"", PopupStyles style = PopupStyles::BottomUp);

    // In updates.
    int32_t MoveTime = 8;  // to come, and to go
    int32_t ShowTime = 44;

    // ---- The queue
    Ref<Message> Add(int32_t id, const String& text, const Pack& chara = nullptr,
                     const Code& script = nullptr, const Array<int32_t>& option = nullptr,
                     const String& key = nullptr, int32_t delay = 0);
    Ref<Message> Add(const String& text, const Pack& chara = nullptr, const Code& script = nullptr,
                     const Array<int32_t>& option = nullptr, const String& key = nullptr, int32_t delay = 0) {
        return Add(-1, text, chara, script, option, key, delay);
    }
    Ref<Message> Add(const Code& script) { return Add(-1, nullptr, nullptr, script); }
    Ref<Message> AddFixedMessage(int32_t id, const String& text, const Pack& chara, const Code& script,
                                 const Array<int32_t>& option, const String& key);
    Ref<Message> AddFixedMessage(const String& text, const Pack& chara, const Code& script,
                                 const Array<int32_t>& option, const String& key) {
        return AddFixedMessage(-1, text, chara, script, option, key);
    }

    static Ref<Message> Get(const String& key);  // the first; null when there is none
    static int32_t Count();                      // without the fixed ones
    static void Remove(const String& key);       // all that have it
    static void Clear();                         // all but those with a script
    static void ClearAll();                      // when another game begins

    void Serialize(java::io::OutputStream& stream) const override;
    void Deserialize(java::io::InputStream& stream) override;  // a damaged record leaves the queue as it is

    // ---- A single bar, outside the queue. The message may be null.
    static void Show(Graphics& g, float x, float bottom, float width, PopupStyles style, int32_t image,
                     const String& text, const Pack& chara, const Message* message = nullptr);
    static void Show(Graphics& g, float x, float bottom, float width, PopupStyles style,
                     const Message& message) {
        Show(g, x, bottom, width, style, message.Image, message.Text, message.Chara, &message);
    }
    static void DrawPopupBar(Graphics& g, float x, float y, float width, PopupStyles style, float scale,
                             int32_t image);

protected:
    static constexpr int32_t kTextColor = static_cast<int32_t>(0xFF1E1E1E), kFontSize = 10;

    virtual void OnUpdateMessage(Message&) {}  // after each update of a stacked bar
    virtual void DrawChara(Graphics&, int32_t /*x*/, int32_t /*y*/, const Pack&, const Message*) {}
    virtual void DrawText(Graphics& g, const String& text, const Rect& textRect, const Message* message);

    void OnUpdate() override;
    void OnDraw(Graphics& g, float x, float y, float width, float height) override;

private:
    struct Setting {
        int32_t id_, image_;
    };
    static constexpr int32_t WAIT = 3;           // updates between two floating messages
    static constexpr int32_t kStackedBars = 10;  // where their frames begin
    struct Bar;

    int32_t ShowTimeOf(const Message& message) const {
        return message.ShowTime == -1 ? ShowTime : message.ShowTime;
    }
    bool IsOver(const Message& message) const;
    void UpdateStacked();
    void UpdateFloating();
    static size_t IndexAfter(const Ref<Message>& message, size_t was, bool remove);

    int32_t Presence(const Message& message, int32_t whole) const;
    void DrawStacked(Graphics& g, float x, float width, int32_t bottom);
    void DrawFloating(Graphics& g, float x, float width, int32_t bottom);
    void DrawMessage(Graphics& g, const Message& message, const Bar& bar);

    static inline std::vector<Ref<Message>> messages_;
    static inline std::vector<Setting> settings_;

    const PopupStyles style_;
    int32_t wait_ = 0;
    int32_t lastAppFrame_ = 0;
    std::vector<int32_t> popupPositions_;  // the tops of the stacked bars; kept to use its memory again
};

}  // namespace tarnwick::velto::framework::component
