// Where a game can't end itself, as on consoles, this asks the player to start it again.
#pragma once

#include "base/teskel/form/LibraryFormBase.h"

namespace tarnwick::velto::teskel::form {

class GameoverForm : public LibraryFormBase {
public:
    static const TypeInfo& Type();

    GameoverForm() : LibraryFormBase(FORMID_GAMEOVER) {}

    const TypeInfo* GetType() const override { return &Type(); }
    bool Init() override;
    void Draw(ui::Graphics& g) override;
};

}  // namespace tarnwick::velto::teskel::form
