/*
 * Checks when the components of a form are updated, drawn, disposed and painted offscreen. Each
 * part adds its name and the call to the log that the fixture's forms write to as well, so the
 * order of calls can be compared as one string. Form A holds r, and r holds c; a paint goes from
 * the screen to the view and from there to A's components. Reading the log empties it, so each
 * expectation covers only what happened since the last one.
 */
#include "base/teskel/component/UIComponent.h"

#include "base/teskel/graphics/Offscreen.h"
#include "host/drawing/Camera.h"
#include "tests/base/teskel/form/FormStackFixture.h"
#include "tests/base/teskel/surface/TestScreen.h"

namespace tarnwick::velto::teskel::component {
namespace {

// Writes its calls beside the forms'.
class Part : public UIComponent {
public:
    Part(char name, std::string& calls) : UIComponent(String::Of(char16_t(name))), calls_(calls) {
        Enable = true;
    }
    // Lets a test act in the middle of an update, such as disposing the part or throwing.
    std::function<void()> onUpdate;

protected:
    void OnUpdate() override {
        Note("Update");
        if (onUpdate) onUpdate();
    }
    void OnDraw(ui::Graphics&, float, float, float, float) override {
        Note("Draw");
        // Each draw claims a touch area, so the number of areas on the view shows whether the
        // claims were let through.
        if (auto* surface = surface::SurfaceManagerBase::CurrentSurface())
            surface->AddTouchComponent(1, 0, 0, 9, 9, 0, nullptr);
    }
    void OnDispose() override { Note("Dispose"); }
    void OnStaticRender(ui::Graphics&, graphics::Offscreen&) override { Note("Static"); }
    void OnDynamicRender(ui::Graphics&, graphics::Offscreen&) override { Note("Dynamic"); }

private:
    void Note(const char* what) { calls_ += (calls_.empty() ? "" : " ") + Name.ToUtf8() + "." + what; }
    std::string& calls_;
};

class UIComponentTest : public form::FormStackTest {
protected:
    UIComponentTest() {
        manager.Push(Form('A'));
        Form('A')->AddComponent(root)->AddComponent(child);
        // The view draws A whichever form is on top, so a test can see how A's components behave
        // while B covers them.
        view.onDraw = [this](ui::Graphics&) { Form('A')->DrawComponents(g); };
    }
    // The list of kept components isn't tied to a form, so what a test left in it would reach the
    // next one.
    ~UIComponentTest() override { UIComponent::RemoveKeepComponents(); }
    std::string Update() {
        Form('A')->UpdateComponents();
        return Calls();
    }
    std::string Draw() {
        screen.Paint(g);
        return Calls();
    }

    surface::TestScreen screen;
    surface::TestSurface& view = screen.Add(0, 0, 100, 100);
    const Ref<Part> root = New<Part>('r', calls), child = New<Part>('c', calls);
};

TEST_F(UIComponentTest, SleepsUntilItIsDrawn) {
    EXPECT_EQ(Update(), "");
    // The first draw wakes a part and makes up for the missed update, so nothing is drawn that was
    // never updated.
    EXPECT_EQ(Draw(), "r.Update r.Draw c.Update c.Draw");
    EXPECT_EQ(Update(), "r.Update c.Update");
    // A Manual child is left out when its parent draws, but goes on being updated.
    child->DisplayMode = DisplayModes::Manual;
    EXPECT_EQ(Draw(), "r.Draw");
    // Without alpha neither the part nor its child is drawn, yet both are updated. Being invisible
    // stops the updates too.
    root->Alpha = 0;
    EXPECT_EQ(Draw(), "");
    EXPECT_EQ(Update(), "r.Update c.Update");
    root->SetVisible(false);
    EXPECT_EQ(Update(), "");
}

TEST_F(UIComponentTest, OwnsItsAreasOnTheTopFormOnly) {
    Draw();
    ASSERT_EQ(view.GetComponentLength(), 2);
    // Areas are numbered in the order of drawing, so the child's comes after its parent's.
    EXPECT_EQ(view.GetComponent(1)->component, child);
    manager.Push(Form('B'));
    EXPECT_EQ(Draw(), "r.Draw c.Draw");
    // Both parts were drawn and made their claims, but with B on top none of A's areas may catch a
    // finger.
    EXPECT_EQ(view.GetComponentLength(), 0);
    EXPECT_TRUE(root->Enable && child->Enable);
}

TEST_F(UIComponentTest, MayDisposeItselfInItsUpdate) {
    root->AddComponent(New<Part>('d', calls));
    Draw();
    child->onUpdate = [this] { child->Dispose(); };
    // c leaves the children of r while they are being gone through; d behind it must still get its
    // turn.
    EXPECT_EQ(Update(), "r.Update c.Update c.Dispose d.Update");

    root->onUpdate = [] { throw InvalidOperationException(u"loose screw"); };
    EXPECT_THROW(Update(), InvalidOperationException);
    // Current has to be cleared on the way out of a failed update too, or it would go on pointing
    // at r.
    EXPECT_EQ(UIComponent::Current, nullptr);
}

TEST_F(UIComponentTest, AKeptOneMovesToTheNextFormWithItsChildren) {
    root->SetKeep(true);
    Form('A')->AddComponent(root);  // again, as a form does that starts anew
    Form('A')->RemoveComponent(root);
    // A single removal is enough although r was added twice. As it is kept, leaving the form
    // doesn't dispose it, which the empty log confirms.
    EXPECT_TRUE(Form('A')->Components().empty());
    Form('B')->AddComponent(root);
    EXPECT_EQ(Calls(), "");

    const auto floating = New<Part>('f', calls);
    child->AddComponent(floating, DisplayModes::Float, 0);
    EXPECT_EQ(Form('B')->GetComponent(u"f"), floating);
    UIComponent::RemoveKeepComponents();
    // Children go before their parent. The floating f isn't disposed along with c, under which it
    // was added.
    EXPECT_EQ(Calls(), "c.Dispose r.Dispose");
}

TEST_F(UIComponentTest, BelowTheTopFormItsPictureIsPaintedOnlyWhenRefreshed) {
    const auto render = [&] {
        host::Camera::LateUpdateAll();
        host::Camera::RenderAll();
        return Calls();
    };
    child->Offscreen.SetEnable(true);
    Draw();
    EXPECT_EQ(render(), "c.Dynamic");
    manager.Push(Form('B'));
    // Covered by B, the picture stays as it is instead of being painted in every frame.
    EXPECT_EQ(render(), "");
    child->Refresh();
    // Two requests before one rendering lead to a single painting, with the static part ahead of
    // the dynamic one.
    child->Refresh(true);
    EXPECT_EQ(render(), "c.Static c.Dynamic");

    root->Dispose();
    // Disposing the parent reaches the child and makes it give up its offscreen object.
    EXPECT_EQ(child->Offscreen.Object(), nullptr);
}

}  // namespace
}  // namespace tarnwick::velto::teskel::component
