#include "tools/demo/windows/Scene.h"

namespace tarnwick::demo::windows {

Scenes SystemScenes() {
    const auto ask = [] { Open(SubForm::MakeDialog(SubForm::LT(u"セーブに失敗しました"))); };
    const auto found = [] {
        Open(SubForm::TYPE_NEWGAME).textAry_ = Array<String>::Of({u"Tarn", u"Tarnwick", u"TWK"});
    };
    return {
        {"main-menu", Plain(SubForm::TYPE_MAIN_MENU)},
        {"main-menu-system", Plain(SubForm::TYPE_MAIN_MENU), "Up Return"},
        {"command-menu", Plain(SubForm::TYPE_COMMAND_MENU)},
        {"save-menu", Plain(SubForm::TYPE_SAVE_MENU)},
        {"dialog", ask},
        {"settings", Plain(SubForm::TYPE_CONFIG)},
        {"settings-2", Plain(SubForm::TYPE_CONFIG), "Up"},
        {"manual", Plain(SubForm::TYPE_MANUAL)},
        {"manual-last", Plain(SubForm::TYPE_MANUAL), "Left"},
        {"save", Plain(SubForm::TYPE_SAVE)},
        {"new-game", found},
    };
}

}  // namespace tarnwick::demo::windows
