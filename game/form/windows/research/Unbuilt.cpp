// The windows of this family that close at once.
#include "game/form/windows/WindowKind.h"

#define UNBUILT(space)                                                          \
    namespace tarnwick::form::space {                                           \
    extern constexpr WindowKind kWindow{.update = [](SubForm& w) { w.Pop(); }}; \
    }

// clang-format off
UNBUILT(laboratory)  // TYPE_LABORATORY

UNBUILT(improvement)  // TYPE_PLANE_IMPROVE

UNBUILT(analysis_choice)  // TYPE_ANALYZE_SELECT

UNBUILT(analysis_result)  // TYPE_ANALYZE_FINISH

UNBUILT(upgrade_choice)  // TYPE_UPGRADE_PARTS_SELECT

UNBUILT(upgrade_materials)  // TYPE_UPGRADE_PARTS_MATERIAL

UNBUILT(upgrade_result)  // TYPE_UPGRADE_PARTS_FINISH

