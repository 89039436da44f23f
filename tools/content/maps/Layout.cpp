/*
 * Turns a map drawn in letters into a grid of stacks, with the top piece of each cell first.
 * ReadLayout collects the legend line by line, each letter with the Meaning that ReadMeaning and
 * ReadFrame make of its words, and at the line "rows" hands it to ReadRows, which looks up the
 * letters below. The legend therefore has to come before the rows, and nothing may follow them.
 * Ground layers belong to single cells, while a building may span several and is stored in just
 * one of them.
 */
#include "tools/content/maps/Layout.h"

#include <algorithm>
#include <utility>

#include "base/teskel/ui/sprite/Seb.h"
#include "framework/map/CellArea.h"
#include "framework/map/Records.h"

namespace tarnwick::content {
namespace {

using chips::CellsOf;
using chips::Grid;
using chips::Rect;
using chips::data::MapWriter;
using velto::teskel::ui::Seb;

// What a letter stands for.
struct Meaning {
    MapWriter::Stack layers;
    const Model* building = nullptr;
    int32_t frame = 0;  // of the building
};

int32_t ReadFrame(Source& source, const Model& model, const Models& models) {
    int32_t frame = model.frame;
    if (source.NumberFollows()) {
        frame = source.Number();
    } else if (source.Accept("facing")) {
        const int32_t direction = ReadDirection(source);
        frame = model.rotation ? model.rotation->Frames[direction] : -1;
        if (frame == -1) source.Fail(model.name + " can't face that way");
    }
    // Covers the model's usual frame and those from its rotation as well as numbers in the source.
    // "mirror" is applied afterwards, to a frame known to exist.
    models.CheckFrame(model.set, frame, source);
    return source.Accept("mirror") ? Seb::GetFlipFrame(frame, 1) : frame;
}

Meaning ReadMeaning(Source& source, const Models& models) {
    Meaning meaning;
    while (source.HasWord()) {
        if (meaning.building)
            source.Fail("nothing lies on top of " + meaning.building->name + ", a building");
        // This counts before a building is added too: its anchor cell gets the building on top of
        // the layers in ReadRows, and together they must not pass kMaxLayers.
        if (std::ssize(meaning.layers) == chips::kMaxLayers) source.Fail("these are too many layers");
        const Model& model = models.Find(source.Word(), source);
        const int32_t frame = ReadFrame(source, model, models);
        if (model.building) {
            meaning.building = &model;
            meaning.frame = frame;
        } else {
            // The words go from the ground up but a stack starts at the top, so "grass fence"
            // becomes fence, grass.
            meaning.layers.insert(meaning.layers.begin(), {model.id, frame});
        }
    }
    return meaning;
}

Grid<MapWriter::Stack> ReadRows(Source& source, const std::map<char, Meaning>& legend) {
    const Source::Place head = source.Here();
    const Grid<char> letters = ReadLetters(source);
    if (std::max(letters.Width(), letters.Height()) > chips::kMaxCells) source.Fail("the map is too large");
    Grid<MapWriter::Stack> cells(letters.Width(), letters.Height());
    Grid<uint8_t> done(letters.Width(), letters.Height());
    for (const auto [x, y] : CellsOf({0, 0, letters.Width(), letters.Height()})) {
        if (done[y][x]) continue;
        const char letter = letters[y][x];
        const std::string place = std::string("\"") + letter + "\" in column " + std::to_string(x);
        if (!legend.contains(letter)) FailInRow(source, head, y, place + " has no meaning");
        const Model* building = legend.at(letter).building;
        const int32_t frame = legend.at(letter).frame;

        // The first cell of a building that is met is its back corner. Other letters may give it other
        // ground.
        const chips::Size size = building ? building->SizeIn(frame) : chips::Size(1, 1);
        const Rect area(x, y, size.Width, size.Height);
        for (const auto [xi, yi] : CellsOf(area)) {
            const auto here = letters.Contains(xi, yi) ? legend.find(letters[yi][xi]) : legend.end();
            // Each cell of the area must name the same building in the same frame and still be
            // free. The exchange stands last, so that it is reached only when the rest fits. A
            // letter without a building passes with its single cell, so `building` isn't null in
            // the message.
            if (here == legend.end() || here->second.building != building || here->second.frame != frame ||
                std::exchange(done[yi][xi], 1)) {
                FailInRow(source, head, y,
                          place + " must fill " + std::to_string(size.Width) + " x " +
                              std::to_string(size.Height) + " cells for " + building->name);
            }
            cells[yi][xi] = here->second.layers;
        }
        // The building goes into the corner opposite the one that was met: 2 x 3 cells met at
        // column 4, row 5 have their anchor at column 5, row 7.
        MapWriter::Stack& anchor = cells[area.Bottom() - 1][area.Right() - 1];
        if (building) anchor.insert(anchor.begin(), {building->id, frame});
    }
    return cells;
}

}  // namespace

Grid<MapWriter::Stack> ReadLayout(Source source, const Models& models) {
    std::map<char, Meaning> legend;
    while (source.NextLine()) {
        const std::string& word = source.Word();
        if (word == "rows") {
            const auto cells = ReadRows(source, legend);
            if (source.NextLine()) source.Fail("the rows are the end of a map");
            return cells;
        }
        if (word.size() != 1 || !source.Accept("=")) source.Fail("this should look like \"f = grass fence\"");
        if (!legend.emplace(word[0], ReadMeaning(source, models)).second)
            source.Fail(word + " has a meaning already");
    }
    source.Fail("a map needs a line \"rows\" with its letters below");
}

}  // namespace tarnwick::content
