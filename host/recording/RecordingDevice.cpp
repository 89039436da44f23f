/*
 * Plays the part of a device by writing each request down as text instead of carrying it out.
 * Requests pass through Note, which appends them to one growing string that Take hands over and
 * empties. What callers get back comes from members such as willing, rows, entered and
 * chosenButton, so these must be set before the call that reads them. Objects from NewObject write
 * into the same string and take their replies from the device's answers.
 */
#include "host/recording/RecordingDevice.h"

#include <type_traits>
#include <utility>

namespace tarnwick::host {
namespace {

using std::string;
using std::string_view;
using std::to_string;

// Two lowercase digits for each byte, high half first: 10 becomes "0a". Empty data gives an empty
// text.
string Hex(std::span<const uint8_t> data) {
    constexpr char kDigits[] = "0123456789abcdef";
    string text;
    for (const uint8_t byte : data)
        text += {kDigits[byte >> 4], kDigits[byte & 15]};
    return text;
}

// The first text is told by its address, not its content, so equal texts still get a separator:
// "a" and "a" give "a|a".
string Joined(const Device::Texts& texts, string_view between) {
    string all;
    for (const string& text : texts)
        all.append(&text == texts.data() ? "" : between).append(text);
    return all;
}

string Describe(const NativeValue& value) {
    // The return type is spelled out because the branches yield both strings and literals. A bool
    // counts as arithmetic and reads 1 or 0; a handle reads "object" whatever it refers to.
    const auto describe = []<class T>(const T& content) -> string {
        if constexpr (std::is_arithmetic_v<T>) return to_string(content);
        if constexpr (std::is_same_v<T, string>) return content;
        if constexpr (std::is_same_v<T, Bytes>) return Hex(content);
        return std::is_same_v<T, NativeHandle> ? "object" : "null";
    };
    return std::visit(describe, value);
}

}  // namespace

// Refers to its device without owning it, so a handle must not be used after the device is gone.
class RecordingDevice::RecordingObject : public NativeObject {
public:
    explicit RecordingObject(RecordingDevice& device) : device_(device) {}

