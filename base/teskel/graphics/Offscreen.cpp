/*
 * Paints pictures into render targets and offers each as an Image. The camera calls LayOut, which
 * fits the target's size and unlocks one picture, and then PostRender, which brings the static
 * layers up to date, repaints the dynamic layer and either merges them all into the target or
 * keeps the last picture. Static layers stay in graStatics_ between pictures, while the dynamic
 * Graphics is made anew with each target. Callbacks may dispose or resize the target while it is
 * being painted; a Painting puts that off until the painting is over.
 */
#include "base/teskel/graphics/Offscreen.h"

#include <algorithm>

#include "base/common/cfg/Config.h"
#include "base/teskel/form/FormManagerBase.h"
#include "base/teskel/graphics/MeshManager.h"
#include "base/teskel/ui/app/IApplication.h"
#include "base/teskel/ui/draw/Aside.h"
#include "base/teskel/ui/draw/Graphics.h"
#include "base/teskel/ui/input/Canvas.h"
#include "base/teskel/util/diagnostics/Log.h"
#include "base/teskel/util/diagnostics/Profiler.h"
#include "host/drawing/Drawing.h"

namespace tarnwick::velto::teskel::graphics {
namespace {

using common::cfg::Config;
using ui::Canvas;
using ui::Graphics;
using ui::IApplication;
using ui::Image;
using util::Log;
using util::Profiler;

constexpr int32_t kSmallestSide = 32;
constexpr int32_t kFirstOrder = -100;  // targets render before everything else

host::Matrix Translation(float x, float y, float z) {
    host::Matrix matrix;
    matrix.values[12] = x;
    matrix.values[13] = y;
    matrix.values[14] = z;
    return matrix;
}

// Drawing counts y downward and larger depths nearer, targets the other way round.
host::Matrix Transform(float x, float y, float depth, float scaleX, float scaleY) {
    host::Matrix matrix = Translation(x, -y, -depth);
    matrix.values[0] = scaleX;
    matrix.values[5] = scaleY;
    return matrix;
}

// The right matrix acts first. Values are stored column by column: entry 13 is row 1 of the column
// that starts at 12.
host::Matrix operator*(const host::Matrix& a, const host::Matrix& b) {
    host::Matrix product;
    for (size_t i = 0; i < 16; i++) {
        const size_t row = i % 4, column = i - row;
        product.values[i] = 0;
        for (size_t k = 0; k < 4; k++)
            product.values[i] += a.values[4 * k + row] * b.values[column + k];
    }
    return product;
}

// More is never needed, whatever the device can draw.
int32_t LargestSide() {
    constexpr int32_t kEnough = 8192;
    return std::min(host::Drawing::Current().LargestTarget(), kEnough);
}

int32_t TargetSide(int32_t side) {
    // The limits apply before the power of two is taken: a side of 10 counts as 32, one of 10,000
    // as 8192 or less.
    return Image::GetPowerOf2Value(std::clamp(side, kSmallestSide, LargestSide()));
}

int32_t AlphaTypeOf(Image::Format format) {
    return Image::IsAlphaFormat(format) ? Image::ALPHATYPE_ALPHATEST : Image::ALPHATYPE_OPAQUE;
}

}  // namespace

class Offscreen::TargetCamera final : public host::Camera {
public:
    TargetCamera(Offscreen& owner, int32_t order, When when) : Camera(order, when), owner_(owner) {}

protected:
    // Null for a target that no reference owns, like the one that Render puts on the stack.
    std::shared_ptr<void> Owner() override { return owner_.weak_from_this().lock(); }
    void LateUpdate() override { owner_.LayOut(); }
    void Render() override { owner_.PostRender(); }

private:
    Offscreen& owner_;
};

// Exists while other code draws into a target. That code may dispose of the target, resize it or drop the
// last reference to it. All this waits until the context with which it draws is closed.
class Offscreen::Painting {
public:
    // The strong reference goes after the destructor's body has run, so the waiting work still
    // finds the target alive when other code has dropped its last reference.
    explicit Painting(Offscreen& target) : target_(target), keep_(target.weak_from_this().lock()) {
        target.paintings_++;
    }
    ~Painting() {
        // Paintings of one target can nest, as when RenderStatics runs within PostRender. The
        // outermost one does the waiting work, and a disposal takes the place of a resize.
        if (--target_.paintings_ > 0) return;
        const std::function<void()> waiting = std::exchange(target_.afterPainting_, nullptr);
        if (target_.dispose_) {
            target_.Release();
        } else if (waiting) {
            waiting();
        }
    }
    Painting(const Painting&) = delete;
    Painting& operator=(const Painting&) = delete;

private:
    Offscreen& target_;
    const std::shared_ptr<Object> keep_;
};

// ---- Life

Offscreen::Offscreen(int32_t order, host::Camera::When when)
    : camera_(std::make_unique<TargetCamera>(*this, order, when)) {
    // LayOut and Resize return at once without an image, so a target of the smallest size has to
    // exist from the start. It is set into the camera, which must therefore be made first.
    SetTarget(1, 1, Image::Format::ARGB32, Image::Filter::Default);
}

Offscreen::~Offscreen() {
    Dispose();
}

Ref<Offscreen> Offscreen::CreateOffscreen(RenderMethod dynamicRender, RenderMethod staticRender,
                                          GetLayoutMethod layout, int32_t order, int32_t density) {
    return IApplication::RunOnUiThread([&] {
        const Ref<Offscreen> target = New<Offscreen>(order + kFirstOrder, host::Camera::When::EveryFrame);
        target->DynamicRender = std::move(dynamicRender);
        target->StaticRedner = std::move(staticRender);
        target->GetLayout = std::move(layout);
        target->density_ = target->useDensity_ = std::max(density, 1);
        offscreenList_.push_back(target.Get());
        target->LayOut();
        target->graStatics_ = std::make_unique<Graphics>(*target, false);
        return target;
    });
}

void Offscreen::Dispose() {
    IApplication::RunOnUiThread([this] {
        dispose_ = true;
        camera_->target = nullptr;
        // DisposeAll loops until this list is empty, and the list holds bare pointers, so the
        // target leaves it here even when Release has to wait.
        std::erase(offscreenList_, this);
        if (paintings_ == 0) Release();
    });
}

void Offscreen::Release() {
    if (image_) image_->Dispose();
    image_ = nullptr;
    graDynamics_.reset();
    graStatics_.reset();
    DynamicRender = StaticRedner = nullptr;
    lastRenderMaterials_.clear();
    isEmpty_ = true;
}

void Offscreen::DisposeAll() {
    while (!offscreenList_.empty())
        offscreenList_.back()->Dispose();
}

// ---- Size

bool Offscreen::IsAnyLaidOutBy(const Object& owner) {
    return std::any_of(offscreenList_.begin(), offscreenList_.end(),
                       [&](const Offscreen* target) { return target->layoutOwner_ == &owner; });
}

int32_t Offscreen::AdjustDensity(int32_t width, int32_t height, int32_t density) {
    static bool warned = false;
    int32_t fitting = density;
    // A side of 3000 at density 3 needs 9000 pixels; where 8192 is the largest side, the density
    // falls to 2 and the target needs 6000. It never falls below 1, even if that is still too
    // large.
    while (fitting > 1 && int64_t{std::max(width, height)} * fitting > LargestSide())
        fitting--;
    if (fitting != density && Config::DEBUG && !std::exchange(warned, true)) {
        Log::Info(u"オフスクリーンの解像度が最大サイズを超えたため、density が " + String::Of(density) +
                  u" から " + String::Of(fitting) + u" へ低下しました。");
    }
    return fitting;
}

void Offscreen::LayOut() {
    if (!image_ || dispose_ || !GetLayout) return;
    // The callback may drop the last reference to this target or dispose of it, hence this
    // reference and the second look at dispose_.
    const std::shared_ptr<Object> keep = weak_from_this().lock();
    const Layout layout = GetLayout();
    if (dispose_) return;
    useDensity_ = AdjustDensity(layout.width, layout.height, density_);
    Resize(useDensity_ * layout.width, useDensity_ * layout.height, layout.format, layout.filter, false);
    if (useDensity_ > 1) image_->SetStandardResolution(GetWidth() / useDensity_, GetHeight() / useDensity_);
    // Comes after Resize, because a new target sets the used size back to no limit.
    LimitTo(std::min(layout.width, layout.shownWidth), std::min(layout.height, layout.shownHeight));
    const form::FormManagerBase* forms = form::FormManagerBase::GetInstance();
    // PostRender locks itself after one picture; this opens it again for the next, unless drawing
    // is being skipped.
    postRenderLocK_ = forms && forms->IsDrawSkip();  // then the screen isn't painted either
}

void Offscreen::LimitTo(int32_t width, int32_t height) {
    constexpr int32_t kMargin = 16;  // pixels that filters and the blur reach beyond the edge
    // A width of 100 at density 2 gives 216 used pixels.
    width = std::clamp(width, 0, LargestSide()) * useDensity_ + kMargin;
    height = std::clamp(height, 0, LargestSide()) * useDensity_ + kMargin;
    if (width > camera_->usedWidth || height > camera_->usedHeight) isEmpty_ = true;
    camera_->usedWidth = width;
    camera_->usedHeight = height;
}

// True when a new target is made or, during a painting, put off until its end. False when the
// present one fits, in which case filter and alpha type are still brought up to date, or when the
// target is disposed.
bool Offscreen::Resize(int32_t width, int32_t height, Image::Format format, Image::Filter filterMode,
                       bool force) {
    return IApplication::RunOnUiThread([&] {
        if (!image_ || dispose_) return false;
        const int32_t targetWidth = TargetSide(width), targetHeight = TargetSide(height);
        const bool fits = targetWidth == GetWidth() && targetHeight == GetHeight() &&
                          image_->GetImage()->PixelFormat() == Image::GetRenderTextureFormat(format);
        if (force || !fits) {
            // Everything is captured by value, since the change may run long after this call has
            // returned. A later resize in the same painting replaces the one that waits.
            const auto change = [=, this] { SetTarget(targetWidth, targetHeight, format, filterMode); };
            if (paintings_ > 0) {
                afterPainting_ = change;
            } else {
                change();
            }
            return true;
        }
        image_->GetImage()->SetFilter(static_cast<host::Texture::Filter>(
            filterMode == Image::Filter::Default ? Image::Filter::Point : filterMode));
        image_->SetAlphaType(AlphaTypeOf(format));
        isSolid_ = !Image::IsAlphaFormat(format);
        return false;
    });
}

void Offscreen::SetTarget(int32_t width, int32_t height, Image::Format format, Image::Filter filter) {
    if (filter == Image::Filter::Default) filter = Image::Filter::Point;
    if (image_) image_->Dispose();
    const auto texture = std::make_shared<host::RenderTarget>(
        width, height, Image::GetRenderTextureFormat(format), static_cast<host::Texture::Filter>(filter));
    image_ = New<Image>(texture);
    image_->SetName(u"Offscreen");
    image_->SetAlphaType(AlphaTypeOf(format));
    isSolid_ = !Image::IsAlphaFormat(format);

    camera_->target = texture;
    camera_->usedWidth = camera_->usedHeight = INT32_MAX;
    // The camera looks at the middle of the target, so that one unit is one pixel: at a height of
    // 256 it covers y from 0 to 256.
    camera_->halfHeight = static_cast<float>(height) / 2;
    camera_->position = {static_cast<float>(width) / 2, static_cast<float>(height) / 2};
    graDynamics_ = std::make_unique<Graphics>(*this, true);
    isEmpty_ = clear_ = true;
}

void Offscreen::Scale(Graphics& g) const {
    if (useDensity_ > 1) g.Scale(static_cast<float>(useDensity_ * 100));
}

// ---- Moving layers

void Offscreen::SetStaticsTransform(float x, float y, float depth, float scaleX, float scaleY) {
    const float d = static_cast<float>(useDensity_);
    SetStaticsTransform(Transform(d * x, d * y, depth, scaleX, scaleY));
}

void Offscreen::SetStaticsTransform(const host::Matrix& matrix) {
    // Kept as well for layers that have no entry of their own yet. Transforms set earlier for
    // single layers are overwritten below.
    staticTransformGen_ = matrix;
    std::fill(staticTransform_.begin(), staticTransform_.end(), matrix);
}

void Offscreen::SetMultiStaticsTransform(int32_t id, int32_t x, int32_t y, int32_t depth, float scaleX,
                                         float scaleY) {
    SetMultiStaticsTransform(
        id, Transform(static_cast<float>(x * useDensity_), static_cast<float>(y * useDensity_),
                      static_cast<float>(depth), scaleX, scaleY));
}

void Offscreen::SetMultiStaticsTransform(int32_t id, const host::Matrix& matrix) {
    const size_t layer = static_cast<size_t>(id);
    if (id < 0) ThrowIndexOutOfRange(id, static_cast<int64_t>(staticTransform_.size()));
    // With one entry present, id 3 makes the list four long, and layers 1 and 2 get the general
    // transform.
    if (layer >= staticTransform_.size()) staticTransform_.resize(layer + 1, staticTransformGen_);
    staticTransform_[layer] = matrix;
}

void Offscreen::SetDynamicsTransform(float x, float y, float depth, float scaleX, float scaleY) {
    const float d = static_cast<float>(useDensity_);
    dynamicTransform_ = Transform(d * x, d * y, depth, scaleX, scaleY);
}

// ---- Static layers

void Offscreen::RenderStatics() {
    if (!graStatics_ || dispose_) return;
    // Declared before endPaint and so destroyed after it: a disposal or resize asked for by the
    // callback waits until the canvas has closed the Graphics.
    const Painting painting(*this);
    if (StaticRedner) {
        Canvas& canvas = Canvas::GetInstance();
        Graphics* g = canvas.BeginPaint(graStatics_.get(), -1);
        const Finally endPaint([&] { canvas.EndPaint(*g, -1); });
        Scale(*g);
        StaticRedner(*g, *this);
    }
    staticRenderd_ = isEmpty_ = true;
}

void Offscreen::RenderMultiStatics(int32_t id, const MultiRenderMethod& method) {
    if (!graStatics_ || dispose_) return;
    const Painting painting(*this);
    Canvas& canvas = Canvas::GetInstance();
    Graphics* g = canvas.BeginPaint(graStatics_.get(), id);
    const Finally endPaint([&] { canvas.EndPaint(*g, id); });
    Scale(*g);
    method(*g, *this, id);
    isEmpty_ = true;
}

void Offscreen::RenderAlterStatics(const RenderMethod& method) {
    if (!graStatics_ || dispose_) return;
    const Painting painting(*this);
    Canvas& canvas = Canvas::GetInstance();
    Graphics* g = canvas.BeginAlterStaticRender(graStatics_.get(), -1);
    const Finally endPaint([&] {
        canvas.EndAlterStaticRender(*g, -1);
        isEmpty_ = true;
    });
    Scale(*g);
    // CheckBroken passes no method when there are merely marked triangles to take out.
    if (method) method(*g, *this);
}

// ---- While painting

void Offscreen::Clear(int32_t r, int32_t g, int32_t b, int32_t a) {
    Clear(Graphics::GetColorOfRGB(r, g, b, a));
}

void Offscreen::Clear(int32_t color) {
    if (!image_ || dispose_) return;
    isEmpty_ = true;
    host::Color clear = Graphics::ArgbToColor(color);
    if (isSolid_) clear.a = 1;
    IApplication::RunOnUiThread([&] { host::Drawing::Current().ClearColor(clear); });
}

void Offscreen::Flush() {
    if (!image_ || dispose_) return;
    const Profiler::Controller sample(Profiler::BeginSample(u"Offscreen.Flush"));
    MeshManager& layer = graDynamics_->GetMeshManager();
    // EndMesh has to build the list before it can be drawn. BeginMesh then empties the builders,
    // so that Compose doesn't draw the same triangles a second time, and the depth starts again
    // from the far end.
    layer.EndMesh();
    layer.RenderMesh(dynamicTransform_);
    layer.BeginMesh();
}

void Offscreen::SetBlur(bool blur) {
    if (blur == blur_) return;
    blur_ = blur;
    blurFrame_ = 0;
    camera_->blur = {.enabled = blur, .iterations = 1, .spread = 1};
    if (!blur) return;
    // Stays set after the blur is switched off, until UpdateBlur sees a new picture; up to then
    // the old blurred one may still be showing.
    guiSkip_ = true;
    if (!image_) return;
    image_->textRenderTasks_.clear();
    image_->balloonRenderTasks_.clear();
    image_->touchTasks_.clear();
}

// ---- Rendering

void Offscreen::Render() {
    IApplication::RunOnUiThread([this] {
        // Without this, PostRender would return at once if a picture had already been made since
        // the last LayOut.
        postRenderLocK_ = false;
        camera_->RenderNow();
    });
}

void Offscreen::Render(const Ref<Image>& image, RenderMethod render) {
    IApplication::RunOnUiThread([&] {
        const IApplication* application = IApplication::GetCurrentApp();
        if (rendering_ || (application && application->IsRendering())) {
            Log::Info(u"Offscreen#Render:アプリケーションがレンダリング中の為、この関数は実行出来ません。");
            return;
        }
        const std::shared_ptr<host::Texture>& texture = image->GetImage();
        if (!texture) ThrowNullReference();
        // This target has no static layers, so the dynamic callback alone draws. It also has no
        // GetLayout, so LayOut leaves the size set below as it is.
        Offscreen target(0, host::Camera::When::OnDemand);
        target.DynamicRender = std::move(render);
        target.camera_->clearAll = true;
        // The target may come out larger than the texture, because its sides are rounded. Rows
        // count from the bottom, so from a target 128 high, a texture 100 high is read starting at
        // row 28.
        target.Resize(texture->Width(), texture->Height(), static_cast<Image::Format>(texture->PixelFormat()),
                      static_cast<Image::Filter>(texture->Filtering()), true);
        target.image_->SetAlphaType(image->GetAlphaType());
        target.Render();
        // The picture lies in the target's upper left part.
        host::Drawing::Current().ReadTarget(*target.camera_->target, 0,
                                            target.GetHeight() - texture->Height(), texture->Width(),
                                            texture->Height(), *texture);
        texture->Upload();
    });
}

void Offscreen::PostRender() {
    const form::FormManagerBase* forms = form::FormManagerBase::GetInstance();
    if (!image_ || dispose_ || postRenderLocK_ || (forms && forms->IsFormChanging())) return;
    postRenderLocK_ = true;
    const Profiler::Controller sample(Profiler::BeginSample(u"Offscreen"));
    const Graphics::Aside aside;
    const Painting painting(*this);
    const Finally end([before = std::exchange(rendering_, true)] { rendering_ = before; });
    try {
        if (std::exchange(clear_, false)) Clear(0, 0, 0, 0);
        // Static layers are repaired before the dynamic paint, so that Compose below finds all of
        // them complete.
        CheckBroken();
        const bool isNew = PaintDynamic();
        UpdateBlur(isNew);
        isNew ? Compose() : KeepPicture();
        // Texts of a kept picture were moved when it was new and would be shifted a second time.
        // UpdateBlur must have run before, as it may take back guiSkip_.
        if (isNew && !guiSkip_) MoveTexts();
    } catch (const std::exception& error) {
        Log::Survived(u"an offscreen picture", error);
    }
}

void Offscreen::CheckBroken() {
    if (graDynamics_->GetMeshManager().CheckBrokenMesh()) isEmpty_ = true;
    if (!graStatics_) return;
    const auto any = [this](auto is) {
        const auto layers = graStatics_->GetMeshManagers();
        return std::any_of(layers.begin(), layers.end(),
                           [&](const auto& layer) { return layer && is(*layer); });
    };
    // A broken material makes the static callback run again as a whole, whereas marked triangles
    // below are taken out in place.
    if (any([](const MeshManager& layer) { return layer.CheckBrokenMesh(); })) staticRenderd_ = false;
    if (!staticRenderd_) RenderStatics();
    if (any([](const MeshManager& layer) { return layer.AlterStaticMesh; })) RenderAlterStatics(nullptr);
}

bool Offscreen::PaintDynamic() {
    Canvas& canvas = Canvas::GetInstance();
    Graphics* g = canvas.BeginPaint(graDynamics_.get(), -1);
    // Runs on return and also when the callback throws, so the canvas is closed either way. The
    // picture counts as empty until then, which the callback can still see.
    const Finally endPaint([&] {
        canvas.EndPaint(*g, -1);
        isEmpty_ = false;
    });
    Scale(*g);

    // Texts, balloons and touch areas go with the picture: those of the last one stay as long as it does.
    auto texts = std::exchange(image_->textRenderTasks_, {});
    auto balloons = std::exchange(image_->balloonRenderTasks_, {});
    auto areas = std::exchange(image_->touchTasks_, {});
    // The callback returns false to keep the last picture. Without a callback the picture counts
    // as new each time, so the static layers are still composed.
    const bool isNew = !DynamicRender || DynamicRender(*g, *this);
    if (!isNew) {
        image_->textRenderTasks_ = std::move(texts);
        image_->balloonRenderTasks_ = std::move(balloons);
        image_->touchTasks_ = std::move(areas);
    }
    return isNew;
}

void Offscreen::MoveTexts() {
    const auto move = [&m = dynamicTransform_.values](auto& task) {
        // Tasks count y downward and the matrix upward, hence the sign changes. With a transform
        // set to x = 10, y = 20 and scale 1, the matrix holds 10 and -20, and a text at (5, 7)
        // goes to (15, 27).
        const float x = task.x, y = -task.y;
        task.x = m[0] * x + m[4] * y + m[12];
        task.y = -(m[1] * x + m[5] * y + m[13]);
    };
    std::ranges::for_each(image_->textRenderTasks_, move);
    for (ui::BalloonRenderTask& balloon : image_->balloonRenderTasks_) {
        move(balloon);
        balloon.transform = dynamicTransform_;
        balloon.transform.values[13] *= -1;  // on the screen y grows downward
    }
}

void Offscreen::UpdateBlur(bool isNew) {
    host::Camera::Blur& effect = camera_->blur;
    if (isNew) {
        if (blur_ && !effect.enabled) {
            effect.enabled = true;
            blurFrame_ = 0;
        }
        if (!blur_) guiSkip_ = false;
    } else if (blur_ && effect.enabled && ++blurFrame_ == blurCount_ + 1) {
        // With a blurCount_ of 3, the effect stays on for three kept pictures and is switched off
        // at the fourth. The next new picture switches it on again.
        effect.enabled = false;
    }
}

// Marks what the picture shows as still in use, although nothing is drawn.
void Offscreen::KeepPicture() {
    for (const Ref<Material>& material : lastRenderMaterials_) {
        material->NotAccessFrame = 0;
        if (material->GetImage()) material->GetImage()->checkCount_ = Config::checkCount_;
    }
}

void Offscreen::Compose() {
    const bool scales = GetDepthBits() <= 16 && useLowDepthScaling_;
    const float cameraDepth = static_cast<float>(graDynamics_->GetCameraDepth());
    const float depth = scales ? static_cast<float>(ToInt(lowDepthScaling_ * cameraDepth)) : cameraDepth;

    std::vector<Part> parts{{&graDynamics_->GetMeshManager(), dynamicTransform_ * Translation(0, 0, depth)}};
    if (graStatics_) {
        // Static layers count y from the top edge, so that they survive a change of size.
        const host::Matrix place = Translation(0, static_cast<float>(GetHeight()), depth);
        const auto layers = graStatics_->GetMeshManagers();
        for (size_t i = 0; i < layers.size(); i++) {
            // The layer is moved up by the target's height first and then transformed: with a
            // height of 256, a vertex at y = -10 comes to 246 before its own transform. Layers
            // beyond the list use the general one.
            const host::Matrix& matrix =
                i < staticTransform_.size() ? staticTransform_[i] : staticTransformGen_;
            if (layers[i]) parts.push_back({layers[i].get(), matrix * place});
        }
    }

    // By queue; where queues are equal, the dynamic layer comes first and the static ones follow in order.
    lastRenderMaterials_.clear();
    int32_t depthLayer = -1;
    for (;;) {
        Part* first = nullptr;
        const auto queue = [](const Part& part) { return part.layer->GetLayerMeshes()[part.next].queue; };
        // Merges lists that are each in order of queue already. If the dynamic layer has queues
        // 3000, 3000 and 3001 and a static one has 3000, both dynamic meshes of 3000 are drawn,
        // then the static one, then 3001. The strict comparison gives the earlier part precedence.
        for (Part& part : parts) {
            if (part.next == part.layer->GetLayerMeshes().size()) continue;
            if (!first || queue(part) < queue(*first)) first = &part;
        }
        if (!first) return;
        const Profiler::Controller sample(Profiler::BeginSample(u"DrawMesh"));
        const int32_t drawn = queue(*first);
        while (first->next < first->layer->GetLayerMeshes().size() && queue(*first) == drawn)
            Draw(*first, depthLayer);
    }
}

void Offscreen::Draw(Part& part, int32_t& depthLayer) {
    // The position moves on before any return, or the loop in Compose would meet the same mesh
    // forever.
    const MeshManager::LayerMesh& mesh = part.layer->GetLayerMeshes()[part.next++];
    if (mesh.layer->GetIndexCount() == 0) return;
    host::Drawing& drawing = host::Drawing::Current();
    // Clearing the depths lets a higher layer cover the lower ones whatever depths its triangles
    // have. While the list is empty nothing has been drawn, so there is nothing to clear.
    if (!lastRenderMaterials_.empty() && depthLayer != mesh.layer->layer) drawing.ClearDepth();
    depthLayer = mesh.layer->layer;

    Material& material = *mesh.material;
    material.NotAccessFrame = 0;
    if (!material.SetPass()) return;
    const Ref<Image>& image = material.GetImage();
    for (const auto& group : mesh.layer->groups) {
        if (group->mesh.indices.empty()) continue;
        drawing.Draw(group->mesh, part.matrix);
        material.LogDrawCall();
        if (!Log::IsLoggingMesh) continue;
        for (const host::Vertex& vertex : group->mesh.vertices)
            Log::AddLogMesh(image ? image->GetName() : String(), vertex.x, vertex.y, vertex.z);
    }
    if (image) image->checkCount_ = Config::checkCount_;
    // Reached after real drawing, so KeepPicture later renews just the materials that the picture
    // shows.
    lastRenderMaterials_.push_back(mesh.material);
}

}  // namespace tarnwick::velto::teskel::graphics
