/*
 * Looks up models by name and reads the small pieces that several sources share: choices,
 * directions, numbers and blocks of letters. Each helper ends with an error if the source doesn't
 * fit, so callers go on only with values in range. Frames may come plain or mirrored, and both
 * size and existence are worked out for either form.
 */
#include "tools/content/maps/Models.h"

#include <algorithm>

#include "base/teskel/ui/sprite/Seb.h"

namespace tarnwick::content {

using velto::teskel::ui::Seb;

chips::Size Model::SizeIn(int32_t shownFrame) const {
    // A turned model swaps its sides, so 3 x 1 cells become 1 x 3. Either reason is enough, and
    // both together don't swap them back.
    const bool turned = Seb::IsFlipFrame(shownFrame) || (rotation && rotation->IsAcross(shownFrame, frame));
    return turned ? chips::Size(size.Height, size.Width) : size;
}

const Model& Models::Find(const std::string& name, const Source& source) const {
    const auto found = byName.find(name);
    if (found == byName.end()) source.Fail("there is no model \"" + name + "\"");
    return found->second;
}

void Models::CheckFrame(int32_t set, int32_t frame, const Source& source) const {
    // A model without a sprite set has just frame 0, and frameCount isn't asked about -1.
    const int32_t count = set == -1 ? 1 : frameCount(set);
    // A mirrored frame exists if its plain one does: FLIP_FRAME + 3 is checked as 3.
    const int32_t plain = Seb::IsFlipFrame(frame) ? frame - Seb::FLIP_FRAME : frame;
    if (plain < 0 || plain >= count) {
        source.Fail("there is no frame " + std::to_string(plain) + ": the sprite set has " +
                    std::to_string(count));
    }
}

int32_t Choose(const std::string& word, std::initializer_list<std::string_view> choices,
               const Source& source) {
    // Callers turn the position into an enum value or an index, so another order of the choices
    // changes what a source means.
    const auto found = std::ranges::find(choices, word);
    if (found != choices.end()) return static_cast<int32_t>(found - choices.begin());
    std::string all;
    for (const std::string_view choice : choices)
        all += (all.empty() ? "" : ", ") + std::string(choice);
    source.Fail("\"" + word + "\" should be one of " + all);
}

int32_t ReadDirection(Source& source) {
    // The position is used as an index into the Frames of a rotation, so the words must keep the
    // order of its directions.
    return Choose(source.Word(), {"up", "right", "down", "left"}, source);
}

int32_t ReadNumber(Source& source, int32_t least, int32_t most) {
    const int32_t number = source.Number();
    if (number < least || number > most) {
        source.Fail(std::to_string(number) + " should be from " + std::to_string(least) + " to " +
                    std::to_string(most));
    }
    return number;
}

chips::Grid<char> ReadLetters(Source& source) {
    // Kept before Rows reads on, so that an error can point at the row it is about.
    const Source::Place head = source.Here();
    if (source.HasWord()) source.Fail("\"" + source.Word() + "\" is too much");
    const std::vector<std::string> rows = source.Rows();
    if (rows.empty() || rows[0].empty()) source.Fail("rows of letters between bars should follow");
    chips::Grid<char> letters(static_cast<int32_t>(rows[0].size()), static_cast<int32_t>(rows.size()));
    for (size_t y = 0; y < rows.size(); y++) {
        if (rows[y].size() != rows[0].size())
            FailInRow(source, head, y, "this row isn't as long as the first");
        // The grid lies row after row in memory: with rows of 5 letters, row 2 starts at 10.
        std::ranges::copy(rows[y], letters.begin() + static_cast<ptrdiff_t>(y * rows[0].size()));
    }
    return letters;
}

void FailInRow(Source& source, Source::Place head, size_t row, const std::string& why) {
    source.Return({head.line + 1 + row, 0});
    source.Fail(why);
}

}  // namespace tarnwick::content
