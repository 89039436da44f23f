/*
 * Wraps hand-made records in a DataPack and asks each pack the same questions, so the answers can
 * be compared side by side. A pack made from a bare number stands for the case with no record
 * behind it.
 */
#include "game/ui/DataPack.h"

#include <gtest/gtest.h>

#include "game/data/facilities/ChipArea.h"
#include "game/data/facilities/ChipModel.h"
#include "game/data/items/ItemData.h"

namespace tarnwick::ui {
namespace {

template <class Record>
Ref<DataPack> PackOfAFifth() {
    const Ref<Record> record = New<Record>();
    record->id_ = 5;
    record->name_ = u"fifth";
    // ChipArea takes the skipped branch if it has no such field; either way its pack must answer 0
    // below.
    if constexpr (requires { record->saleNum_; }) record->saleNum_ = 2;
    return DataPack::Make(record);
}

TEST(DataPackTest, AnswersForWhateverItHolds) {
    const auto answers = [](const Ref<DataPack>& pack) {
        return std::tuple(pack->Name().ToUtf8(), pack->ToGiftId(), pack->GetSaleNum());
    };
    // The same id 5 becomes gift id 1005 for a model, stays 5 for an item and is -1 for an area.
    EXPECT_EQ(answers(PackOfAFifth<data::ChipModel>()), std::tuple("fifth", 1005, 2));
    EXPECT_EQ(answers(PackOfAFifth<data::ItemData>()), std::tuple("fifth", 5, 2));
    EXPECT_EQ(answers(PackOfAFifth<data::ChipArea>()), std::tuple("fifth", -1, 0));
    EXPECT_EQ(answers(DataPack::Make(5)), std::tuple("", -1, 0));
}

TEST(DataPackTest, TheCommentIsTheFirstLineOfTheExplanation) {
    const auto area = New<data::ChipArea>();
    // A tag in either case beats a newline, even a later one: "a\nb<br>c" keeps "a\nb".
    for (const auto& [text, comment] : {std::pair<String, String>{u"long<BR>and flat", u"long"},
                                        {u"long\nand flat", u"long"},
                                        {u"a\nb<br>c", u"a\nb"},
                                        {u"long", u"long"}}) {
        area->explain_ = text;
        EXPECT_EQ(DataPack::Make(area)->GetComment(), comment);
    }
    EXPECT_TRUE(DataPack::Make(5)->GetComment().IsNull());
}

}  // namespace
}  // namespace tarnwick::ui
