// The engine of the title screen: the game's name for those who can't read its logo, the button for the
// language, and what a change of language leads to. The screen says where the first two are drawn.
#pragma once

#include "framework/form/engine/FormEngine.h"

namespace tarnwick::velto::framework::form::engine {

class VfTitleFormEngine : public FormEngine {
public:
    static const TypeInfo& Type();
    const TypeInfo* GetType() const override { return &Type(); }

    bool AllowReboot = false;  // a new language loads the game again, instead of ending it
    bool ShowGamerTag = true;

    static void DrawSubtitlesIfNeeded(Graphics& g, float x, float y);
    // Near the corner or the edge of the view that the anchor names.
    void DrawLanguageButtonIfNeeded(Graphics& g, int32_t anchor) {
        DrawLanguageButtonIfNeeded(g, 0, 0, anchor);
    }
    void DrawLanguageButtonIfNeeded(Graphics& g, int32_t offsetX, int32_t offsetY, int32_t anchor);
    void OnLanguageChanged() const;

    void PreInit() override;
    void PostUpdate() override;
    bool PreDraw(Graphics& g) override;
    void PostDraw(Graphics& g) override;
    void PostFinish() override;
    bool OnTouchEvent(const TouchEvent& e) override;

private:
    bool isShownLanguageButton_ = false;  // in the last paint
};

}  // namespace tarnwick::velto::framework::form::engine
