/*
 * Exercises packs that carry a record, an object or a number along with a count and arguments, and
 * the lists that merge and sort such packs. Save writes packs into a byte block and keeps the pool
 * that the serializer returns at the end; Load needs that block and the current pool together, so
 * a test that saves again replaces what the next Load works with. The fixture fills the record
 * table and registers the types first, and afterwards resets the static state that would otherwise
 * reach the next test.
 */
#include "base/teskel/ui/text/TextTable.h"
#include "base/teskel/util/reflection/BaseTypes.h"
#include "framework/VeltoEngine.h"
#include "framework/ui/VfDataList.h"
#include "tests/framework/data/TestRecords.h"
#include "tests/framework/formula/TestFormula.h"

namespace tarnwick::velto::framework::ui {
namespace {

using data::Kiosk;
using teskel::ui::TextTable;
using teskel::util::StreamUtil;

struct Gadget : Object, teskel::util::ISerializable {
    static const TypeInfo& Type() {
        static const TypeInfo type = TypeInfo::Class<Gadget>(u"test.Gadget");
        return type;
    }
    const TypeInfo* GetType() const override { return &Type(); }
    void Serialize(java::io::OutputStream& stream) const override { StreamUtil::WriteInt(stream, level); }
    void Deserialize(java::io::InputStream& stream) override { level = StreamUtil::ReadInt(stream); }

    // Tests save a level of 4, so a loaded gadget can be told from one that was merely
    // constructed.
    int32_t level = 3;
};

// It knows one gadget by a number.
struct Pack : VfDataPackOf<Pack> {
    static const TypeInfo& Type() {
        static const TypeInfo type = TypeInfo::Class<Pack>(u"test.Pack", &VfDataPack::Type());
        return type;
    }
    const TypeInfo* GetType() const override { return &Type(); }
    String Name() const override { return u""; }
    // The reverse of DataFromId: the known gadget becomes 9 and 9 becomes that same gadget. Other
    // data answers kNoId and has to be stored in some other way.
    int32_t DataToId(const TypeInfo&, const Ref<Object>& data) const override {
        return data == known ? 9 : kNoId;
    }
    Ref<Object> DataFromId(const TypeInfo&, int32_t id) const override { return id == 9 ? known : nullptr; }

    // Shared by all packs and set by the fixture. Being static, it would outlive the test if the
    // destructor didn't clear it.
    static inline Ref<Gadget> known;
};
using Packs = std::vector<Ref<Pack>>;

class VfDataPackTest : public data::DataTest {
protected:
    VfDataPackTest() {
        teskel::util::RegisterBaseTypes();
        // A stored pack names its type by a registered text, so loading needs the types to be
        // known by name.
        Types::Register({&Kiosk::Type(), &Gadget::Type()});
        LoadKiosks();
        Pack::known = New<Gadget>();
    }
    ~VfDataPackTest() override {
        Pack::known = nullptr;
        VfDataPack::BeginSerialize();
        VeltoEngine::ResetRoles();
        TextTable::Clear();
    }

    static void LoadKiosks() {
        Kiosk::Class().LoadAll(data::kHeader + u"0\t0\tnews\t0\t5\n3\t0\ttea\t0\t8\n");
    }

    // Overwrites pool as a side effect; a block saved earlier then no longer belongs to the pool
    // held here.
    Bytes Save(const Packs& packs) {
        java::io::ByteArrayOutputStream stream;
        VfDataPack::BeginSerialize();
        for (const Ref<Pack>& pack : packs)
            pack->Serialize(stream);
        pool = VfDataPack::EndSerialize();
        return stream.ToByteArray();
    }
    // The block doesn't say how many packs it holds, so count has to be the number that was saved.
    Packs Load(const Bytes& block, size_t count) const {
        java::io::ByteArrayInputStream stream(block);
        StreamUtil::LoadScope load;
        VfDataPack::BeginDeserialize(pool);
        Packs packs(count);
        for (Ref<Pack>& pack : packs)
            (pack = New<Pack>())->Deserialize(stream);
        load.Finish();
        return packs;
    }

