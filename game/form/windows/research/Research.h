// What the windows of the laboratory share. Each laboratory does one job at a time, which is paid for when it
// begins.
#pragma once

#include "game/data/Rules.h"
#include "game/data/people/Character.h"
#include "game/form/windows/shared/Lines.h"
#include "game/form/windows/shared/Rows.h"

namespace tarnwick::form::research {

inline int32_t IdleLaboratories(const SubForm& w) {
    return std::max(w.apdat_->GetResearchMax() - w.apdat_->GetResearchNum(), 0);
}

inline void TellBegun(const String& text, const String& subject) {
    data::Tell(data::Character::ID_MOCHIPON, SubForm::LT(text, subject));
}

constexpr char16_t kLackOfPoints[] = u"研究ポイントが不足しています";

inline void DrawPointMark(Graphics& g, int32_t x, int32_t y, int32_t anchor) {
    const auto small = pushed::Scale(g, 0.8f);
    R::Com::Point()->DrawAnchor(g, x, y, 0, anchor);
}

// The caption over a column of points, with their mark in front.
inline void DrawPointsCaption(Graphics& g, const String& text, int32_t right, int32_t y) {
    DrawCaption(g, text, right, y, kFromRight);
    DrawPointMark(g, right - g.StringWidth(text) - 3, y - 1, kFromRight);
}

// The records sorted by the order that the content gives them for lists.
template <class Record>
Array<int32_t> SortedIds(std::vector<Record*> records) {
    std::ranges::stable_sort(records, {}, &Record::sort_);
    const Array<int32_t> ids(static_cast<int32_t>(records.size()));
    std::ranges::transform(records, ids.begin(), &Record::id_);
    return ids;
}

}  // namespace tarnwick::form::research
