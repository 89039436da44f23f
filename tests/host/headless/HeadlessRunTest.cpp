// Runs without a window: the same pictures with the fast screen, the same chance, and no error stays hidden.
#include "host/headless/HeadlessRun.h"

#include <gmock/gmock.h>

#include "host/Clock.h"
#include "host/Log.h"
#include "host/Seed.h"
#include "host/Thread.h"
#include "host/drawing/Camera.h"
#include "host/drawing/Drawing.h"
#include "host/files/Files.h"
#include "tests/TemporaryFolder.h"

namespace tarnwick::host {
namespace {

// Paints into its target only in some early frames, each time another stripe, and shows it in every frame.
class Stripes : public Application, Camera {
public:
    explicit Stripes(int32_t stripes) : Camera(0), stripes_(stripes) {
        // With a half height of 16 around the point 16, 16, one unit of the mesh is one pixel of
        // the 32 by 32 target.
        target = std::make_shared<RenderTarget>(32, 32);
        halfHeight = 16;
        position = {16, 16};
    }

    void OnGui(GuiEvent) override {
        Drawing::Current().DrawTexture({0, 0, 32, 32}, target, {0, 0, 1, 1}, false);
    }

private:
    void Render() override {
        Drawing& drawing = Drawing::Current();
        // The clear comes in the second frame and wipes out the first stripe. A run that skips
        // renders must keep this order, or the first stripe would show. It also stands before the
        // return, so it does not depend on the number of stripes.
        if (++frame_ == 2) drawing.ClearColor({0, 0, 1, 1});
        if (frame_ > stripes_) return;
        const float x = static_cast<float>(frame_);
        const Color colour{x / 32, 0, 0, 1};
        // The triangle is 3 wide and 32 high and moves one pixel to the right with each frame, so
        // neighbours overlap and the order of painting can be seen. Its red grows as well: frame 8
        // has 8 / 32 = 0.25.
        mesh_.vertices = {{x, 0, 0, 0, 0, colour}, {x + 3, 0, 0, 0, 0, colour}, {x, 32, 0, 0, 0, colour}};
        mesh_.indices = {0, 1, 2};
        // The same mesh is filled anew for each stripe, so the change has to be announced before
        // it is drawn.
        mesh_.Changed();
        drawing.Use({});
        drawing.Draw(mesh_, {});
    }

    const int32_t stripes_;
    int32_t frame_ = 0;
    Mesh mesh_;
};

TEST(HeadlessRunTest, APictureShowsWhatWasPaintedInFramesThatWereSpared) {
    const TemporaryFolder folder;
    const auto picture = [&](Display::Pictures pictures, int32_t stripes) {
        const auto display = Display::OpenHeadless(32, 32, pictures);
        Stripes application(stripes);
        FrameLoop loop(application, *display);
        for (int32_t frame = 0; frame < 40; ++frame) {
            // A shot is asked for before the frame it should show. The second one overwrites the
            // first, so what is compared is the last frame, after an earlier shot has already
            // asked for a picture in between.
            if (frame == 3 || frame == 39) FrameLoop::SaveShot(folder / "shot.png");
            loop.Frame();
        }
        return Files::Read(folder / "shot.png").value();
    };
    // With 3 stripes the painting is over before the first shot, with 8 it goes on a little after
    // it, and with 30 it ends shortly before the second.
    for (const int32_t stripes : {3, 8, 30})
        EXPECT_EQ(picture(Display::Pictures::Wanted, stripes), picture(Display::Pictures::All, stripes));
    // Without this the comparisons above would also hold for pictures that show no stripes at all.
    EXPECT_NE(picture(Display::Pictures::Wanted, 3), picture(Display::Pictures::Wanted, 8));
}

// Paints a red texture into its target once, and then does something to the texture.
class Stamp : public Application, Camera {
public:
    Stamp(bool isFromFile, std::function<void(Texture&)> afterwards)
        : Camera(0), afterwards_(std::move(afterwards)) {
        target = std::make_shared<RenderTarget>(32, 32);
        halfHeight = 16;
        position = {16, 16};
        Texture red(1, 1);
        // The texture gets its red in one of two ways: written directly, or decoded from a PNG
        // made of a red helper. In the second case its pixels can come back from a file, so both
        // ways of keeping them are tried.
        Fill(isFromFile ? red : *stamp_, 0xFFFF0000);
        if (isFromFile) stamp_->Decode(red.EncodePng());
    }

    static void Fill(Texture& texture, uint32_t argb) {
        texture.WriteBlock(0, 0, 1, 1, std::vector{static_cast<int32_t>(argb)});
        texture.Upload();
    }

