// The points of the yearly examination. Variety pays: a second facility of the same kind earns less than the
// first, and so does each further kind.
#include "base/teskel/type/Color.h"
#include "game/data/facilities/ChipModel.h"
#include "game/map/Building.h"
#include "game/map/GameMap.h"
#include "game/ui/AppData.h"

namespace tarnwick::ui {

using data::ChipModel;

// Scores the airport's buildings for each exam and adds the results up into a sheet. The
// GetExamPoints that takes an exam makes one row for each model that counts there, best first,
// with PointsOf merging the buildings of that model. The one without arguments walks these rows in
// order, gives each later row a smaller share and stops at EXAM_POINT_MAX.
constexpr std::array<std::u16string_view, AppData::EXAM_NUM> AppData::EXAM_NAMES{u"飲食", u"ｼｮｯﾌﾟ", u"施設",
                                                                                 u"接客"};
constexpr std::array<velto::teskel::type::Color, AppData::EXAM_NUM> AppData::EXAM_COLORS{
    {{103, 131, 24}, {68, 114, 157}, {142, 58, 149}, {24, 118, 131}}};
constexpr std::array<std::array<int32_t, 2>, AppData::EXAM_RANK_MAX> AppData::RANKING_RANK_PARAM{
    {{0, 99}, {2, 200}, {3, 300}, {4, 450}, {5, 600}, {6, 800}, {7, 1200}, {8, 1500}, {9, 1999}, {10, 2000}}};
constexpr std::array<int32_t, AppData::EXAM_RANK_MAX> AppData::RANKING_RANK_PRIZE{
    40'000, 50'000, 60'000, 70'000, 80'000, 90'000, 100'000, 110'000, 120'000, 130'000};

namespace {

int32_t PointsOf(const std::vector<Ref<map::Building>>& facilities, int32_t ratio) {
    // Shares of the best, the second and each further building. Scores of 80, 60 and 40 give 80 +
    // 30 + 4 = 114.
    constexpr std::array kPercents{100, 50, 10};
    std::vector<int32_t> scores;
    for (const Ref<map::Building>& facility : facilities)
        scores.push_back(facility->IsConstructing() ? 0 : ratio * facility->GetTotalQuality() / 100);
    // The shares go by position, so the best building has to stand first; those under
    // construction, with 0, can't take the full share from a finished one that scores.
    std::ranges::sort(scores, std::greater());
    float sum = 0;
    for (size_t rank = 0; rank < scores.size(); rank++)
        sum += static_cast<float>(scores[rank] * kPercents[std::min(rank, kPercents.size() - 1)]) / 100.0f;
    // The 0.01 lifts a sum that float rounding left just below a whole number back over it before
    // the conversion.
    return ToInt(sum + 0.01f);
}

}  // namespace

std::vector<AppData::ExamRow> AppData::GetExamPoints(Exams exam) {
    std::vector<ExamRow> rows;
    for (const ChipModel& model : ChipModel::data()) {
        const int32_t ratio = model.examRatios_[static_cast<int32_t>(exam)];
        // A ratio of zero or less means that the model doesn't count in this exam, and it gets no
        // row.
        if (ratio <= 0) continue;
        if (const auto facilities = map_().GetModelList(model.id_); !facilities.empty())
            rows.push_back({model.id_, PointsOf(facilities, ratio)});
    }
    // The order decides each row's share later on; being stable, the sort keeps models with equal
    // points in table order.
    std::ranges::stable_sort(rows, std::greater(), &ExamRow::points);
    return rows;
}

AppData::ExamSheet AppData::GetExamPoints() {
    ExamSheet sheet;
    for (size_t exam = 0; exam < EXAM_NUM; exam++) {
        int32_t& sum = sheet.points[exam];
        // The shares run 100, 85, 70, 55, 40, 25 and then stay at 10. Rows of 200, 100 and 100
        // points give 200 + 85 + 70 = 355, if the limit allows it.
        for (int32_t percent = 100; const ExamRow& row : GetExamPoints(static_cast<Exams>(exam))) {
            if (sum >= EXAM_POINT_MAX) break;
            // The last row gets only the room that is left, so the rows shown add up to the exam's
            // sum exactly.
            const int32_t points = std::min(percent * row.points / 100, EXAM_POINT_MAX - sum);
            sheet.rows[exam].push_back({row.model, points});
            sum += points;
            percent = std::max(percent - 15, 10);
        }
        sheet.total += sum;
    }
    return sheet;
}

}  // namespace tarnwick::ui
