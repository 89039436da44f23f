#include "game/surface/GamePad.h"

namespace tarnwick::surface {

const TypeInfo& GamePad::Type() {
    static const TypeInfo type = TypeInfo::Class<GamePad>(u"surface.GamePad", &VfGamePad::Type());
    return type;
}

GamePad::GamePad() {
    DefaultStyle = Styles::Plain;
    useGLRender_ = true;
}

}  // namespace tarnwick::surface
