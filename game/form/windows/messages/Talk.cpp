// Somebody talks to the player. The engine runs the window; it has no fields of its own.
#include "framework/VeltoEngine.h"
#include "framework/form/engine/VfTalkFormEngine.h"
#include "game/data/story/TalkData.h"
#include "game/form/windows/WindowKind.h"

namespace tarnwick::form {

Ref<SubForm> SubForm::MakeTalk(int32_t charaId, const String& text, const String& arg) {
    return MakeTalkForm(charaId, Array<String>::Of({text}), arg);
}

Ref<SubForm> SubForm::MakeTalkForm(int32_t charaId, const Array<String>& texts, const String& arg) {
    const auto talk = New<data::TalkData>();
    talk->chara_ = charaId;
    talk->text_ = texts;
    const Ref<SubForm> window = MakeTalkForm(*talk, arg);
    window->object_ = talk;  // keeps it alive, since the engine has only a pointer
    return window;
}

Ref<SubForm> SubForm::MakeTalkForm(const data::TalkData& talk, const String& arg) {
    const auto window = New<SubForm>(TYPE_TALK);
    window->SetEngine(velto::framework::VeltoEngine::Types::FormEngine::Talk.Create())->SetText(talk, arg);
    return window;
}

namespace talk {
extern constexpr WindowKind kWindow{};
}

}  // namespace tarnwick::form
