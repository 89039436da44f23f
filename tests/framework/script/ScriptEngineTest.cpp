/*
 * Runs scripts through the shared engine and checks which lines are reached, when, and with what
 * result. The property [say] collects text in game.Said and [do] calls game.Action, which each
 * test replaces to pause, repeat or start scripts. Waiting scripts go on when Update is called,
 * which the tests call a visit. The later tests write the waiting scripts to bytes, read them back
 * and let them finish, with intact and with altered bytes.
 */
#include "base/teskel/ui/text/TextTable.h"
#include "framework/script/ScriptEngine.h"
#include "tests/Allocations.h"
#include "tests/framework/data/TestRecords.h"
#include "tests/framework/script/ScriptFixture.h"

namespace tarnwick::velto::framework::script {
namespace {

using formula::BytesOf;
using formula::FormulaArgs;
using formula::ReadInto;
using testing::HasSubstr;

class ScriptEngineTest : public data::DataTest, public ScriptFixture {
protected:
    // What is said at once and in each of some visits: "a|||b".
    std::string Play(const String& text, int32_t visits, int32_t delay = 0) {
        engine.Execute(text, nullptr, nullptr, 0, delay);
        for (int32_t i = 0; i < visits; i++) {
            // The bar comes before the visit, so what follows the nth bar was said in the nth
            // visit.
            game.Said += "|";
            EXPECT_TRUE(ScriptEngine::Update());
        }
        // The visits must suffice for the whole script, since one left waiting would speak in the
        // next Play.
        EXPECT_EQ(ScriptEngine::GetDelayScripts(), 0) << text.ToUtf8();
        return game.TakeSaid();
    }
    void DoPauses() {
        game.Action = [](int32_t wait) { ScriptEngine::Controller::Pause(wait); };
    }
};

TEST_F(ScriptEngineTest, TakesOneBranchOfEachBlock) {
    // Choice 1 meets an empty branch and says just the dot. Choices 2 and 3 both enter $0<4, where
    // the inner IF decides: 2 says b, while 3 returns 9 and so never reaches the dot.
    const Ref<ScriptData> script = ScriptEngine::Parse(
        u"IF $0==0\n[say]a\nELSE IF $0==1\nELSE IF $0<4\nIF $0==2\n[say]b\nELSE\nRETURN 9\nEND "
        u"IF\nELSE\n[say]c\n"
        u"END IF\n[say].");
    for (const int32_t choice : {0, 1, 2, 3, 4})
        game.Said += engine.Execute(script, nullptr, Array<int32_t>::Of({choice})).ToString().ToUtf8() + " ";
    EXPECT_EQ(game.Said, "a.null .null b.null 9 c.null ");
}

TEST_F(ScriptEngineTest, AScriptThatRepeatsWithoutWaitingIsStopped) {
    const Ref<ScriptData> script = ScriptEngine::Parse(u"[do]0\n[do]1");
    // [do]0 pauses and [do]1 starts the script again. A pause of 0 made during a visit ends in
    // that same visit, so a single Update would go round forever. It throws instead and drops what
    // was waiting.
    game.Action = [&](int32_t again) {
        if (again) engine.Execute(script);
        if (!again) ScriptEngine::Controller::Pause(0);
    };
    engine.Execute(script);
    EXPECT_THROW(ScriptEngine::Update(), InvalidOperationException);
    EXPECT_EQ(ScriptEngine::GetDelayScripts(), 0);
}

TEST_F(ScriptEngineTest, HasAResultForEveryScript) {
    // A missing script and an empty one both count as true, so a condition nobody wrote holds.
    EXPECT_TRUE(engine.Execute(Ref<ScriptData>()).ToBoolean());
    EXPECT_TRUE(engine.Execute(u"").ToBoolean());
    // The fourth argument is the line to start at, here already behind the only line, so RETURN 1
    // is not reached.
    EXPECT_EQ(engine.Execute(u"RETURN 1", nullptr, nullptr, 1).ToString(), u"null");
    // An IF without a condition is not taken, and a bare RETURN ends the script with null.
    EXPECT_EQ(engine.Execute(u"IF\nRETURN 1\nEND IF\nRETURN\nRETURN 2").ToString(), u"null");
    // A bare array runs as one property with its arguments, without any text to parse.
    engine.Execute(Array<int32_t>::Of({TestFormula::SAY, 4, 2}));
    EXPECT_EQ(game.Said, "42");
}

TEST_F(ScriptEngineTest, CountsDelaysInVisits) {
    DoPauses();
    // A delay of 3 lets three visits pass, and the script runs in the fourth.
    EXPECT_EQ(Play(u"[say]a", 4, 3), "||||a");
    EXPECT_EQ(Play(u"[say]a\n[do]0\n[say]b\n[do]0\n[say]c", 1), "a|bc");
    // A pause made outside a visit needs one visit more than its number, and one made during a
    // visit exactly its number: a comes in the third visit, b two later.
    EXPECT_EQ(Play(u"[do]2\n[say]a\n[do]2\n[say]b", 5), "|||a||b");
    // Nothing is left to run after this pause, so nothing may stay in the queue.
    EXPECT_EQ(Play(u"[say]a\n[do]0", 0), "a");
    // A script that goes on inside a branch must still skip the ELSE of that block, and in the
    // next case the ELSE of the block around it.
    EXPECT_EQ(Play(u"IF a\n[do]0\nELSE\n[say]no\nEND IF\n[say]b", 1), "|b");
    EXPECT_EQ(Play(u"IF a\nIF a\n[do]0\nEND IF\nELSE\n[say]no\nEND IF\n[say]b", 1), "|b");

    // Retry runs the same line again, here until B, raised by each call, reaches the number given.
    // Unlike Pause(0), Retry(0) during a visit waits for the next one, so b is said in the second
    // visit.
    game.Action = [&](int32_t tries) {
        if (++game.Values[TestFormula::B] < tries) ScriptEngine::Controller::Retry(0);
    };
    EXPECT_EQ(Play(u"[say]a\n[do]3\n[say]b", 2), "a||b");
    // With no script running there is nothing to hold, so neither call may leave an entry in the
    // queue.
    ScriptEngine::Controller::Retry(0);
    EXPECT_EQ(ScriptEngine::Controller::Pause(), nullptr);
    EXPECT_EQ(ScriptEngine::GetDelayScripts(), 0);
}

TEST_F(ScriptEngineTest, AnInnerScriptWaitsAlone) {
    // The inner script starts with the outer one's arguments and pauses itself. The outer one
    // doesn't wait for it and speaks first.
    game.Action = [&](int32_t inner) {
        if (inner) {
            engine.Execute(u"[do]0\n[say]inner", nullptr, ScriptEngine::Current::Argi());
        } else {
            ScriptEngine::Controller::Pause();
        }
    };
    EXPECT_EQ(Play(u"[do]1\n[say]outer", 1), "outer|inner");
}

TEST_F(ScriptEngineTest, AnErrorEndsTheRunAndIsLogged) {
    // The action runs the script that is calling it, so the calls nest until the engine gives up
    // with an error.
    game.Action = [&](int32_t) { engine.Execute(ScriptEngine::Current::Script()); };
    EXPECT_THAT(ErrorOf([&] { engine.Execute(u"[do]1\n[say]never"); }), HasSubstr("without end"));
    EXPECT_THAT(log_, HasSubstr("{[Formula] do(1)}"));
    // The current line must be reset after the error, and the next script must run as usual.
    EXPECT_EQ(ScriptEngine::Current::Line(), -1);
    EXPECT_EQ(Play(u"[say]a\n[say]b", 0), "ab");
}

TEST_F(ScriptEngineTest, AConditionAllocatesNothing) {
    if (!CanCountAllocations()) GTEST_SKIP();
    // Parsing and the room for game.Asked come before the measurement, so that just the evaluation
    // is counted.
    const Ref<ScriptData> condition = ScriptEngine::ParseConditions(u"sum(1,x*2,$0)>=3\n!b||1.5<a");
    game.Asked.reserve(100);
    bool holds = false;
    EXPECT_EQ(AllocationsOf([&] { holds = engine.Execute(condition).ToBoolean(); }), 0);
    EXPECT_TRUE(holds);
}

// The two field names have the same length, so a test can write one over the other in saved bytes
// without moving anything behind it.
struct Tale : data::TestRecord<Tale> {
    static TypeInfo Describe() {
        return Named(u"Tale").Field<&Tale::script_>(u"script_").Field<&Tale::scrip2_>(u"scrip2_");
    }
    Ref<ScriptData> script_;
    int32_t scrip2_ = 0;
};

class ScriptSaveTest : public ScriptEngineTest {
protected:
    // Leaves one script of record 2 waiting after its first line. The pausing action must be set
    // before Execute, or the script would run to its end here. The argument 1 makes IF $0 hold, so
    // "own" shows that arguments were kept as well.
    ScriptSaveTest() {
        Types::Register({&Tale::Type()});
        LoadTales(u"2\t0\tstorm\t0\t" + ScriptEngine::Parse(u"[do]1\nIF $0\n[say]own\nEND IF")->Pack() +
                  u"\t0\n");
        DoPauses();
        engine.Execute(Tale::Get(2).script_, New<FormulaArgs>(), Array<int32_t>::Of({1}));
    }
    static void LoadTales(const String& rows) {
        Tale::Class().LoadAll(u"@id\t@sort\t@name\t@flag\ta\tb\n" + rows);
    }
    // Three visits are enough, as [do]1 paused outside a visit and goes on in the second.
    std::string Finish() {
        for (int32_t i = 0; i < 3; i++)
            ScriptEngine::Update();
        return game.TakeSaid();
    }
};

TEST_F(ScriptSaveTest, FindsTheScriptOfItsRecordAgain) {
    const Bytes save = BytesOf(engine);
    ReadInto(engine, save);
    // The script that was read must be recognised as the one the record holds, and not just as an
    // equal copy.
    EXPECT_TRUE(ScriptEngine::CheckRunning(Tale::Get(2).script_));
    EXPECT_EQ(Finish(), "own");

    // Loading no rows takes the record away. The save must then suffice to finish the script by
    // itself.
    LoadTales(u"");
    ReadInto(engine, save);
    EXPECT_EQ(Finish(), "own");
}

TEST_F(ScriptSaveTest, MakesNothingButArgumentsAndReadsNothingButScripts) {
    const Bytes save = BytesOf(engine);
    // Overwrites the first place where the name occurs in a copy of the save. Both names must be
    // equally long, or the bytes behind them would be damaged too.
    const auto replaced = [&](std::string_view from, std::string_view to) {
        const Bytes bytes = save.Clone();
        std::ranges::copy(to, std::ranges::search(bytes.Span(), from).begin());
        return ErrorOf([&] { ReadInto(engine, bytes); });
    };
    // FormulaData is registered so that it is refused for not being a class of arguments, and not
    // for being unknown.
    Types::Register({&formula::FormulaData::Type()});
    EXPECT_THAT(replaced("FormulaArgs", "FormulaData"), HasSubstr("no class of script arguments"));
    EXPECT_THAT(replaced("script_", "scrip2_"), HasSubstr("is no script of a record"));
    // The refused reads must leave a script that can still finish.
    EXPECT_EQ(Finish(), "own");
}

TEST_F(ScriptSaveTest, ReadsLinksAndRecordsWithoutAVersion) {
    const Ref<DelayScript> first = New<DelayScript>(ScriptEngine::Parse(u"1"), nullptr, nullptr, 5);
    const Bytes marked = BytesOf(*first);
    constexpr int32_t kMark = 7;
    DelayScript read;
    // Cuts 7 bytes from the front and one from the end. The reader must accept the record without
    // them.
    ReadInto(read, Bytes::Of(marked.Span(kMark, marked.Length() - kMark - 1)));
    EXPECT_EQ(read.line_, 5);

    first->afterScript_ = New<DelayScript>(nullptr, nullptr, nullptr, 6);
    ReadInto(read, BytesOf(*first));
    EXPECT_EQ(read.afterScript_->line_, 6);
    Ref<DelayScript> last = first;
    // The first round replaces the link made above, and each further one appends to the chain,
    // until 100 scripts hang behind the first. Reading must refuse such a chain.
    for (int32_t i = 0; i < 100; i++)
        last = last->afterScript_ = New<DelayScript>();
    EXPECT_THAT(ErrorOf([&] { ReadInto(read, BytesOf(*first)); }), HasSubstr("too many"));
}

TEST_F(ScriptSaveTest, SurvivesDamage) {
    // Pauses inside a branch, so the saved state includes a position within a block.
    engine.Execute(u"[do]0\nIF a\n[do]0\n[say]a\nELSE IF b\nELSE\nRETURN 1\nEND IF\n[say]b");
    // Each damaged save is read, written again and run, because a state that can be read might
    // still fail when it is used.
    formula::ExpectToSurviveDamage(BytesOf(engine), [&](const Bytes& bytes) {
        ReadInto(engine, bytes);
        BytesOf(engine);
        Finish();
    });
}

}  // namespace
}  // namespace tarnwick::velto::framework::script
