// For tests that need only the code and the folders of a language pack. Language::InitStaticFields takes it
// away.
#pragma once

#include "base/teskel/util/text/language/LanguagePack.h"

namespace tarnwick::velto::teskel::util {

inline void SpeakEmptyPack(const String& code, std::vector<String> moreFolders = {}) {
    const auto pack = std::make_shared<language::LanguagePack>();
    pack->Code = code;
    moreFolders.insert(moreFolders.begin(), code);
    pack->Folders = Array<String>::Of(std::span<const String>(moreFolders));
    language::State::Change([&](language::State& state) { state.Pack = pack; });
}

}  // namespace tarnwick::velto::teskel::util
