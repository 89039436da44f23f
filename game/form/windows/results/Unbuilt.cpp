// The windows of this family that close at once.
#include "game/form/windows/WindowKind.h"

#define UNBUILT(space)                                                          \
    namespace tarnwick::form::space {                                           \
    extern constexpr WindowKind kWindow{.update = [](SubForm& w) { w.Pop(); }}; \
    }

// clang-format off
UNBUILT(final_score)  // TYPE_CLEARPOINT

UNBUILT(ending)  // TYPE_ENDING

UNBUILT(day_report)  // TYPE_REPORT

UNBUILT(award)  // TYPE_RANKING

UNBUILT(award_detail)  // TYPE_RANKING_DETAIL

UNBUILT(award_scores)  // TYPE_RANKING_SCORE

UNBUILT(rank_terms)  // TYPE_RANKUP_INFO

UNBUILT(rank_up)  // TYPE_RANKUP

