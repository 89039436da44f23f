/*
 * Checks access to members by name and the restoring of fields to saved values. Hangar describes
 * its own fields, properties and methods in a TypeInfo, and ReflectionUtil and FieldInitializer
 * work from that table. A type has to be registered with Types before it can be found by its name.
 * Static members of Hangar are shared by the tests, so a test that depends on their values sets
 * them first.
 */
#include <gmock/gmock.h>

#include "base/common/cfg/Config.h"
#include "base/teskel/ui/resource/ResourceManager.h"
#include "base/teskel/util/reflection/FieldInitializer.h"
#include "base/teskel/util/reflection/Members.h"
#include "base/teskel/util/reflection/ReflectionUtil.h"
#include "host/Log.h"

namespace tarnwick::velto::teskel::util {
namespace {

class Hangar : public Object {
public:
    static const TypeInfo& Type() {
        // A member can be reached only if it is listed here. The text label_ isn't listed as a
        // field, so it is reached through the property Label. Two methods share the name Park and
        // are told apart by their arguments.
        static const TypeInfo type = TypeInfo::Class<Hangar>(u"test.Airport+Hangar")
                                         .Field<&Hangar::places_>(u"places_")
                                         .Field<&Hangar::prices_>(u"prices_")
                                         .Field<&Hangar::neighbour_>(u"neighbour_")
                                         .StaticField(u"count_", count_)
                                         .StaticField(u"pictures_", pictures_)
                                         .With(PropertyOf<&Hangar::Label, &Hangar::SetLabel>(u"Label"))
                                         .With(PropertyOf<&Hangar::Count>(u"Count"))
                                         .With(MethodOf<&Hangar::Park>(u"Park"))
                                         .With(MethodOf<&Hangar::ParkNamed>(u"Park"))
                                         .With(MethodOf<&Hangar::Build>(u"Build"));
        return type;
    }
    const TypeInfo* GetType() const override { return &Type(); }

    String Label() const { return label_; }
    void SetLabel(const String& label) { label_ = label; }
    static int32_t Count() { return count_; }
    // Returns the places left after parking, so 1 plane on the first call gives 2 - 1 = 1.
    int32_t Park(int32_t planes) { return places_ -= planes; }
    void ParkNamed(const String& name, const Ref<Hangar>& from) { label_ = name + from->label_; }
    static Ref<Hangar> Build() { return New<Hangar>(); }