    void OnUpdate() override {
        // The frame is counted here, before Render looks at it. The painting is in frame 2 and the
        // change in frame 4, so a render that was put off until the shot would meet the changed
        // texture.
        if (++frame_ == 4) afterwards_(*stamp_);
    }
    void OnGui(GuiEvent) override {
        Drawing::Current().DrawTexture({0, 0, 32, 32}, target, {0, 0, 1, 1}, false);
    }

private:
    void Render() override {
        if (frame_ != 2) return;
        const Color white{1, 1, 1, 1};
        Mesh mesh;
        mesh.vertices = {{0, 0, 0, 0, 0, white}, {32, 0, 0, 0, 0, white}, {0, 32, 0, 0, 0, white}};
        mesh.indices = {0, 1, 2};
        Material material;
        material.texture = stamp_;
        // Blue around the red triangle tells a render that was lost from one that ran without its
        // texture.
        Drawing::Current().ClearColor({0, 0, 1, 1});
        Drawing::Current().Use(material);
        Drawing::Current().Draw(mesh, {});
    }

    const std::function<void(Texture&)> afterwards_;
    const std::shared_ptr<Texture> stamp_ = std::make_shared<Texture>(1, 1);
    int32_t frame_ = 0;
};

TEST(HeadlessRunTest, ASparedRenderSeesATextureAsItWasThen) {
    const TemporaryFolder folder;
    bool isFromFile = false;
    // The lambda reads isFromFile by reference, so the loop below can switch it between calls.
    const auto picture = [&](Display::Pictures pictures, std::function<void(Texture&)> afterwards) {
        const auto display = Display::OpenHeadless(32, 32, pictures);
        Stamp application(isFromFile, std::move(afterwards));
        FrameLoop loop(application, *display);
        for (int32_t frame = 0; frame < 8; ++frame) {
            // The one shot is taken in the last of eight frames, long after the texture was
            // changed in the fourth.
            if (frame == 7) FrameLoop::SaveShot(folder / "shot.png");
            loop.Frame();
        }
        return Files::Read(folder / "shot.png").value();
    };
    // The picture to compare with: no render is spared and the texture is left alone.
    const Bytes red = picture(Display::Pictures::All, [](Texture&) {});
    for (const bool each : {false, true}) {
        isFromFile = each;
        // Painting it green, uploading it again and destroying it must all come too late to change
        // what frame 2 painted.
        EXPECT_EQ(picture(Display::Pictures::Wanted, [](Texture& stamp) { Stamp::Fill(stamp, 0xFF00FF00); }),
                  red);
        EXPECT_EQ(picture(Display::Pictures::Wanted, &Texture::Upload), red);
        EXPECT_EQ(picture(Display::Pictures::Wanted, &Texture::Destroy), red);
    }
}

struct Updating : Application {
    explicit Updating(std::function<void()> update) : update(std::move(update)) {}
    void OnUpdate() override { update(); }
    std::function<void()> update;
};

int RunWith(const HeadlessRun& run, std::function<void()> update) {
    // Run is given a function that makes the application, not the application itself, and its
    // result is the exit code: 0 for a run without errors, 1 otherwise.
    return run.Run([&] { return std::make_shared<Updating>(update); });
}

TEST(HeadlessRunTest, AnErrorThatWasSurvivedFailsTheRun) {
    std::string log;
    SetLogSink([&](std::string_view line) { log += line; });
    const auto fails = [] { throw std::runtime_error("no fuel"); };
    // A run without errors gives 0, so the 1 in the next lines comes from the errors and not from
    // the way the run is set up.
    EXPECT_EQ(RunWith({.frames = 2}, [] {}), 0);
    EXPECT_EQ(RunWith({.frames = 2}, fails), 1);
    // The worker starts in the only frame there is, so the run has to take in its error before it
    // gives its result.
    EXPECT_EQ(RunWith({.frames = 1}, [&] { Thread::Create(fails)->Start(); }), 1);
    EXPECT_THAT(log, testing::HasSubstr("Error in OnUpdate: no fuel"));
    EXPECT_THAT(log, testing::HasSubstr("Error in a worker: no fuel"));
}

TEST(HeadlessRunTest, TheSameSeedGivesTheSameChanceWhateverIsDrawnForShow) {
    const auto chance = [](uint64_t seed, bool confetti) {
        std::vector<int64_t> seen;
        RunWith({.frames = 3, .seed = seed}, [&] {
            // Confetti stands for things drawn just for show: they take their numbers from
            // NextForShow, which must not move the sequence that Next gives.
            if (confetti) Seed::NextForShow();
            // The time is noted along with the number, so two runs with one seed must also agree
            // on the clock in each of their three frames.
            seen.insert(seen.end(), {Seed::Next(), Clock::UtcMillis()});
        });
        return seen;
    };
    EXPECT_EQ(chance(7, false), chance(7, true));
    // Another seed must give something else, or the equality above would prove nothing.
    EXPECT_NE(chance(7, false), chance(8, false));
}

}  // namespace
}  // namespace tarnwick::host
