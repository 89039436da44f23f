// The play screen: the airport as the player sees and shapes it. In its main state the game runs and things
// can be picked; in the others it stands still while something is built, moved or demolished.
//
// It is a large class, so its code lies in play/. Each heading names the files that have the functions below
// it, change the fields and, in hud/, draw them. Who else changes a field is named beside it; OnChangeState
// puts back what one state would leave to the next. Elsewhere in the game only the build window uses them,
// and Announcer.cpp, which speaks for the rules.
#pragma once

#include <array>
#include <memory>
#include <variant>
#include <vector>

#include "game/form/GameFormBase.h"
#include "game/map/Words.h"

namespace tarnwick {

namespace velto::framework::component {
class WorldComponent;
}
namespace velto::teskel::ui {
class Seb;
}
namespace data {
class CityData;
class QuestData;
}  // namespace data
namespace game {
class Airplane;
}

namespace form {

namespace build {
struct Draft;
}

class GameForm : public GameFormBase {
    using ChipArea = data::ChipArea;
    using ChipModel = data::ChipModel;
    using Human = game::Human;
    using Location = map::Location;
    using MapChip = map::MapChip;
    using Point = map::Point;
    using Seb = velto::teskel::ui::Seb;
    using Size = map::Size;

public:
    static const TypeInfo& Type();
    const TypeInfo* GetType() const override { return &Type(); }

    static inline const Id STATE_MAIN{0, u"form.GameForm", u"STATE_MAIN"};
    static inline const Id STATE_BUILD{1, u"form.GameForm", u"STATE_BUILD"};
    static inline const Id STATE_BUILD_RANGE{2, u"form.GameForm", u"STATE_BUILD_RANGE"};  // a row or field
    static inline const Id STATE_BUILD_AREA{3, u"form.GameForm", u"STATE_BUILD_AREA"};    // a runway
    static inline const Id STATE_DESTRUCT{4, u"form.GameForm", u"STATE_DESTRUCT"};
    static inline const Id STATE_CATCH{5, u"form.GameForm", u"STATE_CATCH"};  // the view glides to a cell
    static inline const Id STATE_GUIDE_SPOT{6, u"form.GameForm", u"STATE_GUIDE_SPOT"};  // to show a guest
    static inline const Id STATE_REPLACE{7, u"form.GameForm", u"STATE_REPLACE"};
    static inline const Id STATE_EXTENTION{8, u"form.GameForm", u"STATE_EXTENTION"};  // the land grows

    static constexpr int32_t CURSOR_HIDE_WAIT = 40;
    static constexpr int32_t AROUNDWND_WIDTH = 240, AROUNDWND_HEIGHT = 70;
    enum : int32_t { MCINFO_NONE, MCINFO_LEVEL, MCINFO_QUALITY, MCINFO_END };

    // ---- Life cycle, states and soft keys (GameForm.cpp beside this; Init.cpp)

    GameForm();
    ~GameForm() override;

    const Settings* GetSetting() const override;
    bool Init() override;  // each time it becomes the current screen; the state is kept
    void InitializeComponent();
    bool IsMainState() const override { return state_ == STATE_MAIN; }
    bool IsBuildState() const;  // building, moving or demolishing
    void ResetOffscreen();      // the ground is drawn anew

    Ref<velto::framework::component::WorldComponent> world_;  // from Init on
    int32_t frame_ = 0;                                       // spent in this state; Update.cpp counts
    int32_t mcInfo_ = MCINFO_NONE;                            // Update.cpp, build/Modes.cpp, GuideSpot.cpp

    // ---- A frame (Update.cpp; the engines' sound: Propellers.cpp)

    bool Update() override;
    bool _update(int32_t frameCount);  // once a frame, and at double speed a second time with 1

    int32_t autoZoomBegin_ = 0, autoZoomTo_ = 0;  // build/Modes.cpp and Keys.cpp begin it
    int32_t autoZoomFrame_ = -1;                  // -1 while the zoom rests

    // ---- The cursor and its glides (Cursor.cpp)

    Point GetCursorPoint() const;
    MapChip* GetCursorChip() const;  // null outside the map, like the next, and while no cell is marked
    MapChip* GetBuildRoadLast() const;
    Location GetBuildRoadLastLocation() const;  // where the cursor was when the last frame ended
    int32_t GetGameWidth() const;               // of the view, in the world's units
    int32_t GetGameHeight() const;

    void StartCatch(const Ref<Human>& agent);  // the camera follows it
    void StartCatch(MapChip& chip);
    void StartCatch2(MapChip& chip);  // without leaving a build state

