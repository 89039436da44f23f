#include "base/teskel/util/diagnostics/Blemishes.h"

#include <algorithm>

#include "base/teskel/ui/image/Image.h"
#include "base/teskel/util/text/Language.h"

namespace tarnwick::velto::teskel::util {
namespace {

// Kana of both widths, and kanji. Signs such as the middle dot are at home in English too.
bool IsJapanese(char16_t letter) {
    return (letter >= u'ぁ' && letter <= u'ヺ') || (letter >= u'一' && letter <= u'龯') ||
           (letter >= u'ｦ' && letter <= u'ﾝ');
}

}  // namespace

Blemishes::Blemishes() {
    watcher_ = this;
}

Blemishes::~Blemishes() {
    watcher_ = nullptr;
}

void Blemishes::SeeText(const String& text) {
    if (std::ranges::any_of(text.View(), IsJapanese) && !Language::Japanese())
        untranslated.insert(text.ToUtf8());
}

// The compiler of the content gives this name to pictures that it has made up.
void Blemishes::SeePicture(const ui::Image& image) {
    if (image.GetName().StartsWith(u"placeholder")) missing.insert(image.GetFullName().ToUtf8());
}

void Blemishes::MissFrame(const String& set, int32_t frame) {
    missing.insert(set.ToUtf8() + " frame " + std::to_string(frame));
}

}  // namespace tarnwick::velto::teskel::util
