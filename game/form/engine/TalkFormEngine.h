// Draws who speaks in the game's talk windows: a character, or all the members of a tour.
#pragma once

#include "framework/form/engine/VfTalkFormEngine.h"

namespace tarnwick::data {
class Character;
class TourData;
}  // namespace tarnwick::data

namespace tarnwick::form::engine {

class TalkFormEngine : public velto::framework::form::engine::VfTalkFormEngine {
public:
    static const TypeInfo& Type();
    const TypeInfo* GetType() const override { return &Type(); }

    // Values of the window's mode_: the first two characters of list1_ talk to each other; the speaker
    // appears in a puff of smoke.
    static constexpr int32_t kModePair = 1, kModeSmoke = 2;

    // `seb` is a pose of R::Body. With `mini`, a character with a face of his own is drawn as small as one
    // without.
    static void DrawChara(Graphics& g, int32_t x, int32_t y, const data::Character& chara, int32_t seb,
                          int32_t frame, bool mini);

protected:
    void DrawName(Graphics& g, const Rect& area, const Pack& pack) override;
    void DrawChara(Graphics& g, int32_t x, int32_t y, const Pack& pack) override;
};

}  // namespace tarnwick::form::engine
