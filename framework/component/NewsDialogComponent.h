// A longer text in pages of a few lines. The arrow keys turn them, and the first follows the last; the select
// key, or a touch anywhere, goes on to the end.
#pragma once

#include "framework/component/DialogComponent.h"

namespace tarnwick::velto::teskel::ui {
class TextLayout;
}

namespace tarnwick::velto::framework::component {

class NewsDialogComponent : public DialogComponent {
public:
    static inline teskel::type::Size DefaultWindowSize{180, 166};
    static constexpr int32_t NEWS_LINES = 6;

    explicit NewsDialogComponent(String name);

    void SetText(const String& text) { Text = text; }  // before its first paint
    bool IsFinished() const { return finished_; }
    int32_t Page() const { return page_; }
    int32_t Pages() const { return pagesNum_; }

    teskel::type::Size Margin;  // makes the window larger

protected:
    void OnUpdate() override;
    void OnDraw(Graphics& g, float x, float y, float width, float height) override;

private:
    void LayOut(int32_t boxWidth);

    Ref<teskel::ui::TextLayout> textLay_;
    int32_t page_ = 0, pagesNum_ = 0;
    bool finished_ = false;
};

}  // namespace tarnwick::velto::framework::component
