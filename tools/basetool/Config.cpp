/*
 * Prints first the settings of the program, then the fields of three interfaces under the name of
 * the file that may set them.
 */
#include "base/common/cfg/Config.h"

#include <cmath>

#include "base/Value.h"
#include "framework/mono/VeltoEngineInterface.h"
#include "framework/mono/VeltoGameInterface.h"
#include "framework/mono/VeltoServiceInterface.h"
#include "tools/basetool/Commands.h"

namespace tarnwick::basetool {
namespace {

// Such as "bgmVolume = 3    Sound: BGMの音量を設定します。 (0 to 5)".
void Print(const velto::teskel::mono::VeltoFrameworkFieldAccessor& setting) {
    constexpr int32_t kWidth = 32;
    // The names are bound by position, so they must follow the order and number of the attribute's
    // members.
    const auto& [folder, summary, fixed, onCreate, minimum, maximum] = setting.Attribute;
    String line = (setting.Name + u" = " + setting.Text()).PadRight(kWidth) + u" " + folder + u": " +
                  summary.Replace(u"\n", u" ");
    // A minimum that is not a number means that the setting has no range.
    if (!std::isnan(minimum))
        line = line + u" (" + String::Of(minimum) + u" to " + String::Of(maximum) + u")";
    PrintLine(fixed ? line + u" (fixed while the game runs)" : line);
}

// What the file of this name among the content may set.
void Print(velto::teskel::mono::InterfaceBase&& group) {
    PrintLine(u"\nSerializedObjects/" + group.Name());
    // Comes before the fields are read, so that the values shown include what the content sets.
    group.LoadSerializedObjects();
    for (const auto& setting : group.GetFieldAccessor())
        Print(setting);
}

}  // namespace

void PrintConfig(const Arguments&) {
    for (const auto& [name, value] : velto::common::cfg::Config::All()) {
        // Hides the value of a key but still shows when there is none, so one can tell whether it
        // is set.
        const bool secret = name.EndsWith(u"_KEY") && !value.IsNone();
        PrintLine(name + u" = " + (secret ? String(u"(secret)") : value.ToString()));
    }

    using namespace velto::framework::mono;
    Print(VeltoEngineInterface());
    Print(VeltoServiceInterface());
    Print(VeltoGameInterface());
}

}  // namespace tarnwick::basetool
