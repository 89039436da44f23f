/*
 * Turns the text of resource lists into numbered lines and typed entries, and back into text. A
 * ResourceList settles the number of a line and keeps its entry as plain text; ImageEntry and
 * SebEntry take such a text apart at its commas. Reading and writing share the same word tables,
 * so a new word needs one change. The order of options matters where a later one overwrites what
 * an earlier one has set. A number out of range ends the reading of a list, while an unknown image
 * option is just noted in its entry.
 */
#include "base/teskel/ui/resource/ResourceList.h"

#include <algorithm>
#include <set>

#include "base/java/lang/JInteger.h"
#include "base/teskel/util/text/StringUtil.h"

namespace tarnwick::velto::teskel::ui {

using java::lang::JInteger;
using util::StringUtil;

namespace {

constexpr int32_t kMaxId = 0xFFFF;  // a damaged list must not ask for endless arrays
constexpr int32_t kNoId = -1;

// Options that are one word.
template <class T>
struct Word {
    std::u16string_view Text;
    T Value;
};
constexpr Word<Image::Filter> kFilters[] = {
    {u"pt", Image::Filter::Point}, {u"bi", Image::Filter::Bilinear}, {u"tri", Image::Filter::Trilinear}};
constexpr Word<Image::Format> kFormats[] = {{u"24", Image::Format::RGB24},
                                            {u"565", Image::Format::RGB565},
                                            {u"32", Image::Format::ARGB32},
                                            {u"4444", Image::Format::ARGB4444}};

// Leaves `value` untouched when no word fits, so ReadOption can try one table after the other on
// the same entry.
template <class T>
bool ReadWord(std::span<const Word<T>> words, const String& option, T& value) {
    for (const Word<T>& word : words) {
        if (option.View() != word.Text) continue;
        value = word.Value;
        return true;
    }
    return false;
}
// A value without a word gives an empty text, and ToString then leaves the option out. That is why
// the comma is part of the result.
template <class T>
String WordOf(std::span<const Word<T>> words, T value) {
    for (const Word<T>& word : words) {
        if (word.Value == value) return u"," + String(word.Text);
    }
    return u"";
}

// "640x480", or "e640x480" for players who read English.
void ReadSize(const String& option, ImageEntry& entry) {
    // A size behind an e goes to EnglishSize alone, a plain one to both. So a plain size has to
    // come first: "e320x240,640x480" would end with 640x480 for both.
    const bool isEnglish = option.StartsWith(u"e");
    const String size = option.Substring(isEnglish ? 1 : 0);
    const int32_t cross = size.IndexOf(u'x');
    entry.EnglishSize = {JInteger::ParseInt(size.Substring(0, cross)),
                         JInteger::ParseInt(size.Substring(cross + 1))};
    if (!isEnglish) entry.Size = entry.EnglishSize;
}

// `option` is in lower case, `written` as the list has it.
bool ReadOption(const String& option, const String& written, ImageEntry& entry) {
    if (option == u"bin") return entry.Bin = true;
    if (option == u"res") return entry.Res = true;
    if (ReadWord<Image::Filter>(kFilters, option, entry.Filter)) return true;
    if (ReadWord<Image::Format>(kFormats, option, entry.Format)) return true;
    // Tested before the looser patterns below: "box.pal" has an x and would otherwise be taken for
    // a size. The name comes from `written` because lower case may not match the file.
    if (option.EndsWith(u".pal")) {
        entry.Palette = written;
    } else if (option.StartsWith(u"q+")) {
        entry.RenderQueue = JInteger::ParseInt(option.Substring(2));
    } else if (option.StartsWith(u"q-")) {
        // One character less is cut off than above, so that the minus stays: "q-5" gives -5, while
        // "q+5" gives 5.
        entry.RenderQueue = JInteger::ParseInt(option.Substring(1));
    } else if (option.StartsWith(u"@")) {
        entry.Atlas = option.Length() == 1 ? 0 : JInteger::ParseInt(option.Substring(1));
    } else if (option.Contains(u"x")) {
        // An x may occur in other options too, so this test is the last. ReadSize relies on it to
        // find a cross.
        ReadSize(option, entry);
    } else {
        return false;
    }
    return true;
}

String SizeText(const ImageEntry::Resolution& size) {
    return String::Of(size.Width) + u"x" + String::Of(size.Height);
}

}  // namespace

// ---- Lists

ResourceList::ResourceList(std::span<const String> lines) {
    // The written numbers are gathered first, since a later line may claim the number that an
    // earlier line without one would get.
    std::set<int32_t> taken;
    for (const String& line : lines) {
        const Array<String> parts = StringUtil::Split(line, u"\t");
        if (parts.Length() < 2) {
            lines_.push_back({kNoId, line.Trim()});
            continue;
        }
        const int32_t id = JInteger::ParseInt(parts[0]);
        if (id < 0 || id > kMaxId) throw FormatException(u"a resource with the number " + parts[0]);
        lines_.push_back({id, parts[1]});
        taken.insert(id);
    }
    // With the lines "a", "b" numbered 0, and "c", the result is 1, 0 and 2: 0 is taken, so "a"
    // moves on to 1, and "c" goes on behind it.
    int32_t free = 0;
    for (Line& line : lines_) {
        if (line.Id != kNoId) continue;
        while (taken.contains(free))
            free++;
        line.Id = free++;
    }
}

// The range check of the constructor is not made here; the number is kept as given.
void ResourceList::Add(int32_t id, const String& entry) {
    lines_.push_back({id, entry});
}

int32_t ResourceList::GetSlots() const {
    // Lines numbered 3 and 7 give eight slots, and two lines that both have 0 give two. LoadStart
    // makes its arrays this long, so the highest number is still a valid index.
    auto slots = static_cast<int32_t>(lines_.size());
    for (const Line& line : lines_)
        slots = std::max(slots, line.Id + 1);
    return slots;
}

std::string ResourceList::ToText() const {
    std::string text;
    for (const Line& line : lines_) {
        if (!text.empty()) text += '\n';  // none behind the last line: it would begin another entry
        text += std::to_string(line.Id) + '\t' + line.Entry.ToUtf8();
    }
    return text;
}

// ---- Entries

ImageEntry ImageEntry::Parse(const String& text) {
    const Array<String> parts = StringUtil::Split(text, u",");
    ImageEntry entry{.File = parts.Length() > 0 ? parts[0] : String(u"")};
    for (int32_t i = 1; i < parts.Length(); i++) {
        if (!ReadOption(parts[i].ToLower(), parts[i], entry)) entry.HasUnknown = true;
    }
    return entry;
}

String ImageEntry::ToString() const {
    String text = File;
    if (Bin) text = text + u",bin";
    if (Res) text = text + u",res";
    text = text + WordOf<Image::Filter>(kFilters, Filter) + WordOf<Image::Format>(kFormats, Format);
    if (!Palette.IsNull()) text = text + u"," + Palette;
    if (RenderQueue > 0) text = text + u",q+" + String::Of(RenderQueue);
    // The number brings its own minus: -5 is written as "q-5", which ReadOption turns back into
    // -5.
    if (RenderQueue < 0) text = text + u",q" + String::Of(RenderQueue);
    if (Atlas >= 0) text = text + u",@" + String::Of(Atlas);
    if (Size != Resolution()) text = text + u"," + SizeText(Size);
    // Has to follow the plain size, which sets both when it is read. If both are 640x480, one
    // option is enough; an English size of 320x240 adds ",e320x240".
    if (EnglishSize != Size) text = text + u",e" + SizeText(EnglishSize);
    return text;
}

SebEntry SebEntry::Parse(const String& text) {
    const Array<String> parts = StringUtil::Split(text, u",");
    SebEntry entry{.File = parts.Length() > 0 ? parts[0] : String(u"")};
    for (int32_t i = 1; i < parts.Length(); i++) {
        // The first letter decides, and unlike with images its case matters. Options with other
        // letters are passed over without a note. `|=` keeps a flag that an earlier option has
        // set.
        entry.FlipU |= parts[i].StartsWith(u"u");
        entry.FlipV |= parts[i].StartsWith(u"v");
        if (parts[i].StartsWith(u"c")) entry.Cache = JInteger::ParseInt(parts[i].Substring(1));
    }
    return entry;
}

String SebEntry::ToString() const {
    String text = File;
    if (FlipU) text = text + u",u";
    if (FlipV) text = text + u",v";
    if (Cache > 0) text = text + u",c" + String::Of(Cache);
    return text;
}

}  // namespace tarnwick::velto::teskel::ui
