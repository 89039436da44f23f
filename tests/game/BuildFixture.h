// For building on the first map, with everything on offer and money for it. Its land is the columns 20 to 43
// of the rows 22 to 39; the terminal's floor is 26 to 35 of 33 to 38, with a gate in column 28 and an exit in
// 33 of its back wall and the entrance at 30 and 31.
#pragma once

#include "game/form/play/build/Screen.h"
#include "game/ui/DataPack.h"
#include "tests/game/PlayFixture.h"

namespace tarnwick {

class BuildFixture : public PlayFixture {
protected:
    using M = data::ChipModel;
    using GameView = surface::GameView;
    using SubForm = form::SubForm;

    static constexpr int32_t kFlowerBox = 110, kFlowerBoxOutside = 111;

    BuildFixture() {
        for (M& model : M::data())
            if (model.buildCategory_ != -1) model.ChangeState(M::STATE_FINDED);
        S::SetMoney(10'000'000);
    }

    static int32_t At(int32_t x, int32_t y) { return airport().ModelAt(x, y); }
    static Ref<map::Building> Facility(int32_t x, int32_t y) {
        return airport().GetBuildingFromLocation(x, y);
    }

    // ---- As the player does it

    // In the build window, clicks the tab of the wanted entry and then twice its cell.
    void Choose(const auto& isWanted) {
        Keys({"m", "Return"});
        ASSERT_TRUE(Shows(SubForm::TYPE_BUILD));
        const auto window = As<SubForm>(forms().GetTopForm());
        for (int32_t tab = 0; trial::FindControl(GameView::ID_DLGSEL, GameView::VALUE_PAGE | tab); tab++) {
            Tap(GameView::ID_DLGSEL, GameView::VALUE_PAGE | tab);
            const std::vector<Value> entries = window->Rows();
            const auto wanted = std::ranges::find_if(
                entries, [&](const Value& entry) { return isWanted(entry.AsObject<ui::DataPack>()); });
            if (wanted == entries.end()) continue;
            const auto index = static_cast<int32_t>(wanted - entries.begin());
            while (!trial::FindControl(GameView::ID_SLIST, GameView::VALUE_SELECT | index))
                Keys({"Down"});
            for (int32_t taps = 0; taps < 2 && Shows(SubForm::TYPE_BUILD); taps++)
                Tap(GameView::ID_SLIST, GameView::VALUE_SELECT | index);
            return;
        }
        FAIL() << "it is not on offer";
    }
    void ChooseModel(int32_t id) {
        Choose([=](const auto& entry) { return entry->template Get<M>().Get() == &M::Get(id); });
    }
    void ChooseCommand(int32_t command) {
        Choose([=](const auto& entry) { return *entry == command; });
    }
    void ChooseDemolition() { ChooseCommand(-1); }
    void ChooseMove() { ChooseCommand(-2); }

    void Steer(const map::Location& cell) {
        Jump(cell);
        camera().SetClickEnable(true);  // as after a first press
        // If a raised cell stands in front of another one, only the upper part of that one can be pointed at.
        for (int32_t presses = 0; presses < 10 && screen().GetCursorLocation() != cell; presses++)
            Keys({"Up"});
        ASSERT_EQ(screen().GetCursorLocation(), cell);
    }
    void SelectAt(const map::Location& cell) {
        Steer(cell);
        Keys({"Return"});
    }
    void TapCell(const map::Location& cell) {
        Play("tap " + Pixel(cell));
        Frames(6);
    }
    void Turn() { Keys({"LeftShift"}); }
    void Back() { Keys({"Escape"}); }
    void Agree() {  // to a question that begins on "No"
        ASSERT_TRUE(Shows(SubForm::TYPE_DIALOG));
        Keys({"Left", "Return"});
    }

    // What the player has spent since the last call.
    int64_t Spent() { return std::exchange(money_, S::Money()) - S::Money(); }

private:
    int64_t money_ = 10'000'000;
};

}  // namespace tarnwick