    static inline int32_t count_ = 3;
    static inline Ref<ui::ResourceManager> pictures_;
    String label_ = u"north";
    int32_t places_ = 2;
    Array<int32_t> prices_ = Array<int32_t>::Of({10, 20});
    Ref<Hangar> neighbour_;
};

enum class Wind { North = 4 };
// The parameter has no name because only its type matters: it selects the table for this enum.
const EnumTable& EnumOf(Wind) {
    static const EnumTable table{u"test.Wind", {{u"North", 4}}};
    return table;
}

TEST(ReflectionUtilTest, FindsByName) {
    Types::Register({&Hangar::Type(), &TypeOf<Wind>()});
    // The part in brackets is skipped, and a dot may stand for the plus sign before a nested
    // class.
    EXPECT_EQ(&ReflectionUtil::GetType(u"[game] test.Airport.Hangar"), &Hangar::Type());
    Hangar hangar;
    ReflectionUtil::SetValue(hangar, u"places_", 5);
    EXPECT_EQ(ReflectionUtil::GetValue<int32_t>(hangar, u"places_"), 5);
    try {
        ReflectionUtil::GetValue(hangar, u"size_");
        FAIL();
    } catch (const Exception& error) {
        EXPECT_EQ(error.Message(), u"プロパティ名が見つかりません:test.Airport+Hangar.size_");
    }
    // The outer name alone matches no registered type, so a partial name is an error.
    EXPECT_THROW(ReflectionUtil::GetType(u"test.Airport"), Exception);
    EXPECT_EQ(ReflectionUtil::GetEnum(u"test.Wind", 4), Value(4));
}

TEST(ReflectionUtilTest, ReachesPropertiesAndMethods) {
    Types::Register({&Hangar::Type()});
    const String name = u"test.Airport.Hangar";
    Hangar hangar;
    ReflectionUtil::SetValue(hangar, u"Label", u"south");
    EXPECT_EQ(ReflectionUtil::GetValue<String>(hangar, u"Label"), u"south");
    ReflectionUtil::SetValue(hangar, u"Label", Value());
    EXPECT_TRUE(ReflectionUtil::GetValue<String>(hangar, u"Label").IsNull());
    // Label is null at this point, and null isn't turned into 0.
    EXPECT_THROW(ReflectionUtil::GetValue<int32_t>(hangar, u"Label"), InvalidCastException);

    // With a type name in place of an object, static members can be reached. Count then reads the
    // same variable that was written through count_.
    ReflectionUtil::SetValue(name, u"count_", 5);
    EXPECT_EQ(ReflectionUtil::GetValue<int32_t>(name, u"Count"), 5);
    EXPECT_THROW(ReflectionUtil::SetValue(name, u"Count", 6), ArgumentException);
    // The field belongs to an instance, and a type name gives none to read it from.
    EXPECT_THROW(ReflectionUtil::GetValue(name, u"places_"), NullReferenceException);

    // The parameter list in the name is dropped, as the next check shows, and the method found is
    // plain Park.
    EXPECT_EQ(ReflectionUtil::Invoke<int32_t>(hangar, u"Park(int)", {1}), 1);
    EXPECT_EQ(ReflectionUtil::GetMethod(Hangar::Type(), u"Park(int)").Name, u"Park");
    const Ref<Object> other = ReflectionUtil::Invoke<Ref<Object>>(name, u"Build");
    // Text plus object selects the second Park. The object is passed as a plain Object and is cast
    // to Hangar for the call, so the label becomes "far " + "north".
    ReflectionUtil::Invoke(hangar, u"Park", {u"far ", other});
    EXPECT_EQ(hangar.label_, u"far north");
    try {
        // An int64 isn't narrowed to the int32 that Park takes, so no overload fits and the method
        // counts as not found.
        ReflectionUtil::Invoke(hangar, u"Park", {int64_t{1}});
        FAIL();
    } catch (const Exception& error) {
        EXPECT_EQ(error.Message(), u"メソッド名が見つかりません:test.Airport+Hangar.Park");
    }
}

TEST(FieldInitializerTest, PutsBackWhatChanged) {
    std::vector<std::string> log;
    host::SetLogSink([&](std::string_view line) { log.emplace_back(line); });
    const auto hangar = New<Hangar>();
    // The first call for an object saves its fields, and later calls put the saved values back.
    // The second call finds nothing changed and therefore logs nothing.
    FieldInitializer::Execute(hangar);
    FieldInitializer::Execute(hangar);
    EXPECT_TRUE(log.empty());
    for (int round = 0; round < 2; round++) {
        hangar->places_ = 7;
        // This changes the array in place, so the backup must hold elements of its own. The second
        // round shows that the restored array isn't the backup itself either, or the 20 would be
        // lost.
        hangar->prices_[1] = 0;
        hangar->neighbour_ = New<Hangar>();
        FieldInitializer::Execute(hangar);
        EXPECT_EQ(hangar->places_, 2);
        EXPECT_THAT(hangar->prices_.Span(), testing::ElementsAre(10, 20));
        EXPECT_FALSE(hangar->neighbour_);
    }
    // The sink refers to the local log, so it is removed before the test ends.
    host::SetLogSink({});
    ASSERT_EQ(log.size(), 2u);
    // One restore gives one log text with a line for each field. The count 3 stands for places_,
    // prices_ and neighbour_, and the class is named without its namespace.
    EXPECT_THAT(log[0], testing::StartsWith("[RESTORE FIELDS]  Airport+Hangar (3)\n"
                                            "Int32           : places_              ( 7 ⇒ 2 )\n"));
}

TEST(FieldInitializerTest, PutsBackTheFieldsOfClasses) {
    Types::Register({&Hangar::Type()});
    // Set to a known value before the backup, because another test may have left 5 in it.
    Hangar::count_ = 1;
    FieldInitializer::ExecuteAll();
    EXPECT_TRUE(FieldInitializer::IsBackupAllFields());
    Hangar::count_ = 2;
    // The local reference keeps the manager alive after the static field has been reset, so its
    // contents can still be looked at.
    const auto pictures = Hangar::pictures_ = New<ui::ResourceManager>();
    pictures->seb = Array<Ref<ui::Seb>>(3);
    FieldInitializer::ExecuteAll();
    EXPECT_EQ(Hangar::count_, 1);
    EXPECT_FALSE(Hangar::pictures_);
    EXPECT_EQ(pictures->seb.Length(), 0);  // released, though somebody still holds it
}

}  // namespace
}  // namespace tarnwick::velto::teskel::util
