/*
 * Ties registered extension classes to the model cores they serve, and leads from an extension to
 * its building, map and Seb through a weak pointer that does not keep the building alive.
 */
#include "framework/map/VfBuildingExtension.h"

#include "framework/map/VfBuilding.h"
#include "framework/map/data/MapFolder.h"
#include "framework/map/data/ModelCore.h"

namespace tarnwick::velto::framework::map {

const TypeInfo& VfBuildingExtension::Type() {
    static const TypeInfo type =
        TypeInfo::Class<VfBuildingExtension>(u"velto.framework.map.VfBuildingExtension");
    return type;
}

void VfBuildingExtension::Bind() {
    for (const TypeInfo* type : Types::All()) {
        // A type without a factory gives no instance to ask; the one made below only yields its
        // definition and is then dropped.
        if (!type->Create || !type->Is(Type())) continue;
        const Definition definition = Cast<VfBuildingExtension>(type->Create())->GetDefinition();
        const data::MapFolder* folder = data::MapFolder::Find(definition.Folder);
        for (const int32_t id : definition.ModelIds) {
            if (folder && folder->HasModel(id)) folder->Cores[id]->typeExtension_ = type;
        }
    }
}

void VfBuildingExtension::Init(VfBuilding& building) {
    building_ = RefTo(&building).Shared();
}

VfBuilding& VfBuildingExtension::Building() const {
    return *Ref<VfBuilding>(building_.lock());
}

VfMap* VfBuildingExtension::Map() const {
    // The lock holds the building through both calls; HasMap comes first because asking for a
    // missing map is an error.
    const auto building = building_.lock();
    return building && building->HasMap() ? &building->Map() : nullptr;
}

Ref<teskel::ui::Seb> VfBuildingExtension::GetSeb() const {
    return Building().Core()->GetSeb();
}

}  // namespace tarnwick::velto::framework::map
