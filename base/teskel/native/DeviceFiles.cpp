/*
 * Reads, copies and writes files by path, and stores pictures under names that can carry the time.
 * SaveToSd hands a picture to the device, or in the editor build writes it below the data folder,
 * where SaveToTmpCaptureDirectory has a folder of its own. Both take their names from Dated.
 * CopyDirectory replaces a whole folder, and Holds guards it against paths that overlap.
 */
#include "base/teskel/native/DeviceFiles.h"

#include <filesystem>

#include "base/common/cfg/Config.h"
#include "base/java/util/JCalendar.h"
#include "base/teskel/native/Ask.h"
#include "base/teskel/util/diagnostics/Log.h"
#include "base/teskel/util/text/Language.h"

namespace tarnwick::velto::teskel::native {

using common::cfg::Config;
using host::Files;
using teskel::util::Language;

namespace {

constexpr char kCaptureFolder[] = "/tmp/capture";

// The time is read once, so each place in the name shows the same moment. "png" becomes the stamp
// with ".png" behind it, and in "shot_{date}.png" the stamp replaces the braces.
String Dated(const String& file) {
    const String stamp = java::util::JCalendar().GetString(u"[YYYY][MM][DD]-[HH][mm][ss]");
    return (file.Contains(u".") ? file : stamp + u"." + file).Replace(u"{date}", stamp);
}

void WriteIntoDataFolder(const std::string& folder, const String& name, const Bytes& data) {
    const std::string path = Files::DataFolder() + folder + "/" + name.ToUtf8();
    Files::Write(path, data.Span());
    teskel::util::Log::Info(String::FromUtf8(path));
}

// A folder also holds itself, so CopyDirectory refuses to copy one onto itself. Resolving the
// paths first sees through ".." and links, and works for a folder that doesn't exist yet.
bool Holds(const std::string& folder, const std::string& other) {
    const auto whole = [](const std::string& path) {
        return (std::filesystem::weakly_canonical(path) / "").string();
    };
    // The closing separator makes the prefix end at a whole name; without it "/a/b" would seem to
    // hold "/a/bc".
    return whole(other).starts_with(whole(folder));
}

// Makes each folder before those inside it, and so carries over the ones without files, which
// copying file by file would miss.
void CreateFolders(const std::string& like, const std::string& at) {
    Files::CreateFolder(at);
    for (const std::string& name : Files::ListFolders(like))
        CreateFolders(like + "/" + name, at + "/" + name);
}

}  // namespace

bool DeviceFiles::FileExists(const String& path) {
    return Files::Exists(path.ToUtf8());
}

Bytes DeviceFiles::ReadFile(const String& path) {
    const auto data = Files::Read(path.ToUtf8());
    return data ? Bytes::Of(*data) : nullptr;
}

bool DeviceFiles::ExistsSaveDirectory(const String& name) {
    return Files::FolderExists(Files::DataFolder() + "/" + name.ToUtf8());
}

void DeviceFiles::CopyDirectory(const String& source, const String& destination) {
    const std::string from = source.ToUtf8(), to = destination.ToUtf8();
    if (!Files::FolderExists(from)) return;
    // Emptying the destination would take the source with it, or the copy would never end.
    if (Holds(to, from) || Holds(from, to)) throw ArgumentException(u"one folder lies in the other");
    Files::DeleteTree(to);
    CreateFolders(from, to);
    // A file that can't be read is left out, and the copy goes on.
    for (const std::string& name : Files::ListTree(from))
        if (const auto data = Files::Read(from + "/" + name)) Files::Write(to + "/" + name, *data);
}

bool DeviceFiles::SaveToSd(const String& file, const Bytes& data, String* savedName) {
    const String name = Dated(file);
    // Stays false in the editor build even though the file is written, so savedName is null there.
    bool saved = false;
    if (Config::TESKEL_EDITOR) {
        const std::string language = Language::Japanese() ? "" : "/" + Language::GetLanguageCode().ToUtf8();
        WriteIntoDataFolder("/sd" + language, name, data);
    } else {
        saved = Ask(&host::Device::SavePicture, name.ToUtf8(), data.Span());
    }
    if (savedName) *savedName = saved ? name : nullptr;
    return saved;
}

bool DeviceFiles::SaveToTmpCaptureDirectory(const String& file, const Bytes& data, String* savedName) {
    if (Config::TESKEL_EDITOR) WriteIntoDataFolder(kCaptureFolder, Dated(file), data);
    if (savedName) *savedName = nullptr;
    return false;
}

void DeviceFiles::DeleteTmpCaptureDirectory() {
    // Other builds never write this folder, so there is nothing for them to delete.
    if (Config::TESKEL_EDITOR) Files::DeleteTree(Files::DataFolder() + kCaptureFolder);
}

}  // namespace tarnwick::velto::teskel::native
