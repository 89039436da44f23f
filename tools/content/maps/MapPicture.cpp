/*
 * Draws a whole map or a single model with the game's classes, into a Canvas and without a window.
 * DrawFromMapFolder builds the archives, loads tables, pictures and a map, and then chooses:
 * DrawMap if the name is that map's, otherwise DrawModel twice, for the frame and its mirror. Both
 * go through Photograph, which renders a part of the plane off screen and copies its pixels. The
 * order of the steps matters: archives must be built before they are loaded, and the display must
 * stay open until the pictures are disposed of.
 */
#include "tools/content/maps/MapPicture.h"

#include <algorithm>
#include <functional>

#include "base/teskel/graphics/Offscreen.h"
#include "base/teskel/ui/draw/Graphics.h"
#include "base/teskel/ui/sprite/Seb.h"
#include "framework/map/CellArea.h"
#include "framework/map/VfMap.h"
#include "framework/map/data/MapFolder.h"
#include "framework/map/data/ModelCore.h"
#include "game/resource/Resource.h"
#include "host/loop/Application.h"
#include "tools/content/Build.h"
#include "tools/content/maps/MapArchive.h"
#include "tools/content/maps/PlanSketch.h"
#include "tools/content/tables/Tables.h"

namespace tarnwick::content {
namespace {

namespace fs = std::filesystem;
using chips::Point;
using chips::Rect;
using chips::data::ModelCore;
using velto::teskel::graphics::Offscreen;
using velto::teskel::ui::Graphics;
using velto::teskel::ui::Image;
using velto::teskel::ui::Seb;

constexpr int32_t kBackground = velto::teskel::ui::OpaqueColor(0xC8D0D8);

// Draws all its models as they are, by daylight.
class PlainMap : public chips::VfMap {
    void OnStaticRenderMapChip(Graphics& g, chips::VfMapChip& chip, IChipModel& model, int32_t frame,
                               int32_t groundHeight, int32_t, chips::VfBuilding*) override {
        ModelCore::GetCore(model)->Render(g, chip, groundHeight, frame, {}, true);
    }
    void OnDynamicRenderMapChip(Graphics& g, chips::VfMapChip& chip, IChipModel& model, int32_t frame,
                                int32_t groundHeight, int32_t floorHeight,
                                chips::VfBuilding* building) override {
        // Only models with the NonStatics flag are painted in this pass, in the same way as in the
        // static one.
        if (ModelCore::GetCore(model)->Check(ModelCore::Flags::NonStatics))
            OnStaticRenderMapChip(g, chip, model, frame, groundHeight, floorHeight, building);
    }
};

// What `paint` draws in this part of the plane.
Canvas Photograph(const Rect& part, const std::function<void(Graphics&)>& paint) {
    const Ref<Image> image = Image::CreateImage(part.Width, part.Height);
    Offscreen::Render(image, [&](Graphics& g, Offscreen& target) {
        target.Clear(kBackground);
        g.LinearFilter(false);
        // Shifts the plane so that the top left corner of `part` falls on pixel 0, 0. The corner
        // may have negative coordinates, as it does for most sprites around their anchor.
        g.SetOrigin(static_cast<float>(-part.X), static_cast<float>(-part.Y));
        paint(g);
        return true;
    });
    Canvas canvas(part.Width, part.Height);
    for (const auto [x, y] : chips::CellsOf({0, 0, part.Width, part.Height}))
        canvas.Set(x, y, static_cast<Argb>(image->GetARGBPixel(x, y)));
    return canvas;
}

Canvas DrawMap(chips::VfMap& map) {
    constexpr int32_t kHighest = 120;  // of what may stand on the last row
    const Rect ground = map.ViewRange();
    // What stands at the back can rise above the view range, so the picture starts kHighest
    // further up and grows by as much: a range from 0 to 300 is drawn from -120 to 300.
    return Photograph({ground.X, ground.Y - kHighest, ground.Width, ground.Height + kHighest},
                      [&](Graphics& g) {
                          // The static pass goes first, so that the dynamic one paints over it.
                          map.OnStaticRender(g);
                          map.OnDynamicRender(g);
                      });
}

// The area around the model's cells and all that it shows, counted from its anchor chip.
Rect BoundsOf(const chips::VfMap& map, const ModelCore& model, int32_t frame) {
    constexpr int32_t kMargin = 12;
    Rect bounds;
    if (const Ref<Seb> seb = model.GetSeb()) bounds = seb->GetBRect(frame);
    if (Seb::IsFlipFrame(frame)) bounds.X += map.SIZE_W();
    // The sprite may be smaller than the ground it stands on, or there may be none, so the cells
    // are joined to its box.
    for (const auto [xi, yi] : chips::CellsOf(chips::Footprint(0, 0, model.GetSize(frame)))) {
        const Point at = map.GetCellPosition(xi, yi);
        bounds = chips::Joined(bounds, {at.X, at.Y, map.SIZE_W(), map.SIZE_H()});
    }
    return chips::Grown(bounds, kMargin);
}

Canvas DrawModel(const chips::VfMap& map, const ModelCore& model, int32_t frame) {
    constexpr int32_t kTimes = 4;
    const Rect bounds = BoundsOf(map, model, frame);
    // The anchor chip is drawn at 0, 0 of the plane, which Photograph moves to -bounds.X,
    // -bounds.Y of the picture. PlanSketch is given the same point, in pixels before the
    // enlarging, and kTimes beside it. If one of them changes, the plan no longer lies on the
    // model.
    const Canvas picture = Photograph(bounds, [&](Graphics& g) {
        if (model.GetSeb()) model.Draw(g, 0, 0, 0, frame, map, 0, nullptr, true);
    });
    // Enlarged before the plan is drawn, so that the sketch isn't blown up along with the pixels.
    Canvas large = picture.Enlarged(kTimes);
    PlanSketch(large, map.ViewMode(), Point(-bounds.X, -bounds.Y), kTimes).Draw(*model.GetFrameSet(frame));
    return large;
}

// The pictures may differ in height, since a mirrored model has its sides swapped. The taller one
// sets the height and both start at the top.
Canvas SideBySide(const Canvas& left, const Canvas& right) {
    Canvas both(left.Width() + right.Width(), std::max(left.Height(), right.Height()));
    both.Copy(0, 0, left, {0, 0, left.Width(), left.Height()});
    both.Copy(left.Width(), 0, right, {0, 0, right.Width(), right.Height()});
    return both;
}

void LoadPictures(const std::vector<std::string>& archives) {
    using Archives = resource::Resource;
    // Goes through the game's records and not the given names, so a name without a record is
    // passed over without an error.
    for (int32_t record = 0; record < Archives::ARCHIVES; record++) {
        if (std::ranges::count(archives, String(Archives::Get(record).name).ToUtf8()) > 0)
            Archives::Load(record);
    }
}

// A model is drawn in the view of any map of its folder.
std::string ChooseMap(const fs::path& folder, const std::string& name) {
    // The map that was asked for comes first. For a model, whichever map the directory happens to
    // list first will do.
    if (exists(folder / (name + ".map"))) return name;
    for (const auto& entry : fs::directory_iterator(folder)) {
        if (entry.path().extension() == ".map") return entry.path().stem();
    }
    throw SourceError(folder.string() + " has no map");
}

}  // namespace

Canvas DrawFromMapFolder(const fs::path& sources, const fs::path& output, const std::string& folder,
                         const std::string& name, int32_t frame) {
    const MapArchive maps(sources, folder);
    std::vector<std::string> archives = maps.Pictures();
    // The folder's own archive holds the maps, so it is built along with the pictures.
    // LoadPictures below gets only the picture archives.
    archives.push_back(folder);
    Build(sources, output, archives);
    // Besides giving the names, this loads the tables, which must be there before the map and its
    // model cores are used.
    const Names names = LoadTables(sources / "tables", ReadResources(Source(sources / "resources.txt")));

    const auto display = host::Display::OpenHeadless(1, 1);
    resource::Resource::OpenContent();
    host::Assets::SetFolder(fs::absolute(output));
    LoadPictures(maps.Pictures());
    // Declared after the display and so destroyed before it, also when an error is thrown further
    // down: the pictures are disposed of while the display still exists.
    const Finally beforeTheDisplay([] {
        for (const auto& pictures : velto::teskel::ui::ResourceManager::All())
            pictures->Dispose();
    });
    const std::string mapName = ChooseMap(maps.Folder(), name);
    const auto map = New<PlainMap>();
    map->Load(String::FromUtf8(folder), String::FromUtf8(mapName + ".mab"));
    // A map wins over a model of the same name.
    if (mapName == name) return DrawMap(*map);

    const std::optional<int32_t> id = names.Find(maps.Table(), name);
    if (!id) throw SourceError(folder + " has neither a map nor a model \"" + name + "\"");
    const ModelCore& model = *map->Folder().Core(*id);
    // The frame is settled before the check below, so the usual frame is checked like one that was
    // given. A model without a sprite set has no length to check against.
    if (frame < 0) frame = model.GetFrame();
    if (model.GetSeb() && frame >= model.GetSeb()->Length())
        throw SourceError(name + " has no frame " + std::to_string(frame));
    return SideBySide(DrawModel(*map, model, frame), DrawModel(*map, model, Seb::GetFlipFrame(frame, 1)));
}

}  // namespace tarnwick::content
