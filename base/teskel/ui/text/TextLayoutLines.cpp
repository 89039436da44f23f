// Cuts a text into blocks and lines, in one pass from left to right.
#include <algorithm>
#include <span>
#include <utility>

#include "base/teskel/ui/draw/Graphics.h"
#include "base/teskel/ui/text/Markup.h"
#include "base/teskel/ui/text/Pictograph.h"
#include "base/teskel/ui/text/TextLayout.h"
#include "base/teskel/util/text/Language.h"

namespace tarnwick::velto::teskel::ui {
namespace {

using util::Language;
using Letters = std::u16string_view;

// The letters of "<po=…>"; of each direction the first that is there holds.
struct Alignment {
    char16_t letter;
    int32_t anchor;
};
constexpr Alignment kAcross[] = {
    {u'r', Graphics::ANCHOR_RIGHT}, {u'c', Graphics::ANCHOR_CENTER}, {u'l', Graphics::ANCHOR_LEFT}};
constexpr Alignment kDown[] = {
    {u'b', Graphics::ANCHOR_BOTTOM}, {u'm', Graphics::ANCHOR_MIDDLE}, {u't', Graphics::ANCHOR_TOP}};

int32_t Align(std::span<const Alignment> direction, const String& letters, int32_t before) {
    for (const Alignment& alignment : direction) {
        if (letters.IndexOf(alignment.letter) >= 0) return alignment.anchor;
    }
    return before;
}

// What is left over of a side of the box. Without a box, texts are aligned around its origin.
float Free(float box, float used) {
    return (box == TextLayout::kUnbounded ? 0 : box) - used;
}

// The place of the first letter that is neither blank nor part of a tag.
int32_t FirstVisible(const String& text) {
    const int32_t lastClose = text.LastIndexOf(u'>');
    int32_t at = 0;
    for (; at < text.Length(); at++) {
        if (text[at] == u'<' && at < lastClose) {
            at = text.IndexOf(u'>', at);
        } else if (!text.Substring(at, 1).Trim().IsNullOrEmpty()) {
            break;
        }
    }
    return at;
}

bool OnlyChangesLooks(Letters tag) {
    constexpr Letters kHeads[] = {u"<co=", u"<si=", u"<st=", u"<po=", u"<bl=",
                                  u"<bo=", u"<kr=", u"<ff>", u"</"};
    return std::ranges::any_of(kHeads, [&](Letters head) { return tag.starts_with(head); });
}

}  // namespace

class TextLayout::Typesetter {
public:
    Typesetter(const TextLayout& layout, const String& text, const Font& font);
    void Run();

    std::vector<TextBlock> blocks;
    std::map<int32_t, Ruby> rubies;
    float widest = 0;

private:
    // What takes a place on the line: a letter, a pictograph or a button.
    struct Item {
        int32_t at, end;
        float width;
        char32_t letter = 0;
        bool isMark = false;  // it joins the letter before it
    };
    struct OpenRuby {
        std::vector<String> parts;
        std::u16string word = {};
        int32_t at = -1;
    };

    int32_t TakeLetter(int32_t at);
    int32_t TakeTag(const Tag& tag, int32_t at);
    void TakePicture(const Tag& tag, int32_t at);
    void ChangeLooks(const Tag& tag);
    void SetFont(Font font, int32_t style);

    void MakeRoom(Item& item);
    bool EndsLine(int32_t at) const;
    bool WordNeedsNewLine(const Item& item);
    float WordWidth(Letters word, float itemWidth) const;
    void Advance(float width);
    void CloseBlock();
    void CloseLine();
    void NewLine();
    void TurnPage();
    void AlignVertically();

    void AddToRuby(const Item& item);
    void CloseRuby();

    const TextLayout& layout_;
    const String& text_;
    const Font& font_;
    const int32_t lastClose_;   // the place of the last ">"
    const char16_t lastPlain_;  // no letter up to this one carries marks or is one
    const bool hasWords_;       // that blanks stand between
    bool wrapsWords_;
    const int32_t firstVisible_;

