/*
 * Moves a tray along the rollers for each person added, by measuring how far the owner has come
 * from the start in the rollers' direction. Update first drops the trays of people who are gone,
 * then stores the new distance, and Render places the tray by it. The stored distance also tells
 * Update when a tray crosses the scanner, so it is saved with the tray.
 */
#include "game/map/building/terminal/SecurityCheck.h"

#include <algorithm>

#include "framework/component/WorldComponent.h"
#include "framework/form/VfFormBase.h"
#include "framework/map/VfMap.h"
#include "framework/world/Camera.h"
#include "game/R.h"
#include "game/game/Fields.h"
#include "game/game/Human.h"
#include "game/map/Building.h"
#include "game/map/draw/Scopes.h"
#include "game/ui/AppData.h"
#include "game/ui/Fukidashi.h"

namespace tarnwick::map::building {
namespace {

// Distances along the rollers.
constexpr float kFirstPlace = 3, kHoodBegin = 28, kScanner = 32, kHoodEnd = 52;
constexpr int32_t kEmptyTray = 4, kLoadedTray = 5;  // frames of the model
constexpr int32_t kLongIdsVersion = 13;
constexpr int32_t kTrayBytes = 13, kOldTrayBytes = 9;

}  // namespace

SecurityCheck::Tray* SecurityCheck::GetTray(const Human& human) {
    const auto found =
        std::ranges::find(trayList_, &human, [](const Tray& tray) { return tray.owner_.Get(); });
    return found == trayList_.end() ? nullptr : &*found;
}

void SecurityCheck::RemoveTray(const Human& human) {
    std::erase_if(trayList_, [&](const Tray& tray) { return tray.owner_.Get() == &human; });
}

PointF SecurityCheck::Start() const {
    return Facility().GetUsagePosition(0, 0);
}

PointF SecurityCheck::Direction() const {
    return Dir::GetIsometricOffset(Facility().GetRotation() == Dir::RIGHT ? Dir::UP : Dir::LEFT).Normalize();
}

void SecurityCheck::Update() {
    // This has to come first, because the loop below dereferences each owner.
    std::erase_if(trayList_, [](const Tray& tray) { return IsGone(tray.owner_); });
    for (Tray& tray : trayList_) {
        // Projects the owner's way from the start onto the rollers; an owner who is still before
        // the first place counts as 3.
        const float dist = std::max(Direction().Dot(tray.owner_->Position - Start()), kFirstPlace);
        // The old distance is still in the tray here, so a step from 31 to 33 chimes once and
        // standing at 33 stays silent.
        if (dist >= kScanner && tray.dist_ < kScanner) Chime();
        tray.dist_ = dist;
    }
}

void SecurityCheck::Chime() const {
    Facility().SetFukidashi(Point(0, 0, -15), ui::Fukidashi::MARU, 20, 0);
    const auto& world = Facility().Map().GetWorld();
    const auto* screen = dynamic_cast<const velto::framework::form::VfFormBase*>(world.Form());
    const PointF at = Start();
    // The balloon is set regardless, but the sound needs an active screen and the start of the
    // rollers in view.
    if (screen && screen->IsActive() && world.Camera().CheckHitRect(at.X - 10, at.Y - 10, 20, 20))
        ui::AppData::PlaySe(R::Sound::PING);
}

void SecurityCheck::Render(Graphics& g, VfMapChip&, const Point&, int32_t) {
    const PointF beside(Facility().GetRotation() == Dir::RIGHT ? -10 : 10, -5, 6);
    for (const Tray& tray : trayList_) {
        // Under the hood, from 28 up to but not including 52, the tray is hidden.
        if (!tray.owner_ || (tray.dist_ >= kHoodBegin && tray.dist_ < kHoodEnd)) continue;
        GetSeb()->Render(g, Start() + Direction() * std::max(tray.dist_, kFirstPlace) + beside,
                         tray.load_ ? kLoadedTray : kEmptyTray);
    }
}

void SecurityCheck::Describe(Fields& fields) {
    // Trays of older saves are read past and dropped, so that the data after them is still read
    // from the right place.
    if (!fields.Since(kLongIdsVersion)) {
        std::vector<Tray> old;
        return fields.List(old, kOldTrayBytes, [&](Tray&) { fields.Skip(kOldTrayBytes); });
    }
    fields.List(trayList_, kTrayBytes, [&](Tray& tray) {
        fields.Agent(tray.owner_);
        fields(tray.load_, tray.dist_);
    });
}

}  // namespace tarnwick::map::building
