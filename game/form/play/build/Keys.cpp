// What the select key and the soft keys do in each build state. A tap on the cursor presses the select key.
#include "game/R.h"
#include "game/component/PopupMessage.h"
#include "game/data/facilities/ChipArea.h"
#include "game/form/play/Play.h"
#include "game/form/play/build/Screen.h"
#include "game/form/windows/WindowKind.h"
#include "game/form/windows/shared/Answers.h"

namespace tarnwick::form {

using namespace build;

namespace {

constexpr char16_t kCantPay[] = u"資金が足りません";

bool OpenInfo(GameForm& screen, MapChip& chip) {
    const auto window = New<SubForm>(SubForm::TYPE_BUILD_INFO);
    window->mapchip_ = RefTo(&chip);
    return screen.Push(window);
}

// ---- Placing

// If the player presses select again on what he has just placed, he is told how its construction is going.
MapChip* SiteUnderCursor(const GameForm& screen, const Location& at) {
    const ChipModel& model = *screen.GetBuildModel();
    const Size size = model.GetSize(screen.buildFrame_);
    // The cursor marks the right bottom cell of the footprint, so the search runs back from it:
    // for a 2 by 2 model at (5, 7) it looks at columns 4 and 5 in rows 6 and 7. A finished
    // facility doesn't count, even one of the same model.
    for (const auto [left, up] : CellsOf({0, 0, size.Width, size.Height})) {
        MapChip* chip = ChipAt(at - Location(left, up));
        if (chip && chip->ModelId() == model.id_ && chip->IsConstructing()) return chip;
    }
    return nullptr;
}

void PlaceOne(GameForm& screen, const Verdict& verdict) {
    if (verdict.IsAllowed()) {
        // The price is tested here, but the money is only taken in Pay, after the player has
        // answered what BuildDecide may ask.
        if (!RefuseUnlessPaid(verdict.price, kCantPay)) screen.BuildDecide();
    } else if (MapChip* site = SiteUnderCursor(screen, verdict.at)) {
        OpenInfo(screen, *site);
    } else {
        Refuse(screen, u"そこには建てられません", verdict.refusal);
    }
}

// A range takes two presses. The first stores its corner without looking at the price; the second
// acts on a verdict that spans from that corner to the cursor. FillRange then enters the state
// anew, which clears the corner.
void MarkCorner(GameForm& screen, const Verdict& verdict) {
    if (!verdict.IsAllowed()) return Refuse(screen, u"そこには作れません", verdict.refusal);
    if (!screen.buildRoadStart_) {
        screen.buildRoadStart_ = verdict.at;
    } else if (!RefuseUnlessPaid(verdict.price, kCantPay)) {
        screen.BuildDecide();
    }
}

void LayRunway(GameForm& screen, const Verdict& verdict) {
    if (RefuseUnlessPaid(verdict.price)) return;
    if (!verdict.IsAllowed()) return Refuse(screen, u"そこには作れません", verdict.refusal);
    data::Game().SubMoney(verdict.price, AppData::REPORT_FACILITY);
    screen.BuildRunway(verdict.at);
    screen.world_->Refresh();
    screen.BuildAfter();
    RestAt(screen, verdict.at);
}

// ---- Demolishing

void AfterDemolition(GameForm& screen) {
    // DestructMode enters the state again: it drops the first corner and works out the permissions
    // on the changed map, which BuildAfter does only in STATE_BUILD and STATE_BUILD_AREA.
    screen.DestructMode();
    screen.BuildAfter();
    AppData::PlaySe(R::Sound::REMOVED);
}

void AskToDemolish(GameForm& screen, const Ref<RunWay>& runway) {
    // The handler keeps its own copy of the runway reference, because the caller's variable is
    // gone when the answer comes.
    screen.Ask(GameForm::LT(u"<0>を\n撤去します", runway->GetName()), GameForm::kNo, [&screen, runway] {
        screen.BuildBefore();
        Airport().Destruct(*runway);
        AfterDemolition(screen);
    });
}

// When the airport still needs the facility, the reason comes in a window, because the player can change
// that: by building another, for example. Other reasons are only a short message.
void RefuseToDemolish(GameForm& screen, Refusal refusal, const ChipModel& model) {
    const String reason = Explain(refusal, model);
    // The comparison relies on the order of the enum: OnlyOne and the values after it open a
    // window. A new reason must be put on the right side of it.
    if (refusal >= Refusal::OnlyOne) {
        screen.Push(reason);
    } else {
        AppData::AbortDialog(reason);
    }
}

void Demolish(GameForm& screen, const Verdict& verdict) {
    const MapChip& chip = *ChipAt(verdict.at);
    const Ref<RunWay> runway = RunwayOn(chip);
    if (!verdict.IsAllowed()) {
        const ChipModel& model = runway ? ChipModel::Get(ChipModel::ID_RUNWAY) : *chip.Model();
        RefuseToDemolish(screen, verdict.refusal, model);
    } else if (!screen.buildRoadStart_ && runway) {
        AskToDemolish(screen, runway);
    } else if (!screen.buildRoadStart_ && chip.Check(ChipModel::FLAG_CONTINUE)) {
        // The first press on such a model removes nothing: it fixes the model and the corner.
        // JudgeDemolition then gathers only cells of that model, and the next press removes them.
        screen.destructRoadModel_ = chip.ModelId();
        screen.buildRoadStart_ = verdict.at;
    } else {
        {
            // The inner braces end the batch before AfterDemolition reads the map.
            const GameMap::Batch batch(Airport());
            for (MapChip* doomed : verdict.cells)
                map::Demolish(*doomed);
        }
        AfterDemolition(screen);
    }
}

// ---- The keys

void OnSelect(GameForm& screen) {
    // The player hasn't seen yet where the cursor is going.
    if (screen.world_->Camera().IsTrackingPoint()) return;
    const Verdict verdict = screen.draft_->verdict;  // copied, because the next change makes another
    if (screen.state_ == GameForm::STATE_BUILD_AREA) return LayRunway(screen, verdict);
    // Demolish and PickUp use the cell without a null test. LayRunway may go first, because
    // VerdictAt itself refuses a place without a cell.
    if (!ChipAt(verdict.at)) return;
    if (screen.state_ == GameForm::STATE_BUILD) return PlaceOne(screen, verdict);
    if (screen.state_ == GameForm::STATE_BUILD_RANGE) return MarkCorner(screen, verdict);
    if (screen.state_ == GameForm::STATE_DESTRUCT) return Demolish(screen, verdict);
    screen.BuildDecide();
}

void RemoveHints() {
    data::Game().popup_->Remove(u"100");
}

void OnBack(GameForm& screen) {
    RemoveHints();
    if (HasPicked(screen)) {
        screen.ReplaceMode(nullptr);
        return;
    }
    if (screen.state_ != GameForm::STATE_BUILD_AREA) return ReturnToPlay(screen);
    screen.ChangeState(GameForm::STATE_MAIN);
    // BuildMode zoomed out from the first value to the second, so exchanging them and starting the
    // frames again zooms back: 100 to 40 becomes 40 to 100.
    std::swap(screen.autoZoomBegin_, screen.autoZoomTo_);
    screen.autoZoomFrame_ = 0;
}

}  // namespace

void GameForm::UpdateBuildState(bool first) {
    if (!first) return;
    // The verdict is made before the keys are read, because OnSelect and later BuildStart act on
    // this one.
    draft_->verdict = VerdictAtCursor(*this);
    if (draft_->verdict.at != Location(buildEffectX_, buildEffectY_)) buildEffectWait_ = 0;
    if (play::Pulses(play::Canvas::KEY_SELECT)) {
        OnSelect(*this);
    } else if (Soft::MODORU) {
        OnBack(*this);
    } else if (Soft::ROTATE) {
        Rotate();
    } else if (Soft::CANCEL) {
        RemoveHints();
        buildRoadStart_ = Location::Null;
    }
}

bool GameForm::SelectChip(MapChip& chip) {
    if (const Ref<RunWay> runway = Airport().GetRunway(Location(chip.Xi(), chip.Yi()))) {
        const auto window = New<SubForm>(SubForm::TYPE_RUNWAY_INFO);
        window->runway_ = runway;
        return Push(window);
    }
    if (!chip.Check(ChipModel::FLAG_SELECT)) return false;
    // When PickTip returns true, no window opens and the method returns false.
    return !(chip.Building() && chip.Building()->PickTip()) && OpenInfo(*this, chip);
}

}  // namespace tarnwick::form
