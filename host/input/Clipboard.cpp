/*
 * Keeps a pointer to an installed clipboard, which it doesn't own, beside a fallback for the
 * program.
 */
#include "host/input/Clipboard.h"

namespace tarnwick::host {
namespace {

Clipboard* installed = nullptr;

}  // namespace

Clipboard& Clipboard::Current() {
    static Clipboard own;
    return installed ? *installed : own;
}

void Clipboard::Install(Clipboard* clipboard) {
    installed = clipboard;
}

}  // namespace tarnwick::host
