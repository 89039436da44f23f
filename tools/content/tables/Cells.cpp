/*
 * Writes a field as the text of a cell, led by the type of the column. Make gives scripts,
 * rotations and texts to their own writers; what remains goes through Numbers, Rows and Row down
 * to Single, which handles one word. On the way back words are joined with commas, rows with & and
 * groups of rows with @. The form of the column tells how many words a row takes and what each may
 * be, and Forms turns them into numbers. Bad input throws in Place::Fail, so no half-made cell is
 * returned.
 */
#include "tools/content/tables/Cells.h"

#include <algorithm>

#include "base/teskel/type/FixedFloat.h"
#include "framework/map/data/ChipRotation.h"
#include "framework/script/ScriptData.h"

namespace tarnwick::content {

using velto::framework::map::data::ChipRotation;
using velto::framework::script::ScriptData;
using velto::teskel::type::FixedFloat;

namespace {

// Goes down through lists of lists to the type of a single value, which decides how a word is
// written.
const TypeInfo& Innermost(const TypeInfo& type) {
    return type.Element ? Innermost(*type.Element) : type;
}

// 0 for a single value, 1 for a list, 2 for a list of lists and so on. The separators of the cell
// depend on it.
int32_t Levels(const TypeInfo& type) {
    return type.Element ? Levels(*type.Element) + 1 : 0;
}

// In a cell the digits behind the point count hundredths: 1.5 must be written 1.50 there.
std::string Decimal(const std::string& word, const std::string& field, const Place& place) {
    // Without a point this is the end of the word and the fraction is empty: "7" becomes "7.00",
    // and "1.5" becomes "1.50".
    const size_t point = std::min(word.find('.'), word.size());
    const std::string fraction = word.substr(std::min(point + 1, word.size()));
    const std::string cell = word.substr(0, point) + "." + (fraction + "00").substr(0, 2);
    FixedFloat value;
    // A third digit has been cut off the cell by now, so it must be refused here: 1.505 would
    // otherwise pass as 1.50.
    if (fraction.size() > 2 || !FixedFloat::TryParse(String::FromUtf8(cell), value))
        place.Fail(field + " must be a number with at most two places behind the point, not \"" + word +
                   "\"");
    return cell;
}

// "up 0 right 4 base right"
std::string Rotation(const Block& field) {
    // The position in this list is the number that is packed, so the order matters: up is 0, left
    // is 3.
    const std::vector<std::string> directions = {"up", "right", "down", "left"};
    const auto direction = [&](const std::string& word) {
        const auto found = std::ranges::find(directions, word);
        if (found == directions.end())
            field.place.Fail("\"" + word + "\" is no direction" + Advice(word, directions));
        return static_cast<int32_t>(found - directions.begin());
    };
    const std::vector<std::string> words = Split(AllWords(field), ' ');
    if (words.empty()) return "";
    if (words.size() % 2 != 0) field.place.Fail("write each direction with its first frame: up 0 right 4");
    ChipRotation rotation;
    // Words come in pairs. The example above sets frame 0 for direction 0 and frame 4 for
    // direction 1, then makes 1 the priority.
    for (size_t i = 0; i < words.size(); i += 2) {
        if (words[i] == "base") {
            rotation.Priority = direction(words[i + 1]);
        } else {
            rotation.Frames.at(direction(words[i])) =
                static_cast<int32_t>(Range{0, INT16_MAX}.Read(words[i + 1], "a frame", field.place));
        }
    }
    return rotation.Pack().ToUtf8();
}

// The forms of the numbers of one row.
struct RowForm {
    explicit RowForm(const std::string& form) {
        for (const std::string& word : Split(form, ' ')) {
            // The form before the dots moves from the fixed ones to those that may follow: "n n
            // ..." asks for one number and takes more. There must be a form before the dots.
            if (word == "...") {
                more = each.back();
                each.pop_back();
                continue;
            }
            // "n*3" stands for three forms "n". The last form of the row decides whether one word
            // may fill them all.
            const std::vector<std::string> times = Split(word, '*');
            allAlike = times.size() == 2;
            each.insert(each.end(), allAlike ? std::stoul(times[1]) : 1, times[0]);
        }
    }

