// The game's own blocks in the record of an airport. Most are a list of ui::AppData, whose entries write
// themselves; the table at the end has them all.
#include <ranges>

#include "base/java/io/ByteArrayInputStream.h"
#include "base/java/io/ByteArrayOutputStream.h"
#include "base/teskel/util/stream/StreamUtil.h"
#include "framework/VeltoEngine.h"
#include "framework/component/VfPopupMessageComponent.h"
#include "framework/script/ScriptEngine.h"
#include "game/S.h"
#include "game/chart/ChartMap.h"
#include "game/data/flights/AirlineData.h"
#include "game/data/items/ItemData.h"
#include "game/data/items/PartsData.h"
#include "game/game/Fields.h"
#include "game/game/Parts.h"
#include "game/game/Store.h"
#include "game/game/events/BulletinBoard.h"
#include "game/game/events/Fair.h"
#include "game/game/events/Visitor.h"
#include "game/game/flights/Airplane.h"
#include "game/game/flights/FlightSchedule.h"
#include "game/game/flights/MapPlane.h"
#include "game/game/flights/Reserver.h"
#include "game/game/flights/TimeTable.h"
#include "game/game/reports/DayReport.h"
#include "game/game/reports/HotelRecord.h"
#include "game/game/tours/Tourism.h"
#include "game/savedata/SaveManager.h"
#include "game/ui/AppData.h"
#include "game/ui/DataPack.h"
#include "game/ui/TouchGuide.h"

namespace tarnwick::savedata {
namespace {

using java::io::InputStream;
using java::io::OutputStream;
using ui::AppData;
using velto::framework::script::ScriptEngine;
using velto::teskel::util::StreamUtil;

// Bytes in one stored int. The forms multiply it by the ints of an entry for ReadCount: 12 for a
// job of three ints, 8 for a landing slot with its colour.
constexpr int32_t kInt = sizeof(int32_t);

// The count goes ahead of the entries, because a reader has to know how often to loop before it
// meets the first one.
void WriteCount(OutputStream& stream, size_t count) {
    StreamUtil::WriteInt(stream, static_cast<int32_t>(count));
}

// No length is written. The reader must bring a span of exactly as many ints, or whatever follows
// in the block is read from the wrong place.
void WriteInts(OutputStream& stream, std::span<const int32_t> values) {
    for (const int32_t value : values)
        StreamUtil::WriteInt(stream, value);
}

// The size of the span alone decides how many ints are taken, so the caller makes the entry at its
// full length first.
void ReadInts(InputStream& stream, std::span<int32_t> values) {
    for (int32_t& value : values)
        value = StreamUtil::ReadInt(stream);
}

// ---- The forms of blocks. Each reads into members of AppData, which AppData::BeginGame has left empty

template <class T>
void ReadNew(InputStream& stream, Ref<T>& object) {
    // The new object is in its place before it reads itself. If Deserialize throws, the entry
    // stays there, only partly read.
    object = New<T>();
    object->Deserialize(stream);
}

// The member is a template argument, not a parameter. So each member gets its own pair of static
// functions, with the plain signature that the pointers in Block need.
template <auto kMember>
struct One {
    static void Write(AppData& app, OutputStream& stream) { (app.*kMember)->Serialize(stream); }
    static void Read(AppData& app, InputStream& stream) { ReadNew(stream, app.*kMember); }
};

// Made by its role, because the game's own class knows where on the screen the messages belong.
struct Messages {
    static void Write(AppData& app, OutputStream& stream) { app.popup_->Serialize(stream); }
    static void Read(AppData& app, InputStream& stream) {
        app.popup_ = velto::framework::VeltoEngine::Types::PopupMessageComponent.Create();
        app.popup_->Deserialize(stream);
    }
};

// Several lists can share one block. The folds run from left to right, so the order of the
// arguments is the order of the bytes. Swapping the two of Flights would load the departures of
// older saves as arrivals.
template <auto... kMembers>
struct Lists {
    static void Write(AppData& app, OutputStream& stream) { (WriteList(stream, app.*kMembers), ...); }
    static void Read(AppData& app, InputStream& stream) { (ReadList(stream, app.*kMembers), ...); }

