// The story: what it has opened so far, and the running of its scripts.
#include "base/common/cfg/Config.h"
#include "base/teskel/util/diagnostics/Log.h"
#include "framework/script/ScriptEngine.h"
#include "game/S.h"
#include "game/data/people/Character.h"
#include "game/data/story/EventData.h"
#include "game/formula/CustomArgs.h"
#include "game/ui/AppData.h"

namespace tarnwick::ui {

using data::EventData;
using velto::framework::script::ScriptEngine;

// Story progress lives in two places: a word of flag bits kept by S, and an executed_ mark on each
// EventData. The ExecEvent overloads end in one that sets the mark and hands the event's script to
// ExecuteScript, whose overloads pass it on to the ScriptEngine. TryExecEvent looks at the mark
// first and so starts an event only once, while plain ExecEvent starts it again. The overload of
// ExecuteScript without a character takes the one last stored in S.
bool AppData::Check(int32_t bits) {
    // True as soon as one of the bits is set: with flags 0b0100, a query for 0b0110 succeeds.
    return (S::Flag() & bits) != 0;
}

void AppData::On(int32_t bits) {
    S::SetFlag(S::Flag() | bits);
}

void AppData::Off(int32_t bits) {
    S::SetFlag(S::Flag() & ~bits);
}

void AppData::ExecEvent(int32_t id, const String& text, const Ints& argi, int32_t delay) {
    // An id outside the table is dropped without a sign to the caller.
    if (id < 0 || id >= EventData::data().Length()) return;
    EventData& event = EventData::Get(id);
    // Set before the script is handed over, so the event already counts as executed while its
    // delay still runs.
    event.executed_ = true;
    if (velto::common::cfg::Config::PRINT && !data::HasLines(event.execsScript_))
        velto::teskel::util::Log::Info(u"ID[" + String::Of(id) + u"] のイベントは存在しません");
    ExecuteScript(event.execsScript_, text.IsNull() ? S::strName() : text, argi, 0, delay);
}

void AppData::ExecEvent(const data::Character& chara, int32_t id, const String& text, const Ints& argi,
                        int32_t delay) {
    // Must come before the call, since the script's arguments are built from S::TalkChara(). The
    // character stays set afterwards.
    S::SetTalkChara(chara.id_);
    ExecEvent(id, text, argi, delay);
}

void AppData::TryExecEvent(int32_t id, const String& text, const Ints& argi, int32_t delay) {
    if (!CheckAlreadyEvent(id)) ExecEvent(id, text, argi, delay);
}

void AppData::TryExecEvent(const data::Character& chara, int32_t id, const String& text, const Ints& argi,
                           int32_t delay) {
    if (!CheckAlreadyEvent(id)) ExecEvent(chara, id, text, argi, delay);
}

bool AppData::CheckAlreadyEvent(int32_t id) {
    const EventData* event = EventData::Find(id);
    // An unknown id counts as not executed; TryExecEvent then leaves it to the range check in
    // ExecEvent.
    return event && event->executed_;
}

bool AppData::CheckAlreadyEvent(int32_t id1, int32_t id2) {
    const EventData* first = EventData::Find(id1);
    // The second event is looked up only if the first exists and hasn't run. An unknown id1 gives
    // false whatever id2 has done.
    return first && (first->executed_ || EventData::Get(id2).executed_);
}

bool AppData::CheckRunningEvent(int32_t id) {
    const EventData* event = EventData::Find(id);
    return event && ScriptEngine::CheckRunning(event->execsScript_);
}

void AppData::KillEvent(int32_t id) {
    // Stops the script only. The mark stays, so TryExecEvent won't start the event again.
    if (const EventData* event = EventData::Find(id)) ScriptEngine::Kill(event->execsScript_);
}

void AppData::ExecuteScript(const data::Character& chara, const Ref<ScriptData>& script, const String& text,
                            const Ints& argi, int32_t line, int32_t delay) {
    ScriptEngine::instance().Execute(script, New<formula::CustomArgs>(text, chara.id_), argi, line, delay);
}

void AppData::ExecuteScript(const Ref<ScriptData>& script, const String& text, const Ints& argi, int32_t line,
                            int32_t delay) {
    ScriptEngine::instance().Execute(script, New<formula::CustomArgs>(text, S::TalkChara()), argi, line,
                                     delay);
}

void AppData::ExecuteScript(const Ints& code, const String& text, const Ints& argi, int32_t delay) {
    ExecuteScript(New<ScriptData>(code), text, argi, 0, delay);
}

}  // namespace tarnwick::ui
