/*
 * Turns the lines of a plan into a ChipStructure shared by the models it names, and into a
 * MergeChipSet if the pieces join. Read runs one source; RunLine hands a line to the method for
 * its first word, and these methods fill the structure or its last frame set. A "model" line
 * closes the plan before it and starts the next with one general set; "frames" adds a set cloned
 * from that general one, so what holds for all frames must be stated before it. EndModel checks
 * what can be judged only once a plan is complete. Results gather over several calls of Read.
 */
#include "tools/content/maps/Plans.h"

#include <algorithm>
#include <cmath>
#include <optional>
#include <utility>

#include "base/teskel/ui/sprite/Seb.h"
#include "framework/map/CellArea.h"
#include "framework/map/Records.h"
#include "framework/map/data/ChipObject.h"

namespace tarnwick::content {

using chips::CellsOf;
using chips::Dir;
using chips::Rect;
using chips::RouteKind;
using chips::Size;
using chips::data::ChipObject;
using chips::data::ChipStructure;
using chips::data::FrameSet;
using chips::data::MergeChipSet;
using velto::teskel::ui::Seb;

namespace {

// A letter between two cells: what the step to the right or down costs, what the step back does, and
// whether a wall stands there.
struct Side {
    char letter;
    RouteKind forth, back;
    bool wall = false;
};
constexpr Side kSides[] = {
    {'.', RouteKind::Move, RouteKind::Move},       {'#', RouteKind::Stop, RouteKind::Stop},
    {'W', RouteKind::Stop, RouteKind::Stop, true}, {'D', RouteKind::Move, RouteKind::Move, true},
    {'~', RouteKind::Harf, RouteKind::Harf},       {'!', RouteKind::Weak, RouteKind::Weak},
    {'_', RouteKind::None, RouteKind::None},       {'>', RouteKind::Move, RouteKind::Stop},
    {'<', RouteKind::Stop, RouteKind::Move},       {'v', RouteKind::Move, RouteKind::Stop},
    {'^', RouteKind::Stop, RouteKind::Move}};

const Side* FindSide(char letter, bool besideCells) {
    // Arrows along the wrong axis are refused: "<" and ">" belong between cells of one row, "^"
    // and "v" between rows. They give null, just like an unknown letter.
    const std::string_view otherAxis = besideCells ? "^v" : "<>";
    const Side* side = std::ranges::find(kSides, letter, &Side::letter);
    return side == std::end(kSides) || otherAxis.find(letter) != std::string_view::npos ? nullptr : side;
}

// Turning a set turns its routes and heights, but it mirrors its places, misplaces its walls and leaves its
// objects out.
bool CanBeTurned(const FrameSet& set) {
    // Waiting places need no test of their own, since ReadGroup accepts them only in a group that
    // has a place to stay.
    return set.UsageNodes().empty() && set.Objects.empty() &&
           std::ranges::all_of(set.Borders,
                               [](const FrameSet::Walls& walls) { return walls == FrameSet::Walls{}; });
}

// The first frame of a direction for which the map would turn a set of the plan, and not mirror it.
std::optional<int32_t> FindTurnedFrame(const Model& model, const ChipStructure& plan) {
    if (!model.rotation) return std::nullopt;
    const auto& starts = model.rotation->Frames;
    // A plan of one set whose model has no frame for two or more directions counts as mirrored,
    // and then a frame across from the model's own is passed over.
    const bool mirrors = plan.Frames.size() == 1 && std::ranges::count(starts, -1) >= 2;
    for (int32_t dir = 0; dir < Dir::END; dir++) {
        const int32_t frame = starts[dir];
        if (frame == -1 || Seb::IsFlipFrame(frame) || dir == model.rotation->Base(model.frame)) continue;
        if (mirrors && model.rotation->IsAcross(frame, model.frame)) continue;
        const auto isItsOwn = [&](const FrameSet& set) {
            // Only a range of exactly this frame counts: {4, 4} settles frame 4, while {4, 6} does
            // not, because the map would still turn that set.
            return std::ranges::count(set.Frame, FrameSet::Range{frame, frame}) > 0;
        };
        if (std::ranges::none_of(plan.Frames, isItsOwn)) return frame;
    }
    return std::nullopt;
}

}  // namespace

void PlanReader::Read(Source source) {
    // Points at the parameter, so the reading methods work only while this call runs.
    source_ = &source;
    // Drops the plan of an earlier source, which EndModel leaves in place; otherwise lines before
    // the first "model" would change it.
    structure_ = nullptr;
    while (source.NextLine())
        RunLine();
    // No line closes the last plan, so it is checked here.
    EndModel();
}

void PlanReader::RunLine() {
    static const std::map<std::string_view, void (PlanReader::*)()> lines = {
        {"passing", &PlanReader::ReadPassing},     {"priority", &PlanReader::ReadPriority},
        {"capacity", &PlanReader::ReadCapacity},   {"blind", &PlanReader::ReadBlind},
        {"join", &PlanReader::ReadJoin},           {"frames", &PlanReader::BeginFrames},
        {"routes", &PlanReader::ReadRoutes},       {"sides", &PlanReader::ReadSides},
        {"height", &PlanReader::ReadHeight},       {"groups", &PlanReader::ReadGroups},
        {"obstacles", &PlanReader::ReadObstacles}, {"stay", &PlanReader::ReadStay},
        {"wait", &PlanReader::ReadWait},           {"queue", &PlanReader::ReadQueue},
        {"object", &PlanReader::ReadObject},       {"enter", &PlanReader::ReadEnter}};
    const std::string& word = source_->Word();
    // Handled apart from the table, as the one line that needs no open plan.
    if (word == "model") return BeginModel();
    const auto line = lines.find(word);
    // Fail must not return: `line` and `structure_` are used right after these checks.
    if (line == lines.end()) source_->Fail("a plan doesn't know \"" + word + "\"");
    if (!structure_) source_->Fail("a line \"model NAME\" comes first");
    (this->*line->second)();
}

// ---- What holds for all frames

void PlanReader::BeginModel() {
    EndModel();
    // Kept for EndModel, whose complaints come up many lines later but should point at this one.
    head_ = source_->Here();
    structure_ = New<ChipStructure>(nullptr, nullptr);
    structure_->SetType(chips::data::RouteType::Custom);
    structure_->UsageCapacity = -1;
    mergeSet_ = nullptr;
    ownFrames_.clear();
    family_.clear();
    do {
        const Model& model = *family_.emplace_back(&models_.Find(source_->Word(), *source_));
        // Frame sets take their size from the first model, so the others must match it.
        if (model.size != family_[0]->size) source_->Fail("models of one plan must be of one size");
        // The whole family shares one structure. An id met before, in this source or an earlier
        // one, is refused.
        if (!structures_.emplace(model.id, structure_).second)
            source_->Fail(model.name + " has a plan already");
    } while (source_->HasWord());
    // This is the general set. Its two node lists, one for places to stay and one for waiting, are
    // indexed by NodeType.
    structure_->Frames.emplace_back(structure_.Get(), family_[0]->size).Nodes.resize(2);
}

void PlanReader::EndModel() {
    if (!structure_) return;
    const auto fail = [&](const std::string& why) {
        source_->Return(head_);
        source_->Fail(why);
    };
    // Pattern 0 is the one without neighbours, which a "join" line without sides fills.
    if (mergeSet_ && mergeSet_->frames_[0] == -1)
        fail("what joins needs a frame for standing alone: \"join FRAME\" without sides");
    // If all sets can be turned, no direction can go wrong. Otherwise the models are checked one
    // by one, as each brings its own rotation.
    if (std::ranges::all_of(structure_->Frames, CanBeTurned)) return;
    for (const Model* model : family_) {
        if (const auto frame = FindTurnedFrame(*model, *structure_)) {
            fail("places, walls and objects of " + model->name + " can't be turned for its frame " +
                 std::to_string(*frame) + ": let that direction begin at a mirrored frame, from 10000");
        }
    }
}

void PlanReader::ReadCapacity() {
    structure_->UsageCapacity = ReadNumber(*source_, 0);
}

void PlanReader::ReadBlind() {
    using Styles = ChipStructure::BlindStyles;
    if (!source_->NumberFollows()) {
        // The word's place in this list becomes the enum value, so the list must keep the order of
        // BlindStyles.
        structure_->BlindStyle =
            static_cast<Styles>(Choose(source_->Word(), {"none", "half", "all"}, *source_));
        return;
    }
    structure_->BlindStyle = Styles::Custom;
    for (int32_t* percent :
         {&structure_->BlindX, &structure_->BlindY, &structure_->BlindW, &structure_->BlindH})
        *percent = ReadNumber(*source_, 0, 100);
    // The four numbers are two corners, despite the names BlindW and BlindH: 10 20 60 80 passes,
    // while 50 0 40 100 fails because 40 <= 50.
    if (structure_->BlindW <= structure_->BlindX || structure_->BlindH <= structure_->BlindY)
        source_->Fail("this hides nobody: the second corner lies beyond the first");
}

void PlanReader::ReadJoin() {
    // The first "join" line creates the set for the whole family, and later ones add frames to it.
    // Its id is its index in mergeSets_.
    if (!mergeSet_) {
        mergeSet_ = mergeSets_.emplace_back(New<MergeChipSet>(u""));
        mergeSet_->id_ = static_cast<int32_t>(mergeSets_.size()) - 1;
        mergeSet_->name_ = String::FromUtf8(family_[0]->name);
        for (const Model* model : family_)
            mergeSet_->modelIds_.push_back(model->id);
    }
    const int32_t frame = CheckedFrame(source_->Number());
    MergeChipSet::Pattern pattern = MergeChipSet::GetPatterns()[0];
    while (source_->HasWord()) {
        const int32_t cell = Choose(
            source_->Word(),
            {"up-left", "up", "up-right", "left", "right", "down-left", "down", "down-right"}, *source_);
        const int32_t place = cell < 4 ? cell : cell + 1;  // the middle is the piece itself
        // "right" is number 4 in the list and becomes place 5, which is row 1, column 2.
        pattern[place / 3][place % 3] = true;
    }
    const auto id =
        std::ranges::find(MergeChipSet::GetPatterns(), pattern) - MergeChipSet::GetPatterns().begin();
    // For an unlisted pattern the search ends at PATTERNS, which must be ruled out before the
    // number is used as an index into frames_.
    if (id == MergeChipSet::PATTERNS) source_->Fail("the map doesn't look for these neighbours together");
    // -1 marks a pattern without a frame, so another old value means a second line for the same
    // neighbours.
    if (std::exchange(mergeSet_->frames_[id], frame) != -1)
        source_->Fail("these neighbours have a frame already");
}

// ---- Frame sets

int32_t PlanReader::CheckedFrame(int32_t frame) const {
    // The frame is looked up in the sprite set of each model, as they all use this plan.
    for (const Model* model : family_)
        models_.CheckFrame(model->set, frame, *source_);
    return frame;
}

void PlanReader::BeginFrames() {
    // Cloned from the first set and not from the previous one, so what one "frames" section says
    // doesn't reach the next.
    structure_->Frames.push_back(structure_->Frames.front().Clone());
    Set().Frame.clear();
    do {
        const auto [first, last] = source_->Range();
        if (first > last) source_->Fail("the smaller frame comes first");
        for (int32_t frame = first; frame <= last; frame++) {
            // ownFrames_ spans the whole plan, so a frame can belong to one set only. A range from
            // 3 to 5 enters 3, 4 and 5.
            if (!ownFrames_.insert(CheckedFrame(frame)).second)
                source_->Fail("frame " + std::to_string(frame) + " comes twice");
        }
        // The map takes the set of a single frame as it stands, without turning it.
        if (first == last && family_[0]->SizeIn(first) != family_[0]->size) {
            source_->Fail("a turned frame can't have a plan of its own alone");
        }
        Set().Frame.push_back({first, last});
    } while (source_->HasWord());
}

void PlanReader::ReadRoutes() {
    using chips::data::RouteType;
    static constexpr RouteType kTypes[] = {RouteType::Move, RouteType::Stop, RouteType::None};
    const RouteType type = kTypes[Choose(source_->Word(), {"open", "leave", "beneath"}, *source_)];
    Set().DeriveRoutes(type);
    // Below a "frames" line there are two sets or more, and then the route type of the structure
    // stays as it was.
    if (structure_->Frames.size() == 1) structure_->SetType(type);
}

void PlanReader::ReadEnter() {
    std::set<int32_t> ways;
    do {
        ways.insert(ReadDirection(*source_));
    } while (source_->HasWord());
    const Rect all(0, 0, Set().Cells().Width, Set().Cells().Height);
    for (const auto [x, y] : CellsOf(all)) {
        for (int32_t dir = 0; dir < Dir::END; dir++) {
            const chips::Location next = chips::Location(x, y) + Dir::GetCellOffset(dir);
            // Sides between two cells of the model open, and on the outline those whose direction
            // was named. For two cells in a row and the direction right, one may cross the middle
            // and the right end, while the other sides stop.
            const bool open = all.Contains(next.Xi, next.Yi) || ways.contains(dir);
            // Writes the step out and the step back together, over what earlier lines set there.
            // Walls in Borders stay untouched.
            Set().Route[y + 1][x + 1][dir] = Set().Route[next.Yi + 1][next.Xi + 1][(dir + 2) % Dir::END] =
                open ? RouteKind::Move : RouteKind::Stop;
        }
    }
}

chips::Grid<char> PlanReader::ReadLettersOf(const Size& size) {
    // Remembered so that a complaint about the size points at the start of the drawing and not
    // behind it.
    const Source::Place head = source_->Here();
    const chips::Grid<char> letters = ReadLetters(*source_);
    if (Size(letters.Width(), letters.Height()) == size) return letters;
    source_->Return(head);
    source_->Fail(family_[0]->name + " needs " + std::to_string(size.Height) + " rows of " +
                  std::to_string(size.Width) + " letters here");
}

// Cells are at the odd places of the drawing, corners at the even ones, and sides between them.
void PlanReader::ReadSides() {
    const Source::Place head = source_->Here();
    const Size cells = Set().Cells();
    // Two cells beside each other take 5 by 3 letters, as the outline is drawn too.
    const chips::Grid<char> letters = ReadLettersOf({2 * cells.Width + 1, 2 * cells.Height + 1});
    for (const auto [column, row] : CellsOf({0, 0, letters.Width(), letters.Height()})) {
        const char letter = letters[row][column];
        const bool beside = row % 2 == 1;
        if (column % 2 == row % 2) {
            if (letter != (beside ? 'o' : '+'))
                FailInRow(*source_, head, row, "cells are \"o\" and corners \"+\"");
            continue;
        }
        const Side* side = FindSide(letter, beside);
        if (!side) FailInRow(*source_, head, row, std::string("\"") + letter + "\" is no such side");
        // The cell to its right or below it, which the routes with their ring have at x + 1, y + 1.
        const int32_t x = column / 2, y = row / 2;
        // For two such cells, row 1, column 2 gives x = 1, y = 0: forth goes to Route[1][1][RIGHT]
        // of the left cell, back to Route[1][2][LEFT] of the right one, and the wall to
        // Borders[0][1][0]. On the outline, one of the two steps falls into the ring.
        Set().Route[beside ? y + 1 : y][beside ? x : x + 1][beside ? Dir::RIGHT : Dir::DOWN] = side->forth;
        Set().Route[y + 1][x + 1][beside ? Dir::LEFT : Dir::UP] = side->back;
        Set().Borders[y][x][beside ? 0 : 1] = side->wall;
    }
}

// "at X Y", or else all.
Rect PlanReader::ReadCells() {
    const Rect all(0, 0, Set().Cells().Width, Set().Cells().Height);
    if (!source_->Accept("at")) return all;
    const int32_t x = source_->Number(), y = source_->Number();
    if (!all.Contains(x, y)) source_->Fail(family_[0]->name + " has no such cell");
    return {x, y, 1, 1};
}

void PlanReader::ReadHeight() {
    const int32_t height = source_->Number();
    for (const auto [x, y] : CellsOf(ReadCells()))
        Set().Height[y][x] = height;
}

void PlanReader::ReadGroups() {
    constexpr int32_t kGroups = 32;
    std::vector<int32_t> groups;
    do {
        // The list ends at the first word that is no number, which leaves "at X Y" to ReadCells.
        groups.push_back(ReadNumber(*source_, 0, kGroups - 1));
    } while (source_->NumberFollows());
    for (const auto [x, y] : CellsOf(ReadCells()))
        Set().Groups[y][x] = Array<int32_t>::Of(groups);
}

void PlanReader::ReadObstacles() {
    const Source::Place head = source_->Here();
    // Letters stand for sub-cells here, not for cells, and the drawing replaces the whole grid.
    // ReadNode tests places against it, so it belongs before them.
    const chips::Grid<char> letters = ReadLettersOf({Set().Obstacle.Width(), Set().Obstacle.Height()});
    for (const auto [x, y] : CellsOf({0, 0, letters.Width(), letters.Height()})) {
        if (letters[y][x] != '#' && letters[y][x] != '.')
            FailInRow(*source_, head, y, "only \"#\" and \".\" go here");
        Set().Obstacle[y][x] = letters[y][x] == '#';
    }
}

// A group begins with its first place to stay.
int32_t PlanReader::ReadGroup(bool mayBegin) {
    const int32_t group = source_->Number();
    const auto known = std::ssize(Set().UsageNodes());
    if (mayBegin && group == known) {
        for (auto& groups : Set().Nodes)
            groups.emplace_back();
        Set().Queue.emplace_back(group);
    } else if (group < 0 || group >= known) {
        source_->Fail("group " + std::to_string(mayBegin ? known : group) + " has no place to stay yet");
    }
    return group;
}

void PlanReader::ReadNode(NodeType type) {
    const int32_t group = ReadGroup(type == NodeType::Usage);
    const double a = source_->Decimal(), b = source_->Decimal();
    const int32_t height = source_->Number();
    const Size cells = Set().Cells();
    // Waiting places may lie beyond the model and skip this test. The edge itself still counts as
    // on it.
    if (type == NodeType::Usage && (a < 0 || a > cells.Width || b < 0 || b > cells.Height)) {
        source_->Fail("this place isn't on " + family_[0]->name);
    }
    // Rounding down sends -0.1 to a sub-cell below 0, outside the grid; a plain cast would make it
    // 0 and test an obstacle on the model instead.
    const auto third = [](double place) { return ToInt(std::floor(place * chips::ViewMode::SUB_CELLS)); };
    const auto& obstacles = Set().Obstacle;
    if (Rect(0, 0, obstacles.Width(), obstacles.Height()).Contains(third(a), third(b)) &&
        obstacles[third(b)][third(a)])
        source_->Fail("an obstacle stands on this place");
    // (a, b) is counted from the back corner of the first cell, but a node from the picture of the last cell.
    const chips::PointF corner = view_.GetCellPositionF(static_cast<float>(a - cells.Width + 1),
                                                        static_cast<float>(b - cells.Height + 1));
    // PlanSketch::OnGround adds the same shift, so both must change together. With a width of 2, a
    // = 0.5 reaches the view as -0.5.
    const int32_t toCorner = view_.Mode == chips::ViewMode::Modes::Isometric ? view_.XStep.X : 0;
    auto& nodes = Set().Nodes[static_cast<size_t>(type)][group];
    if (group >= chips::kMaxNodes || std::ssize(nodes) >= chips::kMaxNodes)
        source_->Fail("these are too many places");
    // The id counts within one group and one type, being the length of the list before this node.
    // The direction is read last because it ends the line.
    nodes.push_back({.Type = type,
                     .Group = group,
                     .Id = static_cast<int32_t>(nodes.size()),
                     .Pos{ToInt(std::round(corner.X)) + toCorner, ToInt(std::round(corner.Y)), height},
                     .Dir = ReadDirection(*source_),
                     .Chara = -1});
}

void PlanReader::ReadQueue() {
    using chips::data::QueueLogics;
    using chips::data::QueuePoints;
    // The group must be known, so its first place to stay comes before its queue. "straight" is
    // tried before "every" and has to be written in that order.
    chips::data::QueueData& queue = Set().Queue[ReadGroup(false)];
    queue.Point = static_cast<QueuePoints>(Choose(source_->Word(), {"outside", "inside"}, *source_));
    if (source_->Accept("straight")) queue.Logic = QueueLogics::Straight;
    if (source_->Accept("every")) queue.Interval = ReadNumber(*source_, 0);
}

void PlanReader::ReadObject() {
    const auto object = New<ChipObject>();
    object->Id = static_cast<int32_t>(Set().Objects.size());
    if (!source_->NumberFollows()) {
        const std::string& name = source_->Word();
        if (!models_.sets.contains(name)) source_->Fail("there is no sprite set \"" + name + "\"");
        object->Seb = models_.sets.at(name);
    }
    const auto readFrame = [&] {
        const int32_t frame = source_->Number();
        // Without the name of a sprite set, the frame belongs to the models' own sets and must
        // exist in each of them.
        if (object->Seb == -1) return CheckedFrame(frame);
        models_.CheckFrame(object->Seb, frame, *source_);
        return frame;
    };
    object->Frame = readFrame();
    if (source_->Accept("to")) {
        object->PlayEnd = readFrame();
        // The number after "hold" is stored less one: 3 gives 2, and 0 gives -1, which the check
        // below refuses.
        if (source_->Accept("hold")) object->PlayWait = source_->Number() - 1;
        object->Play = !source_->Accept("still");
        if (object->PlayEnd < object->Frame || object->PlayWait < 0) source_->Fail("this loop shows nothing");
    }
    // The optional words are tried once and in this order, so "hidden" comes after "back" or
    // "front".
    if (source_->Accept("back")) object->Layer = ChipObject::Layers::Back;
    if (source_->Accept("front")) object->Layer = ChipObject::Layers::Front;
    object->Show = !source_->Accept("hidden");
    Set().Objects.push_back(object);
}

}  // namespace tarnwick::content