    Bytes pool;
};

TEST_F(VfDataPackTest, HoldsRecordsObjectsAndNumbers) {
    const Ref<data::BaseData> record = RefTo(&Kiosk::Get(3));
    EXPECT_EQ(Pack::Make(record)->DataType, &Kiosk::Type());
    EXPECT_EQ(Pack::Make(record)->Get<Kiosk>()->price_, 8);
    EXPECT_EQ(Pack::Make(record)->Get<int32_t>(), 0);
    EXPECT_EQ(Pack::Make(7)->Get<Kiosk>(), nullptr);
    // A pack with an object differs from 0, although asking a pack for a number it doesn't hold
    // gives 0.
    EXPECT_TRUE(*Pack::Make(7) == 7 && 8 != *Pack::Make(7) && *Pack::Make(New<Gadget>()) != 0);

    // From is called on the base class and yet has to create a Pack. The destructor undoes this
    // with ResetRoles.
    VeltoEngine::Repoint({&Pack::Type()});
    EXPECT_EQ(Cast<Pack>(VfDataPack::From(record.Get()))->Num(), 1);
    EXPECT_EQ(VfDataPack::From(nullptr), nullptr);

    const Ref<Pack> pack = Pack::Make(7, 2, Array<int32_t>(1))->SetSort(5), clone = pack->Clone();
    // Written after cloning: the clone still reads 0, so it has an argument array of its own.
    pack->Argi[0] = 1;
    EXPECT_TRUE(clone->HoldsTheSame(*pack) && clone->Num() == 2 && clone->Sort == 5 && clone->Argi[0] == 0);
}

TEST_F(VfDataPackTest, HasAStoredForm) {
    java::io::ByteArrayInputStream stream(Save({New<Pack>(), Pack::Make(7, 3), Pack::Make(Kiosk::Get(3))}));
    const int32_t number = TextTable::Regist(u"System.Int32"), kiosk = TextTable::Regist(u"test.Kiosk");
    // The empty pack takes a single -1. The number takes six values: its type, -1 where a record
    // has its id, then 7, the count 3 and two -1 for the absent argument arrays. The record takes
    // five: type, id 3, count 1 and the same two -1.
    for (const int32_t expected : {-1, number, -1, 7, 3, -1, -1, kiosk, 3, 1, -1, -1})
        EXPECT_EQ(StreamUtil::ReadInt(stream), expected);
    EXPECT_EQ(stream.Available(), 0);
}

TEST_F(VfDataPackTest, SharedObjectsAreSharedAgainAfterALoad) {
    const Ref<Gadget> shared = New<Gadget>();
    shared->level = 4;
    const Packs saved = {
        Pack::Make(shared, 2, Array<int32_t>::Of({5}), Array<String>::Of({u"a", nullptr}), 6),
        Pack::Make(New<Gadget>()),
        Pack::Make(shared),
        Pack::Make(Pack::known),
        Pack::Make(Kiosk::Get(3)),
        Pack::Make({TypeOf<String>(), u"text"})};
    const Bytes block = Save(saved);
    const Packs packs = Load(block, saved.size());
    EXPECT_EQ(packs[0]->Get<Gadget>()->level, 4);
    // Packs 0 and 2 were saved with one gadget and must share one again. It is a new object, not
    // the one that was saved.
    EXPECT_TRUE(packs[0]->Data == packs[2]->Data && packs[0]->Data != packs[1]->Data &&
                packs[0]->Data != shared);
    // The sort key 6 isn't part of the stored form and comes back as 0, while a null among the
    // arguments stays null.
    EXPECT_TRUE(packs[0]->Num() == 2 && packs[0]->Argi[0] == 5 && packs[0]->Args[1].IsNull() &&
                packs[0]->Sort == 0);
    // Known by its number 9, this gadget is looked up on loading and not rebuilt, hence the same
    // object.
    EXPECT_EQ(packs[3]->Data, Pack::known);
    EXPECT_EQ(packs[4]->Data.Get(), &Kiosk::Get(3));
    EXPECT_EQ(packs[5]->Get<String>(), u"text");

    // Whatever a damaged block still loads as must also be fit to be saved. That save replaces
    // pool, so the good packs are saved once more to restore it for the next attempt.
    formula::ExpectToSurviveDamage(block,
                                   [&](const Bytes& bytes) { Save(Load(bytes, saved.size())), Save(saved); });
    // Save runs first, so pool belongs to these packs when it is taken. From here the pool is
    // damaged while the block stays whole.
    const Bytes good = (Save(saved), pool);
    formula::ExpectToSurviveDamage(good,
                                   [&](const Bytes& bytes) { pool = bytes, Load(block, saved.size()); });
}

TEST_F(VfDataPackTest, ARecordThatTheContentLostKeepsItsId) {
    const Bytes block = Save({Pack::Make(Kiosk::Get(3), 5)});
    // Loading a bare header empties the table, as if the content no longer had record 3.
    Kiosk::Class().LoadAll(data::kHeader);
    const Packs without = Load(block, 1);
    EXPECT_TRUE(!without[0]->Data && without[0]->Num() == 5);
    LoadKiosks();
    // Clone and save must both carry the id along although there is no data behind it, or the
    // record couldn't be found once it is back.
    EXPECT_EQ(Load(Save({without[0]->Clone()}), 1)[0]->Data.Get(), &Kiosk::Get(3));
}

TEST_F(VfDataPackTest, ListsMergeTheSameThingsAndSortByKey) {
    using List = VfDataList<Pack>;
    const Ref<Pack> seven = Pack::Make(7, 1)->SetSort(3), other = Pack::Make(7, 8)->SetSort(3);
    List list(0, Array<Ref<Pack>>::Of({seven, Pack::Make(Kiosk::Get(0), 2)->SetSort(1)}));
    list.Merge(nullptr);
    // The clone of seven joins it, 1 + 1 = 2, and the records join to 2 + 3 = 5. The other pack,
    // made separately, stays an entry of its own with 8, despite an equal number and key.
    list.Merge(New<List>(1, Array<Ref<Pack>>::Of({other, Pack::Make(Kiosk::Get(0), 3), seven->Clone()})));
    const auto counts = [&] { return std::vector{list[0]->Num(), list[1]->Num(), list[2]->Num()}; };
    EXPECT_THAT(counts(), testing::ElementsAre(2, 5, 8));
    // The list adds a different pack object, so later merges into the list don't change the one
    // passed in.
    EXPECT_NE(list[2], other);
    list.Sort();
    EXPECT_THAT(counts(), testing::ElementsAre(5, 2, 8));
    // The two entries with key 3 keep their order, 2 before 8, in both directions: sorting is
    // stable and descending order isn't the ascending one reversed.
    list.Sort(false);
    EXPECT_THAT(counts(), testing::ElementsAre(2, 8, 5));
    EXPECT_THROW(list[3], IndexOutOfRangeException);
}

}  // namespace
}  // namespace tarnwick::velto::framework::ui
