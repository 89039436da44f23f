// The entry of one line of text, such as a name, over whatever runs. A subclass adds a label, a text box and
// two buttons, starts it, and hears which button has ended it. Meanwhile the form stack asks the entry in
// place of the top form. UI thread only.
#pragma once

#include "base/Array.h"
#include "base/teskel/panel/Component.h"

namespace tarnwick::velto::teskel::ui {
class Canvas;
}

namespace tarnwick::velto::teskel::panel {

class FepPanel : public Object {
public:
    static constexpr int32_t SOFT_KEY_1 = 0, SOFT_KEY_2 = 1;
    static constexpr int32_t BUTTON_PRESSED = 1, SELECTION_CHANGED = 2, TEXT_CHANGED = 3;

    static inline Ref<FepPanel> Current;  // the one being shown

    void Add(const Ref<Component>& component);  // the first button is the one that confirms
    void Start();
    bool Update();  // once a step; true once it has ended
    void Show();    // waits for the end, on devices that have an entry of their own

    // Asked with every letter, where the game draws the entry itself.
    virtual bool HasRoom(const String& /*text*/) const { return true; }
    // The button that has ended it, with BUTTON_PRESSED. The text box has what was written.
    virtual void ComponentAction(const Ref<Component>& c, int32_t type, int32_t param) = 0;

    // In narrow letters, of which a Japanese one takes two.
    static int32_t GetStringLength(const String& text);
    static bool IsSimpleChara(char16_t chara);  // a narrow one

    // ---- It has the whole screen, and keys of its own
    int32_t GetWidth() const { return 240; }
    int32_t GetHeight() const { return 240; }
    void SetLayoutManager(const Object* /*manager*/) {}
    void SetComponentListener(const Object* /*listener*/) {}
    void SetSoftLabel(int32_t /*key*/, const String& /*text*/) {}
    struct Display {
        static void SetCurrent(const FepPanel&) {}
        static void SetCurrent(const ui::Canvas&) {}
    };

protected:
    Ref<Label> label_;
    Ref<TextBox> text_;
    Ref<Button> btn1_, btn2_;

private:
    void End(const Array<String>& result);

    int32_t delay_ = 0;  // steps until the editor has opened it
};

}  // namespace tarnwick::velto::teskel::panel
