/*
 * Chooses between Japanese and other languages, by the configuration first and by the device last.
 * Texts pass through TranslateText unchanged, so LT only applies the argument.
 */
#include "base/teskel/util/Language.h"

#include "base/common/cfg/Config.h"
#include "base/teskel/ui/IApplication.h"
#include "base/teskel/util/StringUtil.h"
#include "host/Device.h"

namespace tarnwick::velto::teskel::util {

using common::cfg::Config;

String Language::LT(const String& text, const String& arg) {
    return StringUtil::Replace(TranslateText(text), arg);
}

String Language::TranslateText(const String& text, bool /*tabCheck*/) {
    return text;
}

bool Language::Japanese() {
    // A negative LANGUAGE leaves the choice to the tests below; otherwise 0 means Japanese.
    if (Config::LANGUAGE >= 0) return Config::LANGUAGE == 0;
    if (!Config::TRANSLATE || !Config::LANG_EN_ENABLE) return true;
    return ui::IApplication::RunOnUiThread([] { return host::Device::Current().Language() == "ja"; });
}

bool Language::JapanesePackage() {
    return Japanese();
}

}  // namespace tarnwick::velto::teskel::util
