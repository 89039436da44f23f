// What the play screen and the route chart share: whichever is on the screen carries the game on, and both
// lay the same bars and banners over their maps. Each run of a screen's update calls ComUpdate first, then
// updates its components, among them the world with its agents, and then calls GameUpdate.
#pragma once

#include "base/teskel/type/Location.h"
#include "framework/world/Camera.h"
#include "game/form/MyFormBase.h"
#include "game/game/tours/Tourism.h"

namespace tarnwick::game {
class TimeTable;
}

namespace tarnwick::form {

class GameFormBase : public MyFormBase {
public:
    static constexpr int32_t TOP_INFO_BAR = 19, MAPINFO_BAR = 18;  // heights, like the next
    static constexpr int32_t TOURVIEW_HEIGHT = game::Tourism::STRIP_HEIGHT;
    static inline int32_t VIEW_X = 0, VIEW_Y = 0, VIEW_W = 240, VIEW_H = 240;  // of the map

    GameFormBase() : MyFormBase(FormStyles::Game) {}

    // Whether the game runs. It doesn't while the player builds, for example.
    virtual bool IsMainState() const { return true; }

    // What touch areas read and write, besides the settings.
    int32_t select_ = 0, scrollValue_ = 0, page_ = 0;

    // ---- The game's step, whose rules lie in game/ui/appdata/step/

    void ComUpdate();      // in every state
    bool GameUpdate();     // true ends this run of the update: a window has opened, or the state has changed
    void FeedFairGauge();  // adds to the fair's gauge what one point of popularity earned for it

    // ---- Over the map (overlays/)

    // The arrival that the banner shows, or null; `remaining` is the game time until it appears.
    Ref<game::TimeTable> GetNextPlane(int64_t& remaining) const;
    void DrawTopBar(Graphics& g);
    void DrawNextPlane(Graphics& g);
    void DrawChallengeQuest(Graphics& g);
    void DrawVisitor(Graphics& g);
    void DrawTourView(Graphics& g);
    void UpdateSpotPopup();

    static inline int32_t tourViewScroll_ = 0;  // the tour that the strip shows

    velto::framework::world::Camera::MoveCursorResult moveCursor_;
    velto::teskel::type::Location lastCursorLocation_ = velto::teskel::type::Location::Null;

private:
    int32_t* TouchedField(int32_t kind) override;

    int32_t lastAppFrame_ = 0;  // of the last ComUpdate
    int32_t lastBgm_ = -1;
};

}  // namespace tarnwick::form
