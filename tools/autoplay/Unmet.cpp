/*
 * Prints what a game has left untouched, one line for each kind of content: a heading, then the
 * missing entries. Windows are checked against the map of seen types that the caller hands in.
 * Events, facility models and cities are judged by the flags in their global data tables, so the
 * call must come while these still hold the state of the game in question.
 */
#include "tools/autoplay/Unmet.h"

#include <cstdio>

#include "game/data/facilities/ChipModel.h"
#include "game/data/flights/CityData.h"
#include "game/data/story/EventData.h"
#include "game/form/SubForm.h"

namespace tarnwick::autoplay {
namespace {

using data::ChipModel;
using form::SubForm;

template <class Record>
void PrintIds(const char* heading, const auto& isUnmet) {
    std::printf("%s:", heading);
    for (const Record* record : Record::data().Where(isUnmet))
        std::printf(" %d", record->id_);
    std::printf("\n");
}

}  // namespace

void PrintUnmet(const std::map<int32_t, int32_t>& windows) {
    std::printf("windows never seen:");
// Expanded once for each WINDOW entry that Windows.def holds, so a type added there is checked
// here as well. Windows are printed by name through #TYPE, the other kinds by number.
#define WINDOW(TYPE, ...) \
    if (!windows.contains(SubForm::TYPE.Value)) std::printf(" " #TYPE);
#include "game/form/windows/Windows.def"
    std::printf("\n");
    PrintIds<data::EventData>("events never run", [](const auto& event) { return !event.executed_; });
    PrintIds<ChipModel>("facilities never offered", [](const ChipModel& model) {
        return model.buildCategory_ != -1 && model.state_ == ChipModel::STATE_UNFINDED;
    });
    PrintIds<ChipModel>("facilities never built", [](const ChipModel& model) {
        return model.buildCategory_ != -1 && IsFound(model) && !model.builded_;
    });
    PrintIds<data::CityData>("cities never found",
                             [](const auto& city) { return city.state_ == city.STATE_UNFINDED; });
}

}  // namespace tarnwick::autoplay
