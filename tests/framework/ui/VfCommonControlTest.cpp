/*
 * Checks the way between objects and their numeric ids in both directions: a record becomes its id
 * and is found again by it, while anything else becomes -1, and an id without a record gives null.
 */
#include "framework/ui/VfCommonControl.h"

#include "tests/framework/data/TestRecords.h"

namespace tarnwick::velto::framework::ui {
namespace {

using data::Kiosk;
using VfCommonControlTest = data::DataTest;

TEST_F(VfCommonControlTest, RecordsTravelAsTheirIdsAndAllElseAsNone) {
    Kiosk::Class().LoadAll(data::kHeader + u"0\t0\ta\t0\t5\n2\t0\tb\t0\t5\n");
    VfCommonControl control;
    // The table holds the ids 0 and 2, which leaves 1 as a gap and 3 past the end. The -1 stands
    // for no record and has to survive the round trip too.
    for (const int32_t id : {0, 2, -1}) {
        const Ref<Object> record = control.FromId(id, Kiosk::Type());
        EXPECT_EQ(record.Get(), Kiosk::Find(id));
        EXPECT_EQ(control.ToId(record, Kiosk::Type()), id);
    }
    EXPECT_FALSE(control.FromId(1, Kiosk::Type())) << "a hole in the table";
    EXPECT_THROW(control.FromId(3, Kiosk::Type()), IndexOutOfRangeException);
    EXPECT_EQ(control.ToId(New<VfCommonControl>(), VfCommonControl::Type()), -1);
    EXPECT_FALSE(control.FromId(0, VfCommonControl::Type()));
}

}  // namespace
}  // namespace tarnwick::velto::framework::ui
