// The game's row of rising buttons. A choice leaves it open, and waits in DecidedIndex for its owner.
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
