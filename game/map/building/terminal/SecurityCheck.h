// The trays of the security check. Each moves beside its owner, and a chime sounds when it passes the
// scanner.
#pragma once

#include <vector>

#include "game/map/building/Behaviour.h"

namespace tarnwick::map::building {

class SecurityCheck : public BehaviourOf<ChipModel::ID_SECURITY_CHECK> {
public:
    struct Tray {
        Ref<game::Human> owner_;
        bool load_ = true;  // the owner's things lie in it
        float dist_ = 0;    // along the rollers
    };

    void AddTray(const Ref<Human>& human) { trayList_.push_back({human}); }
    Tray* GetTray(const Human& human);  // null without one
    void RemoveTray(const Human& human);

    std::vector<Tray> trayList_;

    void OnResetObjects() override { trayList_.clear(); }
    void Update() override;
    void Render(Graphics& g, VfMapChip& mc, const Point& pos, int32_t frame) override;
    void Describe(Fields& fields) override;

private:
    PointF Start() const;
    PointF Direction() const;
    void Chime() const;
};

}  // namespace tarnwick::map::building
