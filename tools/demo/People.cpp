/*
 * Moves figures over the map by tasks that they queue for themselves, and draws them with the
 * light and depth of the place where they stand. A traveller queues his whole errand in the
 * constructor and then only answers for his stays in DoTask; the watchman queues one more side of
 * his round whenever his queue is empty. Person::OnUpdate runs the queue and counts steps, and
 * that count then chooses pose and frame when the figure is drawn.
 */
#include "tools/demo/People.h"

#include "base/teskel/ui/sprite/Seb.h"
#include "framework/map/CellArea.h"
#include "framework/map/VfBuilding.h"
#include "framework/map/VfMap.h"
#include "framework/map/draw/Scopes.h"
#include "game/R.h"
#include "game/data/facilities/ChipModel.h"
#include "tools/demo/FormsDemo.h"

namespace tarnwick::demo {
namespace {

using namespace velto::framework::map;
using tarnwick::data::ChipModel;
using velto::teskel::ui::Seb;

const velto::teskel::ui::Id kStay{1, u"demo.Traveller", u"STAY"};

// Takes the first chip of that model and throws if there is none, so no traveller can be made on a
// map that lacks the way in or out.
Point FindMarker(const VfMap& map, int32_t model) {
    for (const VfMapChip* chip : map.Mapchips()) {
        if (chip->ModelId() == model) return chip->GetCenter();
    }
    throw Exception(u"the map has no " + ChipModel::Get(model).name_);
}

}  // namespace

Person::Person(const Ref<VfMap>& map, int32_t clothes) : MapObject(map), clothes_(clothes) {}

void Person::OnUpdate() {
    task_->Update();
    // Counts updates in a row that moved the figure, and falls back to 0 as soon as it stands.
    // Drawing uses it both as the sign of walking and as the clock of the animation.
    steps_ = Position == LastPosition() ? 0 : steps_ + 1;
}

void Person::OnDynamicRender(Graphics& g) {
    constexpr int32_t kStepsPerFrame = 3;
    const VfMapChip* chip = GetMapchip();
    if (!chip) return;
    // The arrival is asked first, so the target building is not touched while the figure is still
    // on its way.
    const bool sits = targetNodeArrived_ && targetBuild_->GetUsageHeight(targetNodeGroup_, targetNodeId_) > 0;
    const int32_t pose = sits ? R::Body::SIT_U : steps_ > 0 ? R::Body::WALK_U : R::Body::STAND_U;
    Seb& seb = *R::Body::seb()[pose + dir_];
    // Three steps share one picture: after 7 steps 7 / 3 = 2, which WrapFrame then fits to the
    // length of the set.
    const int32_t frame = seb.WrapFrame(steps_ / kStepsPerFrame);
    const Seb::CustomImages dress{
        {R::Body::Image::IMG_00, R::Body::img()[R::Body::Image::IMG_00 + clothes_]}};

    const pushed::Pop light = PushSurfaceLight(g, *chip, ShadeStyles::Surface, 0);
    // The same frame is drawn once for each slice, clipped to it and at its depth, so one figure
    // can be partly behind and partly in front of its surroundings.
    for (const objects::RenderPartition& slice : GetRenderPartition(seb, frame)) {
        g.PushImageClip(slice.Clip.X, slice.Clip.Y, slice.Clip.Width, slice.Clip.Height);
        const pushed::Pop clip(g, &Graphics::PopImageClip, true);
        g.SetDepth(slice.Depth);
        seb.DrawFrame(g, Position.X, Position.Y - static_cast<float>(GetFloorHeight()), seb.img(), dress,
                      frame, -1);
    }
}

// ---- Travellers

Traveller::Traveller(const Ref<VfMap>& map, int32_t number) : Person(map, number % 16), number_(number) {
    Position = FindMarker(*map, ChipModel::ID_ENTRYPOINT_IN);
    AddVisit(At(At(map->ModelTable(), ChipModel::ID_CHECKIN_COUNTER), 0), 0);

    VfMap::Buildings others = map->GetBuildings();
    // The counter has been visited already, and a building without node groups would make the
    // remainder below divide by zero.
    std::erase_if(others, [](const Ref<VfBuilding>& building) {
        return building->GetNodeGroupNum() == 0 || building->ModelId() == ChipModel::ID_CHECKIN_COUNTER;
    });
    if (const auto count = static_cast<int32_t>(others.size()); count > 0) {
        // Spreads travellers over buildings first, then over groups: with 3 buildings, number 7
        // takes building 7 % 3 = 1 and group 7 / 3 = 2, or group 0 if that building has only 2.
        // Without other buildings he goes from the counter straight to the exit.
        const Ref<VfBuilding>& other = At(others, number % count);
        AddVisit(other, number / count % other->GetNodeGroupNum());
    }
    task_->AddRoute(FindMarker(*map, ChipModel::ID_ENTRYPOINT_OUT), false, false);
    task_->AddRemove();
}

void Traveller::AddVisit(const Ref<VfBuilding>& building, int32_t group) {
    task_->AddQueue(building, group, -1);
    task_->Add(New<Task>(kStay, nullptr));
}

// Answers only for the stay that AddVisit queues behind each way to a building; false leaves other
// tasks alone. A stay ends at frame 70 at the counter and at 160 elsewhere.
bool Traveller::DoTask(TaskController&, Task& task, bool& finish) {
    constexpr int32_t kServiceFrames = 70, kRestFrames = 160;
    if (task.Id != kStay) return false;
    const bool atCounter = targetBuild_ && targetBuild_->ModelId() == ChipModel::ID_CHECKIN_COUNTER;
    if (atCounter && task.Frame == 0) Tell(u"traveller " + String::Of(number_) + u" checks in");
    finish = task.Frame >= (atCounter ? kServiceFrames : kRestFrames);
    if (finish) ClearQueue();
    return true;
}

// ---- The watchman

Watchman::Watchman(const Ref<VfMap>& map, const VfBuilding& building)
    : Person(map, 0), round_(Grown(building.GetFootprint(), 1)) {
    // The lower left cell of the ring around the building. It must be the first entry of the
    // corners in OnUpdate, because corner_ starts at 0 and the first report is made before he has
    // walked.
    Position = map->GetCellCenter(round_.X, round_.Bottom() - 1);
}

void Watchman::OnUpdate() {
    constexpr int32_t kRestFrames = 20;
    const int32_t right = round_.Right() - 1, bottom = round_.Bottom() - 1;
    const struct {
        const char16_t* name;
        Location cell;
    } corners[] = {{u"left", {round_.X, bottom}},
                   {u"back", {round_.X, round_.Y}},
                   {u"right", {right, round_.Y}},
                   {u"front", {right, bottom}}};
    // An empty queue means that he has reached corners[corner_], so he tells it before the index
    // moves on. The rest is queued ahead of the route, and the base class's update then begins on
    // both.
    if (task_->Empty()) {
        Tell(u"watchman " + String(std::u16string_view(corners[corner_].name)) + u" " +
             String::Of(velto::teskel::ui::IApplication::TotalFrames()));
        corner_ = (corner_ + 1) % std::size(corners);
        task_->AddWait(kRestFrames);
        task_->AddRoute(Map->GetCellCenter(corners[corner_].cell), true, false);
    }
    Person::OnUpdate();
}

// His lantern, in a colour that nothing else on the map has.
void Watchman::OnDynamicRender(Graphics& g) {
    Person::OnDynamicRender(g);
    // The base class leaves the depth of its last slice behind, so the lantern sets its own.
    g.SetDepth(GetDepth());
    g.FillRect(Position.X + 4, Position.Y - 10, 3, 4, Graphics::AQUA);
}

}  // namespace tarnwick::demo
