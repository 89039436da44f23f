// The player's language and time zone, as the system tells them.
#include <gtest/gtest.h>

#include <cstdlib>
#include <map>
#include <optional>

#include "host/device/Device.h"

namespace tarnwick::host {
namespace {

// For its lifetime only these of the variables are set.
class Variables {
public:
    // Variables the case does not name are unset, not left alone, so the settings of the machine
    // that runs the tests cannot change a result.
    explicit Variables(const std::map<std::string, std::string>& values) {
        for (const char* name :
             {"TARNWICK_LANGUAGE", "LANGUAGE", "LC_ALL", "LC_MESSAGES", "LANG", "TARNWICK_ZONE", "TZ"}) {
            const char* old = std::getenv(name);
            // The old value is copied before the change, since setenv and unsetenv may make the
            // pointer from getenv invalid.
            before_[name] = old ? std::optional<std::string>(old) : std::nullopt;
            values.contains(name) ? ::setenv(name, values.at(name).c_str(), 1) : ::unsetenv(name);
        }
    }
    ~Variables() {
        for (const auto& [name, value] : before_) {
            value ? ::setenv(name.c_str(), value->c_str(), 1) : ::unsetenv(name.c_str());
        }
    }

private:
    // No value means that the variable was not set, which is not the same as set to an empty text;
    // the destructor unsets such a one again.
    std::map<std::string, std::optional<std::string>> before_;
};

TEST(PlaceTest, TheLanguageIsTheSystems) {
    // Each case adds a variable that must win over the one before: LC_ALL over LANG, LANGUAGE over
    // LC_ALL, TARNWICK_LANGUAGE over LANGUAGE. What follows a dot or an @ is cut off, and of
    // "fr:en" the first entry counts, which names no country, so nothing follows the space.
    const std::pair<std::map<std::string, std::string>, std::string> cases[] = {
        {{}, "en US"},
        {{{"LANG", "C.UTF-8"}}, "en US"},
        {{{"LANG", "ja_JP.UTF-8"}}, "ja JP"},
        {{{"LANG", "ja_JP"}, {"LC_ALL", "de_AT@euro"}}, "de AT"},
        {{{"LC_ALL", "de_AT"}, {"LANGUAGE", "fr:en"}}, "fr "},
        {{{"LANGUAGE", "fr"}, {"TARNWICK_LANGUAGE", "en-GB"}}, "en GB"},
    };
    for (const auto& [values, expected] : cases) {
        const Variables variables(values);
        EXPECT_EQ(Device::Current().Language() + " " + Device::Current().Country(), expected);
    }
}

TEST(PlaceTest, TheZoneIsTheSystems) {
    // A leading colon and the path of the zone folder must both be taken off, so that the three
    // spellings give one name.
    for (const char* zone : {"Europe/Oslo", ":Europe/Oslo", ":/usr/share/zoneinfo/Europe/Oslo"}) {
        const Variables variables({std::pair("TZ", zone)});
        EXPECT_EQ(Device::Current().TimeZone(), "Europe/Oslo");
    }
}

}  // namespace
}  // namespace tarnwick::host
