/*
 * Checks how a form finds components by class or name, when its captions reach the screen, and how
 * touch areas change its choice. Lookups begin in the form that is asked and go on to floating
 * components of other forms on the stack. The forms come from a fixture with one manager, and most
 * cases first push them, since captions and the search elsewhere depend on the stack.
 */
#include "base/teskel/form/FormBase.h"

#include "base/teskel/form/LibraryFormBase.h"
#include "tests/base/teskel/form/FormStackFixture.h"

namespace tarnwick::velto::teskel::form {
namespace {

using component::UIComponent;
using Modes = UIComponent::DisplayModes;

class Lamp : public UIComponent {
public:
    static const TypeInfo& Type() {
        // Built once at the first call, so its address can stand for the class.
        static const TypeInfo type = TypeInfo::Class<Lamp>(u"test.Lamp");
        return type;
    }
    const TypeInfo* GetType() const override { return &Type(); }
    explicit Lamp(String name) : UIComponent(std::move(name)) {}
};
class Beacon : public Lamp {
public:
    static const TypeInfo& Type() {
        // Calling Lamp::Type() here makes sure that the base's information exists before its
        // address is stored.
        static const TypeInfo type = TypeInfo::Class<Beacon>(u"test.Beacon", &Lamp::Type());
        return type;
    }
    const TypeInfo* GetType() const override { return &Type(); }
    using Lamp::Lamp;
};

TEST_F(FormStackTest, ComponentsAreFoundHereFirstThenFloatingOnesElsewhere) {
    manager.Push(Form('A'));
    manager.Push(Form('B'));
    const auto beacon = Form('A')->AddComponent(New<Beacon>(u"beacon"));
    const auto floating = New<Lamp>(u"floating");
    Form('B')->AddComponent(floating, Modes::Float, 0);
    Form('B')->AddComponent(New<Lamp>(u"fixed"));

    // A is asked although B lies above it: only `beacon` is A's own, and `fixed` in B must stay
    // hidden.
    TestForm& form = *Form('A');
    EXPECT_EQ(form.GetComponent<Lamp>(), beacon);          // also of a derived class
    EXPECT_EQ(form.GetComponent(Lamp::Type()), floating);  // exactly this class
    EXPECT_EQ(form.GetComponent(u"floating"), floating);
    EXPECT_EQ(form.GetComponent(u"fixed"), nullptr);
    // The beacon and the floating lamp; the fixed one of the other form isn't counted.
    EXPECT_EQ(form.GetComponents<Lamp>().size(), 2u);

    form.RemoveComponent(beacon);
    // With A's own lamp gone, the same question is answered by the floating one in B.
    EXPECT_EQ(form.GetComponent<Lamp>(), floating);
    EXPECT_EQ(beacon->Form(), nullptr);
}

TEST_F(FormStackTest, CaptionsNeedAFormOnTheStack) {
    Form('A')->SetSoftLabel(u"open", u"");
    // Off the stack the call is dropped, not kept for later.
    EXPECT_EQ(Form('A')->GetLeftSoftLabel(), u"");
    manager.Push(Form('A'));
    Form('A')->SetSoftLabel(u"open", u"");
    EXPECT_EQ(Caption(), "open");
    manager.Pop();
    Form('A')->SetSoftLabel(u"late", u"");
    // The pop counts at once, before any step: the form can no longer change the caption, and its
    // old one stays.
    EXPECT_EQ(Caption(), "open");
}

// The using declarations make these members public, so the test can send touch events directly and
// look at the choice.
class LibraryForm : public LibraryFormBase {
public:
    LibraryForm() : LibraryFormBase(1) {}
    using LibraryFormBase::Join;
    using LibraryFormBase::OnTouchEvent;
    using LibraryFormBase::select_;
    using LibraryFormBase::VALUE_SELECT;
};

TEST_F(FormStackTest, TouchAreasChooseOnTheTopForm) {
    const auto form = New<LibraryForm>();
    manager.Push(form);
    const auto option = surface::TouchOption::Create();
    // The areas share one option, so a value put into it later counts for those made afterwards.
    const auto area = [&](int32_t id, int32_t value) {
        return New<surface::TouchComponent>(
            surface::TouchComponent{.id = id, .value = value, .option = option});
    };
    EXPECT_FALSE(
        form->OnTouchEvent({surface::TouchEvent::TYPE_ENTER, area(2, LibraryForm::VALUE_SELECT | 3)}));
    // The value carries its kind in the upper bits and the choice in the lower ones, here 3.
    EXPECT_EQ(form->select_, 3);
    // A value of no kind changes nothing, but what the area adds still counts.
    option->extendValues = Array<int32_t>::Of({LibraryForm::VALUE_SELECT | 0xFFFF});
    EXPECT_FALSE(form->OnTouchEvent({surface::TouchEvent::TYPE_CLICK, area(18, 7)}));
    // The lower 16 bits are read with a sign, so 0xFFFF becomes -1, no choice. The plain 7 carries
    // no kind and is passed over.
    EXPECT_EQ(form->select_, -1);
    // Value and option are the same as before, so it is the area's id that decides whether the
    // event counts as taken.
    EXPECT_TRUE(form->OnTouchEvent({surface::TouchEvent::TYPE_CLICK, area(5, 7)}));
    // Join accepts the kind as the small number 2 or already in its place as VALUE_SELECT.
    EXPECT_EQ(LibraryForm::Join(2, 5), LibraryForm::Join(LibraryForm::VALUE_SELECT, 5));
}

}  // namespace
}  // namespace tarnwick::velto::teskel::form
