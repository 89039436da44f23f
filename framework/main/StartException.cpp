/*
 * Runs steps of the start and turns their failures into a StartException that tells the player
 * what to do. Reading and Storing only choose the words; Explaining runs the step and adds the
 * cause. DemandWhole throws inside such a step, so its complaint becomes the cause.
 */
#include "framework/main/StartException.h"

#include "base/teskel/ui/resource/ResourceManager.h"
#include "base/teskel/util/text/Language.h"
#include "host/ExitStatus.h"
#include "host/files/Files.h"

namespace tarnwick::velto::framework::main {
namespace {

// The translations may be what is missing, so these texts bring their English with them.
String Say(const String& japanese, const String& english) {
    return teskel::util::Language::Japanese() ? japanese : english;
}

void Explaining(const String& explanation, const std::function<void()>& step) {
    try {
        step();
    } catch (const StartException&) {
        // A nested step has already explained itself, so its more exact words are kept.
        throw;
    } catch (const std::exception& error) {
        const String text = explanation + u" (" + String::FromUtf8(error.what()) + u")";
        // The first text has the break turned into a blank; the second keeps it.
        throw StartException(text.Replace(u"<br><br>", u" "), text);
    }
}

}  // namespace

void StartException::Reading(const String& file, const std::function<void()>& step) {
    Explaining(Say(u"ゲームのファイルが見つからないか、壊れています。インストールし直してください。",
                   u"A file of the game is missing or damaged. Please install the game again.") +
                   u"<br><br>" + file,
               step);
}

void StartException::Storing(const std::function<void()>& step) {
    Explaining(Say(u"セーブデータのフォルダーか、その中のファイルを読み書きできません。"
                   u"権限と空き容量を確認してください。",
                   u"The folder for saved games, or a file in it, can't be read or written. "
                   u"Please check permissions and free space.") +
                   u"<br><br>" + String::FromUtf8(host::Files::DataFolder()),
               step);
}

void StartException::RefuseSecondGame() {
    // Set before the throw, so the status is in place however the exception is handled further up.
    host::ExitStatus::Set(kSecondGame);
    const String text = Say(u"ゲームはすでに起動しています。", u"The game is already running.");
    const String folder = String::FromUtf8(host::Files::DataFolder());
    throw StartException(text + u" (" + folder + u")", text + u"<br><br>" + folder);
}

void StartException::DemandWhole(const teskel::ui::ResourceManager& folder) {
    if (folder.GetProgTotal() == 0) throw IOException(u"nothing is in it");
    // Only the first unreadable file is named, though there may be more.
    if (!folder.GetFailedFiles().empty()) throw IOException(folder.GetFailedFiles()[0] + u" can't be read");
}

}  // namespace tarnwick::velto::framework::main