    // The call is noted before its answer is made, so whatever the answer itself notes comes later
    // in the text.
    NativeValue Call(string_view method, const NativeArguments& arguments) override {
        Texts texts;
        for (const NativeValue& argument : arguments)
            texts.push_back(Describe(argument));
        device_.Note(method, texts);
        return Get(method);
    }
    // Leaves no note. Answers are found by name alone, so all objects of a device share them, and
    // the stored function runs anew at each request.
    NativeValue Get(string_view field) override {
        const auto answer = device_.answers.find(field);
        return answer == device_.answers.end() ? NativeValue() : answer->second();
    }

private:
    RecordingDevice& device_;
};

NativeHandle RecordingDevice::NewObject() {
    return std::make_shared<RecordingObject>(*this);
}

string RecordingDevice::Take() {
    return std::exchange(calls_, {});
}

// After "ShowSettings()", a call "SetResult" with "1" and "x" makes the text "ShowSettings()
// SetResult(1, x)". The result is willing, which callers may pass on as success.
bool RecordingDevice::Note(string_view call, const Texts& arguments) {
    calls_.append(calls_.empty() ? "" : " ")
        .append(call)
        .append("(")
        .append(Joined(arguments, ", "))
        .append(")");
    return willing;
}

void RecordingDevice::FetchAdvertisingId() {
    Note("FetchAdvertisingId");
}

void RecordingDevice::PutPreference(string_view key, std::span<const uint8_t> data) {
    Note("PutPreference", {string(key), Hex(data)});
}

// The bytes go to picture, even when the answer is a refusal; the text gets only the name.
bool RecordingDevice::SavePicture(string_view name, std::span<const uint8_t> data) {
    picture.assign(data.begin(), data.end());
    return Note("SavePicture", {string(name)});
}

void RecordingDevice::InsertRow(string_view table, std::span<const uint8_t> row) {
    Note("InsertRow", {string(table), Hex(row)});
}

// Arguments are joined with "|" to stay one field among those parted by commas. A missing
// condition reads "null".
void RecordingDevice::UpdateRows(string_view table, std::span<const uint8_t> row, const Clause& condition,
                                 const Texts& arguments) {
    Note("UpdateRows", {string(table), Hex(row), condition.value_or("null"), Joined(arguments, "|")});
}

void RecordingDevice::DeleteRows(string_view table, const Clause& condition, const Texts& arguments) {
    Note("DeleteRows", {string(table), condition.value_or("null"), Joined(arguments, "|")});
}

// The same rows come back whatever is asked, and remain for the next call.
std::optional<Bytes> RecordingDevice::SelectRows(string_view table, const Clause& column,
                                                 const Clause& condition) {
    Note("SelectRows", {string(table), column.value_or("null"), condition.value_or("null")});
    return rows;
}

bool RecordingDevice::CloseCompanion() {
    return Note("CloseCompanion");
}

void RecordingDevice::ShowToast(string_view text) {
    Note("ShowToast", {string(text)});
}

int32_t RecordingDevice::ShowDialog(int32_t type, string_view title, string_view message,
                                    const std::optional<string>& buttons) {
    Note("ShowDialog", {to_string(type), string(title), string(message), buttons.value_or("null")});
    return chosenButton;
}

string RecordingDevice::EnterText(string_view text, int32_t displayMode, int32_t inputMode) {
    Note("EnterText", {string(text), to_string(displayMode), to_string(inputMode)});
    return entered;
}

// Goes through StartTextPanel, so both ways of opening a panel leave the same note.
RecordingDevice::Answer RecordingDevice::ShowTextPanel(const TextPanel& panel) {
    StartTextPanel(panel);
    return TextPanelResult();
}

void RecordingDevice::StartTextPanel(const TextPanel& panel) {
    Note("TextPanel", {panel.title, panel.text, to_string(panel.mode), panel.positive, panel.negative,
                       to_string(panel.maxLength)});
}

void RecordingDevice::StartLanguagePanel(const Texts& languages, int32_t index, string_view customPack,
                                         int32_t mode) {
    Note("LanguagePanel", {Joined(languages, "|"), to_string(index), string(customPack), to_string(mode)});
}

void RecordingDevice::ScheduleNotification(int64_t atMillis, string_view text, string_view option) {
    Note("ScheduleNotification", {to_string(atMillis), string(text), string(option)});
}

void RecordingDevice::CancelNotifications(bool notices, bool alarms) {
    Note("CancelNotifications", {to_string(notices), to_string(alarms)});
}

void RecordingDevice::SetPushToken(string_view token) {
    Note("SetPushToken", {string(token)});
}

void RecordingDevice::ShowSettings() {
    Note("ShowSettings");
}

// Noted first, in either case; IsInstalled is asked only when the device is willing.
bool RecordingDevice::Launch(string_view package, string_view arguments) {
    return Note("Launch", {string(package), string(arguments)}) && IsInstalled(package);
}

// Keeps the whole request, replacing the one before, as the text holds only its action.
bool RecordingDevice::Start(const Intent& request) {
    started = request;
    return Note("Start", {request.action});
}

void RecordingDevice::SetResult(int32_t code, string_view extras) {
    Note("SetResult", {to_string(code), string(extras)});
}

string RecordingDevice::ContentAddress(string_view authority, string_view path) {
    return string("content://").append(authority).append(path);
}

bool RecordingDevice::OpenAddress(const string& address) {
    return Note("OpenAddress", {address});
}

bool RecordingDevice::OpenFolder(const string& path) {
    return Note("OpenFolder", {path});
}

bool RecordingDevice::OpenBrowserTab(const string& address) {
    return Note("OpenBrowserTab", {address});
}

}  // namespace tarnwick::host
