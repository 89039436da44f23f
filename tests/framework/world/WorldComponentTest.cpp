/*
 * Runs a world of objects frame by frame and compares what happened with what is expected. Things
 * log their callbacks into one shared string; Frame() clears it, updates the world once and
 * returns it, so a single comparison shows which callbacks ran and in what order across objects.
 * Other tests look at positions, ids or saved bytes, with Save and Load passing a world through
 * its record into a second one. The last test does without a world and checks pairs of shapes
 * directly.
 */
#include "framework/component/WorldComponent.h"

#include <gmock/gmock.h>

#include <string>

#include "base/java/io/ByteArrayInputStream.h"
#include "base/java/io/ByteArrayOutputStream.h"
#include "base/teskel/ui/sprite/Seb.h"
#include "base/teskel/ui/sprite/SebWriter.h"
#include "framework/effect/Effect.h"
#include "framework/main/ErrorInfo.h"
#include "framework/world/Camera.h"
#include "framework/world/collision/BoundingBase.h"
#include "framework/world/script/WorldTaskController.h"

namespace tarnwick::velto::framework::world {
namespace {

using component::WorldComponent;
using objects::WorldObject;
using teskel::type::PointF;
using teskel::type::RectF;
using Border = WorldComponent::Border;

// Writes down what happens to it, as "a.control".
class Thing : public WorldObject {
public:
    explicit Thing(char name = '?', int32_t flags = Flags::All) : WorldObject(flags), name_(name) {}
    static const TypeInfo& Type() {
        static const TypeInfo type = TypeInfo::Class<Thing>(u"test.Thing", &WorldObject::Type());
        return type;
    }
    const TypeInfo* GetType() const override { return &Type(); }
    String GetName() const override { return String::Of(static_cast<char16_t>(name_)); }
    float GetFriction() const override { return 0.5f; }
    float GetMoveSpeed() const override { return 5; }

    static inline std::string calls;
    std::function<void()> onUpdate, onRemoved;
    script::WorldTaskController tasks{*this, nullptr};

protected:
    void OnControl() override { Note("control"); }
    void OnUpdate() override {
        Note("update");
        tasks.Update();
        // The callback is taken out before it runs. So it runs in one frame only, may set a new
        // one, and is gone even if it throws, which lets the frame after a failure succeed.
        // onRemoved stays set.
        if (onUpdate) std::exchange(onUpdate, nullptr)();
    }
    void OnDispose() override { Note("dispose"); }
    void OnWorldRemoved() override {
        Note("removed");
        if (onRemoved) onRemoved();
    }
    void OnSerialize(OutputStream& stream) const override { stream.Write(name_); }
    void OnDeserialize(InputStream& stream) override { name_ = static_cast<char>(stream.Read()); }

private:
    void Note(const char* what) const { calls += std::string(1, name_) + "." + what + " "; }
    char name_;
};

class World : public testing::Test {
protected:
    static Ref<WorldComponent> NewWorld() {
        const auto world = New<WorldComponent>(u"world");
        world->SetPosition(0, 0, 200, 100);
        return world;
    }
    Ref<Thing> Add(char name, int32_t flags = WorldObject::Flags::All) {
        return world->Add(New<Thing>(name, flags));
    }
    std::string Frame() {
        Thing::calls.clear();
        world->Update(true);
        return Thing::calls;
    }
    static Bytes Save(const WorldComponent& world) {
        java::io::ByteArrayOutputStream stream;
        world.Serialize(stream);
        return stream.ToByteArray();
    }
    static Ref<WorldComponent> Load(const Bytes& saved) {
        java::io::ByteArrayInputStream stream(saved);
        const auto loaded = NewWorld();
        loaded->Deserialize(stream);
        return loaded;
    }