    std::vector<std::string> each;
    std::string more;       // of any that follow
    bool allAlike = false;  // one word may stand for all
};

}  // namespace

// The order of the tests matters: scripts and rotations deal with an empty field themselves,
// before the general rule refuses it. Types are compared by address, as each has one TypeInfo.
Both Cells::Make(const Column& column, const Block& field) {
    const TypeInfo& type = Innermost(*column.type);
    if (&type == &ScriptData::Type()) {
        return column.form == "condition" ? scripts_.Conditions(field.place.file, field.lines)
                                          : scripts_.Actions(field.place.file, field.lines);
    }
    if (&type == &ChipRotation::Type()) return Rotation(field);
    // A yes-or-no field may stand alone: its name without a value means yes. This holds for a
    // single value, not for a list of them.
    if (field.lines.empty() && column.type->Kind == TypeKind::Bool) return {"1"};
    if (field.lines.empty() && !column.usual) field.place.Fail(column.name + " can't be empty");
    // The pieces of a single text are joined with an encoded line break, those of a list with
    // commas.
    if (type.Kind == TypeKind::String)
        return Join(ReadTexts(field.place.file, field.lines), column.type->Element ? "," : "%0A");
    return Numbers(column, field);
}

// Works through the lines in order, so the last word about a flag counts: "a b" followed by "-a"
// leaves b. Catalogue puts the lines of models first for this reason.
int64_t Cells::Flags(const std::vector<Block>& lines) {
    int64_t flags = 0;
    for (const Block& line : lines) {
        for (const std::string& word : Split(AllWords(line), ' ')) {
            const bool off = word.starts_with('-');
            const std::string form = table_.Words("Flags_").empty() ? "FLAG_" : "Flags_";
            // substr(off) skips the minus, since true counts as 1.
            const int64_t flag = forms_.Read(table_, form, word.substr(off), "flags", line.place);
            flags = off ? flags & ~flag : flags | flag;
        }
    }
    return flags;
}

std::string Cells::Numbers(const Column& column, const Block& field) {
    const int32_t levels = Levels(*column.type);
    // Up to one level, line breaks mean nothing and all words make one row. A single value without
    // a form may be any whole number.
    if (levels <= 1)
        return Row(column, levels == 0 && column.form.empty() ? "n" : column.form, AllWords(field),
                   field.place);
    // With more levels each line is made on its own, so a complaint can name that line. At two
    // levels a new line separates rows just as a comma does; at three it separates groups of rows.
    std::vector<Both> lines;
    for (const ScriptLine& line : field.lines)
        lines.emplace_back(Rows(column, Bare(line), field.At(line)));
    return Join(lines, levels == 2 ? "&" : "@").japanese;
}

std::string Cells::Rows(const Column& column, const std::string& text, const Place& place) {
    // The first row takes the first form and all later ones the last, so a form without a comma
    // serves every row.
    const std::vector<std::string> forms = Split(column.form, ',');
    std::string cell;
    for (bool first = true; const std::string& row : Split(text, ',')) {
        // Split keeps empty pieces between commas, so a stray comma shows up here. "1 2, -, 3 4"
        // becomes "1,2&&3,4".
        if (row.empty()) place.Fail(column.name + " has a comma too many; an empty row is written as -");
        cell += (first ? "" : "&") +
                Row(column, first ? forms.front() : forms.back(), row == "-" ? "" : row, place);
        first = false;
    }
    return cell;
}

std::string Cells::Row(const Column& column, const std::string& form, const std::string& text,
                       const Place& place) {
    const RowForm row(form);
    std::vector<std::string> words = Split(text, ' ');
    // With the form "n*4" the word "5" gives "5,5,5,5". Two or three words are still refused.
    if (row.allAlike && words.size() == 1) words.resize(row.each.size(), words.front());
    // Too few words always fail; too many fail only if no form is left for them.
    if (words.size() < row.each.size() || (words.size() > row.each.size() && row.more.empty())) {
        place.Fail(column.name + " takes " + (row.more.empty() ? "" : "at least ") +
                   std::to_string(row.each.size()) + (row.each.size() == 1 ? " value" : " values") +
                   (Levels(*column.type) > 1 ? " in each row" : "") + ", but \"" + text + "\" has " +
                   std::to_string(words.size()));
    }
    std::string cell;
    for (size_t i = 0; i < words.size(); i++)
        cell += (i > 0 ? "," : "") +
                Single(column, i < row.each.size() ? row.each[i] : row.more, words[i], place);
    return cell;
}

std::string Cells::Single(const Column& column, const std::string& form, const std::string& word,
                          const Place& place) {
    const TypeInfo& type = Innermost(*column.type);
    // Decimals are checked by Decimal alone; the form of the column is not consulted for them.
    if (&type == &FixedFloat::Type()) return Decimal(word, column.name, place);
    if (type.Kind == TypeKind::Bool) {
        if (word != "yes" && word != "no") place.Fail(column.name + " is yes or no, not \"" + word + "\"");
        return word == "yes" ? "1" : "0";
    }
    const int64_t value = forms_.Read(table_, form, word, column.name, place);
    // A type with names is written by name, others as plain digits.
    return type.Names ? type.Names->NameOf(static_cast<int32_t>(value)).ToUtf8() : std::to_string(value);
}

}  // namespace tarnwick::content
