// A walk along a wall, two cells at a time, which finds the places for its lamps: at least every third piece
// gets one. The walls of the terminal are lit from inside and don't need lamps.
#include "base/teskel/ui/sprite/Seb.h"
#include "game/R.h"
#include "game/map/GameMap.h"

namespace tarnwick::map {
namespace {

// By frame, the directions in which the wall continues.
constexpr std::array<int32_t, 2> kAcross{Dir::LEFT, Dir::RIGHT}, kDown{Dir::UP, Dir::DOWN};
constexpr std::array<int32_t, 2> kUpLeft{Dir::UP, Dir::LEFT}, kRightDown{Dir::RIGHT, Dir::DOWN};
constexpr std::array<int32_t, 2> kLeftDown{Dir::LEFT, Dir::DOWN}, kUpRight{Dir::UP, Dir::RIGHT};
constexpr std::array WALL_PASS{kAcross, kAcross,    kDown,     kDown,      kAcross,   kAcross,
                               kDown,   kDown,      kUpLeft,   kRightDown, kLeftDown, kUpRight,
                               kUpLeft, kRightDown, kLeftDown, kUpRight};

constexpr int32_t kMostDarkPieces = 2;
constexpr int32_t kStraightFrames = 8;  // each odd one is the frame before it with a lamp

bool HasLamp(int32_t frame) {
    const auto lamps = R::Lamp::WallL();
    if (frame < 0 || frame >= lamps->Length()) return false;
    return std::ranges::any_of(lamps->GetSprites(frame),
                               [](const auto& sprite) { return sprite.TexId >= 0; });
}

struct Lamp {
    int32_t darkPieces;  // since the last
    Location cell;       // of the last that was proposed
    int32_t frame;
};

// Without a `wallMap`, the walk only marks the pieces that it has passed.
void Walk(CellGrid<int32_t>* wallMap, CellGrid<int32_t>& passMap, const Location& at, const Location& from,
          Lamp lamp) {
    if (!passMap.Contains(at.Xi, at.Yi) || passMap[at.Yi][at.Xi] == -1) return;
    const int32_t frame = passMap[at.Yi][at.Xi];
    if (wallMap && lamp.cell && !HasLamp((*wallMap)[at.Yi][at.Xi])) {
        (*wallMap)[lamp.cell.Yi][lamp.cell.Xi] = lamp.frame;
        lamp.cell = Location::Null;
    }
    lamp.darkPieces = HasLamp(frame) ? 0 : lamp.darkPieces + 1;
    if (lamp.darkPieces > kMostDarkPieces && frame < kStraightFrames && frame % 2 == 0)
        lamp = {0, at, frame + 1};

    for (const auto [x, y] : CellsOf(Footprint(at.Xi, at.Yi, {2, 2}))) {
        if (passMap.Contains(x, y)) passMap[y][x] = -1;
    }
    if (frame >= std::ssize(WALL_PASS)) return;
    for (const int32_t dir : At(WALL_PASS, frame)) {
        const Location next = at + Dir::GetCellOffset(dir) * 2;
        if (next != from) Walk(wallMap, passMap, next, at, lamp);
    }
}

}  // namespace

void GameMap::RecurPassWall(CellGrid<int32_t>& passMap, int32_t xi, int32_t yi, int32_t prevXi,
                            int32_t prevYi, int32_t lampCount, Location lampBuild, int32_t lampFrame) const {
    Walk(nullptr, passMap, {xi, yi}, {prevXi, prevYi}, {lampCount, lampBuild, lampFrame});
}

void GameMap::RecurPassWall2(CellGrid<int32_t>& wallMap, CellGrid<int32_t>& passMap, int32_t xi, int32_t yi,
                             int32_t prevXi, int32_t prevYi, int32_t lampCount, Location lampBuild,
                             int32_t lampFrame) const {
    Walk(&wallMap, passMap, {xi, yi}, {prevXi, prevYi}, {lampCount, lampBuild, lampFrame});
}

}  // namespace tarnwick::map
