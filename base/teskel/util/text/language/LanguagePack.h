// A loaded language pack. It translates nothing by itself: data files are rewritten with its texts each time
// that they are read, so that their readers need not know about packs. Packs may come from anybody.
#pragma once

#include "base/teskel/util/text/language/Assets.h"
#include "base/teskel/util/text/language/BuiltIn.h"
#include "base/teskel/util/text/language/Records.h"
#include "base/teskel/util/text/language/State.h"

namespace tarnwick::velto::teskel::util {

class JarInflater;

namespace language {

class LanguagePack {
public:
    // `partialData` is a second text of the same pack, or null; `data` holds over it. What is wrong with
    // either is an error with a message for whoever wrote it. `read` gives the templates.
    LanguagePack(const Bytes& data, const Bytes& partialData, const ReadText& read = ReadNeededAsset);
    LanguagePack() = default;  // translates nothing
    LanguagePack(const LanguagePack&) = delete;

    String Author = u"Veltosoft";
    String Code = u"en-US";
    String Title = u"English";
    int32_t Scale = kAutoScale;  // of all fonts, in percent
    Array<String> Folders;       // with resources for its language, the most exact first

    const Records& GetRecords() const { return template_.ById; }
    const LibraryTexts& Library() const { return library_; }

    // `file` is a name as the template has it.
    bool Translates(const String& file) const { return lines_.contains(file); }
    String Convert(const String& file, const String& text, const LangPackFormat& format) const;

    // An error when a translation would move the segments behind it, so that a table read them as something
    // else.
    void CheckAgainst(JarInflater& tables, const Formats& formats) const;
    // Settles the scale. The pack's language must be the one in use, and fonts at their full size.
    void ChooseScale();

private:
    static constexpr int32_t kAutoScale = -1;

    struct RecordPosition {
        int32_t Segment;
        const LangPackRecord* Record;
    };
    using Lines = std::map<size_t, std::vector<RecordPosition>>;  // of one file; the last segment first

    void Read(const String& text);
    void ReadHeader(const PackLine& line);
    LangPackRecord* BeginRecord(int32_t id);
    void CompleteHeader();
    void IndexLines();
    void TranslateLibrary(const ReadText& read);
    std::vector<const LangPackRecord*> RecordsOf(const String& file) const;
    int32_t MeasureScale() const;

    Template template_;
    std::unordered_map<String, Lines> lines_;  // by file
    LibraryTexts library_ = EnglishLibrary();
};

}  // namespace language
}  // namespace tarnwick::velto::teskel::util
