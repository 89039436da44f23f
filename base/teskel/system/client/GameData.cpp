// Rows of the server's tables: the form in which their values travel, and the requests that write, read,
// search and rank them.
#include <algorithm>

#include "base/common/cfg/Config.h"
#include "base/java/io/ByteArrayInputStream.h"
#include "base/java/io/ByteArrayOutputStream.h"
#include "base/java/lang/JString.h"
#include "base/java/lang/StringEx.h"
#include "base/teskel/system/GameDataRecord.h"
#include "base/teskel/system/VeltoBase.h"
#include "base/teskel/util/codec/Compressor.h"
#include "base/teskel/util/stream/StreamUtil.h"
#include "base/teskel/util/text/StringUtil.h"

namespace tarnwick::velto::teskel::system {

using java::io::ByteArrayInputStream;
using java::io::ByteArrayOutputStream;
using java::lang::JString;
using java::lang::StringEx;
using util::Compressor;
using util::StreamUtil;
using util::StringUtil;

namespace {

constexpr char16_t kScript[] = u"gamedata.php";
constexpr uint8_t kRaw = 0, kPacked = 1;  // the first byte of a value in a column of bytes

// Such as "s", "s3" and "str" for the word "str".
bool IsKindOf(std::u16string_view prefix, std::u16string_view word) {
    // Apart from the word itself, only its first letter followed by nothing but digits will do. So
    // "s12" passes for "str", while "st" and "str2" don't.
    return prefix == word ||
           (prefix.starts_with(word[0]) && prefix.find_first_not_of(u"0123456789", 1) == prefix.npos);
}

Bytes Flagged(const Bytes& value) {
    const Bytes packed = Compressor::Compress(value);
    // The flag costs one byte either way. A value of 100 bytes that packs to 60 travels as 61, one
    // that packs to 110 travels raw as 101. At equal length it stays raw, which saves expanding
    // it.
    const bool shorter = packed.Length() < value.Length();
    ByteArrayOutputStream stream;
    StreamUtil::WriteByte(stream, shorter ? kPacked : kRaw);
    StreamUtil::Write(stream, shorter ? packed : value);
    return stream.ToByteArray();
}

String Quoted(const String& text) {
    // A quote inside the text is doubled, so O'Hara becomes 'O''Hara'. The call for the current
    // time stays bare, since in quotes it would be an ordinary text.
    return text.Trim() == u"CURRENT_TIMESTAMP()" ? text : u"'" + text.Trim().Replace(u"'", u"''") + u"'";
}

String WithQuotedText(const String& condition) {
    // The longest sign must come first, because it contains the shortest. With "=" in front,
    // "str_a<=>Oslo" would be cut after the equals sign and ">Oslo" would be quoted as the value.
    for (const String& sign : {String(u"<=>"), String(u"<>"), String(u"!="), String(u"=")}) {
        const int32_t at = condition.IndexOf(sign), end = at + sign.Length();
        // Skips a sign that isn't there, one with no column before it, and a lone equals sign at
        // the very end.
        if (at <= 0 || at == condition.Length() - 1) continue;
        if (VeltoBase::GetColumnType(GameDataRecord::kTable, condition.Substring(0, at)) ==
            VeltoBase::kColumnText)
            return condition.Substring(0, end) + Quoted(condition.Substring(end));
    }
    // Conditions on other columns, and those with none of these signs, go through as they came.
    return condition;
}

// Each item gets a comma in front, and the first comma is cut off at the end. The comma separates
// the items, so it can't be part of a value in a condition.
String EachOfList(const String& list, auto change) {
    String changed;
    for (const String& item : list.Split(u','))
        changed = changed + u"," + std::invoke(change, item);
    return changed.Substring(1);
}

String Either(const String& given, const String& usual) {
    // Only null calls for the usual text. An empty one counts as given.
    return given.IsNull() ? usual : given;
}

String ColumnsOf(const String& get) {
    // The trimmed list serves twice: it goes into the request, and ReadRow names the values of the
    // answer by it.
    return VeltoBase::CorrectGetGameData(Either(get, u"friendid,number,v0"));
}

String LivingPlayers() {
    return u"pid=" + String::Of(common::cfg::Config::PID) + u",is_alive=1";
}

String RangeFields(const VeltoBase::SearchRange& range, int32_t logic) {
    if (range.column.IsNull()) return u"";
    int64_t value = range.value;
    // Without a start value, logic 1 and 2 begin in the middle: from 10 to 20 that is 15, and from
    // 0 to 1 it is 0. Adding half the distance to the low end avoids the sum of two large bounds.
    if (value == VeltoBase::kNoValue && (logic == 1 || logic == 2) && range.high - range.low >= 1)
        value = range.low + (range.high - range.low) / 2;
    // The start shares a field with the column, as in "v0,15". Without one the column stands
    // alone.
    const String start = value == VeltoBase::kNoValue ? String() : u"," + String::Of(value);
    return VeltoBase::MakeQuery(u"value", range.column + start) +
           VeltoBase::MakeQuery(u"low", String::Of(range.low)) +
           VeltoBase::MakeQuery(u"high", String::Of(range.high));
}

GameDataRecord ReadRow(java::io::InputStream& stream, const String& columns, bool ranked) {
    // Read in a statement of its own, because the order in which a constructor's arguments in
    // round brackets are evaluated isn't fixed. Together in one call, the two numbers could change
    // places.
    const int32_t friendId = StreamUtil::ReadInt(stream);
    GameDataRecord row(friendId, StreamUtil::ReadInt(stream), true);
    if (ranked) row.Add(u"_rank", StreamUtil::ReadInt(stream));
    // The answer carries no names, just one block for each column in the order asked for. A list
    // that differs from the one in the request would put values under wrong names.
    for (const String& name : columns.Split(u','))
        row.Add(name, StreamUtil::ReadBlock(stream));
    return row;
}

// Offline the result is null, and nothing is sent.
Bytes AskIfOnline(const String& cgi) {
    return VeltoBase::OfflineMode() ? nullptr : VeltoBase::Connect(cgi);
}

}  // namespace

// ---- Values

int32_t VeltoBase::GetColumnType(const String& table, const String& column) {
    if (column.IsNull()) return kColumnUnknown;
    const String name = column.Trim();
    // The naming rules below hold for the table of game data alone. Elsewhere the one column known
    // as text is the name in t_user.
    if (table != GameDataRecord::kTable)
        return table == u"t_user" && name == u"name" ? kColumnText : kColumnUnknown;
    if (name == u"country" || name == u"ins_date" || name == u"login" || name == u"upload")
        return kColumnText;
    // What counts is the part before the first underscore, or the whole name if there is none. So
    // "s3_title" is text by its "s3", "dat_1" and "d1" are packed, and "v0" is plain.
    const std::u16string_view prefix = name.View().substr(0, name.View().find(u'_'));
    return IsKindOf(prefix, u"str") ? kColumnText : IsKindOf(prefix, u"dat") ? kColumnPacked : kColumnPlain;
}

Bytes VeltoBase::ToDBValue(const String& table, const String& name, const Bytes& value) {
    if (value.IsNull()) return value;
    const int32_t type = GetColumnType(table, name);
    // A text leaves here already quoted, ready to stand in a statement. Passing the result in
    // again would quote it twice.
    if (type == kColumnText) return StringEx::GetBytes(Quoted(JString::New(value)));
    return type == kColumnPacked ? Flagged(value) : value;
}

Bytes VeltoBase::FromDBValue(const String& table, const String& name, const Bytes& value) {
    // An empty value has no flag byte, so it must be gone before the first byte is looked at
    // below.
    if (value.IsNullOrEmpty()) return value;
    const int32_t type = GetColumnType(table, name);
    if (type == kColumnText) return StringEx::GetBytes(JString::New(value));
    if (type != kColumnPacked) return value;
    const Bytes rest = Bytes::Of(value.Span().subspan(1));
    // The flag byte is taken off in both cases. Any flag other than kPacked is read as raw.
    return value[0] == kPacked ? Compressor::Expand(rest) : rest;
}

String VeltoBase::CorrectGetGameData(const String& get) {
    return EachOfList(get, [](const String& name) { return name.Trim(); });
}

String VeltoBase::CorrectWhereGameData(const String& where) {
    return where.IsNull() ? where : EachOfList(where, WithQuotedText);
}

// ---- Writing and reading rows

VeltoBase::Records VeltoBase::ConnectGameData(const String& tbname, const Records& records) {
    // Offline the records come back as they were given, with exist_ untouched.
    if (OfflineMode()) return records;
    ByteArrayOutputStream body;
    // PackSections sorts a copy of its own, so the caller's order is kept for the result.
    const String modes = PackSections(records, body);
    // No names means that no record had anything to write or to read, so the request is spared.
    if (modes.IsNullOrEmpty()) return records;
    const Parts rows = Connect(kScript + MakeQuery(u"mode", modes) + MakeQuery(u"tbname", tbname),
                               body.ToByteArray(), true, true);

    Records answered = records;
    // Reset first, so that afterwards exactly those records are marked that had a row in the
    // answer.
    for (GameDataRecord& record : answered)
        record.exist_ = false;
    for (const Bytes& row : rows)
        if (!row.IsNullOrEmpty()) TakeRow(row, answered);
    return answered;
}

// Returns the names of the sections that were written.
String VeltoBase::PackSections(Records records, OutputStream& body) {
    // The key joins owner and number: owner 12 with number 7 gives 12007. This keeps an owner's
    // rows together as long as numbers stay from 0 to 999. Records with equal keys keep the order
    // they came in.
    std::ranges::stable_sort(records, {}, [](const GameDataRecord& record) {
        constexpr int64_t kRowsOfOwner = 1000;
        return record.GetFriendId() * kRowsOfOwner + record.GetNumber();
    });
    const struct {
        String name;
        // The section "set" takes the records marked as inserts and "upd" the others, while "get"
        // looks at all of them. So one record may be both written and read in the same request.
        bool writes, inserts;
    } sections[] = {{u"set", true, true}, {u"upd", true, false}, {u"get", false, false}};

    String modes;
    for (const auto& [name, writes, inserts] : sections) {
        Records sent;
        for (const GameDataRecord& record : records)
            if (!writes || record.isInsert_ == inserts) sent.push_back(record.Copy(writes));
        // A copy with nothing in its dataSet_ has no work for this section. If that empties the
        // section, neither its name nor a count is written.
        std::erase_if(sent, [](const GameDataRecord& copy) { return copy.dataSet_.empty(); });
        if (sent.empty()) continue;
        // The names must follow the order of the sections in the body, for example "set,get". If
        // no section is written, the result stays null.
        modes = modes.IsNull() ? name : modes + u"," + name;
        StreamUtil::WriteInt(body, static_cast<int32_t>(sent.size()));
        for (const GameDataRecord& copy : sent)
            copy.Pack(body);
    }
    return modes;
}

void VeltoBase::TakeRow(const Bytes& row, Records& records) {
    constexpr int32_t kLeastValueBytes = 8;
    ByteArrayInputStream stream(row);
    const int32_t userId = StreamUtil::ReadInt(stream), friendId = StreamUtil::ReadInt(stream);
    const int32_t number = StreamUtil::ReadInt(stream);
    const auto record = std::ranges::find_if(records, [=](const GameDataRecord& asked) {
        // A user id of -1 matches nobody, and the friend id decides then. The number has to agree
        // in either case.
        const bool sameUser = userId != -1 && asked.GetUserId() == userId;
        return (sameUser || asked.GetFriendId() == friendId) && asked.GetNumber() == number;
    });
    // Rows already taken have changed only the copy in ConnectGameData, so this exception leaves
    // the caller's own records as they were.
    if (record == records.end()) throw FormatException(u"the answer has a row that nobody asked for");
    record->exist_ = true;
    for (int32_t left = StreamUtil::ReadCount(stream, kLeastValueBytes); left > 0; left--) {
        // The name is needed before its value, since it decides how FromDBValue reads the block.
        const String name = StreamUtil::ReadString(stream);
        record->Acquire(name, FromDBValue(GameDataRecord::kTable, name, StreamUtil::ReadBlock(stream)));
    }
}

GameDataRecord VeltoBase::ConnectGameData(const String& tbname, const GameDataRecord& record) {
    // There are as many records in the result as were given, offline too, so a first one exists.
    return ConnectGameData(tbname, Records{record}).front();
}

VeltoBase::Records VeltoBase::ConnectGameData(const Records& records) {
    return ConnectGameData(nullptr, records);
}

GameDataRecord VeltoBase::ConnectGameData(const GameDataRecord& record) {
    return ConnectGameData(nullptr, record);
}

std::vector<int32_t> VeltoBase::ConnectGameDataNumbers(const String& tbname) {
    const Bytes answer = AskIfOnline(kScript + MakeQuery(u"mode", u"num") + MakeQuery(u"tbname", tbname));
    // Covers offline mode as well, where the answer is null.
    if (answer.IsNullOrEmpty()) return {};
    const Array<int32_t> numbers = StringUtil::SplitIntegers(JString::New(answer), u",");
    return {numbers.begin(), numbers.end()};
}

// ---- Those of other players

VeltoBase::Records VeltoBase::ConnectGameDataSearch(const String& get, const String& where,
                                                    const String& order, int32_t count, int32_t logic,
                                                    const SearchRange& range) {
    return ConnectGameDataSearch(nullptr, get, where, order, count, logic, range);
}

VeltoBase::Records VeltoBase::ConnectGameDataSearch(const String& tbname, const String& get,
                                                    const String& where, const String& order, int32_t count,
                                                    int32_t logic, const SearchRange& range) {
    if (OfflineMode()) return {};
    const String columns = ColumnsOf(get);
    // A given condition replaces the usual one completely, the restriction to living players
    // included. Whoever passes one must repeat what he still wants of it.
    const String filter = CorrectWhereGameData(Either(where, LivingPlayers() + u",reg_friend=1"));
    const String cgi = kScript + MakeQuery(u"tbname", tbname) + MakeQuery(u"mode", u"search") +
                       MakeQuery(u"get", columns) + MakeQuery(u"where", filter) + MakeQuery(u"order", order) +
                       RangeFields(range, logic) + MakeQuery(u"count", count) +
                       MakeQuery(u"logic", std::max(logic, 0));
    Records found;
    // Each part of the answer is one row here, whereas in a ranking a part holds a whole list with
    // its count in front.
    for (const Bytes& part : Connect(cgi, true)) {
        ByteArrayInputStream stream(part);
        found.push_back(ReadRow(stream, columns, false));
    }
    return found;
}

VeltoBase::Rankings VeltoBase::ConnectGameDataRanking(const String& friendId, const String& get,
                                                      const String& where, const String& column,
                                                      const String& top, bool self, const String& order) {
    return ConnectGameDataRanking(nullptr, friendId, get, where, column, top, self, order);
}

VeltoBase::Rankings VeltoBase::ConnectGameDataRanking(const String& tbname, const String& friendId,
                                                      const String& get, const String& where,
                                                      const String& column, const String& top, bool self,
                                                      const String& order) {
    // The friend id, the number and the rank, at four bytes each, which stand in every ranked row
    // before its columns.
    constexpr int32_t kLeastRowBytes = 12;
    // Offline both lists are there but empty, which differs from a list that the server left out.
    if (OfflineMode()) return {Records(), Records()};
    const String columns = ColumnsOf(get), filter = CorrectWhereGameData(Either(where, LivingPlayers()));
    const String cgi = kScript + MakeQuery(u"tbname", tbname) + MakeQuery(u"mode", u"rank") +
                       MakeQuery(u"friendid", friendId) + MakeQuery(u"get", columns) +
                       MakeQuery(u"where", filter) + MakeQuery(u"column", column) +
                       MakeQuery(u"top", Either(top, u"0")) + MakeQuery(u"self", self ? 1 : 0) +
                       MakeQuery(u"order", Either(order, u"DESC"));
    const Parts parts = Connect(cgi, true);
    Rankings lists;
    // Checked before the loop, which would otherwise write past the end of the fixed set of lists.
    if (parts.size() > lists.size()) throw FormatException(u"the answer has too many rankings");
    for (size_t i = 0; i < parts.size(); i++) {
        ByteArrayInputStream stream(parts[i]);
        // A list gets a value only if the answer has a part for it. With one part, the second list
        // stays without a value.
        Records& list = lists[i].emplace();
        for (int32_t left = StreamUtil::ReadCount(stream, kLeastRowBytes); left > 0; left--)
            list.push_back(ReadRow(stream, columns, true));
    }
    return lists;
}

// ---- Scores

Bytes VeltoBase::ConnectRegistScore(const String& m, const String& s, const String& r, const String& all) {
    return AskIfOnline(u"regist_score.php" + MakeQuery(u"m", m) + MakeQuery(u"s", s) + MakeQuery(u"r", r) +
                       MakeQuery(u"all", all));
}

Bytes VeltoBase::ConnectGetScore(const String& m) {
    return AskIfOnline(u"get_score.php" + MakeQuery(u"m", m));
}

Bytes VeltoBase::ConnectRanking(const String& m, const String& r, const String& p) {
    return AskIfOnline(u"ranking.php" + MakeQuery(u"m", m) + MakeQuery(u"r", r) + MakeQuery(u"p", p));
}

}  // namespace tarnwick::velto::teskel::system
