// A ledger of one period: income and expense by kind. Amounts count without their sign.
#pragma once

#include <array>

#include "game/game/GameRecord.h"

namespace tarnwick::game {

class HotelRecord : public GameRecord {
public:
    // Each value is an index into sheet_, so a sixth kind needs a sixth row; without it at()
    // throws.
    enum class Types : int32_t { Facility, Dish, Bath, Staff, Etc };

    HotelRecord() = default;
    HotelRecord(int32_t year, int32_t month, int32_t week) : Year(year), Month(month), Week(week) {}

    // The amount is booked under its kind in any case; isSales only decides whether Sales grows
    // too. Add(Types::Dish, -300, true) raises both by 300.
    void Add(Types type, int64_t value, bool isSales);
    void Sub(Types type, int64_t value, bool isUpkeep);
    int64_t GetIncome(Types type) const { return sheet_.at(static_cast<size_t>(type)).income; }
    int64_t GetExpense(Types type) const { return sheet_.at(static_cast<size_t>(type)).expense; }

    void Describe(saved::Fields& fields) override;

    int32_t Year = 0, Month = 0, Week = 0;
    int64_t Sales = 0, Upkeep = 0;
    int32_t Guest = 0, Stay = 0;

private:
    struct Row {
        int64_t income = 0, expense = 0;
    };
    std::array<Row, 5> sheet_;
};

}  // namespace tarnwick::game
