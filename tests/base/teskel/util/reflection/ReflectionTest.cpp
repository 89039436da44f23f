#include <gmock/gmock.h>

#include "base/common/cfg/Config.h"
#include "base/teskel/util/reflection/FieldInitializer.h"
#include "base/teskel/util/reflection/ReflectionUtil.h"
#include "host/Log.h"

namespace tarnwick::velto::teskel::util {
namespace {

class Hangar : public Object {
public:
    static const TypeInfo& Type() {
        static const TypeInfo type = TypeInfo::Class<Hangar>(u"test.Airport+Hangar")
                                         .Field<&Hangar::places_>(u"places_")
                                         .Field<&Hangar::prices_>(u"prices_")
                                         .Field<&Hangar::neighbour_>(u"neighbour_");
        return type;
    }
    const TypeInfo* GetType() const override { return &Type(); }

    int32_t places_ = 2;
    Array<int32_t> prices_ = Array<int32_t>::Of({10, 20});
    Ref<Hangar> neighbour_;
};

TEST(ReflectionUtilTest, FindsByName) {
    Types::Register({&Hangar::Type()});
    EXPECT_EQ(&ReflectionUtil::GetType(u"[game] test.Airport.Hangar"), &Hangar::Type());
    Hangar hangar;
    ReflectionUtil::SetValue(hangar, u"places_", 5);
    EXPECT_EQ(ReflectionUtil::GetValue<int32_t>(hangar, u"places_"), 5);
    try {
        ReflectionUtil::GetValue(hangar, u"size_");
        FAIL();
    } catch (const Exception& error) {
        EXPECT_EQ(error.Message(), u"フィールド名が見つかりません:test.Airport+Hangar.size_");
    }
    EXPECT_THROW(ReflectionUtil::GetType(u"test.Airport"), Exception);
}

TEST(FieldInitializerTest, PutsBackWhatChanged) {
    std::vector<std::string> log;
    host::SetLogSink([&](std::string_view line) { log.emplace_back(line); });
    const auto hangar = New<Hangar>();
    FieldInitializer::Execute(hangar);
    FieldInitializer::Execute(hangar);
    EXPECT_TRUE(log.empty());
    for (int round = 0; round < 2; round++) {
        hangar->places_ = 7;
        hangar->prices_[1] = 0;
        hangar->neighbour_ = New<Hangar>();
        FieldInitializer::Execute(hangar);
        EXPECT_EQ(hangar->places_, 2);
        EXPECT_THAT(hangar->prices_.Span(), testing::ElementsAre(10, 20));
        EXPECT_FALSE(hangar->neighbour_);
    }
    host::SetLogSink({});
    ASSERT_EQ(log.size(), 2u);
    EXPECT_THAT(log[0], testing::StartsWith("[RESTORE FIELDS]  Airport+Hangar (3)\n"
                                            "Int32           : places_              ( 7 ⇒ 2 )\n"));
}

}  // namespace
}  // namespace tarnwick::velto::teskel::util
