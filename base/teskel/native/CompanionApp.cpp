/*
 * Reads and writes the companion app's tables through the device, and builds the account, the
 * cloud data and the launch of its screens on top of that. Rows travel as packed bytes:
 * PackRecords writes them, while SelectSQL takes an answer apart with ReadRow and ReadCell, so
 * both directions must keep to one layout. GetAccount reads a table to learn who the player is,
 * and ExchangeCloudData needs that account for each request to the online service.
 */
#include "base/teskel/native/CompanionApp.h"

#include <algorithm>

#include "base/common/cfg/Config.h"
#include "base/java/io/ByteArrayInputStream.h"
#include "base/java/io/ByteArrayOutputStream.h"
#include "base/java/net/URLEncoder.h"
#include "base/teskel/native/Ask.h"
#include "base/teskel/native/OtherApps.h"
#include "base/teskel/system/VeltoBase.h"
#include "base/teskel/system/VeltoClub.h"
#include "base/teskel/ui/input/Canvas.h"
#include "base/teskel/util/stream/StreamUtil.h"

namespace tarnwick::velto::teskel::native {

using common::cfg::Config;
using host::Device;
using java::io::ByteArrayInputStream;
using system::VeltoClub;
using teskel::util::StreamUtil;

namespace {

using Cell = CompanionApp::Cell;
using Row = CompanionApp::Row;

// These codes are also the indexes of the alternatives in Cell: PackRecords writes index() as the
// code and uses the names here with get_if. A new kind of cell needs the same place in both, and a
// case in ReadCell.
enum CellCode : int32_t { kInteger, kText, kBlock, kNull };

// Keeps null apart from text: a null String becomes a clause without a value, the form in which
// the device is told that there is no restriction.
Device::Clause ClauseOf(const String& text) {
    return text.IsNull() ? Device::Clause() : text.ToUtf8();
}

Device::Texts TextsOf(const std::vector<String>& texts) {
    Device::Texts result;
    for (const String& text : texts)
        result.push_back(text.ToUtf8());
    return result;
}

std::optional<host::Bytes> Select(const String& table, const String& column, const String& condition) {
    return Ask(&Device::SelectRows, table.ToUtf8(), ClauseOf(column), ClauseOf(condition));
}

// The code byte decides how the value after it is read. A stored null is a Cell that holds
// nullptr; nullopt means that the code is unknown.
std::optional<Cell> ReadCell(ByteArrayInputStream& stream) {
    switch (StreamUtil::ReadByte(stream)) {
        case kInteger:
            return StreamUtil::ReadInt(stream);
        case kText:
            return StreamUtil::ReadString(stream);
        case kBlock:
            return StreamUtil::ReadBlock(stream);
        case kNull:
            return Cell(nullptr);
        default:
            return std::nullopt;
    }
}

Row::iterator FindColumn(Row& row, const String& name) {
    return std::ranges::find(row, name, &Row::value_type::first);
}

// A null block gives an empty row. A column that comes twice keeps its first place but takes the
// later value: a=1, b=2, a=3 gives a=3, b=2.
Row ReadRow(const Bytes& block) {
    Row row;
    if (block.IsNull()) return row;
    for (ByteArrayInputStream stream(block); stream.Available() > 0;) {
        const String name = StreamUtil::ReadString(stream);
        const std::optional<Cell> cell = ReadCell(stream);
        if (!cell) continue;
        if (const auto earlier = FindColumn(row, name); earlier != row.end()) {
            earlier->second = *cell;
        } else {
            row.emplace_back(name, *cell);
        }
    }
    return row;
}

// Null without an account, or without a host for it.
Bytes ExchangeCloudData(const String& mode, const Bytes& data) {
    const String account = CompanionApp::GetAccount();
    if (account.IsNull() || Config::COMPANION_HOST.IsNullOrEmpty()) return nullptr;
    // The account may hold characters such as "&" that would end the parameter, so it is encoded.
    const String query = u"?mode=" + mode + u"&userid=" + java::net::URLEncoder::Encode(account);
    return system::VeltoBase::SConnect(Config::COMPANION_HOST, u"/android/gm904/cgi/user.php" + query, data);
}

}  // namespace

bool CompanionApp::IsInstalledVeltoClub() {
    return OtherApps::IsInstalledApplication(VeltoClub::PACKAGE_NAME());
}

bool CompanionApp::CloseVeltoClub() {
    // The editor build answers true at once and never gets to ask the device.
    return Config::TESKEL_EDITOR || Ask(&Device::CloseCompanion);
}

// ---- Its tables

Bytes CompanionApp::PackRecords(const Row& row) {
    // Each cell is its name, one byte for its code, then its value. A column "a" with the number 5
    // becomes "a", 0, 5. For a null none of the tests below matches, so the name and the code 3
    // are all that is written.
    java::io::ByteArrayOutputStream stream;
    for (const auto& [name, cell] : row) {
        StreamUtil::WriteString(stream, name);
        StreamUtil::WriteByte(stream, static_cast<int32_t>(cell.index()));
        if (const auto* number = std::get_if<kInteger>(&cell)) StreamUtil::WriteInt(stream, *number);
        if (const auto* text = std::get_if<kText>(&cell)) StreamUtil::WriteString(stream, *text);
        if (const auto* block = std::get_if<kBlock>(&cell)) StreamUtil::WriteBlock(stream, *block);
    }
    return stream.ToByteArray();
}

void CompanionApp::InsertSQL(const String& table, const Row& row) {
    // The packed bytes are a temporary that lasts until the end of this statement, so the span
    // must not be kept beyond it.
    Ask(&Device::InsertRow, table.ToUtf8(), PackRecords(row).Span());
}

void CompanionApp::UpdateSQL(const String& table, const Row& row, const String& condition,
                             const std::vector<String>& arguments) {
    Ask(&Device::UpdateRows, table.ToUtf8(), PackRecords(row).Span(), ClauseOf(condition),
        TextsOf(arguments));
}

void CompanionApp::DeleteSQL(const String& table, const String& condition,
                             const std::vector<String>& arguments) {
    Ask(&Device::DeleteRows, table.ToUtf8(), ClauseOf(condition), TextsOf(arguments));
}

bool CompanionApp::ExistsSQL(const String& table, const String& condition) {
    // The column asked for is what stands before the first equals sign: "id=5" asks for "id". A
    // null condition has nothing to split and leaves the column null too.
    const String column = condition.IsNull() ? condition : condition.Split(u'=').front();
    return Select(table, column, condition).has_value();
}

std::optional<std::vector<Row>> CompanionApp::SelectSQL(const String& table, const String& column,
                                                        const String& condition) {
    const auto answer = Select(table, column, condition);
    // No answer from the device stays nullopt, while an answer without rows is an empty vector.
    if (!answer) return std::nullopt;
    std::vector<Row> rows;
    // The answer is a run of blocks, one for each row, each in the layout of PackRecords.
    for (ByteArrayInputStream stream(Bytes::Of(*answer)); stream.Available() > 0;)
        rows.push_back(ReadRow(StreamUtil::ReadBlock(stream)));
    return rows;
}

// ---- Its account

String CompanionApp::GetAccount() {
    // Asked first, so that the table is only read when the app is there.
    if (!IsInstalledVeltoClub()) return nullptr;
    auto users = SelectSQL(u"club_user", nullptr, nullptr);
    if (!users || users->empty()) return nullptr;
    const auto account = FindColumn(users->front(), u"account");
    if (account == users->front().end()) return nullptr;
    // The column may hold a number or text, and both come back as text: 42 becomes "42". A null or
    // a block counts as no account.
    if (const auto* number = std::get_if<kInteger>(&account->second)) return String::Of(*number);
    const auto* text = std::get_if<kText>(&account->second);
    return text ? *text : nullptr;
}

Bytes CompanionApp::GetCloudData() {
    const Bytes data = ExchangeCloudData(u"get_data", nullptr);
    // An empty reply becomes null, so callers have a single test for no data.
    return data.IsNullOrEmpty() ? nullptr : data;
}

void CompanionApp::SetCloudData(const Bytes& data) {
    // The reply is dropped, so the caller doesn't learn whether the data arrived.
    ExchangeCloudData(u"set_data", data);
}

// ---- Its screens

void CompanionApp::LaunchZuve(const String& data, int32_t type, int32_t number) {
    const host::Intent intent = CreateZuveIntent(data, type, number);
    // Start answers whether the screen could be opened; if not, the browser takes its place.
    if (!Ask(&Device::Start, intent)) ui::Canvas::OpenBrowser(VeltoClub::SITE_URL());
}

host::Intent CompanionApp::CreateZuveIntent(const String& data, int32_t type, int32_t /*number*/) {
    constexpr int32_t kDataVersion = 100;
    constexpr const char* kActions[] = {"net.veltosoft.android.ZUVE_CHAT",
                                        "net.veltosoft.android.ZUVE_RANKING"};
    // The type is an index into kActions, tested at both ends before it is used. Others, such as
    // -1 or 2, open the app by its main action. On Android, clearing the task works only together
    // with the flag for a new task, so the two belong together.
    return {
        .action = type >= 0 && type < std::ssize(kActions) ? kActions[type] : "android.intent.action.MAIN",
        .package = VeltoClub::PACKAGE_NAME().ToUtf8(),
        .screen = VeltoClub::ZUVE_CLASS_NAME().ToUtf8(),
        .flags = host::Intent::kNewTask | host::Intent::kClearTask,
        .extras = {{"net.veltosoft.android.ZuveDataVersion", kDataVersion},
                   {"net.veltosoft.android.ZuveData", data.ToUtf8()}}};
}

}  // namespace tarnwick::velto::teskel::native