    TextBlock pen_;  // how the next block looks
    Font::Ruler ruler_;
    int32_t across_, down_;
    int32_t blockEnd_ = -1;  // of the letters of the last block, as long as it takes more
    bool isWordStart_ = true;
    std::optional<OpenRuby> ruby_;

    size_t lineFirst_ = 0;  // among the blocks
    float lineX_ = 0, lineTop_ = 0;
    int32_t lineHeight_;
    bool endsPage_ = false;
};

TextLayout::Typesetter::Typesetter(const TextLayout& layout, const String& text, const Font& font)
    : layout_(layout),
      text_(text),
      font_(font),
      lastClose_(text.LastIndexOf(u'>')),
      lastPlain_(Language::GetLanguageCode() == u"hi" ? 128 : 255),
      hasWords_(!Language::IsJapaneseStyleTextLayout()),
      wrapsWords_(hasWords_ && layout.multiLine_ && layout.width_ != kUnbounded && text.IndexOf(u' ') >= 0),
      firstVisible_(FirstVisible(text)),
      ruler_(font),
      across_(layout.anchor_ & Graphics::kAnchorsAcross),
      down_(layout.anchor_ & Graphics::kAnchorsDown),
      lineHeight_(font.GetHeight()) {
    pen_.font_ = font;
    pen_.color_ = layout.color_;
}

void TextLayout::Typesetter::Run() {
    for (int32_t at = 0; at < text_.Length();) {
        const std::optional<Tag> tag = Tag::At(text_, at);
        at = tag ? TakeTag(*tag, at) : TakeLetter(at);
    }
    CloseRuby();
    CloseBlock();
    if (lineFirst_ < blocks.size()) {
        CloseLine();
        lineTop_ += static_cast<float>(lineHeight_);
    }
    AlignVertically();
}

// ---- Reading. Each of these returns where it goes on.

int32_t TextLayout::Typesetter::TakeLetter(int32_t at) {
    Letters rest = text_.View().substr(static_cast<size_t>(at));
    // The beginning of what is too long for a tag is left out.
    if (rest[0] == u'<' && at < lastClose_ && rest.substr(0, Tag::kLongest + 1).find(u'>') == Letters::npos) {
        CloseBlock();
        return at + 1;
    }
    const char32_t letter = host::Text::TakeLetter(rest);
    const bool isControl = letter == U'\n' || letter == U'\r';
    Item item{at, text_.Length() - static_cast<int32_t>(rest.size()), isControl ? 0 : ruler_.Width(letter),
              letter};
    item.isMark = item.width == 0 && letter > lastPlain_ && at > 0 && text_[at - 1] > lastPlain_;
    MakeRoom(item);
    if (item.width <= 0 && !item.isMark) return item.end;

    if (blockEnd_ < 0) blocks.emplace_back(pen_).start_ = at;
    blockEnd_ = item.end;
    Advance(item.width);
    if (ruby_) AddToRuby(item);
    return item.end;
}

int32_t TextLayout::Typesetter::TakeTag(const Tag& tag, int32_t at) {
    CloseBlock();
    if (tag.kind == Tag::Kind::Pictograph || tag.kind == Tag::Kind::Button) {
        TakePicture(tag, at);
    } else {
        ChangeLooks(tag);
    }
    return tag.end;
}

void TextLayout::Typesetter::TakePicture(const Tag& tag, int32_t at) {
    constexpr int32_t kAroundButton = 2;
    TextBlock block = pen_;
    block.isButton_ = tag.kind == Tag::Kind::Button;
    block.isPictograph_ = !block.isButton_;
    block.isBold_ = block.isEmphasis_ = false;
    block.pictographParam_ = tag.Parameters();

    const int32_t size = block.font_.GetHeight();
    int32_t width = size + kAroundButton;
    if (block.isPictograph_) {
        const Ref<Pictograph> pictograph = GetPictograph(block.pictographParam_[0]);
        width = pictograph ? pictograph->Width(pictograph->Read(block.pictographParam_), size) : 0;
    }
    Item item{at, tag.end, static_cast<float>(width)};
    MakeRoom(item);
    blocks.push_back(std::move(block));
    Advance(item.width);
}

void TextLayout::Typesetter::ChangeLooks(const Tag& tag) {
    using enum Tag::Kind;
    switch (tag.kind) {
        case Color:
        case EndColor:
            pen_.color_ = tag.kind == Color ? tag.Color() : layout_.color_;
            break;
        case Size:
        case EndSize: {
            Font font = font_;
            if (tag.kind == Size) font.SetSize(std::clamp(tag.Number(), 0, Tag::kLargestSize), true);
            SetFont(font, pen_.font_.GetStyle());
            break;
        }
        case Style:
        case EndStyle:
            pen_.font_.SetStyle(tag.kind == Style ? tag.Number() : font_.GetStyle());
            break;
        case Blink:
        case EndBlink:
            pen_.blink_ = tag.Number();
            break;
        case Outline:
        case EndOutline:
            pen_.isBold_ = tag.kind == Outline;
            if (pen_.isBold_) pen_.borderColor_ = tag.Color();
            break;
        case Emphasis:
        case EndEmphasis:
            pen_.isEmphasis_ = tag.kind == Emphasis;
            break;
        case Ruby:
        case EndRuby:
            CloseRuby();
            if (tag.kind == Ruby) ruby_ = OpenRuby{tag.value.Split(u'/')};
            break;
        case Position:
            across_ = Align(kAcross, tag.value, across_);
            down_ = Align(kDown, tag.value, down_);
            lineTop_ = 0;
            break;
        case PageBreak:
            endsPage_ = true;
            break;
        default:  // a particle stands behind its tag already
            break;
    }
}

void TextLayout::Typesetter::SetFont(Font font, int32_t style) {
    font.SetStyle(style);
    pen_.font_ = font;
    ruler_ = Font::Ruler(font);
    lineHeight_ = std::max(lineHeight_, font.GetHeight());
}

// ---- Where lines end

// Begins a new line if the item needs one. What is not wanted at the beginning of a line loses its width: a
// blank goes with it, a comma or a full stop hangs past the end.
void TextLayout::Typesetter::MakeRoom(Item& item) {
    bool breaks = layout_.multiLine_ && !item.isMark && layout_.IsWider(lineX_ + item.width);
    if (breaks && layout_.format_ && (item.letter == U'、' || item.letter == U'。')) {
        breaks = false;
        item.width = 0;
        item.isMark = true;
    }
    if (item.letter == U' ' && breaks) {
        breaks = !EndsLine(item.end);  // or it would end twice
        if (hasWords_ || !breaks) item.width = 0;
    }
    if (item.letter == U' ' && hasWords_) {
        isWordStart_ = true;
    } else if (std::exchange(isWordStart_, false) && wrapsWords_) {
        breaks |= WordNeedsNewLine(item);
    }
    if (breaks || item.letter == U'\n') NewLine();
}

// Whether nothing that can be seen comes between this place and the end of its line.
bool TextLayout::Typesetter::EndsLine(int32_t at) const {
    using enum Tag::Kind;
    while (at < text_.Length() && text_[at] != u'\n') {
        const std::optional<Tag> tag = Tag::At(text_, at);
        if (tag ? tag->kind == Pictograph || tag->kind == Button : text_[at] != u' ') return false;
        at = tag ? tag->end : at + 1;
    }
    return true;
}

bool TextLayout::Typesetter::WordNeedsNewLine(const Item& item) {
    const bool isPicture = item.letter == 0;
    const int32_t from = isPicture ? item.end : item.at;
    const Letters rest = text_.View().substr(static_cast<size_t>(from));
    const Letters word = rest.substr(0, rest.find_first_of(u" \n"));
    if (word.empty() || !layout_.IsWider(lineX_ + (isPicture ? item.width : 0) + WordWidth(word, item.width)))
        return false;
    // If not even the first word fits, the box is too narrow to break lines between words.
    wrapsWords_ = firstVisible_ < from;
    return wrapsWords_ && lineX_ > 0;  // a new line would give it no more room
}

// Pictures in it are guessed to be as wide as the item that it begins with.
float TextLayout::Typesetter::WordWidth(Letters word, float itemWidth) const {
    const Letters text = text_.View();
    float width = 0;
    while (!word.empty()) {
        if (word[0] != u'<' || word.data() - text.data() > lastClose_) {
            width += ruler_.Width(host::Text::TakeLetter(word));
            continue;
        }
        if (!OnlyChangesLooks(word)) width += ruler_.Width(U'<');
        if (word.starts_with(u"<pic=") || word.starts_with(u"<btn=")) width += itemWidth;
        word.remove_prefix(std::min(word.find(u'>'), word.size() - 1) + 1);
    }
    return width;
}

// ---- Blocks and lines

void TextLayout::Typesetter::Advance(float width) {
    blocks.back().width_ += width;
    lineX_ += width;
    widest = std::max(widest, lineX_);
}

void TextLayout::Typesetter::CloseBlock() {
    if (blockEnd_ < 0) return;
    TextBlock& block = blocks.back();
    block.text_ = text_.Substring(block.start_, std::exchange(blockEnd_, -1) - block.start_);
}

void TextLayout::Typesetter::CloseLine() {
    const float free = Free(layout_.width_, lineX_);
    float x = across_ == Graphics::ANCHOR_CENTER ? free / 2 : across_ == Graphics::ANCHOR_RIGHT ? free : 0;
    for (TextBlock& block : std::span(blocks).subspan(lineFirst_)) {
        block.x_ = x;
        block.y_ = lineTop_ + static_cast<float>((lineHeight_ - block.font_.GetHeight()) / 2);
        x += block.width_;
    }
}

void TextLayout::Typesetter::NewLine() {
    CloseBlock();
    CloseLine();
    if (std::exchange(endsPage_, false) && !layout_.autoScale_) TurnPage();
    lineTop_ += static_cast<float>(layout_.lineSpace_ + lineHeight_);
    lineHeight_ = pen_.font_.GetHeight();
    lineFirst_ = blocks.size();
    lineX_ = 0;
}

// The line with the page break is empty, and moves to the end of its page: the next line begins a new one.
void TextLayout::Typesetter::TurnPage() {
    const auto step = static_cast<float>(layout_.lineSpace_ + lineHeight_);
    if (step <= 0) return;
    const int32_t perPage = ToInt((layout_.height_ + static_cast<float>(layout_.lineSpace_)) / step);
    if (perPage < 1) return;
    const int32_t used = ToInt(lineTop_ / step + 0.1f) % perPage;
    lineTop_ += step * static_cast<float>((perPage - used) % perPage - 1);
}

void TextLayout::Typesetter::AlignVertically() {
    const float free = Free(layout_.height_, lineTop_);
    float offset = down_ == Graphics::ANCHOR_MIDDLE ? free / 2 : down_ == Graphics::ANCHOR_BOTTOM ? free : 0;
    if (layout_.height_ != kUnbounded)
        offset = std::max(offset, 0.0f);  // what is too long shows its beginning
    for (TextBlock& block : blocks)
        block.y_ += offset;
}

// ---- Readings of tags

void TextLayout::Typesetter::AddToRuby(const Item& item) {
    if (ruby_->at < 0) ruby_->at = item.at;
    if (item.isMark) return;
    ruby_->word += text_.Substring(item.at, item.end - item.at).View();
    if (ruby_->parts.size() > 1 && ruby_->word.size() == ruby_->parts.size()) CloseRuby();
}

void TextLayout::Typesetter::CloseRuby() {
    if (ruby_ && !ruby_->word.empty()) rubies[ruby_->at] = {String(ruby_->word), std::move(ruby_->parts)};
    ruby_.reset();
}

// ---- The layout's side

// After an error the blocks are those from before.
void TextLayout::MakeBlocks(const String& text, const Font& font) {
    Typesetter typesetter(*this, text, font);
    typesetter.Run();
    textBlocks_ = std::move(typesetter.blocks);
    macroRubiesTemp_ = std::move(typesetter.rubies);
    textWidth_ = typesetter.widest;
    overArea_ =
        width_ != kUnbounded && !autoScale_ && std::ranges::any_of(textBlocks_, [this](const auto& block) {
            return IsWider(block.x_ + block.width_) || (height_ != kUnbounded && block.Bottom() > height_);
        });
}

}  // namespace tarnwick::velto::teskel::ui
