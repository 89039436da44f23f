// The captions of the four soft keys. Forms and menus name a caption by its number, and ask it whether the
// key that shows it was pressed, whichever key that is:
//
//     if (VfSoftLabel::MODORU) Pop();
//
// Captions are Japanese and translated when the pad draws them. UI thread only.
#pragma once

#include "base/String.h"

namespace tarnwick::velto::framework::ui {

struct SoftButton {
    int32_t Id = -1;
    String Name;  // null: no key at all; empty: a key that does nothing

    bool IsPush() const;  // in this frame
    bool IsShow() const;
    void Push() const;
    explicit operator bool() const { return IsPush(); }
    explicit operator int32_t() const { return Id; }
    String ToString() const { return Name; }

    friend bool operator==(const SoftButton& a, const SoftButton& b) { return a.Id == b.Id; }
    friend bool operator==(const SoftButton& button, int32_t id) { return button.Id == id; }
};

class VfSoftLabel {
public:
#define SOFT_LABEL(NAME, id, caption) static const SoftButton NAME;
#include "framework/ui/SoftLabels.def"

    // The entry with this caption; a new caption gets the next number. A game adds its own at start-up.
    static const SoftButton& Regist(const String& label);
    static const SoftButton& Get(int32_t labelId);  // an unknown number is an error, here and below

    static void SetSoftLabel(int32_t type, int32_t labelId);  // of one of the four keys
    static void SetSoftLabel(int32_t sk1, int32_t sk2, int32_t sk3, int32_t sk4);
    static String Left();  // as they are shown
    static String Right();

    // While the caption is shown, a press of `key` counts too.
    static bool IsPushSoftLabel(int32_t labelId, int32_t key = 0);
    static bool IsShowSoftLabel(int32_t labelId, int32_t key = 0);
    static void PushSoftLabel(int32_t labelId);  // clicks every key that shows it

    static int32_t LabelColor() {
        return labelColor_;
    }
    static void SetLabelColor(int32_t argb) {
        labelColor_ = argb;
    }

private:
    static inline int32_t labelColor_ = 0;
};

}  // namespace tarnwick::velto::framework::ui
