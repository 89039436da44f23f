// What the screen shows wrongly without any error: a Japanese text to a reader of another language, a
// placeholder, a frame that a sprite set doesn't have. The drawing tells of them while somebody watches: a
// program that plays the game, or a test. UI thread only.
#pragma once

#include <set>
#include <string>

#include "base/String.h"

namespace tarnwick::velto::teskel::ui {
class Image;
}

namespace tarnwick::velto::teskel::util {

class Blemishes {
public:
    Blemishes();  // watches while it lives; only what is loaded from then on has a name
    ~Blemishes();
    Blemishes(const Blemishes&) = delete;
    Blemishes& operator=(const Blemishes&) = delete;

    static Blemishes* Watcher() { return watcher_; }  // null while nobody watches

    void SeeText(const String& text);
    void SeePicture(const ui::Image& image);
    void MissFrame(const String& set, int32_t frame);

    std::set<std::string> untranslated, missing;

private:
    static inline Blemishes* watcher_ = nullptr;
};

}  // namespace tarnwick::velto::teskel::util
