/*
 * Turns the slot lists of the system record and the game record into tables, and reads or writes a
 * single slot as text. Each list is included inside a function where Record names its class, so
 * the same macros fill both tables. A slot's kind then decides which of the record's arrays its
 * index refers to.
 */
#include "tools/savetool/SlotNames.h"

#include "base/java/lang/JInteger.h"
#include "base/java/lang/JLong.h"
#include "game/savedata/SaveData.h"
#include "game/savedata/SystemData.h"

namespace tarnwick::savetool {

using java::lang::JInteger;
using java::lang::JLong;

// These turn a line of the list into a Slot. The constant is used twice, as the index and, through
// #, as the slot's name; Name and Default are dropped.
#define INT_SLOT(Constant, Name, Default) {Slot::Kind::Int, Record::Constant, #Constant},
#define LONG_SLOT(Constant, Name, Default) {Slot::Kind::Long, Record::Constant, #Constant},
#define TEXT_SLOT(Constant, Name, Default) {Slot::Kind::Text, Record::Constant, #Constant},
#define BINARY_SLOT(Constant, Name) {Slot::Kind::Block, Record::Constant, #Constant},

std::span<const Slot> SystemSlots() {
    using Record = savedata::SystemData;
    // The table is static, so the span handed out stays valid after the return.
    static constexpr Slot kSlots[] = {
#include "game/savedata/SystemSlots.def"
    };
    return kSlots;
}

#define INT_SLOT(Constant, Name, Default) {Slot::Kind::Int, Record::Constant, #Constant},
#define LONG_SLOT(Constant, Name, Default) {Slot::Kind::Long, Record::Constant, #Constant},
#define TEXT_SLOT(Constant, Name, Default) {Slot::Kind::Text, Record::Constant, #Constant},
#define BINARY_SLOT(Constant, Name) {Slot::Kind::Block, Record::Constant, #Constant},

std::span<const Slot> GameSlots() {
    using Record = savedata::SaveData;
    static constexpr Slot kSlots[] = {
#include "game/savedata/GameSlots.def"
    };
    return kSlots;
}

std::string Slot::Read(const Record& record) const {
    switch (Type) {
        case Kind::Int:
            return std::to_string(int32_t{record.ints()[Index]});
        case Kind::Long:
            return std::to_string(int64_t{record.lngs()[Index]});
        case Kind::Text:
            // Line breaks are shown as a backslash and an n, which keeps a value with breaks on
            // one line.
            return '"' + String(record.strs()[Index]).Replace(u"\n", u"\\n").ToUtf8() + '"';
        case Kind::Block:
            break;
    }
    // Only blocks get here, as the other kinds have returned. A null block counts as 0 bytes.
    const Bytes& block = record.bins()[Index];
    return std::to_string(block.IsNull() ? 0 : block.Length()) + " bytes";
}

// The record is const, but the elements of its arrays can still be set. Numbers are parsed before
// they are stored, so a text that is refused leaves the old value in place.
void Slot::Write(const Record& record, const std::string& value) const {
    const String text = String::FromUtf8(value);
    switch (Type) {
        case Kind::Int:
            record.ints()[Index] = JInteger::ParseInt(text);
            break;
        case Kind::Long:
            record.lngs()[Index] = JLong::ParseLong(text);
            break;
        case Kind::Text:
            record.strs()[Index] = text;
            break;
        case Kind::Block:
            throw ArgumentException(u"blocks can't be set");
    }
}

}  // namespace tarnwick::savetool