    // Nothing marks a missing entry. Each one is dereferenced as it is, so a list must hold no
    // null when it is saved.
    static void WriteList(OutputStream& stream, const auto& list) {
        WriteCount(stream, list.size());
        for (const auto& entry : list)
            entry->Serialize(stream);
    }
    static void ReadList(InputStream& stream, auto& list) {
        // Entries are appended in the stored order. This gives the saved list back only because
        // the list was empty before.
        for (int32_t left = StreamUtil::ReadCount(stream, kInt); left > 0; left--)
            ReadNew(stream, list.emplace_back());
    }
};

// For objects that live outside AppData, which is why that parameter has no name. The function
// that returns the object is the template argument and is called anew for each write or read.
template <auto& kGetInstance>
struct Single {
    static void Write(AppData&, OutputStream& stream) { kGetInstance().Serialize(stream); }
    static void Read(AppData&, InputStream& stream) { kGetInstance().Deserialize(stream); }
};

// Without its map, a world is neither written nor read. The title has emptied the worlds of the last game,
// and such a record must not replace the airport's.
template <auto kWorld, auto kMap>
struct World {
    // The map is asked for before the first byte is written, and its result is dropped: the call
    // only makes sure of the map.
    static void Write(AppData& app, OutputStream& stream) {
        (app.*kMap)();
        (app.*kWorld)->Serialize(stream);
    }
    // Here the map can be asked for only after the world has read its contents, so the same call
    // comes last.
    static void Read(AppData& app, InputStream& stream) {
        (app.*kWorld)->Deserialize(stream);
        (app.*kMap)();
    }
};

// Every rule relies on a flight having an airline and a city.
struct Flights : Lists<&AppData::depatureTimeTable_, &AppData::arriveTimeTable_> {
    // Hides the Read of Lists, while Write is inherited. Of takes the address of Form::Read, so
    // this one gets into the table without being virtual. The check runs when both lists are
    // complete.
    static void Read(AppData& app, InputStream& stream) {
        Lists::Read(app, stream);
        for (const auto* flights : {&app.depatureTimeTable_, &app.arriveTimeTable_})
            for (const Ref<game::TimeTable>& flight : *flights)
                game::saved::Require(flight->airlineCompany_ && flight->city_, u"a flight to nowhere");
    }
};

// The first number of a laboratory's job is the id of a record.
template <auto kMember, class Subject, int32_t kLength>
struct Jobs {
    static void Write(AppData& app, OutputStream& stream) {
        WriteCount(stream, (app.*kMember).size());
        // Only the first kLength ints are kept. A job must have at least that many, and one that
        // is longer in memory comes back with just kLength.
        for (const Array<int32_t>& job : app.*kMember)
            WriteInts(stream, job.Span(0, kLength));
    }
    static void Read(AppData& app, InputStream& stream) {
        for (int32_t left = StreamUtil::ReadCount(stream, kLength * kInt); left > 0; left--) {
            const Array<int32_t>& job = (app.*kMember).emplace_back(kLength);
            ReadInts(stream, job.Span());
            // The stored id goes through the table and is replaced by the id of the record that
            // Get returned, so the job and the table agree from here on.
            job[0] = Subject::Get(job[0]).id_;
        }
    }
};

// What was for sale may no longer be in the content.
struct Offers : Lists<&AppData::specialSales_> {
    static void Read(AppData& app, InputStream& stream) {
        Lists::Read(app, stream);
        // The offers aren't judged at once, because their Data may still be unset when this block
        // has been read. The step keeps a reference to the AppData, not a copy, and so works on
        // the list as it is by then.
        StreamUtil::AddFinalDeserialize(
            [&app] { std::erase_if(app.specialSales_, [](const auto& offer) { return !offer->Data; }); });
    }
};

struct Texts {
    static void Write(AppData& app, OutputStream& stream) {
        WriteCount(stream, app.strTable_.size());
        for (const String& text : app.strTable_)
            StreamUtil::WriteString(stream, text);
    }
    static void Read(AppData& app, InputStream& stream) {
        // Appending in the stored order gives each text its old index again, as long as the table
        // starts empty.
        for (int32_t left = StreamUtil::ReadCount(stream, kInt); left > 0; left--)
            app.strTable_.push_back(StreamUtil::ReadString(stream));
    }
};

// If these figures are incomplete, the rest is 0. An airport must not be lost because of them. No save tells
// how many categories it has: with another one, older saves must be told by their version.
struct Books {
    // Two joins flatten the nested figures into one row of sums. The view refers to the figures
    // themselves, so Read can assign through it, and sharing it keeps both directions in the same
    // order. A nest of 2 by 3 by 4 would give 24 sums, or 192 bytes.
    static auto Sums(AppData& app) { return app.recordReports_ | std::views::join | std::views::join; }
    static void Write(AppData& app, OutputStream& stream) {
        for (const int64_t sum : Sums(app))
            StreamUtil::WriteLong(stream, sum);
    }
    static void Read(AppData& app, InputStream& stream) {
        // The bytes left are checked before each sum. With 20 bytes, the first two sums take 16,
        // the last 4 bytes stay unread, and the other sums keep what they had.
        for (int64_t& sum : Sums(app))
            if (stream.Available() >= int32_t{sizeof sum}) sum = StreamUtil::ReadLong(stream);
    }
};

struct LandingSlots {
    static void Write(AppData& app, OutputStream& stream) {
        StreamUtil::WriteInt(stream, app.landingSlot_.Length());
        // Airline and colour alternate, slot by slot. Three slots take 4 + 3 * 8 = 28 bytes, with
        // the count.
        for (int32_t slot = 0; slot < app.landingSlot_.Length(); slot++)
            WriteInts(stream, std::array{app.landingSlot_[slot], app.landingSlotColor_[slot]});
    }
    static void Read(AppData& app, InputStream& stream) {
        const int32_t count = StreamUtil::ReadCount(stream, 2 * kInt);
        for (int32_t slot = 0; slot < count; slot++) {
            const int32_t airline = StreamUtil::ReadInt(stream);
            // -1 stands for a slot without an airline. It isn't an id, so it must not go through
            // the table as the others do.
            app.landingSlot_[slot] = airline == -1 ? -1 : data::AirlineData::Get(airline).id_;
            app.landingSlotColor_[slot] = StreamUtil::ReadInt(stream);
        }
    }
};

struct LodgingLog {
    static void Write(AppData& app, OutputStream& stream) {
        // The count is a single byte here, not an int as in the other forms, so the log must stay
        // short enough for one byte.
        StreamUtil::WriteByte(stream, static_cast<int32_t>(app.lodgingLog_.size()));
        for (const auto& entry : app.lodgingLog_)
            WriteInts(stream, entry);
    }
    static void Read(AppData& app, InputStream& stream) {
        // A new entry already has its full size, and that tells ReadInts how much to take. So no
        // entry stores a length.
        for (int32_t left = StreamUtil::ReadByte(stream); left > 0; left--)
            ReadInts(stream, app.lodgingLog_.emplace_back());
    }
};

struct Guide {
    static void Write(AppData& app, OutputStream& stream) { app.touchGuide_()->Serialize(stream); }
    // The guide isn't replaced, unlike the objects that go through ReadNew. The one that AppData
    // hands out reads the saved state into itself.
    static void Read(AppData& app, InputStream& stream) { app.touchGuide_()->Deserialize(stream); }
};

struct HeldFair {
    static void Write(AppData& app, OutputStream& stream) { StreamUtil::WriteObject(stream, app.fair_); }
    static void Read(AppData& app, InputStream& stream) {
        app.fair_ = StreamUtil::ReadObject<game::Fair>(stream);
    }
};

// ---- The table, in the order of reading

struct Block {
    // The index into S::bins(), and also the id by which WriteBlock finds the row.
    int32_t slot;
    void (*write)(AppData&, OutputStream&);
    void (*read)(AppData&, InputStream&);
    // If set, an empty slot is skipped, and its members stay as BeginGame left them. If not, the
    // form is called even when there is nothing to read.
    bool mayBeEmpty;
};

constexpr bool kMayBeEmpty = true;

template <class Form>
constexpr Block Of(int32_t slot, bool mayBeEmpty = false) {
    return {slot, Form::Write, Form::Read, mayBeEmpty};
}

// A slot may stand in one row only. With two, WriteBlock would put both forms into one stream one
// after the other, but ReadBlocks would start each of them at the first byte.
constexpr Block kBlocks[] = {
    Of<Texts>(SaveData::SAVEB_STRTBLE, kMayBeEmpty),
    Of<Lists<&AppData::reservers_>>(SaveData::SAVEB_RESERVERS),
    Of<Books>(SaveData::SAVEB_RECORD, kMayBeEmpty),
    Of<LandingSlots>(SaveData::SAVEB_LANDING_SLOT, kMayBeEmpty),
    Of<LodgingLog>(SaveData::SAVEB_LOG, kMayBeEmpty),
    Of<Single<ScriptEngine::instance>>(SaveData::SAVEB_SCRIPT_ENGINE, kMayBeEmpty),
    Of<World<&AppData::world_, &AppData::map_>>(SaveData::SAVEB_WORLD),
    Of<World<&AppData::worldChart_, &AppData::chart_>>(SaveData::SAVEB_CHART),
    Of<Messages>(SaveData::SAVEB_POPUP),
    Of<Guide>(SaveData::SAVEB_TOUCH_GUIDE),
    Of<Lists<&AppData::hotelLog_>>(SaveData::SAVEB_HOTELLOG),
    Of<Single<game::Store::GetInstance>>(SaveData::SAVEB_STORE),
    Of<Lists<&AppData::airplanes_>>(SaveData::SAVEB_AIRPLANES),
    Of<Lists<&AppData::mapPlanes_>>(SaveData::SAVEB_MAPPLANES),
    Of<Flights>(SaveData::SAVEB_TIMETABLE),
    Of<One<&AppData::bulletinBoard_>>(SaveData::SAVEB_BOARD),
    Of<Lists<&AppData::visitors_>>(SaveData::SAVEB_VISITOR),
    Of<Lists<&AppData::tours_>>(SaveData::SAVEB_TOURISM),
    Of<One<&AppData::flightSchedule_>>(SaveData::SAVEB_FLIGHT_SCHEDULE),
    Of<Lists<&AppData::dayReports_>>(SaveData::SAVEB_DAY_REPORT),
    Of<Jobs<&AppData::analyzeItems_, data::ItemData, 2>>(SaveData::SAVEB_ANALYZE_ITEMS),
    Of<Jobs<&AppData::upgradeParts_, data::PartsData, 3>>(SaveData::SAVEB_UPGRADE_PARTS),
    Of<Offers>(SaveData::SAVEB_SPECIAL_ITEMS),
    Of<HeldFair>(SaveData::SAVEB_FAIR_HELD, kMayBeEmpty),
};

}  // namespace

Bytes SaveManager::WriteBlock(int32_t binId) {
    java::io::ByteArrayOutputStream stream;
    for (const Block& block : kBlocks)
        if (block.slot == binId) block.write(AppData::GetInstance(), stream);
    // For an id without a row nothing has been written, so the result is an empty array.
    return stream.ToByteArray();
}

void SaveManager::ReadBlocks() {
    AppData& app = AppData::GetInstance();
    // This has to come before the loop: most forms append to lists, so anything left from the last
    // game would stay in front of the loaded entries.
    app.BeginGame();
    for (const Block& block : kBlocks) {
        const Bytes stored = S::bins()[block.slot];
        if (block.mayBeEmpty && stored.IsNullOrEmpty()) continue;
        // Each block has a stream of its own. A form that leaves bytes over, as Books may, can't
        // shift the start of the next block. An exception from a form ends the loop, with the
        // earlier blocks already in the AppData.
        java::io::ByteArrayInputStream stream(stored);
        block.read(app, stream);
    }
}

}  // namespace tarnwick::savedata
