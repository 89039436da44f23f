// The script engine over the properties of TestFormula, for as long as a test lasts.
#pragma once

#include "base/teskel/ui/text/TextTable.h"
#include "framework/script/ScriptEngine.h"
#include "tests/framework/formula/TestFormula.h"

namespace tarnwick::velto::framework::script {

using formula::TestFormula;

class ScriptFixture {
protected:
    ScriptFixture() {
        game.Reset();
        ScriptEngine::SetFormulaEngine(game);
    }
    ~ScriptFixture() {
        game.Reset();
        engine.NewGame();
        ScriptEngine::SetFormulaEngine(formula::Formula::instance());
        teskel::ui::TextTable::Clear();
    }

    TestFormula& game = TestFormula::instance();
    ScriptEngine& engine = ScriptEngine::instance();
};

}  // namespace tarnwick::velto::framework::script
