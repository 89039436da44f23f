// The maker's companion app: what it is called, where it is found, and where a player reads about it.
#pragma once

#include "base/String.h"

namespace tarnwick::velto::teskel::system {

class VeltoClub {
public:
    static constexpr char16_t APP_NAME[] = u"ヴェルトクラブ";

    static String PACKAGE_NAME();
    static String CLASS_NAME() { return PACKAGE_NAME() + u".Main"; }
    static String ZUVE_CLASS_NAME() { return PACKAGE_NAME() + u".ZuveMain"; }  // leads on to the social app
    static String SITE_URL();                                                  // in the player's language

    static bool FinishActivity();  // whether it was closed
};

}  // namespace tarnwick::velto::teskel::system
