// Which languages the game offers, in which order, and whether the player may switch between them. It is read
// from "config.inf" among the language packs; what that leaves open follows from the edition of the game.
//
//     [language settings en]      only for the English edition; "ja", or "mu" for that of many languages
//     code = fr
//     priority = 1
//     flag = switch | create
#pragma once

#include <vector>

#include "base/Array.h"

namespace tarnwick::velto::teskel::util {

class LanguageConfig {
public:
    enum Flag : int32_t {
        Switch = 1,   // the player may change to it and away from it
        Create = 2,   // packs may be made
        Disable = 4,  // it is not offered
        Empty = 255,  // not set
    };

    struct Settings {
        Settings(const String& code, int32_t priority, int32_t flag)
            : code_(code.Trim().ToLower()), priority_(priority), flag_(flag) {}
        bool Check(Flag flag) const { return (flag_ & flag) != 0; }

        String code_;
        int32_t priority_;  // higher first; -1 when not set
        int32_t flag_;
    };

    void Load(const Bytes& src);  // after an error, what was read up to it holds
    Settings GetLanguageSettings(const String& code) const;

    // An empty value is -1, or Empty.
    static bool TryReadInt(const String& value, int32_t& v);
    static bool TryReadFlag(const String& value, int32_t& v);

    int32_t version_ = 0;
    int32_t flag_ = Empty;  // of languages that have none of their own
    std::vector<Settings> settings_;

    bool enable_ = false;      // the game comes with an archive of language packs
    bool switchable_ = false;  // any language that is offered has that flag
    bool creatable_ = false;

private:
    enum class Section { Skipped, Config, Global, Language };

    bool ReadSetting(Section section, const String& line);
    bool ReadLanguageSetting(const String& key, const String& value);
    Settings EditionDefaults(const String& lang) const;
};

}  // namespace tarnwick::velto::teskel::util
