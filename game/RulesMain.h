// The rules of the game as an application: it has everything registered, and no screens. Programs and tests
// of rules run it as it is; main::Main adds the screens.
//
//     RulesMain::LoadContent();    after the first frame
//     ui::AppData::NewGame(0, {String(u"Tarn"), String(u"Tarnwick"), String(u"TW"), 0});
//     ui::AppData::GetInstance().ProgressTime(ui::AppData::FRAME_TIME);
#pragma once

#include "framework/main/VfMain.h"

namespace tarnwick {

class RulesMain : public velto::framework::main::VfMain {
public:
    RulesMain();
    ~RulesMain() override;

    // Loads what every game needs. The boot screen does the same in some of its stages.
    static void LoadContent();
    static void LoadTables();
    static void LoadRunways();  // and what was inherited from earlier games

protected:
    std::vector<const TypeInfo*> GetGameClasses() const override;
    void OnAwake() override;
};

}  // namespace tarnwick
