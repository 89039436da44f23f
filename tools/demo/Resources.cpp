// Everything that ships with the game: a worker loads all archives while the screen goes on, then the sprite
// sets can be looked at frame by frame. The arrows choose archive and set, a press of the mouse the next set;
// Space plays the title music, Return a jingle over it.
#include <algorithm>
#include <atomic>
#include <chrono>
#include <cstdio>

#include "base/Finally.h"
#include "base/R/Library/Veltolib.h"
#include "base/java/lang/JThread.h"
#include "base/teskel/ui/app/UiThread.h"
#include "base/teskel/ui/draw/Graphics.h"
#include "base/teskel/ui/input/Canvas.h"
#include "base/teskel/ui/sound/SoundPlayer.h"
#include "framework/R/Framework/Component.h"
#include "framework/R/Framework/System.h"
#include "game/R.h"
#include "game/cfg/MyConfig.h"
#include "host/Clock.h"
#include "host/drawing/Screen.h"
#include "host/input/Input.h"
#include "tools/demo/Demonstrations.h"

namespace tarnwick::demo {
namespace {

using resource::Resource;
using velto::teskel::type::Rect;
using velto::teskel::ui::Canvas;
using velto::teskel::ui::Graphics;
using velto::teskel::ui::Matrix;
using velto::teskel::ui::ResourceManager;
using velto::teskel::ui::Seb;
using velto::teskel::ui::SoundPlayer;
using velto::teskel::ui::UiThread;

// Those with pictures or sounds that are not loaded yet.
std::vector<int32_t> ArchivesToLoad() {
    constexpr int32_t kWithoutAny[] = {Resource::RSRES_XLS, Resource::RSRES_MAP, Resource::RSRES_CHART_MAP,
                                       Resource::RSRES_ATLAS};
    std::vector<int32_t> records;
    for (int32_t record = 0; record < Resource::ARCHIVES; record++) {
        const Resource::Slot* slot = Resource::Get(record).slot;
        // A null slot marks an archive that has no manager to fill, and a filled one has been
        // loaded already. The list is therefore right only after OnStart has made its own loads.
        if (slot && !*slot && std::ranges::count(kWithoutAny, record) == 0) records.push_back(record);
    }
    return records;
}

constexpr int32_t kWidth = 240, kHeight = 427;  // drawing units
constexpr int32_t kPaper = Graphics::GetColorOfRGB(250, 240, 218), kInk = Graphics::GetColorOfRGB(58, 42, 53);
constexpr int32_t kBar = Graphics::GetColorOfRGB(238, 139, 58);

// Two threads meet here. The worker runs LoadAll and reports through the atomics loaded_ and
// ended_; archives_ is complete before it starts and is only read from then on. The UI thread
// fills the shelves once all is loaded, and from then on the keys choose what OnGui draws.
class ResourceShow : public host::Application {
    struct Shelf {
        String name;
        Ref<ResourceManager> manager;
    };

    void OnStart() override {
        UiThread::SetUiThread();
        cfg::MyConfig::Create(&cfg::MyConfig::Values());
        // These are loaded here and not by the worker, because the loading picture draws from
        // R::Load and Veltolib from the first frame on.
        Resource::OpenContent();
        R::Com::Load();
        R::Load::LoadResource();
        R::Framework::Component::Load();
        R::Framework::System::Load();
        R::Library::Veltolib::Load();
        archives_ = ArchivesToLoad();
        loader_ = java::lang::JThread([this] { LoadAll(); });
        // Has to come before Start: set afterwards, it could wipe out the true of a worker that is
        // already through, and the waits for it would not end.
        ended_ = false;
        loader_.Start();
    }

    // Runs on the worker. The first exception ends the whole loop, so loaded_ stays below the
    // number of archives and the loading picture remains.
    void LoadAll() {
        // Sets the flag on success and failure alike, so that nobody waits for a loader that has
        // given up. Being declared first, it acts last, after the time is printed.
        const Finally ended([this] { ended_ = true; });
        const auto begin = std::chrono::steady_clock::now();
        try {
            for (const int32_t record : archives_) {
                Resource::Load(record, record == Resource::RSRES_AIRPLANE ? String(u"img2") : String());
                // Counted only when Load has returned, so a full count means that no archive is
                // still being worked on.
                loaded_++;
            }
        } catch (const Exception& error) {
            std::fprintf(stderr, "%s\n", error.what());
        }
        const std::chrono::duration<double, std::milli> time = std::chrono::steady_clock::now() - begin;
        std::printf("%d archives in %.0f ms\n", loaded_.load(), time.count());
    }
    // Asks the count and not ended_, which is also true after a failed load.
    bool IsLoaded() const { return loaded_ == std::ssize(archives_); }

