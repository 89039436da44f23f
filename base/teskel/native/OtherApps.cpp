/*
 * Asks the device what started the game, and starts or answers other programs on its behalf. The
 * intent getters share one helper, which fetches the received intent anew on each call, so nothing
 * is cached here and two getters may see different states if the intent is forgotten in between.
 * The calls in the other direction turn the engine's strings into UTF-8 and replace missing parts
 * before or after they reach the device.
 */
#include "base/teskel/native/OtherApps.h"

#include "base/teskel/native/Ask.h"
#include "base/teskel/native/util/AsyncThread.h"
#include "base/teskel/native/util/StringUtil.h"
#include "base/teskel/ui/input/Canvas.h"

namespace tarnwick::velto::teskel::native {

using host::Device;
using host::Intent;
using host::ReceivedIntent;

namespace {

// The member pointer picks which text of the intent is read, so the getters differ only in that
// argument. Without an intent the result is null, and this is what HasIntent relies on.
String PartOfIntent(std::string ReceivedIntent::*part) {
    const auto intent = Ask(&Device::StartedBy);
    return intent ? String::FromUtf8(*intent.*part) : nullptr;
}

}  // namespace

String OtherApps::GetLaunchArguments() {
    return String::FromUtf8(Ask(&Device::LaunchArguments));
}

bool OtherApps::HasIntent() {
    return !GetIntentAction().IsNull();
}

String OtherApps::GetIntentAction() {
    return PartOfIntent(&ReceivedIntent::action);
}

String OtherApps::GetIntentPackage() {
    return PartOfIntent(&ReceivedIntent::package);
}

String OtherApps::GetIntentScheme() {
    return PartOfIntent(&ReceivedIntent::scheme);
}

std::optional<ui::Bundle> OtherApps::GetIntentExtras() {
    const String extras = PartOfIntent(&ReceivedIntent::extras);
    if (extras.IsNull()) return std::nullopt;
    return ui::Bundle(extras);
}

void OtherApps::setEmptyIntent() {
    Ask(&Device::ForgetIntent);
}

void OtherApps::SetResult(int32_t resultCode, const std::vector<std::pair<String, String>>& extras) {
    String text;
    for (const auto& [name, value] : extras) {
        // A null text means that no pair was written yet, so the comma goes only between pairs.
        // The pairs a, 1 and b, 2 give: a = "1"  , b = "2" with a space at the end. Without pairs
        // the text stays null.
        if (!text.IsNull()) text = text + u" , ";
        text = text + name + u" = \"" + value.Replace(u"\"", u"\\\"") + u"\" ";
    }
    Ask(&Device::SetResult, resultCode, text.ToUtf8());
}

bool OtherApps::IsInstalledApplication(const String& package) {
    return Ask(&Device::IsInstalled, package.ToUtf8());
}

String OtherApps::InstalledApplicationList() {
    return OrNull(Ask(&Device::InstalledApplications));
}

bool OtherApps::LaunchApplication(const String& package, const String& arguments, bool openStore) {
    // The store is tried only after the launch has failed, and the result is false even then,
    // because the program itself was not started.
    if (Ask(&Device::Launch, package.ToUtf8(), arguments.ToUtf8())) return true;
    // Only a phone could install the app.
    if (openStore && host::OnDevice()) ui::Canvas::OpenBrowser(u"market://details?id=" + package);
    return false;
}

Array<String> OtherApps::LaunchBonusFlow(const String& data, int32_t requestCode) {
    constexpr int32_t kReward = 2;
    const auto plugin = Ask(&Device::OpenClass, "velto.android.plugin.Utility");
    const Array<String> answer = util::StringUtil::GetStrArray(
        util::AsyncThread::CallStatic(plugin, "launchBonusFlowAsync", {data.ToUtf8(), requestCode}));
    // The reward has index 2, so an answer needs at least three entries. A shorter or null one is
    // replaced by code -2, an empty message and no reward, so callers can read all three without
    // checking the length.
    if (answer.IsNull() || answer.Length() <= kReward) return Array<String>::Of({u"-2", u"", nullptr});
    // An empty reward becomes null, which leaves callers a single value to test for.
    if (answer[kReward].IsNullOrEmpty()) answer[kReward] = nullptr;
    return answer;
}

void OtherApps::ShowShareChooser(const String& text, const String& url, const String& imagePath) {
    // Text and address share one extra, parted by a tab; without an address the text goes alone.
    const String message = url.IsNullOrEmpty() ? text : text + u"\t" + url;
    Ask([&](Device& device) {
        Intent intent{.action = "android.intent.action.SEND", .type = "text/plain", .playerChooses = true};
        if (!message.IsNullOrEmpty())
            intent.extras.emplace_back("android.intent.extra.TEXT", message.ToUtf8());
        // A picture changes the type of the whole intent, while a message added above still
        // travels with it. The picture's path is turned into a content address, because Android
        // apps can't normally open each other's private files by path.
        if (!imagePath.IsNullOrEmpty()) {
            intent.type = "image/png";
            intent.flags = Intent::kMayReadExtras;
            intent.extras.emplace_back(
                "android.intent.extra.STREAM",
                device.ContentAddress(device.PackageName() + ".fileprovider", imagePath.ToUtf8()));
        }
        device.Start(intent);
    });
}

}  // namespace tarnwick::velto::teskel::native
