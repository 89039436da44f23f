// The airport's map with people on it. The mouse drags it and the wheel zooms; so do the arrow keys, and the
// keys 1 and 3. The left soft key, or 2, changes between day and night. A tap or Return follows the watchman.
#include <algorithm>

#include "base/teskel/io/RecordStore.h"
#include "base/teskel/type/Padding.h"
#include "base/teskel/ui/input/Canvas.h"
#include "framework/data/DataManager.h"
#include "framework/map/VfBuilding.h"
#include "framework/ui/VfSoftLabel.h"
#include "framework/world/Camera.h"
#include "game/data/facilities/ChipModel.h"
#include "game/resource/Resource.h"
#include "tools/demo/Demonstrations.h"
#include "tools/demo/FormsDemo.h"
#include "tools/demo/LitMap.h"
#include "tools/demo/People.h"

namespace tarnwick::demo {
namespace {

namespace framework = velto::framework;
using framework::component::WorldComponent;
using framework::ui::VfSoftLabel;
using resource::Resource;
using velto::teskel::ui::Canvas;
using velto::teskel::ui::OpaqueColor;

// Both LoadContent and the form's destructor go through this list, so an archive added here is
// loaded and disposed of without further changes.
constexpr int32_t kArchives[] = {Resource::RSRES_CHIP, Resource::RSRES_SEASON_CHIP, Resource::RSRES_CHIP2,
                                 Resource::RSRES_LAMP, Resource::RSRES_BODY};

// The record types are registered and the manager is set up before the data is read into them.
void LoadContent() {
    for (const int32_t archive : kArchives)
        Resource::Load(archive);
    data::RegisterRecords();
    framework::data::DataManager::Init();
    framework::data::DataManager::LoadAllData(
        velto::teskel::io::RecordStore::ReadRecord(1, Resource::RSRES_XLS));
}

class MapForm : public FormsDemo::Form {
public:
    MapForm() : VfFormBase(framework::form::FormStyles::Action) {}
    ~MapForm() override { std::ranges::for_each(kArchives, Resource::Dispose); }

    bool Init() override {
        constexpr int32_t kMargin = 60;
        // Comes before the map is loaded, which needs the archives and the records of the models.
        LoadContent();
        WorldComponent::CreateTouchKind();
        AddComponent(world_);
        FillView(*world_);

        world_->Add(map_)->Load(u"map", u"hall.mab");
        // The view may go 60 beyond the cells on each side. As the margins are equal, the centre
        // taken below is also the centre of the cells.
        map_->SetViewRange(map_->Mapchips().Cells(), {kMargin, kMargin, kMargin, kMargin});
        // A map without a finished hangar is allowed: watchman_ then stays null and the hall has
        // only travellers.
        const auto hangars = map_->GetFinishedList(data::ChipModel::ID_HANGAR);
        if (!hangars.empty()) watchman_ = world_->Add(New<Watchman>(map_, *hangars[0]));
        const velto::teskel::type::Point middle = map_->ViewRange().Center();
        world_->SetCursor(middle.X, middle.Y);
        return true;
    }

    bool Update() override {
        constexpr int32_t kCatchUpFrames = 8;
        // Repeated in each frame, so that the world keeps to the view if its size changes after
        // Init.
        FillView(*world_);
        if (VfSoftLabel::KIRIKAE || canvas_().CheckKeyPulse(Canvas::KEY_2)) map_->SetNight(!map_->IsNight());
        if (VfSoftLabel::SYURYOU) framework::form::FormManager::GetInstance().ShowTerminationDialog();
        if (canvas_().CheckKeyPulse(Canvas::KEY_SELECT))
            world_->Camera().SetFollowTarget(watchman_, 1, kCatchUpFrames, 100);
        MoveByKeys(world_->Camera());
        // Keys and newcomers are dealt with before the world's update, so both already count in
        // this frame.
        Admit();
        world_->Update();
        return true;
    }

    void Draw(Graphics& g) override {
        // Taken from the map in each frame, so the sky needs no state of its own and cannot
        // disagree with the light.
        world_->BackColor = OpaqueColor(map_->IsNight() ? 0x101830 : 0x8CC0D8);
        world_->Draw(g);
    }

    bool Finish() override {
        world_->Dispose();
        return true;
    }

private:
    void OnUpdateSoftLabel(int32_t& left, int32_t& right) override {
        left = VfSoftLabel::KIRIKAE.Id;
        right = VfSoftLabel::SYURYOU.Id;
    }

    // A little faster than the counter serves them, until the hall is full.
    void Admit() {
        constexpr int32_t kInterval = 24;
        constexpr size_t kMost = 28;
        // With an interval of 24 this is true in updates 1, 25, 49 and so on. When the hall is
        // full that turn is simply skipped, and the next try comes 24 updates later.
        if (update_ % kInterval == 1 && world_->Agents().size() < kMost)
            world_->Add(New<Traveller>(map_, travellers_++));
    }

    // The world and the map exist from construction on, while their content arrives in Init. The
    // references are const, so the form keeps the same two for its whole life.
    const Ref<WorldComponent> world_ = New<WorldComponent>(u"world");
    const Ref<LitMap> map_ = New<LitMap>();
    Ref<Watchman> watchman_;
    // Counts those ever admitted, not those present, so no number is given twice.
    int32_t travellers_ = 0;
};

}  // namespace

std::shared_ptr<host::Application> MakeMapDemo() {
    return FormsDemo::Make<MapForm>();
}

}  // namespace tarnwick::demo
