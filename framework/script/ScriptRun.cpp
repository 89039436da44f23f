// One run of a script, from a line to its end or to where it must stop and wait.

#include "base/teskel/util/diagnostics/Log.h"
#include "framework/form/FormManager.h"
#include "framework/form/VfFormBase.h"
#include "framework/formula/FormulaBase.h"
#include "framework/script/ScriptEngine.h"
#include "framework/ui/Debug.h"

namespace tarnwick::velto::framework::script {

using formula::FormulaArgs;
using formula::FormulaValue;
using teskel::form::FormBase;
using teskel::form::FormManagerBase;
using teskel::util::Log;

namespace {

struct Place {
    Ref<ScriptData> script;
    Ref<FormulaArgs> args;
    Array<int32_t> argi;
    int32_t line = -1;

    Ref<DelayScript> From(int32_t next) const { return New<DelayScript>(script, args, argi, next); }
};

// How deep runs may start each other. An event that starts itself must not crash the game.
constexpr int32_t kMaxNesting = 64;

const Place* current = nullptr;
bool pauseRequest = false;
int32_t nesting = 0;

const Place& CurrentPlace() {
    static const Place nowhere;
    return current ? *current : nowhere;
}

// ---- Blocks. Each search answers the length of the script when there is nothing to find.

int32_t FindEndIf(const ScriptData& script, int32_t from, int32_t belowRank) {
    while (from < script.Length() &&
           (script.Codes[from].type_ != ScriptType::EndIf || script.Codes[from].rank_ >= belowRank))
        from++;
    return from;
}

int32_t SkipBranch(const ScriptData& script, int32_t head) {
    int32_t next = head + 1;
    while (next < script.Length() && script.Codes[next].rank_ > script.Codes[head].rank_)
        next++;
    return next;
}

// The line where a later run continues. It won't know which branches were taken, so it has to begin after
// every block whose branch ends with this line.
int32_t ContinuationLine(const ScriptData& script, int32_t line) {
    if (line < 0 || line >= script.Length() - 1) return script.Length();
    int32_t next = line + 1;
    const int32_t rank = script.Codes[line].rank_;
    if (rank >= 1 && script.Codes[next].rank_ < rank) next = FindEndIf(script, next, rank) + 1;
    while (next < script.Length() &&
           (script.Codes[next].type_ == ScriptType::Else || script.Codes[next].type_ == ScriptType::ElseIf))
        next = FindEndIf(script, next, script.Codes[next].rank_ + 1) + 1;
    return std::min(next, script.Length());
}

// ---- A form or a wait that starts a continuation when it ends

void Attach(Ref<DelayScript>& holder, const Ref<DelayScript>& rest) {
    if (rest) (holder ? holder->afterScript_ : holder) = rest;
}

void AttachToForm(const Ref<FormBase>& top, const Ref<DelayScript>& rest) {
    if (const Ref<form::VfFormBase> holder = As<form::VfFormBase>(top)) Attach(holder->script_, rest);
}

void AttachToWait(FormManagerBase& forms, const Ref<DelayScript>& rest) {
    if (auto* holder = dynamic_cast<form::FormManager*>(&forms)) Attach(holder->waitScript_, rest);
}

}  // namespace

class ScriptEngine::Run {
public:
    Run(ScriptEngine& engine, const Ref<ScriptData>& script, const Ref<FormulaArgs>& args,
        const Array<int32_t>& argi, int32_t line)
        : engine_(engine),
          place_{script, args, argi, line},
          script_(*script),
          rank_(script_.Codes[line].rank_) {
        if (nesting == kMaxNesting) throw InvalidOperationException(u"scripts start each other without end");
        nesting++;
    }
    ~Run() {
        nesting--;
        Current::Reset();
        pauseRequest = false;
    }
    Run(const Run&) = delete;
    Run& operator=(const Run&) = delete;

    FormulaValue ToTheEnd() {
        try {
            while (const ScriptCode* code = NextLine()) {
                if (code->type_ == ScriptType::Return)
                    return code->formula_ ? Evaluate(*code) : FormulaValue();
                if (!Step(*code)) break;
            }
            return {};
        } catch (const std::exception& error) {
            Log::Info(script_.ToString(), error);
            throw;
        }
    }

private:
    // A line of lower rank ends the branch that was running, and with it the whole block.
    const ScriptCode* NextLine() {
        int32_t& line = place_.line;
        if (line < script_.Length() && script_.Codes[line].rank_ < rank_)
            line = FindEndIf(script_, line, rank_);
        if (line >= script_.Length()) return nullptr;
        current = &place_;
        if (ui::Debug::Script) Log::Info(String::Of(line) + u" : " + script_.Codes[line].ToString());
        return &script_.Codes[line];
    }

