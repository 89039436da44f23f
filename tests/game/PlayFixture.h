// A new airport on the play screen. The game runs with every frame, but the story keeps silent.
#pragma once

#include "game/form/GameForm.h"
#include "game/surface/GameView.h"
#include "tests/game/GameFixture.h"

namespace tarnwick {

class PlayFixture : public GameFixture {
protected:
    PlayFixture() {
        SilenceEvents();
        ShowPlayScreen();
    }

    static form::GameForm& screen() { return *app().frmGame_; }
    static velto::framework::world::Camera& camera() { return app().world_->Camera(); }

    // A load makes a new play screen, so this is also needed after one.
    void ShowPlayScreen() {
        forms().ChangeCurrentForm(app().frmGame_);
        Frames(5);
    }
    void Close() {
        forms().RemoveAllDialogs();
        Frames(5);
    }
    // Puts the cursor, and the middle of the view, on the cell.
    static void Jump(const map::Location& cell) {
        const map::Point middle = airport().GetCellCenter(cell);
        app().world_->SetCursor(middle.X, middle.Y);
    }
    // Where a point of the world is on the screen, in the form that input scripts use.
    static std::string Pixel(const map::PointF& inWorld) {
        const map::PointF inView = app().world_->GetScreenPosition(inWorld.X, inWorld.Y);
        const map::Point at = surface::GameView::Instance().LocalTouchToScreen(inView.X, inView.Y);
        return std::to_string(at.X) + " " + std::to_string(at.Y);
    }
    static std::string Pixel(const map::Location& cell) {
        return Pixel(map::PointF(airport().GetCellCenter(cell)));
    }
};

}  // namespace tarnwick
