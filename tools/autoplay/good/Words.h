// What all files of the good player speak of, and the questions about the airport that several of them ask.
#pragma once

#include <algorithm>

#include "game/S.h"
#include "game/component/MenuComponent.h"
#include "game/data/flights/AirplaneData.h"
#include "game/data/items/ItemData.h"
#include "game/form/GameForm.h"
#include "game/form/SubForm.h"
#include "game/form/play/build/Works.h"
#include "game/ui/DataPack.h"
#include "game/ui/HotelTime.h"

namespace tarnwick::autoplay::good {

using data::AirplaneData;
using data::ChipModel;
using data::Game;
using data::ItemData;
using form::GameForm;
using form::SubForm;
using form::build::Airport;
using map::Building;
using map::CellsOf;
using map::Location;
using map::Rect;
using savedata::SaveData;
using ui::AppData;
using ui::DataPack;
using ui::HotelTime;
using Menu = component::MenuComponent;

inline GameForm& Screen() {
    return *Game().frmGame_;
}

inline int32_t Built(int32_t modelId) {  // or begun
    return ChipModel::Get(modelId).PlacedNum();
}

// Visitors spend their time and money there.
inline bool IsLeisure(const ChipModel& model) {
    return model.Check(ChipModel::FLAG_VISIT) && model.type_ != ChipModel::TYPE_BENCH;
}

// The first of the pointers that are worth the most; null when none is worth anything.
template <class List>
auto Best(const List& candidates, const auto& worth) {
    std::ranges::range_value_t<List> best = nullptr;
    double most = 0;
    for (const auto& candidate : candidates) {
        if (const auto value = static_cast<double>(worth(*candidate)); value > most) {
            best = candidate;
            most = value;
        }
    }
    return best;
}

template <class Record>
Record* BestOf(const auto& worth) {
    return Best(Record::data().Where([](const Record&) { return true; }), worth);
}

}  // namespace tarnwick::autoplay::good
