// Draws the pictures of the content from their sources. content/README.md tells what a source can say.
#pragma once

#include <functional>
#include <map>

#include "tools/content/Palette.h"

namespace tarnwick::content {

// A picture with its fields: parts of one size, side by side, from which sprite sets are cut.
struct Drawing {
    struct Spot {
        int32_t x, y;  // from the origin
    };
    // A field that hides agents who stand behind its foot. It is drawn together with the fields that own it;
    // a field that is a frame of its own is its only owner.
    struct Part {
        int32_t field;
        Spot foot;
        int32_t firstOwner, lastOwner;
    };
    struct Mark {
        int32_t field, number;
        Spot spot;
    };

    Canvas canvas;
    int32_t fieldWidth = 0, fieldHeight = 0;
    int32_t originX = 0, originY = 0;  // the point of each field that stands where the game draws it
    std::string options;               // how the game loads it: ",bi", ",q+5", see ResourceList.h
    bool isBuilding = false;           // its solids have edges, and its sprites are cut close
    bool changesShape = false;         // in other variants, so that it can't be cut close
    int32_t fieldsAskedFor = 0;        // of a building; the last row may have room for more
    std::vector<Part> parts;
    std::vector<Mark> marks;

    int32_t Fields() const;
    int32_t Frames() const;  // the fields before the first that is a part of others
    Area Field(int32_t number) const;
};

class PictureReader {
public:
    // How the reader finds pictures to copy from.
    using Find = std::function<const Drawing&(const std::string& name, const Source& source)>;

    PictureReader(const Palette& palette, Occasion occasion, Find find)
        : palette_(palette), occasion_(occasion), find_(std::move(find)) {}

    Drawing Read(Source source);

private:
    static constexpr int32_t kCellWidth = 60, kCellHeight = 30;  // of the map's ground

    struct Command {
        std::string_view name;
        void (PictureReader::*run)();
    };
    static const Command kCommands[];

    void RunInFields();
    void ChooseField(int32_t field);
    void RunLine();
    void SetSize();
    void SetCells();
    void MakeCells(int32_t count, int32_t width, int32_t height, int32_t inRow);
    void SetOrigin();
    void SetOptions();
    void Cell();
    void Repeat();
    void Only();
    void Some();
    void Rect();
    void Frame();
    void Round();
    void Ellipse();
    void Line();
    void Polygon();
    void Flood();
    void Speckle();
    void Tile();
    void Block();
    void SetGround();
    int32_t MakeSite();  // tells how many fields it has
    void SetSite() { MakeSite(); }
    void SetBuilding();
    void At();
    void Box();
    void Plate();
    void SetTurn();
    void Sheet();
    void Tube();
    void Drum();
    void Rod();
    void Stands();
    void Mark();
    void Panel();
    void Text();
    void Write();
    void Pixels();
    void Outline();
    void Bleed();
    void Recolour();
    void Copy();

    Area ReadArea();
    Argb ReadColour();
    std::string ChooseForField(const std::string& list) const;
    Corner ReadPoint();
    // Colour words with their shades: light, itself, dark.
    struct Shades {
        Argb light, plain, dark, darker, edge;
    };
    Shades ReadShades();
    // Three numbers: cells to the lower right, cells to the lower left, pixels up.
    struct Cells {
        double a = 0, b = 0, h = 0;
    };
    Cells ReadCells();
    Cells Turned(const Cells& place) const;
    Corner OnGround(const Cells& place) const;
    Corner OnScreen(const Cells& turned) const;
    Drawing::Spot FromOrigin(const Cells& place) const;
    void DrawEdge(const std::vector<Corner>& face, Argb colour);
    // The ground of a x b map cells as a polygon, whose top corner is the first.
    static std::vector<Corner> Ground(Corner top, double a, double b);

    const Palette& palette_;
    Occasion occasion_;
    Find find_;
    Source* source_ = nullptr;
    Drawing drawing_;
    int32_t field_ = 0;                 // the one that is drawn in
    std::vector<int32_t> fields_;       // that lines are drawn in; none for the whole picture
    int32_t dx_ = 0, dy_ = 0;           // of repeated lines
    int32_t depth_ = 0, linesRun_ = 0;  // of commands in one another; with all repeats
    std::map<int32_t, int32_t> turns_;  // quarter turns of what stands on the ground, for each field
    Corner ground_;                     // the top corner of the map's ground in each field
};

}  // namespace tarnwick::content
