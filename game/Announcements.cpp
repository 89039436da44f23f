/*
 * Keeps one pointer to the screens, without owning them, and a do-nothing instance for null.
 */
#include "game/Announcements.h"

namespace tarnwick {

namespace {

Announcements* installed = nullptr;

}  // namespace

Announcements& Screens() {
    static Announcements none;
    return installed ? *installed : none;
}

void SetScreens(Announcements* screens) {
    installed = screens;
}

}  // namespace tarnwick
