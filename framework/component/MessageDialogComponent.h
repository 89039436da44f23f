// A message or a question with a row of buttons. Its window grows until the text fits. The answer waits in
// DecidedIndex; the back key closes the whole form without one.
#pragma once

#include "framework/component/DialogComponent.h"

namespace tarnwick::velto::teskel::ui {
class TextLayout;
}

namespace tarnwick::velto::framework::component {

class MessageDialogComponent : public DialogComponent {
public:
    static inline teskel::type::Size DefaultWindowSize{217, 104};

    explicit MessageDialogComponent(String name);

    // If there are no captions, there is one button to confirm.
    void SetText(const String& text, std::vector<String> buttons = {}, int32_t selection = 0);
    void SetButton(std::vector<String> buttons, int32_t selection = 0);

    std::vector<String> Buttons;
    int32_t SelectionIndex = 0;
    int32_t DecidedIndex = -1;
    bool ShowButtons = true;
    bool AutoScaleFont = true;

protected:
    void OnUpdate() override;
    void OnDraw(Graphics& g, float x, float y, float width, float height) override;
    teskel::surface::TouchValue GetTouchValue(int32_t type, int32_t index) override;
    bool SetTouchValue(int32_t type, int32_t value) override;

private:
    bool FitsInto(const teskel::type::Size& window);
    void DrawButtons(Graphics& g) const;

    Ref<teskel::ui::TextLayout> textLay_;
};

}  // namespace tarnwick::velto::framework::component
