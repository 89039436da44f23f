// The text entry and the plain dialog that the application draws over everything else. At most one is open,
// and while it is, no input reaches the game. Whoever opens one asks in each frame whether it has ended. UI
// thread.
#pragma once

#include <cstdint>
#include <vector>

#include "base/teskel/ui/app/Dialog.h"
#include "host/drawing/Values.h"

namespace tarnwick::velto::teskel::ui {

class ApplicationGui {
public:
    static constexpr int32_t INPUT_IDOK = 1;
    static constexpr int32_t INPUT_IDCANCEL = 2;

    void StartGUI_Input(const String& title, const String& text, const String& positive,
                        const String& negative);
    // With the buttons of Dialog::ButtonsOf.
    void StartGUI_Dialog(int32_t type, const String& title, const String& message, const String& labels);

    // Also looks at the keys. True when nothing is open.
    bool IsEndGUI();
    int32_t GetGUI_Result() const { return guiResult_; }  // of the last one; 0 while it is open
    const String& GetGUI_InputText() const { return inputText_; }
    void CancelGUI_Dialog();  // a dialog answers with the button that has the focus

    // ---- The application calls these
    bool IsOpenGUI() const { return guiMode_ != Mode::None; }
    bool UpdateGUI();  // handles the keys; true when one has just closed the entry or dialog
    void DrawGUI();    // in every event of the interface pass

private:
    enum class Mode { None, Input, Dialog };

    void Start(Mode mode, const String& title, const String& text);
    void End(int32_t result);
    void Select(int32_t control);
    void UpdateInput();
    void UpdateDialog();
    void DrawInput(float scale);
    void DrawDialog(float scale);
    void DrawTitle(const host::Rect& at, float scale) const;

    Mode guiMode_ = Mode::None;
    int32_t guiSelect_ = 0;  // of an entry: the field, then its buttons; of a dialog: the button
    int32_t guiResult_ = 0;
    String inputTitle_ = u"";
    String inputText_ = u"";  // what is written, or the message of a dialog
    std::vector<Dialog::Button> buttons_;
};

}  // namespace tarnwick::velto::teskel::ui
