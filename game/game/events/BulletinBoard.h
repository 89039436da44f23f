// The ticker at the top of the airport and of the chart: it opens with a chime, types one announcement and
// closes.
#pragma once

#include "game/game/GameRecord.h"

namespace tarnwick::velto::teskel::ui {
class Graphics;
class TextLayout;
}  // namespace tarnwick::velto::teskel::ui

namespace tarnwick::game {

class BulletinBoard : public GameRecord {
    using Graphics = velto::teskel::ui::Graphics;

public:
    static constexpr int32_t WAIT = 0;

    void SetMessage(const String& text);  // ignored if the player hasn't had time to read the last one
    void Update();
    void Draw(Graphics& g) const;

    void Describe(saved::Fields& fields) override;

    String message_;  // null while it is closed
    int32_t frame_ = 0;
    int32_t showEndFrame_ = 0;  // since the last letter
    int32_t closeFrame_ = 0;

private:
    void Show(const String& text);
    void BeginTyping();
    void DrawText(Graphics& g, float middle, float right) const;

    Ref<velto::teskel::ui::TextLayout> textLay_;  // null while it opens
};

}  // namespace tarnwick::game
