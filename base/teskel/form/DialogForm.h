// A message or a question in a window of the library's own, over whatever runs. It is the one kind of form
// that stays when all others are removed, so that the last message can be read. Most callers go through
// ui::Dialog; a form that pushes one itself reads the result once the dialog has left the stack.
#pragma once

#include <atomic>
#include <vector>

#include "base/teskel/form/LibraryFormBase.h"
#include "base/teskel/type/Size.h"
#include "base/teskel/ui/app/Dialog.h"
#include "base/teskel/ui/text/TextLayout.h"

namespace tarnwick::velto::teskel::form {

class DialogForm : public LibraryFormBase {
public:
    static constexpr int32_t TITLE_H = 21, BUTTON_H = 21;
    static constexpr int32_t DEFAULT_WINDOW_W = 200;
    static constexpr int32_t BUTTON_PADING = 6;
    static constexpr int32_t kOpen = -99;  // the result until there is one

    static const TypeInfo& Type();

    // The types, captions and results are those of ui::Dialog::ButtonsOf. The message may have mark-up.
    DialogForm(int32_t type, String title, String message, const String& cmds, bool cmdsVertical = false);
    ~DialogForm() override;
    // Opens a dialog. `dialog` gets its answer.
    static void Start(int32_t type, const String& title, const String& message, const String& cmds,
                      const Ref<ui::Dialog>& dialog = nullptr);
    static bool IsEnd();                                  // the top form is no dialog
    static int32_t GetResult() { return dialogResult_; }  // of the last one

    int32_t result_ = kOpen;
    const String& GetMessage() const { return message_; }

    void SetDrawBG(bool draw) { bgDraw_ = draw; }  // whether the screen behind it is darkened
    void ResizeWindow(int32_t windowW, int32_t windowH, int32_t lineSpace);  // -1: as the message needs it
    void Decide();                                                           // for the selected button
    void Back();                                                             // without an answer

    const TypeInfo* GetType() const override { return &Type(); }
    bool ProcessBackKey() override { return true; }  // Update acts on the key
    bool IsFilledScreen() const override { return false; }
    bool IsShowLowerForm() const override { return true; }
    bool Init() override;
    bool Update() override;
    void Draw(ui::Graphics& g) override;
    bool Finish() override;

private:
    int32_t ButtonCount() const { return static_cast<int32_t>(buttons_.size()); }
    int32_t ButtonWidth() const;
    int32_t HeightAroundMessage() const;
    void ShowMessage(const String& message);
    void End(int32_t result);
    void MoveSelection();
    void CountToDeletion();
    void DrawButtons(ui::Graphics& g, float left, float bottom) const;
    void AddButtonTouch(int32_t index, float x, float y) const;

    static inline std::atomic<int32_t> dialogResult_ = kOpen;

    Ref<ui::Dialog> dialog_;
    String title_, message_;
    std::vector<ui::Dialog::Button> buttons_;
    const bool cmdsVertical_;
    type::Size windowSize_;
    ui::TextLayout textLay_{true, true};
    bool bgDraw_ = true;
    bool end_ = false;
    int32_t removeCount_ = 0;
};

}  // namespace tarnwick::velto::teskel::form
