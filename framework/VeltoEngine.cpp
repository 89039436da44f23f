#include "framework/VeltoEngine.h"

#include <algorithm>
#include <iterator>
#include <map>

#include "framework/component/VfMenuComponent.h"
#include "framework/component/VfPopupMessageComponent.h"
#include "framework/form/VfFormBase.h"
#include "framework/form/engine/VfActionFormEngine.h"
#include "framework/form/engine/VfBootFormEngine.h"
#include "framework/form/engine/VfDebugFormEngine.h"
#include "framework/form/engine/VfDialogFormEngine.h"
#include "framework/form/engine/VfGameFormEngine.h"
#include "framework/form/engine/VfNoticeFormEngine.h"
#include "framework/form/engine/VfSpFormEngine.h"
#include "framework/form/engine/VfTalkFormEngine.h"
#include "framework/form/engine/VfTitleFormEngine.h"
#include "framework/main/VfAppData.h"
#include "framework/savedata/VfSaveManager.h"
#include "framework/surface/VfGameBanner.h"
#include "framework/surface/VfGamePad.h"
#include "framework/surface/VfGameView.h"
#include "framework/system/VfVeltoService.h"
#include "framework/system/notification/VfNotify.h"
#include "framework/ui/VfCommonControl.h"
#include "framework/ui/VfDataPack.h"
#include "framework/ui/VfFukidashi.h"
#include "framework/ui/VfTouchGuide.h"

namespace tarnwick::velto::framework {

#define ROLE(Name, space, Class) \
    constinit VeltoEngine::Role<space::Class> VeltoEngine::Types::Name(&space::Class::Type);
#define ENGINE_ROLE(Name, Class) ROLE(FormEngine::Name, form::engine, Class)
#include "framework/Roles.def"

namespace {

constexpr VeltoEngine::TypeWrapper* kRoles[] = {
#define ROLE(Name, space, Class) &VeltoEngine::Types::Name,
#define ENGINE_ROLE(Name, Class) &VeltoEngine::Types::FormEngine::Name,
#include "framework/Roles.def"
};

auto& Constructors() {
    static std::map<std::pair<const TypeInfo*, std::type_index>, void (*)()> constructors;
    return constructors;
}

std::vector<const TypeInfo*> formClasses_;

[[noreturn]] void ThrowNoConstructor(const TypeInfo& type) {
    throw InvalidOperationException(type.FullName + u" has no such constructor");
}

}  // namespace

Ref<Object> VeltoEngine::Types::Create(const TypeInfo& type) {
    if (!type.Create) ThrowNoConstructor(type);
    return type.Create();
}

void VeltoEngine::Types::KeepConstructor(const TypeInfo& type, std::type_index signature, AnyFunction make) {
    Constructors()[{&type, signature}] = make;
}

VeltoEngine::Types::AnyFunction VeltoEngine::Types::FindConstructor(const TypeInfo& type,
                                                                    std::type_index signature) {
    const auto found = Constructors().find({&type, signature});
    if (found == Constructors().end()) ThrowNoConstructor(type);
    return found->second;
}

void VeltoEngine::Repoint(const std::vector<const TypeInfo*>& gameClasses) {
    std::ranges::copy_if(gameClasses, std::back_inserter(formClasses_), [](const TypeInfo* candidate) {
        return candidate->Create && candidate->Is(form::VfFormBase::Type());
    });
    for (const TypeInfo* candidate : gameClasses)
        for (TypeWrapper* role : kRoles)
            if (candidate->Is(role->Type())) role->game_ = candidate;
}

void VeltoEngine::ResetRoles() {
    for (TypeWrapper* role : kRoles)
        role->game_ = nullptr;
    formClasses_.clear();
}

const TypeInfo* VeltoEngine::GetFormType(form::FormStyles style) {
    const auto found = std::find_if(formClasses_.rbegin(), formClasses_.rend(), [=](const TypeInfo* type) {
        return Cast<form::VfFormBase>(type->Create())->FormStyle == style;
    });
    return found == formClasses_.rend() ? nullptr : *found;
}

}  // namespace tarnwick::velto::framework
