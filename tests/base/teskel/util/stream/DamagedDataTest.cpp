// Data from outside can't hurt. Real blocks are cut at every length, and every byte is changed: each load
// ends with a result or with an error of the family that the game reports and survives, without taking more
// memory than the block justifies. The sanitizers watch the rest.
#include <gtest/gtest.h>

#include <atomic>
#include <functional>

#include "base/common/cfg/Config.h"
#include "base/common/ver/VersionCode.h"
#include "base/java/io/DataInputStream.h"
#include "base/java/io/DataOutputStream.h"
#include "base/teskel/secure/XProperty.h"
#include "base/teskel/task/TaskController.h"
#include "base/teskel/type/PointF.h"
#include "base/teskel/util/codec/Compressor.h"
#include "base/teskel/util/collections/EnumArray.h"
#include "base/teskel/util/masked/SecureProperty.h"

// Of the sanitizer's runtime; the compiler ships it without its header. Null in a build without it.
extern "C" [[gnu::weak]] int __sanitizer_install_malloc_and_free_hooks(void (*onMalloc)(const volatile void*,
                                                                                        size_t),
                                                                       void (*onFree)(const volatile void*));

namespace tarnwick::velto::teskel::util {
namespace {

using java::io::ByteArrayInputStream;
using java::io::ByteArrayOutputStream;

// Atomic because the hook runs on whichever thread allocates memory.
std::atomic<size_t> largestAllocation = 0;

void WatchAllocations() {
    // Without the sanitizer the weak symbol is null and nothing is watched. The largest allocation
    // then stays 0 and the memory limit holds without checking anything.
    if (!__sanitizer_install_malloc_and_free_hooks) return;
    // The static makes repeated calls install the hooks once. The lambdas capture nothing, since
    // the runtime takes plain function pointers, and they must not allocate because that would
    // call the hook again.
    static const int installed = __sanitizer_install_malloc_and_free_hooks(
        [](const volatile void*, size_t size) {
            if (size > largestAllocation) largestAllocation = size;
        },
        [](const volatile void*) {});
    ASSERT_TRUE(installed);
}

enum class Weather { Sunny, Rain };
const EnumTable& EnumOf(Weather) {
    static const EnumTable table{u"test.Weather", {{u"Sunny", 0}, {u"Rain", 1}}};
    return table;
}

// A record with many kinds of value that StreamUtil can write, so that damage can hit each of
// them. The stream is read by position, so Deserialize must read the same kinds in the same order
// as Serialize writes them.
class Gate : public Object, public ISerializable {
public:
    const TypeInfo* GetType() const override { return &Type(); }
    static const TypeInfo& Type() {
        static const TypeInfo type = TypeInfo::Class<Gate>(u"test.Gate");
        return type;
    }

    void Serialize(java::io::OutputStream& os) const override {
        StreamUtil::WriteVersion(os, 2);
        StreamUtil::WriteString(os, name);
        StreamUtil::WriteArray(os, rows);
        // The 2 here and the 8 in the next line have to be given again when reading.
        StreamUtil::WriteArray(os, names, 2);
        StreamUtil::WriteArray(os, numbers, 8);
        StreamUtil::WritePointF(os, type::PointF(1, 2, 3));
        StreamUtil::WriteEnum(os, Weather::Rain);
        // A gate made by default has no next gate and no others, so writing nested gates comes to
        // an end.
        StreamUtil::WriteObject(os, next);
        StreamUtil::WriteArray(os, others);
        StreamUtil::WriteBlock(os, Bytes(9));
        visits.Serialize(os);
    }
    void Deserialize(java::io::InputStream& stream) override {
        const auto version = StreamUtil::ReadVersion(stream);
        name = StreamUtil::ReadString(stream);
        rows = StreamUtil::ReadArray<Array<Array<int32_t>>>(stream);
        names = StreamUtil::ReadArray(stream, names, 2);
        numbers = StreamUtil::ReadArray<Array<secure::XLong>>(stream, 8);
        // The point, the enum and the block aren't kept. They are read so that their damage is met
        // too and the stream stands at the right place for what follows.
        StreamUtil::ReadPointF(stream);
        StreamUtil::ReadEnum<Weather>(stream);
        next = StreamUtil::ReadObject<Gate>(stream);
        others = StreamUtil::ReadArray<Array<Ref<Gate>>>(stream);
        StreamUtil::ReadBlock(stream);
        visits.Deserialize(stream);
    }

