// Compiles scripts and runs them line by line. A run stops when a line opens or closes a window, makes the
// form stack wait, or asks for a delay; the rest becomes a DelayScript that goes on later, also after a save
// and a load. For the UI thread.
//
// ScriptParser.cpp compiles, ScriptRun.cpp is one run, ScriptEngine.cpp keeps those that wait.
#pragma once

#include <array>
#include <vector>

#include "framework/formula/FormulaValue.h"
#include "framework/script/DelayScript.h"
#include "framework/script/ScriptData.h"

namespace tarnwick::velto::framework::data {
class DataPointer;
}

namespace tarnwick::velto::framework::script {

class ScriptEngine {
    using FormulaArgs = formula::FormulaArgs;
    using FormulaValue = formula::FormulaValue;

public:
    static ScriptEngine& instance();

    // The engine that compiles and evaluates every line: the plain one until the game names its own.
    static void SetFormulaEngine(formula::FormulaBase& engine) { instance().formula_ = &engine; }
    static formula::FormulaBase& GetFormulaEngine() { return *instance().formula_; }

    // ---- Compiling

    // The keyword of each ScriptType. "\s*" stands for any white space, or none.
    static constexpr std::array<std::u16string_view, 6> TYPENAMES = {u"",     u"IF",        u"ELSE\\s*IF",
                                                                     u"ELSE", u"END\\s*IF", u"RETURN"};

    // As `conditions`, plain lines are joined with "&&" into the result, and "[name]a" reads a property where
    // it would otherwise call it.
    static Ref<ScriptData> Parse(const String& source, bool conditions = false);
    static Ref<ScriptData> Parse(const String& source, bool conditions, formula::FormulaBase& engine);
    static Ref<ScriptData> ParseConditions(const String& source) { return Parse(source, true); }
    // The present cell, packed or as the text of conditions. Both move on to the next.
    static Ref<ScriptData> Read(data::DataPointer& p);
    static Ref<ScriptData> ReadConditions(data::DataPointer& p);

    // ---- Running

    // What a RETURN gives, true for a script that is null or empty, and else the empty value. With a `delay`
    // the run begins when so many visits of Update have passed.
    FormulaValue Execute(const Ref<ScriptData>& data, const Ref<FormulaArgs>& args = nullptr,
                         const Array<int32_t>& argi = nullptr, int32_t line = 0, int32_t delay = 0);
    FormulaValue Execute(const String& source, const Ref<FormulaArgs>& args = nullptr,
                         const Array<int32_t>& argi = nullptr, int32_t line = 0, int32_t delay = 0);
    FormulaValue Execute(const Array<int32_t>& data, const Ref<FormulaArgs>& args = nullptr,
                         const Array<int32_t>& argi = nullptr, int32_t line = 0, int32_t delay = 0);
    FormulaValue Execute(const Array<Array<int32_t>>& data, const Ref<FormulaArgs>& args = nullptr,
                         const Array<int32_t>& argi = nullptr, int32_t line = 0, int32_t delay = 0);

    // The run whose line is being evaluated, for the hooks of the properties. Outside of a run all is null
    // and the line -1, and so it is for the rest of a line that has run another script.
    struct Current {
        static const Ref<ScriptData>& Script();
        static const Ref<FormulaArgs>& Args();
        static const Array<int32_t>& Argi();
        static int32_t Line();
        static void Reset();
    };
    static void SetCurrent(const Ref<ScriptData>& data, const Ref<FormulaArgs>& args,
                           const Array<int32_t>& argi, int32_t line);

    // Lets a hook stop the current run behind its line.
    struct Controller {
        // It goes on with the next line. Null when none is left.
        static Ref<DelayScript> Pause(int32_t waitFrames = 0);
        // It goes on with the same line, at the earliest in the next visit.
        static void Retry(int32_t waitFrames);
    };

    // ---- Runs that wait

    // One visit: counts them down and runs those that are due. False when one has changed the top form or
    // made the stack wait: the screen that asks then skips the rest of its update. What a run queues without
    // a wait is due in the same visit; a script that goes round and round that way is dropped with an error.
    static bool Update();
    // Starts one before its time. Nothing happens when it has run already, or was killed.
    void Execute(const Ref<DelayScript>& script);

    static bool CheckRunning(const Ref<ScriptData>& script);
    static void Kill(const Ref<ScriptData>& script);
    static int32_t GetDelayScripts() { return static_cast<int32_t>(instance().delayScripts_.size()); }

    void NewGame() { delayScripts_.clear(); }
    void Serialize(java::io::OutputStream& stream) const;
    void Deserialize(java::io::InputStream& stream);  // a failure leaves the list as it was
    static void Skip(java::io::InputStream& stream);  // reads such a record, and drops it

private:
    class Run;

    ScriptEngine();
    Ref<DelayScript> Queue(Ref<DelayScript> script, int32_t wait);
    Ref<DelayScript> QueueAgain(Ref<DelayScript> script, int32_t wait);  // a line that is to be tried anew

    formula::FormulaBase* formula_;
    std::vector<Ref<DelayScript>> delayScripts_;  // in the order in which they came
    bool visiting_ = false;
};

}  // namespace tarnwick::velto::framework::script
