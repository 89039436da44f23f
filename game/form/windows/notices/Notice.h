// What all notices share. A notice is a page of an event with a picture of its own in it. It closes when the
// player has read it, and then what it tells of takes effect.
//
//     extern constexpr WindowKind kWindow{
//         .prepare = Prepare, .update = CloseOnceRead, .draw = Draw, .finish = Grant};
#pragma once

#include "framework/component/EventDialogComponent.h"
#include "game/form/windows/WindowKind.h"

namespace tarnwick::form::notice {

using velto::framework::component::EventDialogComponent;
using velto::teskel::type::Rect;

EventDialogComponent& PageOf(const SubForm& w);
// The parts of `arg` fill "<0>", "<1>" …
void Announce(SubForm& w, const String& title, const String& text, const String& arg,
              int32_t style = SubForm::EVENT_SPECIAL);

void CloseOnceRead(SubForm& w);
void Follow(const Ref<game::Human>& agent);  // with the camera, unless it has left

// ---- The picture

inline const Rect& Stage(const SubForm& w) {
    return PageOf(w).BackGroundArea;
}
// The twinkling box in the middle of the stage. The result is its inside.
Rect DrawBox(const SubForm& w, Graphics& g);
inline pushed::Pop ClipTo(Graphics& g, const Rect& area) {
    return pushed::Clip(g, area.X, area.Y, area.Width, area.Height);
}

// ---- People on the stage (Visitors.cpp)

using Party = Array<int32_t>;  // ids of characters
inline int32_t FloorOf(const Rect& stage) {
    return stage.Bottom() - 2;
}
void DrawParty(const SubForm& w, Graphics& g, const Party& party, int32_t x, int32_t step, int32_t pose);
// They walk up to the hostess, and then say what `balloon` says.
void DrawWelcome(const SubForm& w, Graphics& g, const Party& party, int32_t step, int32_t balloon);

}  // namespace tarnwick::form::notice
