// The canvas's share of the soft keys: their four captions, and which captions mean "back" and "menu", so
// that Escape and M can press the key that shows one. A null caption has no key, an empty one a disabled key.
#pragma once

#include <array>
#include <vector>

#include "base/String.h"

namespace tarnwick::velto::teskel::ui {

class SoftLabels {
public:
    SoftLabels();

    // Shown with the next UpdateSoftLabel, so that a step that changes them twice doesn't flicker.
    void SetSoftLabel(const String& left, const String& right, const String& third, const String& fourth) {
        softLabel_ = {left, right, third, fourth};
    }
    void SetSoftLabel(int32_t position, const String& label);  // shown at once
    void UpdateSoftLabel() { showSoftLabel_ = softLabel_; }

    const String& GetSoftLabelL() const { return showSoftLabel_[0]; }
    const String& GetSoftLabelR() const { return showSoftLabel_[1]; }
    const String& GetSoftLabel(int32_t position) const;

    // Case doesn't count.
    void RegistBackSoftLabel(const String& label) { Regist(backSoftLabels_, label); }
    void RegistMenuSoftLabel(const String& label) { Regist(menuSoftLabels_, label); }
    void UnregistBackSoftLabel(const String& label) { Unregist(backSoftLabels_, label); }
    void UnregistMenuSoftLabel(const String& label) { Unregist(menuSoftLabels_, label); }

    // KEY_SOFT1 or KEY_SOFT2, whichever shows such a caption; else -1.
    int32_t GetShowBackSoftKey() const { return FindKey(backSoftLabels_, 2); }
    int32_t GetShowMenuSoftKey() const { return FindKey(menuSoftLabels_, 2); }

protected:
    // Which of all four keys Escape presses, and which M does; -1 without such a caption.
    int32_t FindBackKey() const { return FindKey(backSoftLabels_, kKeys); }
    int32_t FindMenuKey() const { return FindKey(menuSoftLabels_, kKeys); }

private:
    static constexpr int32_t kKeys = 4;

    static void Regist(std::vector<String>& labels, const String& label);
    static void Unregist(std::vector<String>& labels, const String& label);
    int32_t FindKey(const std::vector<String>& labels, int32_t keys) const;

    std::array<String, kKeys> softLabel_{u"", u"", nullptr, nullptr};
    std::array<String, kKeys> showSoftLabel_ = softLabel_;
    std::vector<String> backSoftLabels_, menuSoftLabels_;
};

}  // namespace tarnwick::velto::teskel::ui
