// The running game: its screens, and the rules around the numbers that S keeps. There is one, made at
// start-up and never replaced. It is a large class, so its code lies in appdata/, a file for each heading
// below; nearly everybody includes this header, so it declares forward and includes nothing that draws.
#pragma once

#include "framework/main/VfAppData.h"

namespace tarnwick {

namespace velto::teskel::form {
class FormBase;
}
namespace form {
class BootForm;
class TitleForm;
}  // namespace form

namespace ui {

class AppData : public velto::framework::main::VfAppData {
public:
    static const TypeInfo& Type();
    const TypeInfo* GetType() const override { return &Type(); }

    static AppData& GetInstance();  // an error before the start

    AppData();
    ~AppData() override;
    void Init() override;  // makes the screens, and starts the framework with the first

    static constexpr int32_t RS_SYSTEM = 0, RS_RESOURCE = 1;  // record stores

    // ---- Screens
    Ref<form::BootForm> frmBoot_;
    Ref<form::TitleForm> frmTitle_;

    static bool IsTopForm(const velto::teskel::form::FormBase& form);
    static bool Push(const Ref<velto::teskel::form::FormBase>& form);  // above the one that runs now

    // ---- Sound, by the ids of R::Sound. UI thread.
    static void PlayBgm(int32_t id);  // for ever, in place of other music; what plays already goes on
    static void PlaySe(int32_t id);
    static void PlayJingle(int32_t id);  // the music waits for it; -1 ends it
    static void ApplySoundLevels();      // those of the player's settings
};

}  // namespace ui
}  // namespace tarnwick
