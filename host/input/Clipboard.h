#pragma once

#include <string>

namespace tarnwick::host {

// What was copied last, here or in another program. The window puts the system's in this place; without one
// it reaches no further than the program. UI thread only.
class Clipboard {
public:
    static Clipboard& Current();
    static void Install(Clipboard* clipboard);  // null brings the program's own back

    virtual ~Clipboard() = default;
    virtual std::u16string Read() { return text_; }
    virtual void Write(const std::u16string& text) { text_ = text; }

private:
    std::u16string text_;
};

}  // namespace tarnwick::host
