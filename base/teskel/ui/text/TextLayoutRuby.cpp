// Readings: small letters over Japanese words that tell how they are spoken. They come from tags, and from a
// dictionary that the game fills.
#include <algorithm>
#include <span>
#include <unordered_map>

#include "base/teskel/ui/app/UiThread.h"
#include "base/teskel/ui/text/TextLayout.h"
#include "base/teskel/util/diagnostics/Log.h"

namespace tarnwick::velto::teskel::ui {
namespace {

using util::Log;
using Letters = std::u16string_view;

// By the first letter of the word, in the order in which they were added.
std::unordered_map<char16_t, std::vector<TextLayout::Ruby>>& RubyTable() {
    static std::unordered_map<char16_t, std::vector<TextLayout::Ruby>> table;
    return table;
}

// A word may go on in the next block, but no further.
bool BeginsWith(Letters rest, Letters next, Letters word) {
    if (rest.size() >= word.size()) return rest.starts_with(word);
    return word.starts_with(rest) && next.starts_with(word.substr(rest.size()));
}

// Walks along the letters of a word, from block to block, and spreads readings over them.
class Reader {
public:
    Reader(std::span<TextBlock> blocks, size_t at, float leastPitch)
        : blocks_(blocks), at_(at), leastPitch_(leastPitch) {
        x_ = Left() + Font::Ruler(blocks_[0].font_).Width(blocks_[0].text_.View().substr(0, at));
    }

    // Over the next `count` letters, as far as they lie in one block.
    void Spread(Letters reading, size_t count) {
        constexpr float kCovered = 0.97f;  // of the letters, so that readings of neighbours don't touch
        if (at_ >= blocks_[0].text_.View().size() && !NextBlock()) return;
        TextBlock& block = blocks_[0];
        const float width = kCovered * Font::Ruler(block.font_).Width(block.text_.View().substr(at_, count));
        const auto letters = static_cast<float>(reading.size());
        const float pitch = std::max(width / letters, leastPitch_);
        float x = x_ + width * 0.5f - pitch * (letters - 1) * 0.5f;
        for (const char16_t letter : reading) {
            block.textRubies_.push_back({String::Of(letter), x});
            x += pitch;
        }
        x_ += width;
        at_ += count;
    }

private:
    float Left() const { return static_cast<float>(ToInt(blocks_[0].x_)); }

    bool NextBlock() {
        do {
            if (blocks_.size() == 1) return false;
            blocks_ = blocks_.subspan(1);
        } while (!blocks_[0].IsLetters());
        at_ = 0;
        x_ = Left();
        return true;
    }

    std::span<TextBlock> blocks_;  // from the one that it has come to
    size_t at_;
    const float leastPitch_;
    float x_;
};

// `room` is how many letters the block has left.
void Place(Reader reader, const TextLayout::Ruby& ruby, int32_t room) {
    const int32_t length = ruby.word_.Length();
    if (std::ssize(ruby.ruby_) == length) {
        for (const String& part : ruby.ruby_)
            reader.Spread(part.View(), 1);
        return;
    }
    if (ruby.ruby_.size() != 1) return;
    const Letters reading = ruby.ruby_[0].View();
    if (room >= length) return reader.Spread(reading, static_cast<size_t>(length));

    // A word that is cut takes its share of the reading along.
    const auto share = static_cast<float>(room * 100 / length) / 100;
    const auto here =
        static_cast<size_t>(std::max(ToInt(static_cast<float>(reading.size()) * share + 0.5f), 1));
    reader.Spread(reading.substr(0, here), static_cast<size_t>(room));
    if (here < reading.size()) reader.Spread(reading.substr(here), static_cast<size_t>(length - room));
}

}  // namespace

// ---- The dictionary

void TextLayout::AddRuby(const String& word, const String& reading) {
    const Ruby ruby{word.Trim(), reading.Trim().Split(u'/')};
    if (ruby.ruby_.size() > 1 && std::ssize(ruby.ruby_) != ruby.word_.Length())
        Log::Info(u"ルビの数が不一致:" + ruby.word_ + u"|" + reading.Trim());
    if (!ruby.word_.IsNullOrEmpty())
        UiThread::RunOnUiThread([&] { RubyTable()[ruby.word_[0]].push_back(ruby); });
}

void TextLayout::AddRuby(const String& source) {
    UiThread::RunOnUiThread([&] {
        for (const String& untrimmed : source.Split(u'\n')) {
            const String line = untrimmed.Trim();
            const std::vector<String> fields = line.Split(u'|');
            if (fields.size() >= 2) {
                AddRuby(fields[0], fields[1]);
            } else if (!line.IsNullOrEmpty()) {
                Log::Info(u"ルビの解析失敗:" + line);
            }
        }
    });
}

void TextLayout::ClearRuby() {
    UiThread::RunOnUiThread([] { RubyTable().clear(); });
}

// ---- Placing them

std::optional<TextLayout::Ruby> TextLayout::CheckRuby(int32_t textBlockIndex, int32_t charaIndex) {
    if (textBlockIndex < 0 || textBlockIndex >= std::ssize(textBlocks_))
        ThrowIndexOutOfRange(textBlockIndex, std::ssize(textBlocks_));
    const auto block = textBlocks_.begin() + textBlockIndex;
    if (const auto ofTag = macroRubiesTemp_.extract(block->start_ + charaIndex)) return ofTag.mapped();
    if (!rubyEnable_) return {};

    const auto words = RubyTable().find(block->text_[charaIndex]);
    if (words == RubyTable().end()) return {};
    const Letters rest = block->text_.View().substr(static_cast<size_t>(charaIndex));
    const Letters next = block + 1 == textBlocks_.end() ? Letters() : block[1].text_.View();
    for (const Ruby& ruby : words->second) {
        if (BeginsWith(rest, next, ruby.word_.View())) return ruby;
    }
    return {};
}

void TextLayout::_makeTextRubies(const Font& font) {
    if (!rubyEnable_ && macroRubiesTemp_.empty()) return;
    const auto leastPitch = static_cast<float>(font.GetHeight() * TextBlock::GetRubyFontScale() / 100);
    for (size_t i = 0; i < textBlocks_.size(); i++) {
        const int32_t length = textBlocks_[i].text_.Length();
        for (int32_t at = 0; at < length; at++) {
            const std::optional<Ruby> ruby = CheckRuby(static_cast<int32_t>(i), at);
            if (!ruby) continue;
            Place({std::span(textBlocks_).subspan(i), static_cast<size_t>(at), leastPitch}, *ruby,
                  length - at);
        }
    }
}

}  // namespace tarnwick::velto::teskel::ui
