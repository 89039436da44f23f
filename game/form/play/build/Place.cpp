// Carrying out a placement or a move that the player has decided on: BuildDecide asks about what would be
// demolished, BuildStart lets him choose a shop's goods, BuildRun has it paid for and done, and BuildAfter
// sees to what follows. All go by the verdict of his press, since the screen makes no other while he answers.
#include <ranges>

#include "base/teskel/form/UnaskedForms.h"
#include "base/teskel/util/text/StringUtil.h"
#include "framework/component/ToastComponent.h"
#include "framework/map/data/ModelCore.h"
#include "game/R.h"
#include "game/S.h"
#include "game/data/facilities/ChipArea.h"
#include "game/data/items/GoodsData.h"
#include "game/form/SubForm.h"
#include "game/form/play/build/Screen.h"
#include "game/map/effect/MyEffect.h"
#include "game/ui/appdata/step/Rules.h"

namespace tarnwick::form {

using namespace build;
using map::effect::MyEffect;
using velto::teskel::form::UnaskedForms;
using velto::teskel::util::StringUtil;

namespace {

void PlayPlaced(const ChipModel& model) {
    AppData::PlaySe(model.buildTime_ < 1 ? R::Sound::PLACED : R::Sound::BUILD);
}

// ---- A new facility

void Pay(const ChipModel& model, int32_t price) {
    // A price of 0 books nothing and leaves the raise counters alone too. Otherwise at most one
    // counter goes up: a garden counts as a garden even if it would match a later case.
    if (price <= 0) return;
    data::Game().SubMoney(price, AppData::REPORT_FACILITY);
    if (model.Check(ChipModel::FLAG_GARDEN)) {
        S::SetRaiseGarden(S::RaiseGarden() + 1);
    } else if (model.type_ == ChipModel::TYPE_GUEST_ROOM) {
        S::SetRaiseRoom(S::RaiseRoom() + 1);
    } else if (model.IsStock()) {
        S::SetRaiseBuild(S::RaiseBuild() + 1);
    }
}

// A facility that takes time to build gets the building effect. One that is finished at once gets
// smoke on each cell, unless it has an outdoor model.
void ShowArrival(const Building& facility) {
    const ChipModel& model = facility.Model();
    if (model.buildTime_ > 0) return MyEffect::AddBuild(facility);
    if (model.outdoorModelId_ != -1) return;
    for (const map::VfMapChip* chip : facility.Mapchips().Cells())
        MyEffect::AddSmoke(chip->GetCenter().X, chip->GetCenter().Y, chip->GetGroundHeight());
}

void BringFirstUsers(AppData& app, const ChipModel& model) {
    if (model.id_ == ChipModel::ID_PARKING) app.MakeGuestCars(true);
    // This happens once, for the first spot placed while there is a runway. Without a runway
    // FirstPlane stays 0, so the next spot placed tries again.
    if (model.id_ != ChipModel::ID_SPOT || S::FirstPlane() != 0 || app.map_().runways_.empty()) return;
    ui::step::SendFirstPlane(app);
    AppData::TryExecEvent(data::EventData::ID_FIRST_AIRPLANE);
    S::SetFirstPlane(1);
}

MapChip& PlaceNew(GameForm& screen, ChipModel& model, const Verdict& verdict) {
    Pay(model, verdict.price);
    MapChip& chip = CarryOut(PlacingAt(screen, model, verdict.at), verdict);
    if (const Ref<Building> facility = chip.Building()) ShowArrival(*facility);
    PlayPlaced(model);
    RestAt(screen, verdict.at);
    BringFirstUsers(data::Game(), model);
    screen.buildTouchFrame_ = 0;
    screen.world_->Refresh();
    screen.BuildAfter();
    // This comes last, because BuildAfter works out the permissions only while the state is still
    // STATE_BUILD. When a unique model is out of stock, there is nothing left to place.
    if (Real(model).Check(ChipModel::FLAG_UNIQUE) && Real(model).GetStockNum() == 0) ReturnToPlay(screen);
    return chip;
}

// There is only one place for a pier, so the player doesn't choose it.
MapChip* PlacePier(GameForm& screen, ChipModel& model, int32_t price) {
    MapChip* chip = Airport().BuildPier();
    // Payment follows the building here, so nothing is paid when BuildPier returns null.
    // BuildAfter isn't called on this path, so the model is marked as built here.
    if (chip) {
        Pay(model, price);
        GiveNameAndNumber(*chip->Building());
        model.builded_ = true;
    }
    screen.ChangeState(GameForm::STATE_MAIN);
    return chip;
}

void StockShelves(Building& shop, const Array<int32_t>& goods) {
    shop.goods_ = Array<data::GoodsData*>(goods.Length());
    // An id of -1 stands for an empty slot, which stays as the new array made it.
    for (int32_t slot = 0; slot < goods.Length(); slot++)
        if (goods[slot] != -1) shop.goods_[slot] = &data::GoodsData::Get(goods[slot]);
}

void ChooseGoodsAndPlace(GameForm& screen, ChipModel& shop) {
    const auto window = New<SubForm>(SubForm::TYPE_GOODS_CUSTOM);
    window->chipModel_ = &shop;
    window->buildFrame_ = screen.buildFrame_;
    screen.Push(window, [&screen](MyFormBase::VfFormBase& closed) {
        // Nothing is placed or paid for until the window closes, so a result of -1 can simply end
        // it here.
        if (closed.result_ == -1) return;
        const MapChip* chip = screen.BuildRun();
        if (chip && chip->Building()) StockShelves(*chip->Building(), static_cast<SubForm&>(closed).list1_);
        screen.ChangeState(GameForm::STATE_MAIN);
    });
}

// ---- A move

void PickUp(GameForm& screen, const Verdict& verdict) {
    MapChip& chip = *ChipAt(verdict.at);
    if (verdict.IsAllowed()) {
        screen.ReplaceMode(&chip);
    } else if (verdict.refusal != Refusal::Nothing) {
        AppData::AbortDialog(Explain(verdict.refusal, *chip.Model()));
    }
}

void PutDown(GameForm& screen, const Verdict& verdict) {
    // This is asked before the verdict: putting the thing back where it was only lets go of it,
    // without a move, a sound or a message.
    if (IsPutBack(screen)) {
        screen.ReplaceMode(nullptr);
    } else if (verdict.IsAllowed()) {
        screen.BuildRun();
    } else {
        Refuse(screen, u"そこには建てられません", verdict.refusal);
    }
}

MapChip* MovePicked(GameForm& screen, const Verdict& verdict) {
    MapChip* chip = nullptr;
    if (screen.replaceRunway_) {
        Move(*screen.replaceRunway_, screen.buildFrame_, verdict.at);
        AppData::PlaySe(R::Sound::PLACED);
    } else {
        const Placing placing = PlacingAt(screen, *FormAt(screen.buildModel_, verdict.at), verdict.at);
        chip = &CarryOut(placing, verdict);
        PlayPlaced(placing.model);
    }
    // Only now may the pick be dropped, because ReplaceMode clears the runway and the model that
    // the move above reads. It also works out the permissions, which BuildAfter doesn't do in
    // STATE_REPLACE.
    screen.ReplaceMode(nullptr);
    screen.BuildAfter();
    return chip;
}

// ---- A range

MapChip* FillRange(GameForm& screen, const ChipModel& model, const Verdict& verdict) {
    data::Game().SubMoney(verdict.price, AppData::REPORT_FACILITY);
    CarryOut(Filling{model, screen.buildFrame_}, verdict);
    // Entering the state again clears the first corner, so the next press starts a new range with
    // the same model and frame. It follows CarryOut, so that the permissions are those of the
    // filled map.
    screen.BuildMode(screen.buildModel_, nullptr, screen.buildFrame_);
    screen.BuildAfter();
    AppData::PlaySe(R::Sound::PLACED);
    return ChipAt(verdict.at);
}

// ---- What the player is asked first

// Each kind of facility is named once.
String NamesOfLost(const Verdict& verdict) {
    // BuildDecide asks nothing when the result is empty. Two lost facilities of one kind and some
    // floor give two names.
    std::vector<String> names;
    const auto add = [&names](const ChipModel& model) {
        if (std::ranges::count(names, model.name_) == 0) names.push_back(model.name_);
    };
    for (const Ref<Building>& facility : verdict.lost)
        add(Real(facility->Model()));
    if (!verdict.floor.empty()) add(ChipModel::Get(ChipModel::ID_FLOOR));
    return StringUtil::Join(GameForm::LT(u"、"), Array<String>::Of(names));
}

// ---- Popularity

// What is lost is first taken from the points that are still flying to the counter.
void TakeBackPopularity(std::vector<GameForm::RankPointPiece>& pieces, int32_t lost) {
    // Points are taken from the newest pieces first, and never below 0. With pieces of 3 and 2
    // points, a loss of 4 leaves 1 and 0 and is used up; a loss of 7 leaves both at 0 and has 2 to
    // spare.
    for (GameForm::RankPointPiece& piece : pieces | std::views::reverse) {
        const int32_t taken = std::clamp(piece.points_, 0, lost);
        piece.points_ -= taken;
        lost -= taken;
    }
    // Each point left over becomes a piece of -1 with a delay one longer than the last: 2 points
    // give the delays 1 and 2.
    for (int32_t delay = 1; delay <= lost; delay++)
        pieces.push_back({.points_ = -1, .delay_ = delay, .length_ = 1});
}

void ShowPopularityChange(GameForm& screen) {
    const int32_t before = AppData::GetPopularity();
    data::Game().UpdatePopularity();
    const int32_t now = AppData::GetPopularity();
    if (now < screen.showRank_) {
        screen.showRank_ = now;
        screen.rankPointList_.clear();
    }
    if (now > before) screen.AddPopularityEffect(now - before, screen.GetCursorLocation());
    if (now < before) TakeBackPopularity(screen.rankPointList_, before - now);
}

}  // namespace

void build::RestAt(GameForm& screen, const Location& cell) {
    constexpr int32_t kFrames = 40;
    screen.buildEffectX_ = cell.Xi;
    screen.buildEffectY_ = cell.Yi;
    screen.buildEffectWait_ = kFrames;
}

void build::ReturnToPlay(GameForm& screen) {
    screen.ChangeState(GameForm::STATE_MAIN);
    if (const Ref<SubForm> window = data::Game().frmBathBuild_) screen.Push(window);
}

// `TryAdd` leaves out a line that is still shown, so a double click doesn't say everything twice.
void build::Refuse(GameForm& screen, const String& text, Refusal refusal) {
    using velto::framework::component::ToastComponent;
    const ChipModel* model = screen.GetBuildModel();
    // For these models the view glides to a place nearby that fits, and no message appears. Only
    // when PlaceAround finds none does the player get the text and the reason.
    if (model && model->Check(ChipModel::FLAG_BUILD_GRID) && !IsPermitted(refusal))
        if (const Location place = PlaceAround(screen, screen.world_->Cursor()))
            return screen.world_->Camera().GlideTo(Airport().GetCellCenter(place));
    const String reason = Explain(refusal, model ? *model : ChipModel::Get(ChipModel::ID_RUNWAY));
    for (const String& line : {text, reason})
        ToastComponent::TryAdd(line, ToastComponent::Colors::Red);
}

// Whether what the player has picked up would lie where it lay before, in the same direction, so that there
// is nothing to do. A runway counts in any direction.
bool build::IsPutBack(const GameForm& screen) {
    const Location at = screen.GetCursorLocation();
    if (!HasPicked(screen) || at != screen.replaceFrom_) return false;
    // Picking up takes nothing off the map, so the cell still holds the facility, and its
    // direction can be compared with the chosen one. On the same cell but turned, it counts as a
    // move.
    return screen.replaceRunway_ ||
           ChipAt(at)->GetRotation() == screen.buildModel_->Core()->GetRotation(screen.buildFrame_);
}

bool GameForm::BuildDecide() {
    const String lost = NamesOfLost(draft_->verdict);
    if (lost.IsNullOrEmpty()) return BuildStart();
    Ask(LT(u"破壊される物がありますが、\nよろしいですか？") + u"\n<co=60,100,200>" + lost + u"</co>", kNo,
        [this] { BuildStart(); });
    UnaskedForms::Add(*dialog_);
    return true;
}

bool GameForm::BuildStart() {
    const Verdict verdict = draft_->verdict;
    ChipModel* model = FormAt(buildModel_, verdict.at);
    // While nothing has been picked up there is no model to go by, so it is used only in
    // STATE_BUILD.
    if (state_ == STATE_REPLACE) {
        HasPicked(*this) ? PutDown(*this, verdict) : PickUp(*this, verdict);
    } else if (state_ == STATE_BUILD && model->HasGoods()) {
        ChooseGoodsAndPlace(*this, *model);
    } else if (state_ == STATE_BUILD || state_ == STATE_BUILD_RANGE) {
        BuildRun();
    }
    return true;
}

// Builds only what the verdict allows.
MapChip* GameForm::BuildRun() {
    const Verdict verdict = draft_->verdict;  // copied, because the next change of the map makes another
    if (!verdict.IsAllowed()) return nullptr;
    // The pick is asked about first, because a picked runway is held without a model, and the
    // lines below need one.
    if (HasPicked(*this)) return MovePicked(*this, verdict);
    ChipModel& model = *FormAt(buildModel_, verdict.at);
    if (state_ == STATE_BUILD_RANGE) return FillRange(*this, model, verdict);
    if (model.id_ == ChipModel::ID_PIER) return PlacePier(*this, model, verdict.price);
    return &PlaceNew(*this, model, verdict);
}

MapChip* GameForm::BuildRun(const Location& location) {
    // The stored verdict is replaced, so the cursor has no say in where this builds.
    draft_->verdict = VerdictAt(*this, location);
    return BuildRun();
}

void GameForm::UpdateBuildGround(const Location& location) {
    PrepareGround(PlacingAt(*this, *GetBuildModel(), location));
}

void GameForm::BuildRunway(const Location& location) {
    Airport().BuildRunway(buildFrame_, location);
}

void GameForm::Destruct(MapChip& chip) {
    map::Demolish(chip);
}

void GameForm::AddDestructObject(const Building& building) {
    const Point middle = building.GetCenter();
    // Values are stored, not the building, so the entry doesn't depend on it any longer.
    destructThrowing_.push_back({building.ModelId(), building.Frame(), middle.X, middle.Y, 0});
}

void GameForm::BuildAfter() {
    constexpr int32_t kHalfABlink = 10;
    constructBlinkWait_ = kHalfABlink;
    // After a move or a demolition neither is set, since ReplaceMode and DestructMode have cleared
    // both, and nothing is marked.
    if (buildModel_) {
        buildModel_->new_ = false;
        buildModel_->builded_ = true;
    } else if (buildArea_) {
        buildArea_->builded_ = true;
    }
    // In the other states this was done when the state was entered anew.
    if (state_ == STATE_BUILD || state_ == STATE_BUILD_AREA) UpdateBuildPermission();
    ShowPopularityChange(*this);
    ui::step::CheckRoads(Airport());
}

}  // namespace tarnwick::form
