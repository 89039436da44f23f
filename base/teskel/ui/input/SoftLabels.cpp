/*
 * Keeps the captions of the soft keys in two sets, one being prepared and one shown, and finds the
 * key whose shown caption means "back" or "menu". The constructor registers the usual words in
 * Japanese and English; later calls can add or remove some.
 */
#include "base/teskel/ui/input/SoftLabels.h"

#include <algorithm>

#include "base/Exception.h"
#include "base/teskel/ui/input/KeyCodes.h"

namespace tarnwick::velto::teskel::ui {

SoftLabels::SoftLabels() {
    for (const String& label : std::initializer_list<String>{u"戻る", u"Back", u"中止", u"Cancel", u"ｷｬﾝｾﾙ"})
        RegistBackSoftLabel(label);
    for (const String& label : std::initializer_list<String>{u"メニュー", u"ﾒﾆｭｰ", u"Menu"})
        RegistMenuSoftLabel(label);
}

void SoftLabels::SetSoftLabel(int32_t position, const String& label) {
    if (position < 0 || position >= kKeys) ThrowIndexOutOfRange(position, kKeys);
    softLabel_[static_cast<size_t>(position)] = label;
    // Copies all four captions, so others that were still waiting to be shown appear now too.
    UpdateSoftLabel();
}

const String& SoftLabels::GetSoftLabel(int32_t position) const {
    if (position < 0 || position >= kKeys) ThrowIndexOutOfRange(position, kKeys);
    return showSoftLabel_[static_cast<size_t>(position)];
}

void SoftLabels::Regist(std::vector<String>& labels, const String& label) {
    // Stored in lower case, since FindKey lowers the shown caption before it compares.
    const String lower = label.ToLower();
    if (std::find(labels.begin(), labels.end(), lower) == labels.end()) labels.push_back(lower);
}

void SoftLabels::Unregist(std::vector<String>& labels, const String& label) {
    std::erase(labels, label.ToLower());
}

// The label that was registered first counts first.
int32_t SoftLabels::FindKey(const std::vector<String>& labels, int32_t keys) const {
    for (const String& label : labels) {
        for (int32_t position = 0; position < keys; position++) {
            const String& shown = GetSoftLabel(position);
            // Position 2 gives KEY_SOFT1 << 2. A null caption is passed over.
            if (!shown.IsNull() && shown.ToLower() == label) return KeyCodes::KEY_SOFT1 << position;
        }
    }
    return -1;
}

}  // namespace tarnwick::velto::teskel::ui
