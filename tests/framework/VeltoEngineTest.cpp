/*
 * Checks which classes VeltoEngine builds for its roles once Repoint has been given a list of the
 * game's own types. Small local classes stand in for a game's subclasses, and each test repoints
 * the engine, then looks at what the role, the form or the style now yields. The roles live in the
 * engine itself and not in an object of the test, so the fixture puts them back after each test.
 */
#include "framework/VeltoEngine.h"

#include <gtest/gtest.h>

#include "framework/form/VfFormBase.h"
#include "framework/form/engine/VfDialogFormEngine.h"
#include "framework/ui/VfCommonControl.h"

namespace tarnwick::velto::framework {
namespace {

using ui::VfCommonControl;

// Every instantiation has a TypeInfo of its own, named by Letter and linked to the TypeInfo of
// Base. Through that link the engine can tell that B descends from A, while C is a sibling of A.
template <class Base, char16_t Letter>
struct Derived : Base {
    Derived() = default;
    explicit Derived(int32_t given) : number(given) {}
    static const TypeInfo& Type() {
        static const TypeInfo type = TypeInfo::Class<Derived>(String::Of(Letter), &Base::Type());
        return type;
    }
    const TypeInfo* GetType() const override { return &Type(); }
    int32_t number = 0;
};
using A = Derived<VfCommonControl, u'A'>;
using B = Derived<A, u'B'>;
using C = Derived<VfCommonControl, u'C'>;

class VeltoEngineTest : public testing::Test {
protected:
    ~VeltoEngineTest() override { VeltoEngine::ResetRoles(); }
};

// With C, A, B the answer is C: it comes first among the siblings, and B, though deeper, does not
// descend from it. With A, B or B, A the order does not matter, since B is below A.
TEST_F(VeltoEngineTest, ARoleGoesToTheDeepestSubclassAndOfSiblingsToTheFirst) {
    const std::pair<std::vector<const TypeInfo*>, const TypeInfo*> cases[] = {
        {{}, &VfCommonControl::Type()},         {{&A::Type(), &B::Type()}, &B::Type()},
        {{&B::Type(), &A::Type()}, &B::Type()}, {{&C::Type(), &A::Type(), &B::Type()}, &C::Type()},
        {{&A::Type(), &C::Type()}, &A::Type()},
    };
    for (const auto& [classes, expected] : cases) {
        VeltoEngine::ResetRoles();
        VeltoEngine::Repoint(classes);
        // The second call with the same list must leave the roles as they are.
        VeltoEngine::Repoint(classes);
        EXPECT_EQ(VeltoEngine::Types::CommonControl.Create()->GetType(), expected);
        EXPECT_EQ(&VeltoEngine::Types::EventProcedure.Type(), expected);
        EXPECT_EQ(VeltoEngine::Types::GamePad.ToString(), u"velto.framework.surface.VfGamePad");
    }
}

TEST_F(VeltoEngineTest, FormsGetTheGamesEngineOfTheirStyle) {
    using Engine = Derived<form::engine::VfDialogFormEngine, u'E'>;
    VeltoEngine::Repoint({&Engine::Type()});
    const auto popup = New<form::VfFormBase>(form::FormStyles::Popup);
    // This reference keeps the engine alive after the form has let go of it, so its Form can still
    // be read below and be found null.
    const Ref<Engine> engine = popup->GetEngine<Engine>();
    EXPECT_EQ(engine->Form, popup.Get());

    popup->SetFormStyle(form::FormStyles::Action);
    EXPECT_FALSE(As<Engine>(popup->Engine));
    EXPECT_EQ(engine->Form, nullptr);
}

struct Poster : form::VfFormBase {
    Poster() : VfFormBase(form::FormStyles::Title) {}
};

TEST_F(VeltoEngineTest, AStyleLeadsToTheGamesForm) {
    static const TypeInfo type = TypeInfo::Class<Poster>(u"Poster", &form::VfFormBase::Type());
    VeltoEngine::Repoint({&A::Type(), &type});
    EXPECT_EQ(VeltoEngine::GetFormType(form::FormStyles::Title), &type);
    EXPECT_EQ(VeltoEngine::GetFormType(form::FormStyles::Game), nullptr);
}

// Create with an argument works for the parameter types that were named by AddConstructor. An
// int32_t was named for A, so 7 arrives in number, while a String finds no constructor and throws.
TEST_F(VeltoEngineTest, ArgumentsNeedAConstructorThatWasNamed) {
    VeltoEngine::Repoint({&A::Type()});
    VeltoEngine::Types::AddConstructor<A, int32_t>();
    EXPECT_EQ(Cast<A>(VeltoEngine::Types::CommonControl.Create(7))->number, 7);
    EXPECT_THROW(VeltoEngine::Types::CommonControl.Create(String(u"7")), InvalidOperationException);
    EXPECT_THROW(VeltoEngine::Types::Create(VeltoEngine::Types::SaveManager), InvalidOperationException);
}

}  // namespace
}  // namespace tarnwick::velto::framework
