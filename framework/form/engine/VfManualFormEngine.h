// Makes a form the manual: a window whose pages the keys and the arrows turn round. In place of the last
// page's text stands the game's name; the form may draw more below it.
#pragma once

#include "framework/form/engine/FormEngine.h"
#include "framework/ui/WindowInfo.h"

namespace tarnwick::velto::teskel::ui {
class TextLayout;
}

namespace tarnwick::velto::framework::form::engine {

class VfManualFormEngine : public FormEngine {
public:
    explicit VfManualFormEngine(Array<String> manual);  // at least one page

    // They are larger where words are long. Read once, when the form begins.
    int32_t Width, Height = 170, LineSpace;

    ui::WindowInfo WndInfo;  // of the last paint
    bool IsLastPage() const { return page_ + 1 == manual_.Length(); }

    void PostInit() override;
    void PostUpdate() override;
    bool PreDraw(Graphics& g) override;

private:
    void Turn(int32_t pages);
    void DrawAbout(Graphics& g, int32_t top) const;

    const Array<String> manual_;
    int32_t page_ = 0;
    Ref<teskel::ui::TextLayout> textLay_;
};

}  // namespace tarnwick::velto::framework::form::engine
