// The game's row of buttons that rise from below. It stays open after a choice, and its owner finds the
// choice in DecidedIndex.
#pragma once

#include "framework/component/PopupButtonComponent.h"

namespace tarnwick::component {

class PopupPanel : public velto::framework::component::PopupButtonComponent {
public:
    explicit PopupPanel(String name, Value option = {})
        : PopupButtonComponent(std::move(name), std::move(option)) {
        TextOffset.X -= 2;
    }
};

}  // namespace tarnwick::component
