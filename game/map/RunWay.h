// A runway isn't a facility: its cells are ordinary chips that are laid from a template. This record has what
// the chips can't tell: which of them belong together, where aircraft start, wait and leave, which aircraft
// uses it, and its mood, which raises the landing fee. The map keeps the list.
#pragma once

#include "base/teskel/util/stream/ISerializable.h"
#include "game/map/Words.h"

namespace tarnwick::map {

class RunWay : public Object, public velto::teskel::util::ISerializable {
public:
    // The patterns, by the side on which the taxiway runs.
    enum : int32_t { kTaxiwayBelow, kTaxiwayAbove, kTaxiwayLeft, kTaxiwayRight, kPatterns };

    explicit RunWay(GameMap& map);
    ~RunWay() override;
    void Setup();         // call it when start_, end_ and pattern_ are set: it marks its cells on the map
    void ReleaseLinks();  // when its map is deleted

    static data::ChipArea& Area();  // its price and its picture in the build window
    String GetName() const;
    int32_t GetId() const { return start_.Xi * 1000 + start_.Yi * 10 + pattern_; }

    // ---- Where it lies. Points are units of the screen.

    int32_t Width() const { return end_.Xi - start_.Xi + 1; }
    int32_t Height() const { return end_.Yi - start_.Yi + 1; }
    Rect Cells() const { return {start_.Xi, start_.Yi, Width(), Height()}; }
    bool Covers(const Location& cell) const;  // with a chip of its template
    bool IsHorizontal() const { return pattern_ == kTaxiwayBelow || pattern_ == kTaxiwayAbove; }
    int32_t GetDirect() const { return IsHorizontal() ? Dir::RIGHT : Dir::DOWN; }
    Point GetStartPoint() const;  // of take-off and landing
    Point GetStandByPoint() const;
    Point GetStandByPoint(int32_t& dir) const;  // and where the aircraft that waits there looks

    // ---- Its mood

    int32_t GetMood() const { return mood_; }
    int32_t GetLandingFeeBonus() const { return mood_ - 1; }  // percent
    void UpdateMood(bool show = false);                       // `show`: a change gets a balloon
    void SetFukidashi(int32_t id);
    Point GetFukidashiPosition() const;

    void Serialize(OutputStream& stream) const override;
    void Deserialize(InputStream& stream) override;

    Location start_ = Location::Null, end_ = Location::Null;  // its first and its last cell
    int32_t pattern_ = 0;
    Point exit_ = Point::Null;    // where aircraft turn off after landing
    CellGrid<int32_t> modelMap_;  // from start_ on; -1 where the template is empty

    Ref<game::Human> usingPlane_;  // the aircraft that holds it
    int32_t usingOffWait_ = 0;     // steps until that aircraft has left; 0 while it isn't leaving
    int32_t busy_ = 0;             // aircraft that have chosen it

    int32_t mood_ = 0;
    int32_t fukidashiId_ = -1;
    int32_t fukidashiTime_ = 0;  // frames for which the balloon has been drawn

    // Not known after a new game: only a save can have these.
    int32_t number_ = 0;
    bool isConstructing_ = false;
    int64_t buildTime_ = 0, buildProgress_ = 0;

private:
    GameMap& Map() const;
    int32_t MoodOfSurroundings() const;
    MapChip* NearestChip(const Building& facility) const;

    GameMap* map_;
};

}  // namespace tarnwick::map
