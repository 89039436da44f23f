// A picture that the game draws into and then shows like any other: the map behind the screen, component
// layers, pictures made once. It has a dynamic layer, painted again whenever it has something new to show,
// and static layers, painted once and then only moved; both are drawn together in the order of their queues.
//
//     const auto layout = [] { return Offscreen::Layout{480, 480}; };
//     map = Offscreen::CreateOffscreen(drawMovingThings, drawGround, layout, 0, 1);
//     map->SetStaticsTransform(-camera.X, -camera.Y, 0, 1, 1);
//     g.DrawImage(map->GetImage(), 0, 0, 0, 0, 480, 480);
//
// Each frame it asks for its size, then its camera renders, before the screen is painted. Every operation on
// a disposed one does nothing.
#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "base/Ref.h"
#include "base/teskel/graphics/Material.h"
#include "base/teskel/ui/image/Image.h"
#include "host/drawing/Camera.h"

namespace tarnwick::velto::teskel::ui {
class Graphics;
}

namespace tarnwick::velto::teskel::graphics {

class MeshManager;

// What a target wants to be, as its owner tells in each frame.
struct OffscreenLayout {
    int32_t width = 0, height = 0;  // in drawing units
    ui::Image::Format format = ui::Image::Format::Default;
    ui::Image::Filter filter = ui::Image::Filter::Default;
    // Where only a corner is shown at present, as of a map that could be zoomed out: only that is
    // painted.
    int32_t shownWidth = INT32_MAX, shownHeight = INT32_MAX;
};

class Offscreen : public Object {
public:
    using Image = ui::Image;
    using Graphics = ui::Graphics;

    // Paints a layer. For the dynamic one, false says that nothing is new: the picture stays as it is.
    using RenderMethod = std::function<bool(Graphics& g, Offscreen& offscreen)>;
    using MultiRenderMethod = std::function<bool(Graphics& g, Offscreen& offscreen, int32_t id)>;
    using Layout = OffscreenLayout;
    using GetLayoutMethod = std::function<Layout()>;

    // From any thread, like Render, Resize, Clear and Dispose; the caller waits. Lower orders render first.
    // `density` pixels stand for one unit, fewer where the device can't draw that much.
    static Ref<Offscreen> CreateOffscreen(RenderMethod dynamicRender, RenderMethod staticRender,
                                          GetLayoutMethod layout, int32_t order, int32_t density);
    Offscreen(int32_t order, host::Camera::When when);
    ~Offscreen() override;
    void Dispose();
    static void DisposeAll();

    void Render();  // now
    // Paints once into an image that exists already.
    static void Render(const Ref<Image>& image, RenderMethod render);

    const Ref<Image>& GetImage() const { return image_; }
    int32_t GetWidth() const { return image_ ? image_->GetWidth() : 0; }
    int32_t GetHeight() const { return image_ ? image_->GetHeight() : 0; }
    int32_t Density() const { return density_; }
    bool IsEmpty() const { return isEmpty_; }  // all must be drawn again, even when nothing moved
    static bool IsRendering() { return rendering_; }

    // The sides become powers of two from 32 up. False when the texture could stay.
    bool Resize(int32_t width, int32_t height, Image::Format format, Image::Filter filterMode, bool force);
    // The density that fits on this device.
    static int32_t AdjustDensity(int32_t width, int32_t height, int32_t density);

    // ---- Moving and scaling whole layers, without painting them again. Larger depths are nearer.
    void SetStaticsTransform(float x, float y, float depth, float scaleX, float scaleY);
    void SetStaticsTransform(const host::Matrix& matrix);
    void SetMultiStaticsTransform(int32_t id, int32_t x, int32_t y, int32_t depth, float scaleX,
                                  float scaleY);
    void SetMultiStaticsTransform(int32_t id, const host::Matrix& matrix);
    void SetDynamicsTransform(float x, float y, float depth, float scaleX, float scaleY);
    void SetDynamicsTransform(const host::Matrix& matrix) { dynamicTransform_ = matrix; }

    // ---- Static layers
    void RenderStatics();
    void RenderMultiStatics(int32_t id, const MultiRenderMethod& method);
    void RenderAlterStatics(const RenderMethod& method);  // adds to what is there, or takes records out

    // ---- While painting
    void Clear(int32_t r, int32_t g, int32_t b, int32_t a);
    void Clear(int32_t color);
    void Flush();  // draws what the dynamic layer has collected

    // Softens the picture while nothing new is drawn, for that many frames.
    bool Blur() const { return blur_; }
    void SetBlur(bool blur);
    int32_t BlurCount() const { return blurCount_; }
    void SetBlurCount(int32_t frames) { blurCount_ = frames; }

    // ---- Devices that tell few depths apart
    static inline int32_t DepthBits = 0;
    static int32_t GetDepthBits() { return DepthBits; }
    static void SetLowDepthScaling(float scale) { lowDepthScaling_ = scale; }
    static float GetLowDepthScaling() { return lowDepthScaling_; }
    bool useLowDepthScaling_ = true;

    RenderMethod DynamicRender;
    RenderMethod StaticRedner;
    GetLayoutMethod GetLayout;
    const Object* layoutOwner_ = nullptr;  // a form that names itself here gets the wheel as a pinch
    static bool IsAnyLaidOutBy(const Object& owner);

private:
    class TargetCamera;
    class Painting;
    // A layer on its way into the picture.
    struct Part {
        MeshManager* layer;
        host::Matrix matrix;
        size_t next = 0;  // of its meshes
    };

    void SetTarget(int32_t width, int32_t height, Image::Format format, Image::Filter filter);
    void LayOut();
    void LimitTo(int32_t width, int32_t height);
    void Scale(Graphics& g) const;
    void Release();

    // ---- After the camera has cleared the target
    void PostRender();
    void CheckBroken();
    bool PaintDynamic();
    void UpdateBlur(bool isNew);
    void KeepPicture();
    void MoveTexts();
    void Compose();
    void Draw(Part& part, int32_t& depthLayer);

    static inline std::vector<Offscreen*> offscreenList_;
    static inline bool rendering_ = false;
    static inline float lowDepthScaling_ = 1;

    const std::unique_ptr<TargetCamera> camera_;
    Ref<Image> image_;
    bool isSolid_ = false;  // its format has no alpha
    bool isEmpty_ = true;
    bool clear_ = true;  // to transparent black, before the next paint
    bool dispose_ = false;
    int32_t paintings_ = 0;                // that are open, one inside the other
    std::function<void()> afterPainting_;  // a change of size that a painter asked for
    bool staticRenderd_ = false;           // the static layers are as they should be
    bool postRenderLocK_ = false;          // this frame's picture is done, or isn't needed
    int32_t density_ = 1, useDensity_ = 1;

    std::unique_ptr<Graphics> graDynamics_, graStatics_;
    std::vector<host::Matrix> staticTransform_{1};
    host::Matrix staticTransformGen_;  // of static layers that have none of their own
    host::Matrix dynamicTransform_;
    std::vector<Ref<Material>> lastRenderMaterials_;

    bool blur_ = false;
    int32_t blurFrame_ = 0;  // frames without anything new
    int32_t blurCount_ = 2;
    bool guiSkip_ = false;  // its texts don't move along with the dynamic layer
};

}  // namespace tarnwick::velto::teskel::graphics