    int32_t cursorHideWait_ = 0;  // for so many frames the cursor stays visible; build/Land.cpp keeps it so
    Ref<Human> focus_;            // under the cursor; Touch.cpp, Selection.cpp and build/Land.cpp end it
    int32_t focusWait_ = 0;       // how many frames it stays in focus after the cursor has left it
    Ref<Human> followPlane_;      // until Update.cpp sees that the camera has let it go
    Ref<Human> catchHuman_;       // Announcer.cpp and build/Modes.cpp let it go
    MapChip* catchMapChip_ = nullptr;
    int32_t catchFrame_ = 0;  // of a glide, or of the land's growing in build/Land.cpp; so are the next
    int32_t catchStartCursorX_ = 0, catchStartCursorY_ = 0;
    bool isBuildTrack_ = false;  // a glide runs in a build state; build/Modes.cpp ends it

    // ---- What is at a point of the world, and choosing it (Selection.cpp, hud/Ranges.cpp)

    std::vector<Ref<Human>> GetHumans(int32_t x, int32_t y) const;  // customers and aircraft, nearest first
    Ref<Human> GetHuman(int32_t x, int32_t y) const;                // null when there is none, like the next
    MapChip* GetTouchCell(int32_t x, int32_t y) const;
    bool CheckTouchCell(int32_t xi, int32_t yi, int32_t tx, int32_t ty) const;
    bool PickTip(int32_t x, int32_t y);  // whether there was any in reach

    Ref<Human> onTouchHuman_;  // Touch.cpp sets it and the next two; Cursor.cpp and hud/World.cpp forget them
    MapChip* onTouchChip_ = nullptr;
    bool drawSelectFrame_ = false;
    map::PointF selectTouchCamera_;  // the frame around it disappears when the camera moves away from here

    // ---- Fingers (Touch.cpp, hud/Choices.cpp)

    void OnTouchCamera(int32_t type, int32_t value, const TouchEvent& e);  // in the world's units
    void OnTouchChoice(const TouchEvent& e);                               // on one of the bubbles

    int32_t touchDisableWait_ = 0;  // frames; Announcer.cpp sets it, and Update.cpp counts it down
    int64_t onTouchTime_ = 0;
    bool touchSkip_ = false;      // the next frame runs at single speed; Update.cpp ends it
    bool touchPickMode_ = false;  // the finger sweeps up tips; Init.cpp ends it

    // A bubble for each thing under a finger that came down on several.
    using ChoiceTarget = std::variant<Ref<Human>, MapChip*>;
    bool touchChoiceOn_ = false;  // Cursor.cpp, Init.cpp and hud/Screen.cpp end it
    std::vector<ChoiceTarget> touchChoiceTargets_;
    int32_t touchChoiceFrame_ = 0;
    Point touchChoicePoint_;  // on the screen

    // ---- A finger that drags what is being placed (Grab.cpp, hud/Ghost.cpp)

    bool forceTouch_ = false;  // the finger only scrolls, whatever it came down on; Touch.cpp sets it
    bool touchBuildDrag_ = false;
    int32_t touchBuildDragFrame_ = 0;  // Touch.cpp begins it anew
    // Where a drag has left the cursor, until that moves on; Touch.cpp and Update.cpp forget it.
    Point touchBuildDragEnd_ = Point::Null;
    Point buildDragOffset_;  // from the finger to the cursor

    // ---- Popularity that flies to its counter (Popularity.cpp, build/Place.cpp, hud/Counter.cpp)

    struct RankPointPiece {
        Point begin_;                // on the screen
        Point to_;                   // relative to the counter
        Point pivot_ = Point::Null;  // chosen when it is first drawn, like the length
        int32_t frame_ = 0;
        int32_t points_ = 0;  // -1 for one that was lost
        int32_t delay_ = 0;
        int32_t length_ = 0;
    };
    // The points fly from that cell, or from the middle of the view.
    void AddPopularityEffect(int32_t points, const Location& location = Location::Null);
    void UpdateRankPointPiece();

    std::vector<RankPointPiece> rankPointList_;
    int32_t showRank_ = 0;      // what the counter shows
    int32_t rankAddFrame_ = 0;  // of its flash

    // ---- Choosing the place that an invited guest is shown (GuideSpot.cpp, hud/Circles.cpp)

    // Only a tour has these.
    struct InviteObject {
        data::CityData* city = nullptr;
        Ref<game::Airplane> airplane;
    };
    void GuideSpotMode(data::QuestData& invite, const InviteObject& object);

    data::QuestData* inviteQuest_ = nullptr;
    InviteObject inviteObject_;

    // ---- What may be built where, and at what price (build/). A cell is the anchor of a footprint.

