/*
 * Records drawing calls and repeats them on a real Drawing only when their result is needed.
 * Between BeginCamera and EndCamera calls gather in the top of open_; the finished render moves to
 * kept_, where a later render that clears the same target can replace it. CatchUp makes all that
 * waits, in order, before a wanted frame, before a target is read and before a texture that a
 * waiting render reads is changed or destroyed. In a wanted frame live_ is set and calls go
 * straight through; outside both, drawing is dropped.
 */
#include "host/headless/SparingDrawing.h"

#include <algorithm>
#include <functional>
#include <string>
#include <utility>
#include <variant>

namespace tarnwick::host {
namespace {

// Renders of a target that is never cleared can't be left out, so they are made when this many wait.
constexpr ptrdiff_t kMostKeptForATarget = 16;

// A mesh as it was when it was drawn. One that doesn't change is copied once, and one that does is copied to
// the same place, unless a render that was put off still needs the old one.
struct Snapshot final : Texture::DeviceCopy {
    // Shared with the renders that were put off, so its use count tells whether one of them still
    // needs these vertices.
    std::shared_ptr<Mesh> mesh = std::make_shared<Mesh>();
};

std::shared_ptr<const Mesh> SnapshotOf(const Mesh& mesh) {
    const auto* known = dynamic_cast<const Snapshot*>(mesh.deviceCopy.get());
    if (known && mesh.isCopied) return known->mesh;
    // A count of 1 means that only the snapshot itself holds the copy, which can then be
    // overwritten. With more, a new snapshot takes its place and the waiting renders keep the old
    // one alive.
    if (!known || known->mesh.use_count() > 1) {
        auto made = std::make_unique<Snapshot>();
        known = made.get();
        mesh.deviceCopy = std::move(made);
    }
    known->mesh->vertices = mesh.vertices;
    known->mesh->indices = mesh.indices;
    known->mesh->Changed();
    mesh.isCopied = true;
    return known->mesh;
}

struct DrawnMesh {
    std::shared_ptr<const Mesh> mesh;
    Matrix matrix;
};
// One call of a render that was put off. Materials and meshes aren't kept as functions, because a frame of
// the world has hundreds of them.
using KeptCall = std::variant<Material, DrawnMesh, std::function<void(Drawing&)>>;

void Repeat(const KeptCall& call, Drawing& real) {
    if (const auto* material = std::get_if<Material>(&call)) {
        real.Use(*material);
    } else if (const auto* drawn = std::get_if<DrawnMesh>(&call)) {
        real.Draw(*drawn->mesh, drawn->matrix);
    } else {
        std::get<std::function<void(Drawing&)>>(call)(real);
    }
}

}  // namespace

// Copies what the render needs from the camera, which may move or change before the render is
// made. Render is empty because the recorded calls take its place.
struct SparingDrawing::KeptRender final : Camera {
    explicit KeptRender(const Camera& camera) : Camera(0, When::OnDemand), clears(camera.clearAll) {
        target = camera.target;
        halfHeight = camera.halfHeight;
        position = camera.position;
        clearAll = camera.clearAll;
        usedWidth = camera.usedWidth;
        usedHeight = camera.usedHeight;
    }
    void Render() override {}

    void Reads(const Texture* texture) {
        // Leaves out only repeats in a row, which is cheap and catches many draws with one
        // texture. Other duplicates do no harm, because the list is only searched for whether a
        // texture occurs.
        if (reads.empty() || reads.back() != texture) reads.push_back(texture);
    }

