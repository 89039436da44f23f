// The poses of people, by the sets of R::Body: `BodySet::GetSeb(R::Body::WALK_U, dir)`.
#pragma once

#include "framework/ui/SebSet.h"

namespace tarnwick::ui {

class BodySet : public velto::framework::ui::SebSet<BodySet> {
public:
    BodySet();
    Ref<velto::teskel::ui::ResourceManager> GetResource() const override;
};

}  // namespace tarnwick::ui