    void OnUpdate() override {
        // Without a window, the run waits in this frame until all is loaded, so that it doesn't depend on the
        // machine's speed.
        constexpr int32_t kLastLoadingFrame = 20;
        frame_++;
        if (host::Clock::IsFrameTime() && frame_ == kLastLoadingFrame)
            UiThread::Wait([this] { return ended_.load(); }, 1, 0);
        // Stands before the check below so that UI methods and the jingle are served while the
        // worker is still loading.
        UiThread::ExecuteUIMethods();
        SoundPlayer::GetInstance().UpdateJingle();
        if (!IsLoaded()) return;
        // Empty shelves mark the first update after loading. FillShelves puts in at least three,
        // so it runs once, and Listen can rely on having something to choose from.
        if (shelves_.empty()) FillShelves();
        Listen();
    }

    void FillShelves() {
        shelves_ = {{u"component", R::Framework::Component::resource},
                    {u"system", R::Framework::System::resource},
                    {u"veltolib", R::Library::Veltolib::resource}};
        for (int32_t record = 0; record < Resource::ARCHIVES; record++) {
            const Resource::Archive& archive = Resource::Get(record);
            if (archive.slot == nullptr || !*archive.slot) continue;
            const auto& sets = (*archive.slot)->seb;
            // An archive whose sets are all empty gets no shelf: ChooseSet looks for the next set
            // that exists and would search there without end.
            if (std::any_of(sets.begin(), sets.end(), [](const Ref<Seb>& set) { return bool(set); }))
                shelves_.push_back({String(archive.name), *archive.slot});
        }
        R::Sound::Title()->SetSoundType(SoundPlayer::TYPE_BGM);
        R::Sound::Title()->SetLoop(SoundPlayer::LOOP_INFINITY);
        SoundPlayer::GetInstance().Play(R::Sound::Title());
    }

    void Listen() {
        const host::Input& input = host::Input::Current();
        // A touch counts when it ends, so a finger held down doesn't leaf on. Together with the
        // right arrow in the same frame it is still one step.
        const bool touched =
            std::any_of(input.Touches().begin(), input.Touches().end(),
                        [](const auto& touch) { return touch.phase == host::Touch::Phase::Ended; });
        if (input.KeyDown(host::key::Up)) ChooseShelf(-1);
        if (input.KeyDown(host::key::Down)) ChooseShelf(1);
        if (input.KeyDown(host::key::Left)) ChooseSet(-1);
        if (input.KeyDown(host::key::Right) || touched) ChooseSet(1);
        if (input.KeyDown(host::key::Space)) SoundPlayer::GetInstance().Play(R::Sound::Title());
        if (input.KeyDown(host::key::Return)) SoundPlayer::GetInstance().PlayJingle(R::Sound::Success());
    }

    void ChooseShelf(int32_t step) {
        const auto count = static_cast<int32_t>(shelves_.size());
        // The count is added because % keeps the sign in C++: with 5 shelves, up from the first
        // gives (0 - 1 + 5) % 5 = 4, the last.
        shelf_ = (shelf_ + step + count) % count;
        // From -1, one step forward begins the search at set 0, so a new shelf opens with its
        // first set that exists.
        set_ = -1;
        ChooseSet(1);
    }
    // Goes at least one step and on past the gaps: of 4 sets with only 1 and 3 present, a step
    // forward from 3 passes 0 and stops at 1. A shelf with a single set comes back to it.
    void ChooseSet(int32_t step) {
        const auto& sets = Current().manager->seb;
        do {
            set_ = (set_ + step + sets.Length()) % sets.Length();
        } while (!sets[set_]);
    }
    const Shelf& Current() const { return shelves_[static_cast<size_t>(shelf_)]; }

    // ---- The picture

    void OnGui(host::GuiEvent event) override {
        if (event != host::GuiEvent::Repaint) return;
        Canvas& canvas = Canvas::GetInstance();
        Graphics::InitGUIGroup();
        // Without a Graphics there is neither painting nor EndPaint, but the GUI group is still
        // closed below.
        if (Graphics* g = canvas.BeginPaint()) {
            // Whole multiples only, given to Scale in percent: 1080 by 1920 allows 4 and 4, hence
            // 400. A window smaller than the page gives 0, which is raised to 1, so the page is
            // cut off instead of vanishing.
            const int32_t fits = std::min(g->GetWidth() / kWidth, g->GetHeight() / kHeight);
            g->FillRect(0, 0, g->GetWidth(), g->GetHeight(), kPaper);
            g->Scale(static_cast<float>(std::max(fits, 1) * 100));
            // The shelves decide and not IsLoaded: the worker may finish between update and paint,
            // when there is no shelf yet to draw from.
            if (shelves_.empty()) {
                DrawLoading(*g);
            } else {
                DrawSet(*g, *Current().manager->seb[set_]);
            }
            canvas.EndPaint();
        }
        Graphics::EndGUIGroup();
    }

