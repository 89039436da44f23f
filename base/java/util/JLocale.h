#pragma once

#include "base/String.h"

namespace tarnwick::java::util {

// A language, and the country whose form of it is meant when that matters.
struct JLocale {
    String language_ = u"";
    String country_ = u"";

    const String& GetLanguage() const { return language_; }
    const String& GetCountry() const { return country_; }
    String ToString() const;  // "zh-TW", "en"
    bool operator==(const JLocale&) const = default;

    // The device's own; it doesn't change while the program runs. Developers may set another one in the
    // preference "LANGUAGE_EMULATION".
    static JLocale GetDefault();

    static const JLocale ROOT, ENGLISH, US, UK, CANADA, CANADA_FRENCH, FRENCH, FRANCE, GERMAN, GERMANY,
        ITALIAN, ITALY, JAPANESE, JAPAN, KOREAN, KOREA, CHINESE, CHINA, PRC, SIMPLIFIED_CHINESE, TAIWAN,
        TRADITIONAL_CHINESE;
};

}  // namespace tarnwick::java::util
