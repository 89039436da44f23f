// A speech balloon that stands in a world for a number of frames. The catalogue (ui::VfFukidashi) makes it,
// and its holder carries it along. Its time is that of its world, so none runs out behind a window.
#pragma once

#include "framework/world/objects/WorldObject.h"

namespace tarnwick::velto::teskel::ui {
class Balloon;
}

namespace tarnwick::velto::framework::world::objects {

class BalloonObject : public WorldObject {
    using Balloon = teskel::ui::Balloon;
    using Seb = teskel::ui::Seb;

public:
    using Styles = BalloonStyle;

    // `length` -1 shows it until it is removed.
    BalloonObject(int32_t length, int32_t delay, Styles style);
    BalloonObject(const String& text, int32_t length, int32_t delay, int32_t color, Styles style);
    BalloonObject(const Ref<Seb>& seb, int32_t frame, int32_t length, int32_t delay, Styles style);
    BalloonObject(const Balloon& balloon, int32_t length, int32_t delay, Styles style);  // a copy of it

    static const TypeInfo& Type();
    const TypeInfo* GetType() const override { return &Type(); }

    // Draw one now, h above (x, y), as it looks `time` frames after it appeared.
    static void Show(Graphics& g, int32_t x, int32_t y, int32_t h, const String& text, int32_t color,
                     Styles style, int32_t time);
    static void Show(Graphics& g, int32_t x, int32_t y, int32_t h, const Ref<Seb>& seb, int32_t frame,
                     Styles style, int32_t time);
    static void Show(Graphics& g, int32_t x, int32_t y, int32_t h, Balloon& balloon, Styles style,
                     int32_t time);
    static int32_t GetH(Styles style, int32_t frame);  // how far the style lifts it
    static Ref<Balloon> PictureBalloon(const Ref<Seb>& seb, int32_t frame);

    void LiveThroughPause();  // a frame in which its world doesn't play

    Ref<Balloon> balloon_;
    int32_t delay_;
    int32_t frame_ = 0;
    int32_t length_;
    Styles style_;
    int32_t balloonId_ = -1;   // of its entry in the catalogue
    bool playingOnly_ = true;  // hidden while the world stands still

protected:
    void OnUpdate() override;
    void OnDynamicRender(Graphics& g) override;

private:
    bool isShown_ = false;  // its delay is over
};

}  // namespace tarnwick::velto::framework::world::objects
