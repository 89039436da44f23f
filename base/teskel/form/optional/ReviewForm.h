// Asks the player to review the game in the store, and thanks him when he has been there. ReviewManager
// opens it; a game may give it words and colours of its own before that.
#pragma once

#include "base/teskel/form/optional/OverlayForm.h"

namespace tarnwick::velto::teskel::form {

class ReviewForm : public OverlayForm {
public:
    static constexpr int32_t FRAME_MAX = 20;
    static constexpr int32_t SELECT_YES = 0, SELECT_NO = 1;
    static constexpr int32_t RESLUT_NONE = -1, RESLUT_CANCEL = 0, RESLUT_REVIEW = 1;

    static const TypeInfo& Type();

    // It stands in the middle of a view of this size, as one touch area of that kind.
    ReviewForm(int32_t viewW, int32_t viewH, int32_t touchDlgCmd = ID_DLGCMD)
        : OverlayForm(FORMID_REVIEW), viewW_(viewW), viewH_(viewH), touchDlgCmd_(touchDlgCmd) {}

    int32_t fadeFrame_ = -1;  // 0 lets the screen darken first
    int32_t result_ = RESLUT_NONE;

    // ---- The title, the balloon before and after the review, the button before and after it
    void SetTitleText(const String& text) { titleMessage_ = text; }
    void SetFukidashiText(const String& text) { fukidashiMessage_ = text; }
    void SetThankyouText(const String& text) { thanksMessage_ = text; }
    void SetWriteText(const String& text) { writeMessage_ = text; }
    void SetEndText(const String& text) { endMessage_ = text; }

    void SetTitleColor(int32_t color) { titleColor_ = color; }
    void SetFukidashiColor(int32_t color) { fukidashiColor_ = color; }
    void SetSelectColor(int32_t color) { selectColor_ = color; }  // of the button; the next of its text
    void SetWriteColor(int32_t color) { writeColor_ = color; }
    void SetTitleColor(int32_t r, int32_t g, int32_t b, int32_t a) {
        titleColor_ = Graphics::GetColorOfRGB(r, g, b, a);
    }
    void SetFukidashiColor(int32_t r, int32_t g, int32_t b, int32_t a) {
        fukidashiColor_ = Graphics::GetColorOfRGB(r, g, b, a);
    }
    void SetSelectColor(int32_t r, int32_t g, int32_t b, int32_t a) {
        selectColor_ = Graphics::GetColorOfRGB(r, g, b, a);
    }
    void SetWriteColor(int32_t r, int32_t g, int32_t b, int32_t a) {
        writeColor_ = Graphics::GetColorOfRGB(r, g, b, a);
    }

    void SetFukidashiVisible(bool visible) { fukidashiVisible_ = visible; }
    void SetFukidashiOffset(int32_t offsetX, int32_t offsetY) {
        fukidashiOffsetX_ = offsetX, fukidashiOffsetY_ = offsetY;
    }

    const TypeInfo* GetType() const override { return &Type(); }
    bool Init() override;
    bool Update() override;
    void Draw(Graphics& g) override;

protected:
    bool OnTouchEvent(const TouchEvent& e) override;

private:
    bool IsReviewed() const { return result_ == RESLUT_REVIEW; }
    void Fade();
    void Answer(int32_t result);
    void DrawBalloon(Graphics& g, float x, float y) const;
    void DrawButton(Graphics& g, float x, float y) const;

    const int32_t viewW_, viewH_, touchDlgCmd_;
    int32_t frame_ = 0;
    String titleMessage_ = u"おねがい";
    String fukidashiMessage_ = u"よかったらストアでレビューしてね";
    String thanksMessage_ = u"レビューありがとう!!";
    String writeMessage_ = u"レビューする";
    String endMessage_ = kBack;
    int32_t titleColor_ = Graphics::WHITE;
    int32_t fukidashiColor_ = kDark;
    int32_t selectColor_ = Graphics::GetColorOfRGB(87, 248, 251);
    int32_t writeColor_ = kDark;
    int32_t fukidashiOffsetX_ = 0, fukidashiOffsetY_ = 0;
    bool fukidashiVisible_ = true;
};

}  // namespace tarnwick::velto::teskel::form
