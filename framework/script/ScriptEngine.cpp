/*
 * Keeps the runs that wait and starts them when they are due. Queue appends a rest to
 * delayScripts_; Update counts the entries down and hands a due one to Execute, which takes it off
 * the list before running it. CheckRunning and Kill search the same list by script, and Serialize
 * and Deserialize carry it through a save. Other overloads of Execute first turn text or rows of
 * numbers into a ScriptData.
 */
#include "framework/script/ScriptEngine.h"

#include <algorithm>

#include "base/Finally.h"
#include "base/teskel/form/FormManagerBase.h"
#include "base/teskel/util/stream/StreamUtil.h"
#include "framework/formula/FormulaBase.h"

namespace tarnwick::velto::framework::script {

using formula::FormulaValue;
using teskel::form::FormBase;
using teskel::form::FormManagerBase;
using teskel::util::StreamUtil;

ScriptEngine::ScriptEngine() : formula_(&formula::Formula::instance()) {}

ScriptEngine& ScriptEngine::instance() {
    static ScriptEngine engine;
    return engine;
}

FormulaValue ScriptEngine::Execute(const String& source, const Ref<FormulaArgs>& args,
                                   const Array<int32_t>& argi, int32_t line, int32_t delay) {
    return Execute(Parse(source), args, argi, line, delay);
}

FormulaValue ScriptEngine::Execute(const Array<int32_t>& data, const Ref<FormulaArgs>& args,
                                   const Array<int32_t>& argi, int32_t line, int32_t delay) {
    return Execute(New<ScriptData>(data), args, argi, line, delay);
}

FormulaValue ScriptEngine::Execute(const Array<Array<int32_t>>& data, const Ref<FormulaArgs>& args,
                                   const Array<int32_t>& argi, int32_t line, int32_t delay) {
    return Execute(New<ScriptData>(data), args, argi, line, delay);
}

// ---- Runs that wait

Ref<DelayScript> ScriptEngine::Queue(Ref<DelayScript> script, int32_t wait) {
    script->wait_ = wait;
    return delayScripts_.emplace_back(std::move(script));
}

// A visit that is under way still comes to the new entry, and must not start it again.
Ref<DelayScript> ScriptEngine::QueueAgain(Ref<DelayScript> script, int32_t wait) {
    // A wait of 0 becomes 1 during a visit: that visit counts it down to 0, and the next one runs
    // it.
    return Queue(std::move(script), visiting_ ? std::max(wait, 1) : wait);
}

void ScriptEngine::Execute(const Ref<DelayScript>& script) {
    const Ref<DelayScript> rest = script;  // it may be the list's own entry
    // It is off the list before it runs, so a second call for the same rest finds nothing to erase
    // and does nothing.
    if (std::erase(delayScripts_, rest) > 0) Execute(rest->script_, rest->args_, rest->argi_, rest->line_);
}

bool ScriptEngine::Update() {
    constexpr int64_t kMaxNewRuns = 1000;  // in one visit, beyond those that were waiting before it
    ScriptEngine& engine = instance();
    if (engine.delayScripts_.empty()) return true;
    const FormManagerBase* forms = FormManagerBase::GetInstance();
    const Ref<FormBase> top = forms ? forms->GetTopForm() : nullptr;
    // This also happens on the early return and on an exception. The former value comes back, not
    // plain false, so that a visit inside another doesn't end the outer one.
    const Finally leave([&, before = std::exchange(engine.visiting_, true)] { engine.visiting_ = before; });
    int64_t runsLeft = std::ssize(engine.delayScripts_) + kMaxNewRuns;
    // By index, because the runs add and remove entries.
    for (size_t i = 0; i < engine.delayScripts_.size();) {
        // A wait of 2 is found as 2, 1 and 0 in three visits, and the third runs it. After a run
        // `i` stays, because the next entry has moved up.
        if (engine.delayScripts_[i]->wait_-- >= 1) {
            i++;
            continue;
        }
        if (--runsLeft < 0) {
            Kill(engine.delayScripts_[i]->script_);
            throw InvalidOperationException(u"a script repeats without ever waiting");
        }
        engine.Execute(engine.delayScripts_[i]);
        // The entries behind this one are not counted down in this visit and keep their wait.
        if (forms && (forms->IsWait() || forms->GetTopForm() != top)) return false;
    }
    return true;
}

namespace {

// Also when the content has changed the record's script since the run began.
bool IsRunOf(const DelayScript& rest, const Ref<ScriptData>& script) {
    if (rest.script_ == script) return true;
    // BelongData must be set, or two scripts without a record would match by their null pointers.
    return rest.script_ && script && script->BelongData && rest.script_->BelongData == script->BelongData &&
           rest.script_->BelongField == script->BelongField;
}

}  // namespace

bool ScriptEngine::CheckRunning(const Ref<ScriptData>& script) {
    return std::ranges::any_of(instance().delayScripts_,
                               [&](const Ref<DelayScript>& rest) { return IsRunOf(*rest, script); });
}

void ScriptEngine::Kill(const Ref<ScriptData>& script) {
    // The lambda holds its own copy of the script, because Update passes a reference into an entry
    // that is erased here.
    std::erase_if(instance().delayScripts_,
                  [victim = script](const Ref<DelayScript>& rest) { return IsRunOf(*rest, victim); });
}

// ---- The save

namespace {

std::vector<Ref<DelayScript>> ReadDelayScripts(java::io::InputStream& stream) {
    std::vector<Ref<DelayScript>> scripts;
    for (int32_t left = StreamUtil::ReadCount(stream, 1); left > 0; left--)
        scripts.emplace_back(New<DelayScript>())->Deserialize(stream);
    return scripts;
}

}  // namespace

void ScriptEngine::Serialize(java::io::OutputStream& stream) const {
    StreamUtil::WriteInt(stream, static_cast<int32_t>(delayScripts_.size()));
    for (const Ref<DelayScript>& script : delayScripts_)
        script->Serialize(stream);
}

void ScriptEngine::Deserialize(java::io::InputStream& stream) {
    delayScripts_ = ReadDelayScripts(stream);
}

// The record begins with a count, not a length in bytes, so its entries must be read to get past
// them.
void ScriptEngine::Skip(java::io::InputStream& stream) {
    ReadDelayScripts(stream);
}

}  // namespace tarnwick::velto::framework::script
