/*
 * Mirrors the server's list and banners into the resource folder of the editor build. PathOf
 * decides for both functions whether there is a target; without one they return before any
 * comparison or download. An unchanged list and a banner that is already there are left alone,
 * while the stamp is written each time.
 */
#include "base/teskel/system/lineup/ui/DevelopmentCopy.h"

#include <algorithm>
#include <filesystem>

#include "base/common/cfg/Config.h"
#include "base/teskel/system/VeltoBase.h"
#include "base/teskel/util/diagnostics/Log.h"
#include "host/files/Files.h"

namespace tarnwick::velto::teskel::system::lineup::ui::development {

using host::Files;
using util::Log;

namespace {

// None when nothing is to be copied.
std::optional<std::string> PathOf(const String& name) {
    if (!common::cfg::Config::TESKEL_EDITOR) return std::nullopt;
    const std::filesystem::path data = Files::DataFolder();
    // The dots are resolved in the text, without asking the disk: /a/b/c/d leads to
    // /a/Resource/903res/lineup.
    const std::filesystem::path folder = (data / "../../../Resource/903res/lineup").lexically_normal();
    if (!Files::FolderExists(folder)) return std::nullopt;
    return folder / name.ToUtf8();
}

void Copy(const std::string& path, const Bytes& data) {
    Files::Write(path, data.Span());
    Log::Info(u"<color=#00FFFF>[COPY] " + String::FromUtf8(path) + u"</color>");
}

}  // namespace

void CopyList(const Bytes& list, const Bytes& stamp) {
    const auto path = PathOf(u"list.bin"), stampPath = PathOf(u"update.txt");
    if (!path || !stampPath) return;
    // A missing file reads as empty, so it differs from a list with content and gets written.
    if (!std::ranges::equal(Files::Read(*path).value_or(host::Bytes()), list)) Copy(*path, list);
    Files::Write(*stampPath, stamp.Span());
}

void CopyBanner(const String& name) {
    const auto path = PathOf(name);
    if (!path || Files::Exists(*path)) return;
    try {
        const VeltoBase::Parts answer = VeltoBase::GetInstance().ConnectLineupImage(name);
        // Returns before the last message, which is for an empty answer and for an error.
        if (!answer.empty()) return Copy(*path, answer.front());
    } catch (const std::exception& error) {
        Log::Info(error);
    }
    Log::Info(u"<color=#FF0000>ラインナップの画像【" + name +
              u"】が開発サーバーに上がっていません。</color>");
}

}  // namespace tarnwick::velto::teskel::system::lineup::ui::development
