// The entry of a name. It opens again, after saying why, until the text is acceptable or the player gives up.
//
//     New<MainPanel>(u"空港の名前", name, 14, TextBox::KANA)->Show(canvas, [](const String& typed) {
//         if (!typed.IsNull()) …
//     });
//
// A changed name comes back with a backspace at its end, which keeps it from being translated. A panel is
// shown once. UI thread only.
#pragma once

#include <array>
#include <functional>
#include <string>

#include "base/teskel/panel/FepPanel.h"

namespace tarnwick::vfw::panel {

class MainPanel : public velto::teskel::panel::FepPanel {
public:
    using Canvas = velto::teskel::ui::Canvas;
    using TextBox = velto::teskel::panel::TextBox;
    using OnFinishMethod = std::function<void(const String& result)>;

    MainPanel() = default;
    MainPanel(const String& label, const String& defaultText, int32_t maxLength, int32_t inputMode,
              const String& itemName = nullptr) {
        Init(label, defaultText, maxLength, inputMode, itemName);
    }
    // Up to 3, `maxLength` counts letters. Above that it counts narrow letters in Japanese, and elsewhere
    // gives the room of so many wide ones.
    void Init(const String& label, const String& defaultText, int32_t maxLength, int32_t inputMode,
              const String& itemName);

    void SetProhibition(const String& characters) { prohibition_ = characters.ViewOrEmpty(); }
    void SetItemName(const String& name) { itemName_ = name; }  // what is missing when nothing was typed
    void SetEndMark(bool on) { endMark_ = on; }
    void SetTrim(bool on) { trim_ = on; }

    // The result is null when the player went back.
    virtual void Show(Canvas& canvas, OnFinishMethod onFinish);
    virtual String Show(Canvas& canvas);  // waits; only on devices that have an entry of their own
    void ReStart() { Start(); }
    void ComponentAction(const Ref<velto::teskel::panel::Component>& c, int32_t type, int32_t param) override;

    // The game may propose a longer name than one may choose. Whoever changes it hears of that at the end,
    // because a box that takes no letter looks broken.
    bool HasRoom(const String& text) const override { return IsTooLong(defaultText_) || !IsTooLong(text); }

    static bool IsSupportsLanguage();
    static int32_t GetStringWidth(const String& text);

    // What can be wrong with a text. Of several faults the highest counts.
    static constexpr int32_t TB_OK = 0, TB_NG_OVER = 1, TB_NG_SYMBOL = 2, TB_NG_EMPTY = 3, TB_NG_SYMBOL2 = 4,
                             TB_NG_WORD = 5;
    int32_t Check(const String& text) const;
    String MessageOf(int32_t fault) const;

private:
    static constexpr int32_t kMostCountedLetters = 3;

    String Fitted(const String& text) const;
    bool IsTooLong(const String& text) const;
    String LengthMessage() const;
    String Accepted(const String& text) const;
    void Refuse(int32_t fault);
    void End(const String& result);

    int32_t maxLength_ = 0, maxWidth_ = 0;
    int32_t inputMode_ = TextBox::KANA;
    std::u16string prohibition_ = u"/|<>";
    String itemName_ = u"名前";
    bool endMark_ = true, trim_ = false;
    String originalText_;  // the caller's
    String defaultText_;   // what of it the box began with

    Canvas* bkCanvas_ = nullptr;
    std::array<String, 4> bkSoftLabels_;
    OnFinishMethod onFinishMethod_;
    bool waits_ = false;  // the Show that waits opens the box again by itself
    bool end_ = false;
    String result_;
};

}  // namespace tarnwick::vfw::panel