    const Ref<WorldComponent> world = NewWorld();
};

TEST_F(World, RunsEachObjectOnceAlsoWhenItCameInThisFrame) {
    // While the frame runs, a adds c, and c adds d in turn; both still get their control and
    // update in this frame, after b. As b has only Flags::Update, no b.control is logged.
    Add('a')->onUpdate = [&] { Add('c')->onUpdate = [&] { Add('d'); }; };
    Add('b', WorldObject::Flags::Update);
    EXPECT_EQ(Frame(), "a.control a.update b.update c.control c.update d.control d.update ");
    world->SetIsPlaying(false);
    EXPECT_EQ(Frame(), "");
}

TEST_F(World, ObjectsMayEndThemselvesAndOthersInTheMiddleOfAFrame) {
    const int64_t living = Object::Living();
    // Only the world holds them.
    Thing *a = Add('a', WorldObject::Flags::Update).Get(), *b = Add('b', WorldObject::Flags::Update).Get();
    Thing *c = Add('c', WorldObject::Flags::Update).Get(), *d = Add('d', WorldObject::Flags::Update).Get();
    // Destroy() logs dispose and removed at once, and the second call adds nothing. Dispose() logs
    // only dispose: b misses its update, and its removal waits until c and d have had theirs.
    a->onUpdate = [=] { a->Destroy(), a->Destroy(), b->Dispose(); };
    // Runs among the removals that follow the updates. c goes at once; d, merely disposed here, is
    // still removed in the same frame.
    b->onRemoved = [=] { c->Destroy(), d->Dispose(); };
    EXPECT_EQ(Frame(),
              "a.update a.dispose a.removed b.dispose c.update d.update "
              "b.removed c.dispose c.removed d.dispose d.removed ");
    EXPECT_EQ(Object::Living(), living);
}

TEST_F(World, AnObjectThatHasLeftKnowsWhenItsWorldHasEnded) {
    Ref<WorldComponent> brief = NewWorld();
    const auto kept = brief->Add(New<Thing>());
    kept->Destroy();
    brief->Update(true);
    // Leaving doesn't clear World(). The way back doesn't keep the world alive either: it gives
    // null once brief lets go.
    EXPECT_EQ(kept->World(), brief.Get());
    brief = nullptr;
    EXPECT_EQ(kept->World(), nullptr);
}

TEST_F(World, FindsObjectsByIdAndByClass) {
    const auto plain = world->Add(New<WorldObject>());
    const auto a = Add('a'), seventh = New<Thing>();
    seventh->SetId(7);
    world->Add(seventh);
    // Ids count up from 0, so plain has 0 and a has 1. The 7 set by hand is kept and doesn't move
    // the count, so b gets 2.
    EXPECT_EQ(Add('b')->Id(), 2);
    EXPECT_EQ(world->GetObject(7), seventh);
    EXPECT_FALSE(world->GetObject<Thing>(plain->Id()));
    EXPECT_EQ(world->GetObject<Thing>(), a);

    const auto things = world->GetObjects<Thing>();
    world->Add(New<WorldObject>())->Dispose();
    EXPECT_EQ(world->GetObjects<Thing>(), things) << "others may come and go";
    a->Dispose();
    // A list once handed out doesn't change: it still has a, seventh and b. A new one leaves out
    // the disposed a, though no frame has removed it yet.
    EXPECT_EQ(things.Length(), 3);
    EXPECT_EQ(world->GetObjects<Thing>().Length(), 2);
    EXPECT_EQ(world->GetObject<Thing>(), seventh);
    EXPECT_FALSE(world->GetObject(a->Id()));

    Thing::calls.clear();
    world->Dispose();
    // The one added last goes first. a was disposed before and isn't told again, and seventh logs
    // as ?, its default name.
    EXPECT_EQ(Thing::calls, "b.dispose ?.dispose ");
    EXPECT_TRUE(world->Objects().empty());
}

TEST_F(World, NamesTheObjectThatFailedAndGoesOnInTheNextFrame) {
    const auto a = Add('a');
    Add('b')->onUpdate = [&] {
        a->Dispose();
        throw InvalidOperationException(u"slip");
    };
    main::ErrorInfo::Take();
    EXPECT_THROW(Frame(), InvalidOperationException);
    EXPECT_EQ(main::ErrorInfo::Take(), u"[b] test.Thing");
    // The throw ended the first frame before a was removed. This frame makes up for it, and a,
    // being disposed, gets no control or update.
    EXPECT_EQ(Frame(), "b.control b.update a.removed ");
}

TEST_F(World, SpeedFadesAndEndsAtTheBorder) {
    const auto thing = Add('a');
    thing->Position = {5, 0};
    thing->Speed = {-20, 0};
    world->SetBorder(Border::Left, 0);
    // Friction 0.5 halves the speed before the move: -20 becomes -10, and 5 - 10 = -5 is held at
    // the border 0. MoveDistance() still gives 10, not the 5 covered.
    Frame();
    EXPECT_EQ(thing->Position, PointF(0, 0));
    EXPECT_EQ(thing->LastSpeed(), PointF(-10, 0));
    EXPECT_EQ(thing->MoveDistance(), 10);

    thing->AddBoundingCylinder({1, 2}, 3, 10);
    thing->UpdateBoundings();
    // Centre (1, 2) and radius 3 give a square from (-2, -1) with sides of 6. It reaches 2 + 3 = 5
    // beyond the position, so the border at 20 stops the thing at 15.
    EXPECT_EQ(thing->boundingRect, RectF(-2, -1, 6, 6));
    world->SetBorder(Border::Bottom, 20);
    thing->Speed = {0, 100};
    Frame();
    EXPECT_EQ(thing->Position, PointF(0, 15));
}

TEST_F(World, TasksShareTheWayOfAFrame) {
    const auto thing = Add('a');
    thing->tasks.AddMove(3, 0, 100);
    thing->tasks.AddMove(6, 0, 100);
    thing->tasks.AddWait(2);
    thing->tasks.AddMove(6, 100, 40);
    // At 5 a frame, the first frame goes 3 to the first goal and spends the other 2 on the next.
    // The second needs only 1 more to reach 6. The last move, at 40 percent, makes 2 a frame.
    for (const PointF expected : {PointF(5, 0), PointF(6, 0), PointF(6, 0), PointF(6, 2)}) {
        Frame();
        EXPECT_EQ(thing->Position, expected);
    }
    thing->tasks.Clear();
    thing->tasks.AddRemove();
    EXPECT_EQ(Frame(), "a.control a.update a.dispose a.removed ");
}

TEST_F(World, AnEffectWaitsPlaysOnceAndRidesAlong) {
    teskel::ui::SebWriter frames(2);
    const auto effect = world->Add(New<effect::Effect>()), rider = world->Add(New<effect::Effect>());
    effect->Seb = New<teskel::ui::Seb>(frames.ToByteArray());
    effect->Wait = 1;
    effect->Delay = 3;
    rider->SetTracking(effect, {1, 2, 3});
    effect->Position = {10, 10};
    for (int frame = 1; frame <= 6; frame++) {
        EXPECT_FALSE(effect->IsDisposed()) << frame;
        Frame();
    }
    // The effect got its position after the tracking was set, so the rider has to follow it: (10,
    // 10) + (1, 2, 3). That the world is empty shows that the rider ended too.
    EXPECT_EQ(rider->Position, PointF(11, 12, 3));
    EXPECT_TRUE(world->Objects().empty());
}

TEST_F(World, ComesBackFromItsRecord) {
    Types::Register({&Thing::Type(), &WorldObject::Type()});
    EXPECT_EQ(Save(*world).Length(), 36 + 8 + 16 + 4 + 12 + 4);
    world->SetBorder(Border::Right, 900);
    world->Camera().SetZoom(150);
    world->SetCursor(300, 40);
    Add('a')->AddBoundingCylinder({}, 4, 9);
    world->Add(New<WorldObject>())->AddBoundingLine({1, 2}, {3, 4});
    // Without Flags::Serialize this one, which has id 2, is left out of the record.
    Add('x', WorldObject::Flags::Update);
    Add('b')->Position = {7, 8, 9};
    const auto last = Add('c');

    const Bytes saved = Save(*world);
    const auto loaded = Load(saved);
    EXPECT_TRUE(std::ranges::equal(Save(*loaded), saved));
    std::vector<int64_t> ids;
    for (const auto& object : loaded->Objects())
        ids.push_back(object->Id());
    EXPECT_THAT(ids, testing::ElementsAre(0, 3, 4, 1)) << "class by class";
    EXPECT_EQ(loaded->GetObject(3)->ToString(), u"[b] test.Thing");
    EXPECT_EQ(loaded->Add(New<Thing>())->Id(), 5);

    last->Dispose();
    // last is disposed but not yet removed, and a save already leaves it out: 4 - 1 = 3.
    EXPECT_EQ(Load(Save(*world))->Objects().size(), 3);

    java::io::ByteArrayOutputStream damaged;
    New<WorldObject>(WorldObject::Flags::Update)->Serialize(damaged);
    java::io::ByteArrayInputStream stream(damaged.ToByteArray());
    const auto object = New<WorldObject>();
    object->Deserialize(stream);
    EXPECT_TRUE(object->Check(WorldObject::Flags::Serialize)) << "or the next save is without it";

    // It inherits GetType() and so passes for a Thing; saving has to notice the difference and
    // throw.
    struct Nameless : Thing {};
    world->Add(New<Nameless>());
    EXPECT_THROW(Save(*world), Exception) << "it would come back as its base";
}

TEST(Shapes, MeetWhereTheyShould) {
    const auto cylinder = [](PointF at, PointF speed = {}) {
        const auto object = New<WorldObject>();
        object->AddBoundingCylinder({}, 5, 10);
        object->Position = at, object->Speed = speed;
        return object;
    };
    const auto lines = [](std::initializer_list<PointF> points, PointF speed = {}) {
        const auto object = New<WorldObject>();
        object->AddBoundingLines(Array<PointF>::Of(points));
        object->Speed = speed;
        return object;
    };
    // The cylinders have radius 5 and height 10. At distance 9 two of them overlap; at 10 they
    // only touch, which is no hit. One that moves 20 towards another 20 away touches it after 10,
    // so the time is 0.5 and the point is its own centre then. Between moving lines the time is
    // coarser: an end at 3 with speed -5 crosses 0 after 0.6, but 1 is expected.
    const struct {
        Ref<WorldObject> from, to;
        std::optional<PointF> hit;  // with the time as its height
    } cases[] = {
        {cylinder({0, 0}), cylinder({9, 0}), PointF(0, 0, 0)},
        {cylinder({0, 0}), cylinder({10, 0}), {}},
        {cylinder({0, 0}), cylinder({0, 0, 11}), {}},
        {cylinder({0, 0}, {20, 0}), cylinder({20, 0}), PointF(10, 0, 0.5f)},
        {cylinder({2, 3}), lines({{-10, 0}, {10, 0}}), PointF(2, 0, 0)},
        {lines({{-10, 0}, {10, 0}}), cylinder({14, 0}), PointF(12, 0, 0)},
        {cylinder({2, 15}, {0, -20}), lines({{-10, 0}, {10, 0}}), PointF(2, 5, 0.5f)},
        {cylinder({25, 0}, {-20, 0}), lines({{-10, 0}, {10, 0}}), PointF(15, 0, 0.5f)},
        {cylinder({0, 0}), lines({{0, 0}}), {}},
        {cylinder({0, 0}), lines({{9, 9, 11}, {8, 8, 11}, {0, 0}}), {}},
        {lines({{0, 0}, {10, 0}}), lines({{4, -1}, {4, 1}}), PointF(4, 0, 0)},
        {lines({{0, 0}, {10, 0}}), lines({{4, 9}, {4, 3}}, {0, -5}), PointF(4, 0, 1)},
        {lines({{0, 0}, {10, 0}}), lines({{4, 9}, {4, 3}}, {0, 5}), {}},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(&c - cases);
        c.from->UpdateBoundings();
        c.to->UpdateBoundings();
        const auto collisions = c.from->CheckCollision(*c.to, 1);
        // ASSERT rather than EXPECT: past it, a collision implies an expected hit, so *c.hit can
        // be read below.
        ASSERT_EQ(collisions.has_value(), c.hit.has_value());
        if (!collisions) continue;
        const teskel::math::Hit& hit = collisions->front().Hit();
        EXPECT_LT((hit.CrossPoint - *c.hit).Length(), 0.01f);
        EXPECT_NEAR(hit.DeltaTime, c.hit->H, 0.001f);
        EXPECT_EQ(collisions->front().ToObject(), c.to.Get());
    }
}

}  // namespace
}  // namespace tarnwick::velto::framework::world
