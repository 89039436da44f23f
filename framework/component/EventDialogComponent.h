// Tells of an event: a picture with characters in it, a jingle, and below it pages of text. The first page
// unrolls from the top. The select key, or a touch anywhere, completes it, and then turns to the next page,
// which is there at once.
#pragma once

#include "base/Array.h"
#include "base/teskel/type/Padding.h"
#include "framework/component/DialogComponent.h"

namespace tarnwick::velto::teskel::ui {
class Seb;
class SoundBase;
}  // namespace tarnwick::velto::teskel::ui

namespace tarnwick::velto::framework::component {

class EventDialogComponent : public DialogComponent {
public:
    using Point = teskel::type::Point;
    using Rect = teskel::type::Rect;
    using Seb = teskel::ui::Seb;
    using Sound = Ref<teskel::ui::SoundBase>;

    enum class CharaStyles : int32_t {
        LargeHappy,  // all frames side by side, jumping up
        LargeSad,    // the same, sinking
        Play         // the frames in turn
    };
    static inline teskel::type::Size DefaultWindowSize{202, 163};

    explicit EventDialogComponent(String name);
    EventDialogComponent(String name, const Ref<Seb>& picture, int32_t frame, const Sound& jingle);

    // Picture and jingle may be null. Called again with the same arguments, it only removes the characters.
    void Init(const Ref<Seb>& picture, int32_t frame, const Sound& jingle);
    void SetText(const Array<String>& pages, int32_t lines = -1);
    void SetText(const String& text, int32_t lines = -1) { SetText(Array<String>::Of({text}), lines); }
    void SetChara(const Ref<Seb>& charas, CharaStyles style);
    void Flush();  // shows at once as much as a usual page has
    bool IsFinished() const { return TextIndex >= Pages(); }

    bool IsPlaying = true;
    int32_t TextIndex = 0;
    Point BackGroundOffset;
    int32_t TextExpand = 0;  // makes the window higher
    teskel::type::Padding TextPadding{5, 7, 5, 7};
    Point PushOffset;  // of the mark that asks for a key; when it is empty, no key turns the page
    // Of the last paint.
    Rect BackGroundArea;  // the picture without its border
    Rect TextArea;

protected:
    void OnUpdate() override;
    void OnDraw(Graphics& g, float x, float y, float width, float height) override;
    void OnDispose() override;

private:
    int32_t Pages() const { return textList_.IsNull() ? 0 : textList_.Length(); }
    void RestartText();
    void DrawPicture(Graphics& g, const Rect& picture);
    void DrawPage(Graphics& g, int32_t top);
    void DrawCharas(Graphics& g, const Rect& picture) const;

    Ref<Seb> backgroundSeb_;
    int32_t backgroundFrame_ = 0;
    int32_t padding_ = 0;  // the width of its border
    Sound argJingle_;
    Sound jingle_;  // until it is played
    Ref<Seb> charaSeb_;
    CharaStyles charaStyle_ = CharaStyles::LargeHappy;

    Array<String> textList_;
    int32_t textLines_ = -1;
    int32_t frame_ = 0, textFrame_ = 0;
    bool switch_ = false;  // the whole page is shown
};

}  // namespace tarnwick::velto::framework::component