    // False when the run stops here.
    bool Step(const ScriptCode& code) {
        const Ref<FormBase> top = forms_ ? forms_->GetTopForm() : nullptr;
        const bool branch = code.type_ == ScriptType::If || code.type_ == ScriptType::ElseIf;
        rank_ = code.rank_;
        if (code.type_ == ScriptType::Formula) {
            if (IsCovered(top)) {
                AttachToForm(top, engine_.QueueAgain(place_.From(place_.line), 0));
                return false;
            }
            if (code.formula_) Evaluate(code);
        } else if (branch && !(code.formula_ && Evaluate(code).ToBoolean())) {
            place_.line = SkipBranch(script_, place_.line);
            return true;
        }
        if (MustWait(top)) return false;
        if (branch) rank_++;  // so that a branch without lines is left like any other
        place_.line++;
        return true;
    }

    FormulaValue Evaluate(const ScriptCode& code) const {
        return engine_.formula_->_calculate(*code.formula_, place_.args, place_.argi);
    }

    // Whether a window that the script hasn't opened is on top. Nothing may happen behind it.
    bool IsCovered(const Ref<FormBase>& top) const {
        return top && forms_->GetCurrentForm() != top && !top->CheckMainWindow();
    }

    bool MustWait(const Ref<FormBase>& topBefore) {
        if (pauseRequest) return true;
        if (!forms_) return false;
        current = &place_;
        if (forms_->IsWait()) {
            AttachToWait(*forms_, Controller::Pause());
            return true;
        }
        const Ref<FormBase> top = forms_->GetTopForm();
        if (top != topBefore)
            AttachToForm(top, SpeechOf(script_.Codes[place_.line]) ? Listen() : Controller::Pause());
        return top != topBefore;
    }

    // Kept even if this was the last line: a save may have to begin with it.
    Ref<DelayScript> Listen() {
        const Ref<DelayScript> rest = place_.From(ContinuationLine(script_, place_.line));
        rest->repeatedLine_ = place_.line;
        return engine_.Queue(rest, 0);
    }

    ScriptEngine& engine_;
    FormManagerBase* const forms_ = FormManagerBase::GetInstance();  // null in programs without a screen
    Place place_;
    const ScriptData& script_;
    int32_t rank_;  // of the branch that is running
};

FormulaValue ScriptEngine::Execute(const Ref<ScriptData>& data, const Ref<FormulaArgs>& args,
                                   const Array<int32_t>& argi, int32_t line, int32_t delay) {
    if (ScriptData::CheckEmpty(data)) return true;
    if (line >= data->Length()) return {};
    if (delay <= 0) return Run(*this, data, args, argi, line).ToTheEnd();
    Queue(New<DelayScript>(data, args, argi, line), delay);
    return {};
}

// ---- The current run

const Ref<ScriptData>& ScriptEngine::Current::Script() {
    return CurrentPlace().script;
}

const Ref<FormulaArgs>& ScriptEngine::Current::Args() {
    return CurrentPlace().args;
}

const Array<int32_t>& ScriptEngine::Current::Argi() {
    return CurrentPlace().argi;
}

int32_t ScriptEngine::Current::Line() {
    return CurrentPlace().line;
}

void ScriptEngine::Current::Reset() {
    current = nullptr;
}

void ScriptEngine::SetCurrent(const Ref<ScriptData>& data, const Ref<FormulaArgs>& args,
                              const Array<int32_t>& argi, int32_t line) {
    static Place given;
    given = Place{data, args, argi, line};
    current = &given;
}

Ref<DelayScript> ScriptEngine::Controller::Pause(int32_t waitFrames) {
    const Place& place = CurrentPlace();
    if (!place.script) return nullptr;
    const int32_t next = ContinuationLine(*place.script, place.line);
    if (next == place.script->Length()) return nullptr;
    pauseRequest = true;
    return instance().Queue(place.From(next), waitFrames);
}

void ScriptEngine::Controller::Retry(int32_t waitFrames) {
    const Place& place = CurrentPlace();
    if (!place.script) return;
    pauseRequest = true;
    instance().QueueAgain(place.From(place.line), waitFrames);
}

}  // namespace tarnwick::velto::framework::script
