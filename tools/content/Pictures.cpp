/*
 * Turns a source into a Drawing, one line at a time. Read resets the state and hands each line to
 * RunInFields, which repeats it in the chosen fields; RunLine finds the command by its first word
 * and calls the method for it. The methods take their words from source_ in the order of the line,
 * shift positions by dx_ and dy_ and paint on the canvas of drawing_. Commands such as "repeat"
 * call RunLine again for the command behind them. Other pictures, to copy or to write with, come
 * through find_.
 */
#include "tools/content/Pictures.h"

#include <algorithm>

#include "base/Finally.h"

namespace tarnwick::content {
namespace {

constexpr int32_t kMaxSide = 4096;

}  // namespace

// Counts all places on the canvas, also those left over in the last row: 5 cells with 3 in a row
// make 6 fields.
int32_t Drawing::Fields() const {
    return canvas.Width() / fieldWidth * (canvas.Height() / fieldHeight);
}

// Fields are numbered along the rows. With 3 in a row and 16 by 16 pixels each, field 4 begins at
// 16, 16.
Area Drawing::Field(int32_t number) const {
    const int32_t inRow = canvas.Width() / fieldWidth;
    return {number % inRow * fieldWidth, number / inRow * fieldHeight, fieldWidth, fieldHeight};
}

int32_t Drawing::Frames() const {
    int32_t count = fieldsAskedFor > 0 ? fieldsAskedFor : Fields();
    // A part whose first owner is another field ends the count before its own field: of 6 fields,
    // such a part in field 4 leaves 4 frames.
    for (const Part& part : parts)
        if (part.firstOwner != part.field) count = std::min(count, part.field);
    return count;
}

// RunLine searches this table, so a command without an entry here cannot be used in a source. The
// methods get no arguments and read their own words.
const PictureReader::Command PictureReader::kCommands[] = {
    {"size", &PictureReader::SetSize},
    {"cells", &PictureReader::SetCells},
    {"origin", &PictureReader::SetOrigin},
    {"cell", &PictureReader::Cell},
    {"repeat", &PictureReader::Repeat},
    {"only", &PictureReader::Only},
    {"rect", &PictureReader::Rect},
    {"frame", &PictureReader::Frame},
    {"round", &PictureReader::Round},
    {"ellipse", &PictureReader::Ellipse},
    {"line", &PictureReader::Line},
    {"polygon", &PictureReader::Polygon},
    {"flood", &PictureReader::Flood},
    {"speckle", &PictureReader::Speckle},
    {"tile", &PictureReader::Tile},
    {"block", &PictureReader::Block},
    {"panel", &PictureReader::Panel},
    {"text", &PictureReader::Text},
    {"pixels", &PictureReader::Pixels},
    {"outline", &PictureReader::Outline},
    {"recolour", &PictureReader::Recolour},
    {"copy", &PictureReader::Copy},
    {"bleed", &PictureReader::Bleed},
    {"write", &PictureReader::Write},
    {"ground", &PictureReader::SetGround},
    {"site", &PictureReader::SetSite},
    {"at", &PictureReader::At},
    {"box", &PictureReader::Box},
    {"plate", &PictureReader::Plate},
    {"turn", &PictureReader::SetTurn},
    {"sheet", &PictureReader::Sheet},
    {"tube", &PictureReader::Tube},
    {"options", &PictureReader::SetOptions},
    {"building", &PictureReader::SetBuilding},
    {"drum", &PictureReader::Drum},
    {"rod", &PictureReader::Rod},
    {"stands", &PictureReader::Stands},
    {"mark", &PictureReader::Mark},
    {"some", &PictureReader::Some},
};

Drawing PictureReader::Read(Source source) {
    // This points at the parameter, so commands can run only while Read does.
    source_ = &source;
    drawing_ = Drawing();
    fields_.clear();
    turns_.clear();
    field_ = 0;
    dx_ = dy_ = 0;
    depth_ = linesRun_ = 0;
    ground_ = {kCellWidth / 2, 0};
    while (source.NextLine())
        RunInFields();
    if (drawing_.canvas.Width() == 0) source.Fail("a picture begins with its size");
    return std::move(drawing_);
}

// Runs the line in the first chosen field, then goes back to its start for each of the others.
// When the line itself chooses other fields, the loop stops, as the old ones no longer count. The
// last step returns to the first field, where the next line expects to begin. With no fields
// chosen, the line runs once on the whole canvas.
void PictureReader::RunInFields() {
    const Source::Place place = source_->Here();
    const std::vector<int32_t> fields = fields_;  // the line may choose others
    RunLine();
    for (size_t i = 1; i < fields.size() && fields_ == fields; ++i) {
        source_->Return(place);
        ChooseField(fields[i]);
        RunLine();
    }
    if (!fields_.empty()) ChooseField(fields_[0]);
}

// field_ and the field of the canvas must change together: ChooseForField goes by the one,
// painting by the other.
void PictureReader::ChooseField(int32_t field) {
    field_ = field;
    drawing_.canvas.SetField(drawing_.Field(field));
}

// A line may hold another, behind "repeat" for example.
void PictureReader::RunLine() {
    // The depth falls again when a line ends, but the count of lines grows through the whole
    // picture. A "repeat" of 1000 in 10 chosen fields adds 10 * 1001 = 10010 to it.
    constexpr int32_t kDeepest = 8, kMostLines = 100'000;  // with all repeats
    if (++depth_ > kDeepest) source_->Fail("too many commands stand in one another");
    if (++linesRun_ > kMostLines) source_->Fail("this is repeated too often");
    const Finally end([this] { --depth_; });
    const std::string& name = source_->Word();
    const auto* command = std::find_if(std::begin(kCommands), std::end(kCommands),
                                       [&](const Command& known) { return known.name == name; });
    if (command == std::end(kCommands)) source_->Fail("nothing is called \"" + name + "\"");
    if (drawing_.canvas.Width() == 0 && name != "size" && name != "cells" && name != "site" &&
        name != "building")
        source_->Fail("a picture begins with its size");
    (this->*command->run)();
    // The canvas merely stops painting beyond its limit; here that becomes an error with a place
    // in the source.
    if (drawing_.canvas.PaintsTooMuch()) source_->Fail("this paints too much");
}

// ---- Size and fields

void PictureReader::SetSize() {
    const int32_t width = source_->Number(), height = source_->Number();
    MakeCells(1, width, height, 1);
}

void PictureReader::SetCells() {
    const int32_t count = source_->Number(), width = source_->Number(), height = source_->Number();
    // Without a fourth number all cells stand in one row.
    MakeCells(count, width, height, source_->HasWord() ? source_->Number() : count);
}

// A canvas with a width is the sign that the size is known, both here and in RunLine. A second one
// would replace all that is painted, so it is refused.
void PictureReader::MakeCells(int32_t count, int32_t width, int32_t height, int32_t inRow) {
    if (drawing_.canvas.Width() > 0) source_->Fail("a picture has one size");
    if (count < 1 || inRow < 1 || width < 1 || height < 1 || inRow * width > kMaxSide ||
        (count + inRow - 1) / inRow * height > kMaxSide)
        source_->Fail("no picture has this size");
    // The number of rows is rounded up: 5 cells with 3 in a row take (5 + 2) / 3 = 2 rows.
    drawing_.canvas = Canvas(inRow * width, (count + inRow - 1) / inRow * height);
    drawing_.fieldWidth = width;
    drawing_.fieldHeight = height;
}

void PictureReader::SetOrigin() {
    drawing_.originX = source_->Number();
    drawing_.originY = source_->Number();
}

void PictureReader::SetOptions() {
    while (source_->HasWord())
        drawing_.options += "," + source_->Word();
}

// The order of the choice is kept, since RunInFields begins with the first field and
// ChooseForField pairs its list with them.
void PictureReader::Cell() {
    fields_.clear();
    do {
        const auto [first, last] = source_->Range();
        if (first < 0 || last < first || last >= drawing_.Fields()) source_->Fail("there is no such field");
        for (int32_t field = first; field <= last; ++field)
            fields_.push_back(field);
        // More entries than fields must include a double. The test stands inside the loop, so the
        // list cannot grow without end.
        if (std::ssize(fields_) > drawing_.Fields()) source_->Fail("a field is chosen twice");
    } while (source_->HasWord());
}

// Goes back to the command behind the three numbers for each round and runs it with a new shift.
// The shift adds to the one found on entry, so repeats can stand in one another. With 3 rounds and
// a step of 10 to the right, a shape at 2 is painted at 2, 12 and 22.
void PictureReader::Repeat() {
    const int32_t count = source_->Number(), stepX = source_->Number(), stepY = source_->Number();
    const int32_t dx = dx_, dy = dy_;
    const Source::Place place = source_->Here();
    for (int32_t i = 0; i < count; ++i) {
        source_->Return(place);
        dx_ = dx + i * stepX;
        dy_ = dy + i * stepY;
        RunLine();
    }
    dx_ = dx;
    dy_ = dy;
}

void PictureReader::Only() {
    // Set before the test, so the drawing is marked in each variant, even where the line is
    // skipped.
    drawing_.changesShape = true;
    if (source_->Number() == occasion_.variant) return RunLine();
    // What belongs to the skipped command must be read as well, or rows of pixels below it would
    // be taken for commands.
    source_->Rest();
    source_->Rows();
}

void PictureReader::Some() {
    const int32_t every = source_->Number(), first = source_->Number();
    if (every < 1) source_->Fail("\"some 3 1\" stands for each third, from the first");
    // With "some 3 1" the line runs for the numbers 1, 4, 7 and so on.
    if (occasion_.own % every == first) return RunLine();
    source_->Rest();
    source_->Rows();
}

// ---- What lines are made of

Area PictureReader::ReadArea() {
    const int32_t x = source_->Number(), y = source_->Number(), w = source_->Number(), h = source_->Number();
    return {x + dx_, y + dy_, w, h};
}

Argb PictureReader::ReadColour() {
    return palette_.Colour(source_->Word(), occasion_, *source_);
}

Corner PictureReader::ReadPoint() {
    const double x = source_->Decimal(), y = source_->Decimal();
    return {x + dx_, y + dy_};
}

// At 16 percent a step, these lie 32 percent of the way to light, then at the plain colour, then
// 16, 32 and 64 percent of the way to dark.
PictureReader::Shades PictureReader::ReadShades() {
    const std::string name = source_->Word();
    const Argb plain = palette_.Colour(name, occasion_, *source_);
    return {Palette::Shade(plain, 2), plain, Palette::Shade(plain, -1), Palette::Shade(plain, -2),
            Palette::Shade(plain, -4)};
}

// ---- Shapes

void PictureReader::Rect() {
    // The area is read in a statement of its own here and in the shapes below: C++ leaves open
    // which argument is evaluated first, but the words must be taken in the order of the line.
    const Area area = ReadArea();
    drawing_.canvas.Rect(area, ReadColour());
}

void PictureReader::Frame() {
    const Area area = ReadArea();
    drawing_.canvas.Frame(area, ReadColour());
}

void PictureReader::Round() {
    const Area area = ReadArea();
    const int32_t radius = source_->Number();
    drawing_.canvas.Round(area, radius, ReadColour());
}

void PictureReader::Ellipse() {
    const Area area = ReadArea();
    drawing_.canvas.Ellipse(area, ReadColour());
}

void PictureReader::Line() {
    const int32_t x = source_->Number(), y = source_->Number(), x2 = source_->Number(),
                  y2 = source_->Number();
    drawing_.canvas.Line(x + dx_, y + dy_, x2 + dx_, y2 + dy_, ReadColour());
}

void PictureReader::Polygon() {
    // The colour stands before the corners, because these go on to the end of the line.
    const Argb colour = ReadColour();
    std::vector<Corner> corners;
    while (source_->HasWord())
        corners.push_back(ReadPoint());
    if (corners.size() < 3) source_->Fail("a polygon has three corners or more");
    drawing_.canvas.Polygon(corners, colour);
}

void PictureReader::Flood() {
    const int32_t x = source_->Number(), y = source_->Number();
    drawing_.canvas.Flood(x + dx_, y + dy_, ReadColour());
}

void PictureReader::Speckle() {
    const Area area = ReadArea();
    const Argb colour = ReadColour();
    drawing_.canvas.Speckle(area, colour, source_->Number());
}

// Paints four layers, each leaving an edge of those below. For 20 by 10 pixels at 0, 0 they are
// ink over all, dark 18 by 8 at 1, 1, light 18 by 7 at the same place, and plain 16 by 5 at 2, 2.
// What remains is a light rim with a dark row under it, inside an ink border.
void PictureReader::Panel() {
    const Area area = ReadArea();
    const Shades shades = ReadShades();
    const auto inner = [&](int32_t by) {
        return Area{area.x + by, area.y + by, area.w - 2 * by, area.h - 2 * by};
    };
    drawing_.canvas.Round(area, 3, palette_.Colour("ink", occasion_, *source_));
    drawing_.canvas.Round(inner(1), 2, shades.dark);
    const Area plate = inner(1);
    drawing_.canvas.Round({plate.x, plate.y, plate.w, plate.h - 1}, 2, shades.light);
    drawing_.canvas.Round({plate.x + 1, plate.y + 1, plate.w - 2, plate.h - 3}, 1, shades.plain);
}

void PictureReader::Text() {
    const int32_t x = source_->Number(), y = source_->Number();
    const Argb colour = ReadColour();
    drawing_.canvas.Text(x + dx_, y + dy_, colour, source_->Rest());
}

// Takes its letters from the fields of another picture, 'A' being field 0 and 'C' field 2.
void PictureReader::Write() {
    int32_t x = source_->Number() + dx_;
    const int32_t y = source_->Number() + dy_;
    const Drawing& letters = find_(source_->Word(), *source_);
    for (const char letter : source_->Rest()) {
        if (letter >= 'A' && letter - 'A' < letters.Fields())
            drawing_.canvas.Copy(x, y, letters.canvas, letters.Field(letter - 'A'));
        // Characters without a field, such as a space, still move on. Neighbours overlap by one
        // column: fields 8 wide stand 7 apart.
        x += letters.fieldWidth - 1;
    }
}

void PictureReader::Pixels() {
    const int32_t x = source_->Number() + dx_;
    int32_t y = source_->Number() + dy_;
    const std::vector<std::string> rows = source_->Rows();
    // Rows count as lines, so that large blocks of pixels under a "repeat" reach the limit in
    // RunLine too.
    linesRun_ += static_cast<int32_t>(rows.size());
    for (const std::string& row : rows) {
        for (size_t i = 0; i < row.size(); ++i) {
            // A dot leaves the pixel as it was, so rows can be laid over what is painted already.
            if (row[i] != '.')
                drawing_.canvas.Set(x + static_cast<int32_t>(i), y,
                                    palette_.Letter(row[i], occasion_, *source_));
        }
        ++y;
    }
}

// ---- What is drawn already

void PictureReader::Outline() {
    drawing_.canvas.Outline(ReadColour());
}

void PictureReader::Bleed() {
    drawing_.canvas.Outline(Canvas::kClear);
}

void PictureReader::Recolour() {
    const Argb from = ReadColour();
    drawing_.canvas.Recolour(from, ReadColour());
}

// Of "3,4,3" the first for the first of the chosen fields, and so on.
std::string PictureReader::ChooseForField(const std::string& list) const {
    const auto commas = static_cast<size_t>(std::ranges::count(list, ','));
    // A single entry holds for all fields, and also when none is chosen.
    if (commas == 0) return list;
    if (commas + 1 != fields_.size()) source_->Fail("\"" + list + "\" needs a number for each chosen field");
    size_t start = 0;
    // Passes one comma for each field before the current one. With fields 4, 5 and 6 chosen and 5
    // current, "3,4,3" gives start 2 and so "4". For the last entry no comma is found, and substr
    // stops at the end of the list.
    for (size_t i = 0; fields_[i] != field_; ++i)
        start = list.find(',', start) + 1;
    return list.substr(start, list.find(',', start) - start);
}

// Copies a whole picture, one field of it as in "name:2", or an area given by four numbers. "self"
// is the picture being drawn.
void PictureReader::Copy() {
    int32_t x = source_->Number(), y = source_->Number();
    const std::string word = source_->Word(), name = word.substr(0, word.find(':'));
    const Drawing& picture = name == "self" ? drawing_ : find_(name, *source_);
    // A picture made from one that changes its shape counts as changing too.
    drawing_.changesShape |= picture.changesShape;
    const Canvas& from = picture.canvas;
    Area area{0, 0, from.Width(), from.Height()};
    if (name.size() < word.size()) {
        const std::string number = ChooseForField(word.substr(name.size() + 1));
        // "own" wraps around the fields: number 7 takes field 3 of 4.
        const int32_t field = number == "own" ? occasion_.own % picture.Fields() : std::atoi(number.c_str());
        if (field < 0 || field >= picture.Fields()) source_->Fail("there is no field " + word);
        area = picture.Field(field);
        // Only a copied field is placed by its origin: with the origin 8, 15 and the target 20,
        // 30, its corner goes to 12, 15.
        x -= picture.originX, y -= picture.originY;
    } else if (source_->NumberFollows()) {
        area.x = source_->Number(), area.y = source_->Number();
        area.w = source_->Number(), area.h = source_->Number();
    }
    // These words are looked for in this order, after the area.
    const bool mirror = source_->Accept("mirror"), flip = source_->Accept("flip");
    const int32_t times = source_->Accept("times") ? source_->Number() : 1;
    drawing_.canvas.Copy(x + dx_, y + dy_, from, area, mirror, flip, times);
}

}  // namespace tarnwick::content
