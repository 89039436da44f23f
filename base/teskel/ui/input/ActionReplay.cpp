/*
 * Records the input of each frame and plays it back, together with the save files that belong to
 * it. Create picks recording or playing from the preferences, Init loads a replay, Start puts the
 * chosen mode into effect, and Step then handles one frame at a time. Finish writes a recording to
 * its file and ends the run. Loading a replay may put other saves in place of the present ones;
 * these wait in a backup file until Restore, which runs at Finish and again at the next Create.
 */
#include "base/teskel/ui/input/ActionReplay.h"

#include "base/common/cfg/Config.h"
#include "base/java/io/ByteArrayInputStream.h"
#include "base/java/io/ByteArrayOutputStream.h"
#include "base/java/util/JRandom.h"
#include "base/teskel/form/FormManagerBase.h"
#include "base/teskel/form/ScreenCapture.h"
#include "base/teskel/io/Storage.h"
#include "base/teskel/ui/app/IApplication.h"
#include "base/teskel/util/diagnostics/Log.h"
#include "base/teskel/util/stream/StreamUtil.h"
#include "host/files/Files.h"
#include "host/files/Preferences.h"
#include "host/input/Input.h"

namespace tarnwick::velto::teskel::ui {
namespace {

using common::cfg::Config;
using host::Files;
using host::Preferences;
using io::Storage;
using java::io::ByteArrayInputStream;
using java::io::ByteArrayOutputStream;
using java::io::InputStream;
using java::io::OutputStream;
using util::StreamUtil;
using Record = ActionReplay::Record;

constexpr std::string_view kRecordKey = "DEVCMD_REPLAY_RECORD";
constexpr int32_t kVersion = 1;
// Stands for files without a version number. It is below zero so that it can't meet a version read
// from a file, which Load raises to at least 0.
constexpr int32_t kOldFormat = -1;
constexpr int32_t kFewestOldFrames = 11;  // old files begin with their count; a smaller number is a version

std::string ReplayFile(const std::string& name) {
    return Files::DataFolder() + "/replay/" + name + ".bin";
}

std::string WantedReplay() {
    return Preferences::Main().GetText("DEVCMD_REPLAY_PLAY");
}

// ---- Frames

void WriteRecord(OutputStream& os, const Record& record) {
    // ReadRecord has to read in this same order. A change here needs a new version number there.
    for (const float value : {record.scrollDelta_[0], record.scrollDelta_[1], record.position_[0],
                              record.position_[1], record.position_[2], record.wheel_})
        StreamUtil::WriteFloat(os, value);
    StreamUtil::WriteBoolean(os, record.capture_);
    for (size_t button = 0; button < record.button_.size(); button++) {
        for (const bool state :
             {record.button_[button], record.buttonDown_[button], record.buttonUp_[button]})
            StreamUtil::WriteBoolean(os, state);
    }
}

Record ReadRecord(InputStream& stream, int32_t version) {
    Record record;
    for (float& value : record.scrollDelta_)
        value = StreamUtil::ReadFloat(stream);
    for (float& value : record.position_)
        value = StreamUtil::ReadFloat(stream);
    // The old format has neither the wheel nor the capture flag, and a single button. Version 0
    // has the wheel and all buttons, and version 1 adds the flag. What a file lacks keeps the
    // default of Record.
    if (version != kOldFormat) record.wheel_ = StreamUtil::ReadFloat(stream);
    if (version >= 1) record.capture_ = StreamUtil::ReadBoolean(stream);
    for (size_t button = 0; button < (version == kOldFormat ? 1 : record.button_.size()); button++) {
        for (auto* states : {&record.button_, &record.buttonDown_, &record.buttonUp_})
            (*states)[button] = StreamUtil::ReadBoolean(stream);
    }
    return record;
}

// ---- The saves

struct SaveFile {
    std::string name;
    Bytes data;
};
using Saves = std::vector<SaveFile>;

std::string SaveFolder() {
    const Storage records(Storage::GetFolder(Storage::MEDIA_RECORDSTORE), Storage::MEDIA_RECORDSTORE, true);
    const std::string folder = records.Folder().ToUtf8();
    // Cuts the slashes at the end, so "/a/saves/" becomes "/a/saves". Names can then be joined
    // with one slash, and the backup gets a name beside the folder.
    return folder.substr(0, folder.find_last_not_of('/') + 1);
}

// That this file exists is the sign that saves are waiting to be put back. It has to lie outside
// the folder, where ReplaceSaves would delete it.
std::string BackupFile() {
    return SaveFolder() + ".before-replay";
}

std::vector<std::string> ListSaves() {
    std::vector<std::string> names = Files::ListTree(SaveFolder());
    // Names with a slash belong to folders below. They are neither stored nor deleted.
    std::erase_if(names, [](const std::string& name) { return name.find('/') != std::string::npos; });
    return names;
}

void WriteSaves(OutputStream& os) {
    const std::vector<std::string> names = ListSaves();
    StreamUtil::WriteInt(os, static_cast<int32_t>(names.size()));
    for (const std::string& name : names) {
        StreamUtil::WriteString(os, String::FromUtf8(name));
        // A file that can't be read is stored as an empty block, so the number written before
        // still holds.
        StreamUtil::WriteBlock(os, Files::Read(SaveFolder() + "/" + name).value_or(host::Bytes()));
    }
}

Saves ReadSaves(InputStream& stream) {
    Saves saves;
    for (int32_t left = StreamUtil::ReadInt(stream); left > 0; left--) {
        const String text = StreamUtil::ReadString(stream);
        const std::string name = text.IsNull() ? "" : text.ToUtf8();
        // A name must have no slash, backslash or zero byte, and something other than dots: ".."
        // and an empty name are refused, ".a" is accepted. The length of 3 is given because the
        // zero byte would otherwise end the text.
        const bool plain = name.find_first_of(std::string_view("/\\\0", 3)) == std::string::npos &&
                           name.find_first_not_of('.') != std::string::npos;
        if (!plain) throw IOException(u"a replay names a file outside of the saves: " + text);
        const Bytes data = StreamUtil::ReadBlock(stream);
        if (!data.IsNull()) saves.push_back({name, data});
    }
    return saves;
}

void ReplaceSaves(const Saves& saves) {
    // Clears the folder first, so that saves missing from the new list don't remain beside it.
    for (const std::string& name : ListSaves())
        Files::Delete(SaveFolder() + "/" + name);
    for (const SaveFile& file : saves)
        Files::Write(SaveFolder() + "/" + file.name, file.data.Span());
}

}  // namespace

// ---- A run

void ActionReplay::Create() {
    state_ = {};
    Restore();  // after a replay that never came to its end
    // Outside of the editor the mode stays None; the saves have been put back by then in any case.
    if (!Config::TESKEL_EDITOR) return;
    const bool records = Preferences::Main().GetText(kRecordKey) == "on";
    // If both are asked for, recording goes before playing.
    state_.wanted = records ? Modes::Record : CheckReplayFile() ? Modes::Play : Modes::None;
    // Set for recording and playing alike, so that both run under the same condition.
    if (state_.wanted != Modes::None) java::util::JRandom::fix_ = true;
}

bool ActionReplay::CheckReplayFile() {
    // An empty name means that no replay is wanted, so the disk isn't asked for it.
    return !WantedReplay().empty() && Files::Exists(ReplayFile(WantedReplay()));
}

void ActionReplay::Init() {
    if (Mode() == Modes::None) return;
    // Switched off in both modes, so a recording and its replay run with the same settings.
    Config::SHOW_DEBUG = Config::SHOW_FPS = Config::SHOW_MEM = Config::DEBUG = false;
    state_.captureEnable = Preferences::Main().GetText("DEVCMD_REPLAY_CAPTURE") == "on";
    // A replay that is named gets loaded while recording too. Its frames are dropped below, but
    // its saves stay, so the new recording starts from them.
    if (CheckReplayFile()) Load(Bytes::Of(Files::Read(ReplayFile(WantedReplay())).value()));

    // An old one is played even while recording: that converts it.
    if (state_.oldVersion) state_.oldReplay = state_.replay;
    if (state_.oldVersion || Mode() == Modes::Record) state_.replay.clear();
}

void ActionReplay::Start(const form::FormBase& form) {
    // Step does nothing until this line has set the mode.
    state_.mode = state_.wanted;
    // Old frames wait until a form comes up whose type name has neither "Boot" nor "Title" in it.
    if (!state_.oldReplay || form.GetTypeName().Contains(u"Boot") || form.GetTypeName().Contains(u"Title"))
        return;
    // The exchange leaves oldReplay empty. Step takes this as the sign that the old frames have
    // begun and may come to an end.
    state_.replay = *std::exchange(state_.oldReplay, std::nullopt);
}

std::string ActionReplay::KeepRecording() {
    // The exchange makes a second call return at once with an empty text, as it does when nothing
    // was being recorded.
    if (std::exchange(state_.wanted, Modes::None) != Modes::Record) return "";
    state_.mode = Modes::None;
    const std::string file = ReplayFile("default");
    Files::Write(file, Save().Span());
    // The wish to record holds for one run; without this the next Create would record again.
    Preferences::Main().Delete(kRecordKey);
    Preferences::Main().Save();
    return file.substr(0, file.rfind('/'));
}

void ActionReplay::Finish() {
    // Comes before Restore, because the recording takes in the saves as they lie in the folder
    // now.
    if (const std::string folder = KeepRecording(); !folder.empty())
        util::Log::DebugLog(u"リプレイが記録されました。 " + String::FromUtf8(folder));
    Restore();
    state_ = {};
}

// ---- A frame

std::optional<Record> ActionReplay::Step(bool& capture) {
    // No frame is taken or added while a screen capture runs, so the replay doesn't move ahead of
    // the program.
    if (state_.mode == Modes::None || form::ScreenCapture::IsCapturing()) return std::nullopt;
    const form::FormManagerBase* forms = form::FormManagerBase::GetInstance();
    // Push has to come before Pop: when an old replay is converted, it copies the frame that Pop
    // then removes. During a pause nothing is recorded.
    if (state_.mode == Modes::Record && !(forms && forms->IsPause())) Push(capture);

    const std::optional<Record> record = Pop();
    // The parameter works both ways: it is recorded above, and in a replay the recorded value
    // takes its place.
    if (record && state_.captureEnable) capture = record->capture_;
    // Running out of frames ends a replay. An old one must have been taken up by Start first,
    // since its queue is empty until then. A plain recording has no frames to play and goes on.
    const bool over = !record && (state_.oldVersion ? !state_.oldReplay : state_.mode == Modes::Play);
    if (IApplication* application = IApplication::GetCurrentApp(); over && application)
        application->Terminate();
    return record;
}

void ActionReplay::Push(bool capture) {
    // Converting an old replay records its frames instead of the live input. While they wait for
    // Start, and once they are used up, the queue is empty and live input is recorded.
    if (state_.oldVersion && !state_.replay.empty()) return state_.records.push_back(state_.replay.front());
    const host::Input& input = host::Input::Current();
    state_.records.push_back({.scrollDelta_ = {input.Scroll().x, input.Scroll().y},
                              .position_ = {input.MouseAt().x, input.MouseAt().y, 0},
                              .button_ = {input.Mouse(0), input.Mouse(1)},
                              .buttonDown_ = {input.MouseDown(0), input.MouseDown(1)},
                              .buttonUp_ = {input.MouseUp(0), input.MouseUp(1)},
                              .wheel_ = input.Axis("Mouse ScrollWheel"),
                              .capture_ = capture});
}

std::optional<Record> ActionReplay::Pop() {
    if (state_.replay.empty()) return std::nullopt;
    const Record record = state_.replay.front();
    state_.replay.pop_front();
    return record;
}

// ---- The file

Bytes ActionReplay::Save() {
    ByteArrayOutputStream os;
    // The version, the number of frames, the frames, the saves: Load reads them in this order.
    StreamUtil::WriteInt(os, kVersion);
    StreamUtil::WriteInt(os, static_cast<int32_t>(state_.records.size()));
    for (const Record& record : state_.records)
        WriteRecord(os, record);
    WriteSaves(os);
    return os.ToByteArray();
}

void ActionReplay::Load(const Bytes& data) {
    ByteArrayInputStream stream(data);
    const int32_t first = StreamUtil::ReadInt(stream);
    // A first number of 600 is an old file with 600 frames; 1 is a version, and the number of
    // frames follows it.
    const bool old = first >= kFewestOldFrames;
    std::deque<Record> replay;
    // A negative version is read as 0, so that -1 isn't mistaken for the old format.
    for (int32_t left = old ? first : StreamUtil::ReadInt(stream); left > 0; left--)
        replay.push_back(ReadRecord(stream, old ? kOldFormat : std::max(first, 0)));

    if (!old) {
        // Read to the end before a file is touched, so broken data throw while the saves are still
        // in place. Old files carry none, and the present saves stay.
        const Saves saves = ReadSaves(stream);
        // A backup that exists is kept. It holds the saves from before the first replay, while the
        // folder may already hold those of a replay.
        if (!Files::Exists(BackupFile())) {
            ByteArrayOutputStream backup;
            WriteSaves(backup);
            Files::Write(BackupFile(), backup.View());
        }
        ReplaceSaves(saves);
    }
    state_.replay = std::move(replay);
    state_.oldVersion = old;
}

void ActionReplay::Restore() {
    // Without a backup no saves were replaced, and there is nothing to do.
    const std::optional<host::Bytes> backup = Files::Read(BackupFile());
    if (!backup) return;
    ByteArrayInputStream stream{std::span<const uint8_t>(*backup)};
    ReplaceSaves(ReadSaves(stream));
    // Deleted last: if the program stops before this, the backup is still there and the next
    // Create restores it again.
    Files::Delete(BackupFile());
}

}  // namespace tarnwick::velto::teskel::ui