    String name = u"北ゲート";
    // One filled, one null and one empty row cover the different ways a length can be stored. The
    // names below do the same for texts.
    Array<Array<int32_t>> rows =
        Array<Array<int32_t>>::Of({Array<int32_t>::Of({1, 2, 3}), nullptr, Array<int32_t>(0)});
    Array<String> names = Array<String>::Of({u"a", u"", nullptr});
    Array<secure::XLong> numbers = Array<secure::XLong>(2);
    Ref<Gate> next;
    Array<Ref<Gate>> others;
    EnumInts<Weather> visits;
};

template <class T>
Bytes Stored(const T& object) {
    ByteArrayOutputStream out;
    object.Serialize(out);
    return out.ToByteArray();
}

Bytes SomeRecord() {
    Gate gate;
    // One nested gate, and an array with a gate and a null, make the loader go through both
    // outcomes of reading an object.
    gate.next = New<Gate>();
    gate.others = Array<Ref<Gate>>::Of({New<Gate>(), nullptr});
    return Stored(gate);
}

Bytes SomeProperty() {
    // The same child is put in twice below, so the block contains a nested container more than
    // once. The other values include negative numbers, the smallest long, an empty text and an
    // empty byte array.
    const auto child = New<Property>(Array<int32_t>::Of({8, 9}), Array<String>::Of({u"子"}));
    return Property(Array<int32_t>::Of({1, -1, 500}), Array<int64_t>::Of({INT64_MIN}),
                    Array<String>::Of({u"戻る", u"", u"b"}), Array<Bytes>::Of({Bytes(20), Bytes(0)}),
                    Array<Ref<Property>>::Of({child, child}))
        .ToByteArray();
}

Bytes SomeTasks() {
    task::TaskController queue(nullptr);
    queue.Add(New<task::Task>(ui::Id(3, u"test.Agent", u"WALK"), Array<int32_t>::Of({1, 2}),
                              Array<int64_t>(1), Array<float>(1), Array<String>::Of({u"x"}), Value()));
    // What is added up to EndChilds is nested, so the queue holds tasks on two levels. The first
    // task carries arguments of several kinds, and the last one has null for them.
    queue.BeginChilds();
    queue.Add(New<task::Task>(ui::Id(4), Array<int32_t>::Of({1})));
    queue.EndChilds();
    queue.Add(New<task::Task>(ui::Id(5), nullptr));
    return Stored(queue);
}

Bytes SomeTexts() {
    ByteArrayOutputStream bytes;
    java::io::DataOutputStream out(bytes);
    // Covers a character of several bytes, plain letters and an empty text. The loader for this
    // block must read three texts and then a double, just as they are written here.
    for (const String& text : {String(u"雨"), String(u"Tarnwick"), String(u"")})
        out.WriteUTF(text);
    out.WriteDouble(1.5);
    return bytes.ToByteArray();
}

// A kind of data together with its loader. Data stays intact, and Load is called with it or with
// damaged copies. Name is there to tell in a failure which kind it was.
struct Block {
    const char* Name;
    Bytes Data;
    std::function<void(const Bytes&)> Load;
};

template <class T>
void Deserialize(const Bytes& data) {
    ByteArrayInputStream in(data);
    // The object is thrown away, because the test asks only whether loading ends properly.
    T().Deserialize(in);
}

std::vector<Block> RealBlocks() {
    // The same container goes to several loaders, since each has to cope with it by itself. The
    // one over save slots starts with 2 ints and 9 texts while the block brings 3 of each, so its
    // arrays are both too short and too long for the data.
    return {
        {"a record", SomeRecord(), Deserialize<Gate>},
        {"a container", SomeProperty(), [](const Bytes& data) { Property().Load(data); }},
        {"a container over save slots", SomeProperty(),
         [](const Bytes& data) { secure::XProperty(Array<int32_t>(2), Array<String>(9)).Load(data); }},
        {"an old container", SomeProperty(),
         [](const Bytes& data) { secure::XProperty().Load_iOS_OLD(data); }},
        {"a container of the online services", SomeProperty(),
         [](const Bytes& data) { SecureProperty().Load(data); }},
        {"tasks", SomeTasks(),
         [](const Bytes& data) {
             ByteArrayInputStream in(data);
             task::TaskController(nullptr).Deserialize(in);
         }},
        {"a packed block", Compressor::Compress(SomeProperty()), Compressor::Expand},
        {"texts", SomeTexts(),
         [](const Bytes& data) {
             ByteArrayInputStream in(data);
             java::io::DataInputStream texts(in);
             for (int32_t i = 0; i < 3; i++)
                 texts.ReadUTF();
             texts.ReadDouble();
         }},
        {"a block with its version", Bytes::Of({0, 0, 0, 2, 7}),
         [](const Bytes& data) { common::ver::VersionCode(3).OpenRead(data); }},
    };
}

// Loads damaged data and tells whether they loaded. Whatever isn't an Exception fails the test.
bool Survives(const Block& block, const Bytes& damaged, const std::string& damage) {
    SCOPED_TRACE(std::string(block.Name) + ", " + damage);
    // Limits the largest single allocation, not the sum. A block of 5 bytes may take 16384 + 32 *
    // 5 = 16544 bytes at once, so a damaged length that is trusted blindly shows up here.
    const size_t justified = 16 * 1024 + 32 * damaged.Span().size();
    // Reset after the trace text has been built, so that its memory isn't counted as the loader's.
    largestAllocation = 0;
    bool loaded = true;
    try {
        block.Load(damaged);
    } catch (const Exception&) {
        // An error is as good as a result for damaged data. The caller looks at the return value
        // only for the whole block.
        loaded = false;
    }
    EXPECT_LE(largestAllocation, justified);
    return loaded;
}

TEST(DamagedDataTest, LoadsOrRaisesAnError) {
    common::cfg::Config::PRINT = false;  // the packer logs how long it took
    WatchAllocations();
    for (const Block& block : RealBlocks()) {
        const int32_t length = block.Data.Length();
        // The intact block must really load. Otherwise the loader might reject everything and the
        // damaged cases would prove nothing.
        EXPECT_TRUE(Survives(block, block.Data, "whole"));
        if (__sanitizer_install_malloc_and_free_hooks) {
            // Shows that the hook is working. If it weren't, the largest allocation would stay 0
            // and pass any limit.
            EXPECT_GT(largestAllocation, 0u);
        }
        // Cuts run from no bytes at all to one byte short of the whole. For a block of 5 bytes
        // that is 5 loads, and the changes below add 5 * 5 = 25.
        for (int32_t i = 0; i < length; i++)
            Survives(block, Bytes::Of(std::span<const uint8_t>(block.Data.Span(0, i))),
                     "cut at " + std::to_string(i));
        for (int32_t i = 0; i < length; i++) {
            for (const int32_t change : {0x01, 0x40, 0x7F, 0x80, 0xFF}) {
                // A fresh copy each time, so exactly one byte is wrong in each load.
                const Bytes damaged = block.Data.Clone();
                // With xor the byte is sure to change, whatever it was. A 0 becomes 127 with 0x7F
                // and 128 with 0x80, which in the top byte of a length makes it huge or negative.
                damaged[i] = static_cast<uint8_t>(damaged[i] ^ change);
                Survives(block, damaged, "byte " + std::to_string(i) + " ^ " + std::to_string(change));
            }
        }
        if (HasFailure()) break;  // one block's failures are enough to read
    }
    common::cfg::Config::PRINT = true;
}

}  // namespace
}  // namespace tarnwick::velto::teskel::util