    void DrawLoading(Graphics& g) const {
        constexpr float kLength = 160;
        R::Load::Bg()->Draw(g, 0, 0, 0, -1);
        // The airplane flies along above the bar: at half the archives it is at 40 + 160 / 2 =
        // 120, and the bar is filled for 79 of its 158 units.
        R::Load::Airplane()->Draw(g, 40 + kLength * Progress(), 300, frame_ / 4, -1);
        g.FillRect(40, 330, kLength, 6, kInk);
        g.FillRect(41, 331, (kLength - 2) * Progress(), 4, kBar);
        R::Library::Veltolib::DrawConnectingAnim(g, 120, 380, true);
    }
    float Progress() const { return static_cast<float>(loaded_) / static_cast<float>(archives_.size()); }

    // The set as it moves, twice as large, and below it all its frames.
    void DrawSet(Graphics& g, Seb& set) const {
        constexpr int32_t kTop = 34, kStage = 150, kFramesPerPicture = 4;
        const String title = Current().name + u"/" + set.GetName() + u"   " + String::Of(set.Length());
        g.SetColor(kInk);
        g.DrawString(title, 8, 8);
        g.FillRect(0, kTop, kWidth, kStage, Graphics::GetColorOfRGB(168, 198, 92));
        const Rect all = set.GetBRect();
        // Doubled only if both sides fit the stage: 100 by 70 becomes 200 by 140, while a width of
        // 130 would need 260 of 240 and stays as it is.
        const float zoom = all.Width * 2 <= kWidth && all.Height * 2 <= kStage ? 2 : 1;
        // Centres the rectangle and not the set's origin, which may lie inside it: with zoom 2,
        // width 60 and X -30, it is (240 - 120) / 2 + 60 = 120.
        const float x =
            (kWidth - zoom * static_cast<float>(all.Width)) / 2 - zoom * static_cast<float>(all.X);
        const float y =
            kTop + (kStage - zoom * static_cast<float>(all.Height)) / 2 - zoom * static_cast<float>(all.Y);
        g.PushClip(0, kTop, kWidth, kStage);
        g.PushMatrix(Matrix::Scale(zoom, zoom, 0, 0));
        set.Draw(g, x, y, frame_ / kFramesPerPicture, -1);
        g.PopMatrix();
        g.PopClip();
        DrawFrames(g, set, kTop + kStage + 8);
        g.SetColor(kInk);
        g.DrawString(u"↑↓ archive   ←→ set", 8, kHeight - 36);
        g.DrawString(u"Space: music   Return: jingle", 8, kHeight - 20);
    }

    // Lays the frames out like words in lines. Frames 100 wide stand at 4 and 108; the third would
    // reach 312 and opens a new row, below the tallest of the last one.
    static void DrawFrames(Graphics& g, Seb& set, int32_t top) {
        constexpr int32_t kGap = 4;
        int32_t x = kGap, rowHeight = 0;
        for (int32_t frame = 0; frame < set.Length(); frame++) {
            const Rect size = set.GetBRect(frame);
            // In an empty row even a frame wider than the page is drawn, since another new row
            // would give it no more room.
            if (x + size.Width > kWidth && x > kGap) {
                x = kGap;
                top += rowHeight + kGap;
                rowHeight = 0;
            }
            if (top > kHeight) return;
            // Taking off X and Y puts the corner of the frame's rectangle at the place, wherever
            // its origin lies.
            set.Draw(g, static_cast<float>(x - size.X), static_cast<float>(top - size.Y), frame, -1);
            x += size.Width + kGap;
            rowHeight = std::max(rowHeight, size.Height);
        }
    }

    void OnQuit() override {
        // The worker has to be through before anything is disposed of, or it would go on loading
        // into managers that are gone.
        UiThread::Wait([this] { return ended_.load(); }, 1, 0);
        loader_.Join();
        SoundPlayer::Dispose();
        for (const Ref<ResourceManager>& manager : ResourceManager::All())
            manager->Dispose();
    }

    java::lang::JThread loader_;
    std::atomic<int32_t> loaded_ = 0;
    // True from the start, so that quitting doesn't wait for a worker that was never started.
    std::atomic<bool> ended_ = true;  // the loader, with or without success
    std::vector<int32_t> archives_;   // that it loads
    std::vector<Shelf> shelves_;
    int32_t shelf_ = 0, set_ = 0;
    int32_t frame_ = 0;
};

}  // namespace

std::shared_ptr<host::Application> MakeResourceDemo() {
    return std::make_shared<ResourceShow>();
}

}  // namespace tarnwick::demo