    Size GetSize(const ChipModel& model, int32_t frame) const;
    ChipModel* GetBuildModel() const;  // buildModel_, or its outdoor form where the cursor is in the open
    // Whether the area's runway fits there, or without an area the model. Frame -1 is buildFrame_.
    bool IsBuildPossible(const ChipModel* model, const ChipArea* area, int32_t xi, int32_t yi,
                         int32_t frame) const;
    bool _isBuildPossible(const ChipModel& model, int32_t xi, int32_t yi, int32_t idxX, int32_t idxY,
                          int32_t frame) const;
    bool CheckBuildWallPossible(int32_t xi, int32_t yi, int32_t dir, const ChipModel& model, int32_t frame,
                                int32_t idxX, int32_t idxY) const;
    void UpdateBuildPermission();
    bool CheckBuildPermission(int32_t xi, int32_t yi) const;  // for whatever the state is about to do
    bool CheckBuildPermission() const;                        // at the cursor
    bool CanReplace(const MapChip* chip) const;
    bool CanDestruct(const MapChip* chip) const;
    bool CanInvite(const MapChip& chip) const;
    std::vector<MapChip*> GetBuildRange() const;
    std::vector<Ref<map::Building>> GetBuildDestruction() const;  // that would have to make way for walls
    int32_t GetBuildPrice(const ChipModel& model) const;
    static constexpr int32_t GetDestructPrice(int32_t /*modelId*/) { return 0; }

    map::CellGrid<uint8_t> buildPermissions_, buildGrid_;
    ChipModel* permissionBuildModel_ = nullptr;  // for which they were worked out

    // ---- Building, moving and demolishing (the same folder). The modes always answer true.

    bool BuildMode(ChipModel* model, ChipArea* area, int32_t buildFrame);  // -1: the model's own
    bool ReplaceMode(MapChip* from);                                       // null: the player is to pick it
    bool DestructMode();
    void ExtentionMode(int32_t lines);
    bool CanExtendLand() const;
    void UpdateBuildState(bool first);  // the keys; `first` of this frame's inner updates
    void UpdateExtention();
    void Rotate();
    bool BuildDecide();
    bool BuildStart();
    MapChip* BuildRun();
    MapChip* BuildRun(const Location& location);
    void UpdateBuildGround(const Location& location);
    void BuildRunway(const Location& location);
    void Destruct(MapChip& chip);
    void BuildBefore() {}
    void BuildAfter();
    bool SelectChip(MapChip& chip);  // whether that opened a window or picked up a tip
    void AddDestructObject(const map::Building& building);
    static void Fill(map::CellGrid<uint8_t>& grid, int32_t xi, int32_t yi, bool value);

    std::unique_ptr<build::Draft> draft_;  // holds what select would do now: build/Screen.h
    ChipModel* buildModel_ = nullptr;      // none while GuideSpot.cpp asks for a place
    ChipArea* buildArea_ = nullptr;
    int32_t buildFrame_ = 0;                    // of the model; for a runway, its template
    Location buildRoadStart_ = Location::Null;  // the first corner of a range
    Location replaceFrom_ = Location::Null;     // the anchor of what has been picked up
    Ref<map::RunWay> replaceRunway_;
    int32_t buildEffectX_ = 0, buildEffectY_ = 0;           // where something has just been built
    int32_t buildEffectWait_ = 0;                           // Update.cpp counts it down
    int32_t destructRoadModel_ = 0;                         // which a range demolishes
    std::vector<std::array<int32_t, 5>> destructThrowing_;  // model, frame, x, y, 0
    int32_t destructInFrame_ = 0;
    map::Rect extentionRange_;  // the strip of new land

    // ---- Drawing (hud/). It counts its own frames.

    void Draw(Graphics& g) override;
    void _draw(Graphics& g);
    void DrawBottomInfo(Graphics& g);
    bool OnStaticRender(Graphics&) { return true; }
    bool OnDynamicRender(Graphics& g);
    Location GetCursorLocation() const;  // the cell that the build states work on
    void DrawMapChipRange(Graphics& g, const Location& corner, int32_t height, const Size& size,
                          Seb& seb) const;
    void DrawMapChipRange(Graphics& g, int32_t xi, int32_t yi, const ChipModel& model, int32_t frame,
                          Seb& seb) const;
    void DrawMapChipRange(Graphics& g) const;  // at the cursor, in the colour of yes or no
    void RenderBuildAffinity(Graphics& g, const Location& anchor, const ChipModel& model,
                             int32_t frame) const;

    int32_t constructBlinkWait_ = 0, buildTouchFrame_ = 0;  // 0 to 19; Touch.cpp and build/ begin them anew
    int32_t moodCircleFrame_ = 0;                           // GuideSpot.cpp and build/Modes.cpp begin it anew
    int32_t shakeFrame_ = 0;

protected:
    using GameFormBase::OnUpdateSoftLabel;
    void OnUpdateSoftLabel(int32_t& left, int32_t& right) override;
    void OnChangeState(int32_t before) override;
};

}  // namespace form
}  // namespace tarnwick