    std::vector<KeptCall> calls;
    std::vector<const Texture*> reads;  // the calls keep them alive
    bool clears;
};

SparingDrawing::SparingDrawing(Drawing& real) : real_(real) {}

SparingDrawing::~SparingDrawing() = default;

// ---- Drawing

template <class Call>
void SparingDrawing::Pass(Call call) {
    // The call may run many frames later, so its captures must own their data. Outside a live
    // frame and any open camera it is dropped.
    if (live_) {
        call(real_);
    } else if (!open_.empty()) {
        open_.back()->calls.emplace_back(std::function<void(Drawing&)>(std::move(call)));
    }
}

void SparingDrawing::Use(const Material& material) {
    if (live_) return real_.Use(material);
    if (open_.empty()) return;
    open_.back()->Reads(material.texture.get());
    open_.back()->calls.emplace_back(material);
}

void SparingDrawing::Draw(List kind, std::span<const Vertex> vertices) {
    // Asked first, so that no vertices are copied for a call that Pass would drop.
    if (Discards()) return;
    Pass([kind, copy = std::vector(vertices.begin(), vertices.end())](Drawing& real) {
        real.Draw(kind, copy);
    });
}

void SparingDrawing::Draw(const Mesh& mesh, const Matrix& matrix) {
    // Once past this, either the frame is live or open_ has an entry, so back() below is valid.
    if (Discards()) return;
    DrawnMesh drawn{SnapshotOf(mesh), matrix};
    // A live frame draws the snapshot as well, not the mesh itself, whose deviceCopy holds the
    // Snapshot.
    if (live_) return real_.Draw(*drawn.mesh, matrix);
    open_.back()->calls.emplace_back(std::move(drawn));
}

void SparingDrawing::ClearColor(const Color& color) {
    // A clear in the middle of a render counts like clearAll: it makes the older renders of the
    // target needless. ClearDepth doesn't, because the colours stay.
    if (!open_.empty()) open_.back()->clears = true;
    Pass([=](Drawing& real) { real.ClearColor(color); });
}

void SparingDrawing::ClearDepth() {
    Pass([](Drawing& real) { real.ClearDepth(); });
}

void SparingDrawing::BeginGroup(const Rect& area) {
    Pass([=](Drawing& real) { real.BeginGroup(area); });
}

void SparingDrawing::EndGroup() {
    Pass([](Drawing& real) { real.EndGroup(); });
}

void SparingDrawing::DrawTexture(const Rect& at, const std::shared_ptr<Texture>& texture, const Rect& part,
                                 bool blend) {
    if (!open_.empty()) open_.back()->Reads(texture.get());
    Pass([=](Drawing& real) { real.DrawTexture(at, texture, part, blend); });
}

void SparingDrawing::DrawLabel(const Rect& at, std::u16string_view text, const TextStyle& style) {
    if (Discards()) return;
    Pass([at, copy = std::u16string(text), style](Drawing& real) { real.DrawLabel(at, copy, style); });
}

// ---- Targets

void SparingDrawing::BeginCamera(const Camera& camera) {
    if (live_) return real_.BeginCamera(camera);
    open_.push_back(std::make_unique<KeptRender>(camera));
}

void SparingDrawing::EndCamera(const Camera& camera) {
    if (live_) return real_.EndCamera(camera);
    // Needs the matching BeginCamera. An inner camera ends first and so lands in kept_ before the
    // outer one, which may draw its target.
    std::unique_ptr<KeptRender> render = std::move(open_.back());
    open_.pop_back();
    // Taken now and not in BeginCamera, so a change made to the blur during the render still
    // counts.
    render->blur = camera.blur;
    // A render that neither clears, blurs nor draws would leave the target as it was.
    if (render->clears || render->blur.enabled || !render->calls.empty()) Keep(std::move(render));
}

void SparingDrawing::Keep(std::unique_ptr<KeptRender> render) {
    const auto sameTarget = [target = render->target](const auto& other) { return other->target == target; };
    if (render->clears) {
        // If a waiting render reads the old picture of this target, everything is made now,
        // because dropping the older renders would change what it sees. If none does, they are
        // erased without ever being made.
        CatchUpIfRead(*render->target);
        std::erase_if(kept_, sameTarget);
    }
    kept_.push_back(std::move(render));
    // Sixteen may wait for one target; the seventeenth makes all of kept_, also the renders of
    // other targets, since they may depend on each other.
    if (std::ranges::count_if(kept_, sameTarget) > kMostKeptForATarget) CatchUp();
}

void SparingDrawing::CatchUp() {
    // kept_ is emptied before the first call, so a call that leads back here finds nothing waiting
    // and can't disturb the loop.
    for (const std::unique_ptr<KeptRender>& render : std::exchange(kept_, {})) {
        if (render->target->IsDestroyed()) continue;
        real_.BeginCamera(*render);
        for (const KeptCall& call : render->calls)
            Repeat(call, real_);
        real_.EndCamera(*render);
    }
}

void SparingDrawing::ForgetRenders() {
    kept_.clear();
}

// A render that was put off must see a texture as it was then, so it is made before the texture changes.
void SparingDrawing::CatchUpIfRead(const Texture& texture) {
    const auto reads = [&](const auto& render) { return std::ranges::count(render->reads, &texture) > 0; };
    if (std::ranges::any_of(kept_, reads)) CatchUp();
}

void SparingDrawing::Upload(Texture& texture, std::span<const int32_t> argb) {
    // Must come before the real upload, or renders put off earlier would show the new pixels.
    CatchUpIfRead(texture);
    real_.Upload(texture, argb);
}

void SparingDrawing::ReadTarget(const RenderTarget& target, int32_t x, int32_t y, int32_t width,
                                int32_t height, Texture& into) {
    // Makes all renders, not just those of this target, because they may draw from other targets
    // that wait, too.
    CatchUp();
    real_.ReadTarget(target, x, y, width, height, into);
}

// ---- The screen

void SparingDrawing::BeginFrame() {
    std::erase_if(kept_, [](const auto& render) { return render->target->IsDestroyed(); });
    // One wish counts for one frame. Without it live_ stays false and the real drawing hears
    // nothing of the frame.
    if (!std::exchange(wanted_, false)) return;
    // Before live_ is set and the real frame begins, so that the targets this frame draws from are
    // up to date.
    CatchUp();
    live_ = true;
    real_.BeginFrame();
}

void SparingDrawing::EndFrame() {
    // Ends only a frame that BeginFrame passed on, and lets the next one be spared again.
    if (std::exchange(live_, false)) real_.EndFrame();
}

}  // namespace tarnwick::host
