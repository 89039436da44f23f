// Record classes for tests, and a fixture that hears the log.
#pragma once

#include <gmock/gmock.h>

#include "base/common/cfg/Config.h"
#include "base/teskel/util/stream/StreamUtil.h"
#include "framework/data/BaseData.h"
#include "framework/data/DataManager.h"
#include "framework/data/DataPointer.h"
#include "host/Log.h"

namespace tarnwick::velto::framework::data {

// T names its fields in a static Describe().
template <class T, DataLoad kMode = DataLoad::FieldOrder, int32_t kBin = DataFormat::kNoBin>
struct TestRecord : BaseDataOf<T> {
    // The description is built once, at the first call. Describe() runs during that, so it must
    // not call Type() itself.
    static const TypeInfo& Type() {
        static const TypeInfo type = T::Describe();
        return type;
    }
    // SimpleName() leaves out the "test." again, so a class named Kiosk has its table in
    // Kiosk.txt.
    static TypeInfo Named(const String& name) {
        return TypeInfo::Class<T>(u"test." + name, &BaseData::Type());
    }
    // A class that saves something hides this with a Saved() of its own, which T::Saved() below
    // then finds.
    static std::vector<SerializeField> Saved() { return {}; }
    DataFormat GetFormat() const override { return {Type().SimpleName() + u".txt", kMode, kBin, T::Saved()}; }
};

// One column, and what play changes.
struct Kiosk : TestRecord<Kiosk, DataLoad::FieldOrder, 1> {
    // Fields are read in this order. The header names only the price, but a row with more cells
    // goes on to sold_ and the rest.
    static TypeInfo Describe() {
        return Named(u"Kiosk")
            .Field<&Kiosk::price_>(u"price_")
            .Field<&Kiosk::sold_>(u"sold_")
            .Field<&Kiosk::open_>(u"open_")
            .Field<&Kiosk::rank_>(u"rank_")
            .Field<&Kiosk::days_>(u"days_");
    }
    static std::vector<SerializeField> Saved() {
        return {SerializeField(u"sold_"), SerializeField(u"open_")};
    }
    // The pointers are not among the described fields and are listed here instead.
    static std::vector<RecordClass::Link> Links() {
        return {RecordClass::LinkOf<Kiosk, &Kiosk::rival_>(), RecordClass::LinkOf<Kiosk, &Kiosk::first_>()};
    }
    // Only record 2 is changed, so that afterwards rank_ and first_ differ between the records.
    // The test of a new game relies on it.
    static void OnLoadAll() {
        if (Kiosk* kiosk = Find(2)) kiosk->rank_ = 3, kiosk->first_ = Find(0);
    }
    // This byte comes after the saved fields in each record. Only a small number fits, and both
    // methods have to keep to the same size.
    void OnSerialize(OutputStream& stream) override { teskel::util::StreamUtil::WriteByte(stream, own); }
    void OnDeserialize(InputStream& stream) override { own = teskel::util::StreamUtil::ReadByte(stream); }

    int32_t price_ = 0, sold_ = 0;
    bool open_ = false;
    int32_t rank_ = 0;
    Array<int32_t> days_;
    Kiosk *rival_ = nullptr, *first_ = nullptr;
    int32_t own = 0;
};

inline const String kHeader = u"@id\t@sort\t@name\t@flag\tprice\n";

class DataTest : public testing::Test {
protected:
    DataTest() {
        common::cfg::Config::PRINT = true;
        host::SetLogSink([this](std::string_view line) { log_.append(line); });
        DataManager::Init({&Kiosk::Class()});
    }
    ~DataTest() override {
        DataManager::Init({});
        common::cfg::Config::PRINT = print_;
    }

    // Only an Exception is turned into its text. Anything else passes through and fails the test.
    template <class Call>
    static std::string ErrorOf(Call call) {
        try {
            call();
        } catch (const Exception& error) {
            return error.what();
        }
        return "no error";
    }

    // It is initialised before the constructor's body switches PRINT on, so it holds the value to
    // put back.
    const bool print_ = common::cfg::Config::PRINT;
    std::string log_;
};

}  // namespace tarnwick::velto::framework::data
