// A message or a question to the player, with buttons. The device shows it when it has dialogs of its own,
// and the caller waits for the answer; else it becomes a form over the game, and the answer comes later.
//
//     Dialog::Ask(u"確認", u"ゲームを終了します", [](bool yes) { … });          works either way
//
// UI thread only.
#pragma once

#include <functional>
#include <vector>

#include "base/Ref.h"
#include "base/teskel/ui/text/Font.h"

namespace tarnwick::velto::teskel::ui {

class Dialog : public Object {
public:
    // Kinds, and the buttons they come with.
    static constexpr int32_t DIALOG_INFO = 0;
    static constexpr int32_t DIALOG_WARNING = 1;
    static constexpr int32_t DIALOG_ERROR = 2;
    static constexpr int32_t DIALOG_YESNO = 3;
    static constexpr int32_t DIALOG_YESNOCANCEL = 4;
    static constexpr int32_t BUTTON_OK = 1;
    static constexpr int32_t BUTTON_CANCEL = 2;
    static constexpr int32_t BUTTON_YES = 4;
    static constexpr int32_t BUTTON_NO = 8;
    static constexpr int32_t kBackedOut = -1;  // in place of a button

    struct Button {
        String label;
        int32_t result;
    };
    // `labels` are separated by commas and take the place of the usual ones; they may be null. A type that is
    // none of the above answers with the number of the chosen label.
    static std::vector<Button> ButtonsOf(int32_t type, const String& labels);

    // ---- What most callers want: to tell something, and to hear a yes or a no. Texts are as for SetText.
    static void Tell(const String& title, const String& text, std::function<void()> then = nullptr,
                     int32_t type = DIALOG_INFO);
    static void TellError(const String& text, std::function<void()> then = nullptr);  // opens no address
    static void Ask(const String& title, const String& text, std::function<void(bool yes)> then);

    // ---- Any other
    using OnFinishMethod = std::function<void(int32_t)>;

    Dialog(int32_t type, const String& title);

    // Up to a tab character it is translated, with "<br>" for a new line. Behind the tab may stand an address
    // that OK and Yes open.
    void SetText(const String& text);
    void SetButtons(std::vector<String> labels) { cmds_ = std::move(labels); }

    // Only stored: both the device's dialogs and the game's have a look of their own.
    void SetFont(const Font& font) { font_ = font; }
    void SetBackground(int32_t color) { background_ = color; }

    int32_t ShowSelection();  // the chosen button; -1 for a dialog of the game, whose answer nobody hears
    int32_t Show() { return ShowSelection(); }
    void Show(OnFinishMethod onFinish);

    // The newest of those that are open as forms; null when there is none.
    static Ref<Dialog> Current() { return open_.empty() ? nullptr : open_.back(); }
    // Called by its form. The first is for an answer. The second is for a form that is gone without one: then
    // nobody is told.
    void Finish(int32_t result);
    bool Abandon();  // false when it was not open

private:
    int32_t ShowNative();
    void Start();
    void OpenUrl(int32_t result) const;
    String Labels() const;

    static inline std::vector<Ref<Dialog>> open_;

    int32_t type_;
    String title_;
    String msg_ = u"";
    String url_;
    Font font_;
    int32_t background_ = ~0xFFFFFF;  // opaque black
    std::vector<String> cmds_;        // empty: those of the type
    OnFinishMethod onFinishMethod_;
};

}  // namespace tarnwick::velto::teskel::ui
