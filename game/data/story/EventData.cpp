/*
 * Runs the scripts of events and remembers which have run. The shorter overloads fill in the
 * current talk character and pass on to the full ones, and both ways of running end in the first
 * Execute.
 */
#include "game/data/story/EventData.h"

#include "base/teskel/util/diagnostics/Log.h"
#include "framework/script/ScriptEngine.h"
#include "game/S.h"
#include "game/data/people/Character.h"
#include "game/data/story/TalkData.h"
#include "game/formula/CustomArgs.h"
#include "game/formula/CustomFormula.h"

namespace tarnwick::data {

using velto::framework::script::ScriptEngine;
using velto::teskel::util::Log;

void EventData::OnLoadAll() {
    autoEvents_ = data().Where([](const EventData& event) { return HasLines(event.termsScript_); });
}

void EventData::Execute(int32_t chara, const String& text, const Ints& argi) {
    // Set before the script starts, so that a CheckAndExecute for this event from within it does
    // nothing.
    executed_ = true;
    // Only a log entry: the event still counts as run and the call goes on.
    if (!HasLines(execsScript_)) Log::Info(u"ID[" + String::Of(id_) + u"] のイベントは存在しません");
    S::SetTalkChara(chara);
    ScriptEngine::instance().Execute(execsScript_, New<formula::CustomArgs>(text, chara), argi);
}

void EventData::Execute(const String& text, const Ints& argi) {
    Execute(S::TalkChara(), text, argi);
}

bool EventData::CheckAndExecute(int32_t chara, const String& text, const Ints& argi) {
    if (executed_) return false;
    Execute(chara, text, argi);
    return true;
}

bool EventData::CheckAndExecute(const String& text, const Ints& argi) {
    return CheckAndExecute(S::TalkChara(), text, argi);
}

void EventData::Kill() {
    executed_ = true;
    ScriptEngine::Kill(execsScript_);
}

int32_t EventData::GetCharacter() const {
    const Ints2 talks = execsScript_ ? execsScript_->GetProperties(formula::CustomFormula::TALK) : nullptr;
    if (talks.IsNull()) return -1;
    int32_t speaker = -1;
    for (const Ints& talk : talks) {
        // Keeps the highest speaker id so far and stops at the first one above ID_TAVISA. Ids up
        // to hers are returned only when no later talk has a higher one.
        speaker = std::max(speaker, TalkData::Get(talk[1]).chara_);
        if (speaker > Character::ID_TAVISA) break;
    }
    return speaker;
}

}  // namespace tarnwick::data
