// The behaviour that only the buildings of certain models have, with its own state, drawing and record. A
// building gets a fresh one when its model changes, and keeps it when it is only turned.
#pragma once

#include <vector>

#include "base/TypeInfo.h"
#include "base/teskel/util/stream/ISerializable.h"
#include "framework/map/MapTypes.h"

namespace tarnwick::velto::framework::map {

class VfBuildingExtension : public Object, public teskel::util::ISerializable {
public:
    // The models that a class serves.
    struct Definition {
        Definition(String folder, int32_t modelId) : Folder(std::move(folder)), ModelIds{modelId} {}
        Definition(String folder, std::vector<int32_t> modelIds)
            : Folder(std::move(folder)), ModelIds(std::move(modelIds)) {}

        String Folder;
        std::vector<int32_t> ModelIds;
    };

    static const TypeInfo& Type();
    const TypeInfo* GetType() const override { return &Type(); }

    // Tells the model cores of all registered classes. Of two classes for one model the later holds.
    static void Bind();

    virtual Definition GetDefinition() const = 0;
    virtual void Init(VfBuilding& building);
    virtual void Update() {}
    virtual void Render(Graphics&, VfMapChip& /*anchor*/, const Point& /*pos*/, int32_t /*frame*/) {}
    // After each chip object that was drawn.
    virtual void OnRenderObject(Graphics&, int32_t /*objectId*/, const Point& /*pos*/, teskel::ui::Seb&,
                                int32_t /*frame*/) {}
    virtual void OnResetObjects() {}
    virtual bool IsSeenAt(const Point&) const { return false; }  // with what it draws beside the building

    // Also after the building has taken another extension: agents may still be at work with this one.
    VfBuilding& Building() const;
    VfMap* Map() const;  // null without a building
    Ref<teskel::ui::Seb> GetSeb() const;

private:
    std::weak_ptr<VfBuilding> building_;
};

}  // namespace tarnwick::velto::framework::map
