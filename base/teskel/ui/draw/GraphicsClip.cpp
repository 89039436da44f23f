// What limits drawing to a part of the target: the clip rectangle, figures in the stencil, the device's
// groups. And the brackets in which the screen's context collects what it draws.
#include <algorithm>

#include "base/teskel/graphics/MeshManager.h"
#include "base/teskel/graphics/Offscreen.h"
#include "base/teskel/ui/app/ApplicationScreen.h"
#include "base/teskel/ui/draw/RenderPass.h"
#include "base/teskel/util/diagnostics/Log.h"
#include "base/teskel/util/diagnostics/Profiler.h"
#include "host/drawing/Drawing.h"
#include "host/drawing/Screen.h"

namespace tarnwick::velto::teskel::ui {

using graphics::MaterialManager;
using graphics::Rectangle;
using graphics::RectangleF;
using host::Drawing;
using util::Log;
using util::Profiler;

// ---- The clip rectangle

void Graphics::StoreClip(const RectangleF& rect) {
    // Adding 0.01 first lifts an edge that rounding left just short of a whole pixel, so 99.995
    // becomes 100.005 and ends as 100. The float rectangle is kept beside the whole-number region,
    // because ClipRect goes on calculating with the former.
    const auto whole = [](float value) { return ToInt(value + 0.01f); };
    clip_ = {rect, {whole(rect.left), whole(rect.top), whole(rect.right), whole(rect.bottom)}};
    ResetRenderCache();
}

// Counts only the calls made while the clip is off and logs the first of them. SetClip and
// ClipRect ignore the answer and store their rectangle all the same; the figure methods give up on
// false.
bool Graphics::CheckClip() {
    if (!clipEnable_ && clipWarning_++ == 0) Log::Info(u"クリップが無効です");
    return clipEnable_;
}

// Replaces the current clip without intersecting it, as ClipRect does. BeginRenderMatrix takes x
// and y by reference: with local matrices it moves the position into the matrices and leaves 0, so
// the rectangle below must be built after it.
void Graphics::SetClip(float x, float y, float width, float height) {
    CheckClip();
    BeginRenderMatrix(x, y);
    // Runs after StoreClip, since GetTransRect still needs the position in the matrices.
    const Finally endMatrix([this] { EndRenderMatrix(); });
    StoreClip(GetTransRect({x, y, x + width, y + height}));
}

void Graphics::PushClip() {
    clipStack_.push_back(clip_);
}

void Graphics::PushClip(float x, float y, float width, float height) {
    PushClip();
    SetClip(x, y, width, height);
}

void Graphics::PopClip() {
    if (TakeTop(clipStack_, clip_)) ResetRenderCache();
}

// Narrows the clip to what the old and the new rectangle share, in pixels of the target. The push
// has to come first, while clip_ still holds what PopClip is to bring back.
void Graphics::ClipRect(float x, float y, float width, float height, bool push) {
    if (push) PushClip();
    CheckClip();
    BeginRenderMatrix(x, y);
    const Finally endMatrix([this] { EndRenderMatrix(); });
    RectangleF rect = GetTransRect({x, y, x + width, y + height});
    rect.left = std::max(rect.left, clip_.rect.left);
    rect.top = std::max(rect.top, clip_.rect.top);
    // The right edge is held at or beyond the left one, so rectangles that do not meet give an
    // empty clip and not a negative width. With a clip of 0 to 100 and a wish of 150 to 200, left
    // is 150, the smaller right is 100, and the result is 150 to 150.
    rect.right = std::max(rect.left, std::min(rect.right, clip_.rect.right));
    rect.bottom = std::max(rect.top, std::min(rect.bottom, clip_.rect.bottom));
    StoreClip(rect);
}

// Falls back to the render rectangle and not to the whole target. That rectangle is already in
// pixels of the target, so it is not mapped.
void Graphics::ClearClip() {
    StoreClip({renderRect_.Left(), renderRect_.Top(), renderRect_.Right(), renderRect_.Bottom()});
}

type::Rect Graphics::GetClip() const {
    type::Rect clip(GetRenderRect());
    if (ApplicationScreen::ScreenLimit()) {  // the game stands in the middle of a wider screen
        // Only X is corrected, by half of what the screen is wider. On a screen of 1280 with an
        // application of 960, beside is 320 and a clip that starts at 400 is reported at 240.
        const int32_t beside = host::Screen::Width() - ApplicationScreen::GetWidth();
        clip.X = ToInt(clip_.rect.left - static_cast<float>(beside) * 0.5f);
    }
    return clip;
}

// Gives the clip and not renderRect_, as a position and a size in floats.
type::RectF Graphics::GetRenderRect() const {
    return {clip_.rect.left, clip_.rect.top, clip_.rect.Width(), clip_.rect.Height()};
}

// ---- The clip switch

bool Graphics::SetClipEnable(bool enable) {
    // Refused without a stencil, and then nothing changes; switching off works at all times.
    if (enable && !IsStencil()) return false;
    clipEnable_ = enable;
    SetClipStale();
    ResetRenderCache();
    return true;
}

void Graphics::PushClipEnable() {
    clipEnableStack_.push_back(clipEnable_);
}

// The old switch is pushed even if the new one is refused, so a PopClipEnable is due whatever this
// returns.
bool Graphics::PushClipEnable(bool enable) {
    PushClipEnable();
    return SetClipEnable(enable);
}

void Graphics::PopClipEnable() {
    bool enable = false;
    if (TakeTop(clipEnableStack_, enable)) SetClipEnable(enable);
}

// ---- The clip rectangle in the stencil

void Graphics::UpdateGLClip() {
    // Figures have the stencil to themselves, and a region that is already noted is not written
    // again.
    if (IsFigureClip() || (isClipRegionGL_ && clipRegionGL_ == clip_.region)) return;
    // Noted before the switch is looked at, so a region met while the clip is off counts as done
    // too. This is why SetClipEnable marks the clip as stale when it changes the switch.
    clipRegionGL_ = clip_.region;
    isClipRegionGL_ = true;
    if (!clipEnable_ || (!isGUI_ && !offscreen_)) return;

    // What has been collected belongs to the old clip and must reach the target before the stencil
    // changes. Then the stencil is emptied and the new region marked, in this order.
    FlushBeforeClip();
    GLClear(true, false, true, -1);
    MarkClipRegion();
}

// On the screen only the meshes are flushed. Queued texts can wait, because each carries its own
// clip region.
void Graphics::FlushBeforeClip() {
    if (offscreen_)
        offscreen_->Flush();
    else
        FlushGLRender(true);
}

void Graphics::MarkClipRegion() {
    if (!isGUI_) {
        // SetFigureClipBegin comes here with the flag already set, so the earlier value is put
        // back and not simply false. The restore runs after the flush below, so the rectangle is
        // drawn while the flag is still on.
        const Finally restore([this, before = setFigureClip_] { setFigureClip_ = before; });
        setFigureClip_ = true;
        FillClipRect();
        FlushBeforeClip();
        return;
    }
    // On the screen the region is one quad, drawn at once and past the collecting meshes. Its
    // corners are already in pixels, so only y is flipped.
    MaterialManager::GetMaterial(*this, nullptr, {.clipRegion = true})->SetPass();
    const RectangleF region = clip_.region;
    const float top = FlipY(region.top), bottom = FlipY(region.bottom);
    const host::Vertex quad[] = {
        {region.left, bottom}, {region.left, top}, {region.right, top}, {region.right, bottom}};
    Drawing::Current().Draw(Drawing::List::Quads, quad);
    if (Log::IsLoggingDrawCall) Log::AddLogDrawCall(u"* UpdateGLClip", 1);
}

// A color of -1 stands for BLACK, so opaque white, which is the same number in ARGB, cannot be
// asked for here.
void Graphics::GLClear(bool clearDepth, bool clearColor, bool clearStencil, int32_t color) {
    const host::Color c = ArgbToColor(color == -1 ? BLACK : color);
    if (!isGUI_) {
        // The device clears a target many times faster than it draws over it.
        if (std::exchange(clearColor, false)) Drawing::Current().ClearColor(c);
        // The exchange takes the flag back once the device has cleared, so that the quad below is
        // left with the stencil alone. On the screen all three are cleared by the quad's material.
        if (std::exchange(clearDepth, false)) Drawing::Current().ClearDepth();
        if (!clearStencil) return;
    }
    const graphics::MaterialUse use{
        .clearDepth = clearDepth, .clearColor = clearColor, .clearStencil = clearStencil};
    const Ref<graphics::Material> material = MaterialManager::GetMaterial(*this, nullptr, use);
    material->SetPass();

    // The depth behind everything. Screens and targets count depths in opposite directions.
    constexpr float kBehindScreen = -100, kBehindTarget = 1499901;
    const float z = isGUI_ ? kBehindScreen : kBehindTarget;
    const float w = static_cast<float>(width_), h = static_cast<float>(height_);
    const host::Vertex quad[] = {
        {0, 0, z, 0, 0, c}, {w, 0, z, 0, 0, c}, {w, h, z, 0, 0, c}, {0, h, z, 0, 0, c}};
    if (isGUI_) {
        Drawing::Current().Draw(Drawing::List::Quads, quad);
        if (Log::IsLoggingDrawCall) Log::AddLogDrawCall(u"* GLClear", 1);
    } else {
        static host::Mesh mesh;  // keeps its buffers on the device
        mesh.vertices.assign(std::begin(quad), std::end(quad));
        // The four corners as two triangles that share the diagonal from 0 to 2.
        mesh.indices = {0, 1, 2, 0, 2, 3};
        mesh.Changed();
        Drawing::Current().Draw(mesh, {});
        material->LogDrawCall();
    }
}

// ---- Clipping to figures

void Graphics::SetFigureClipBegin(bool clear) {
    // With clear the stencil starts out empty; without it the clip rectangle is marked before the
    // figures. The flush comes before the flag is set, or drawings collected earlier would be
    // drawn as figures.
    if (!CheckClip()) return;
    FlushBeforeClip();
    setFigureClip_ = true;
    isFigureClipMask_ = false;
    GLClear(true, false, true, -1);
    if (!clear) MarkClipRegion();
    ResetRenderCache();
}

void Graphics::SetFigureClipMode(bool clip) {
    isFigureClipMask_ = !clip;
    ResetRenderCache();
}

void Graphics::SetFigureClipEnd() {
    if (!CheckClip()) return;
    // The figures may still be waiting to be drawn, so they are flushed before the flag goes off.
    FlushBeforeClip();
    setFigureClip_ = isFigureClipMask_ = false;
    useFigureClip_ = true;
    ResetRenderCache();
}

// The stencil still holds the figures, so the clip is marked stale for UpdateGLClip to write the
// rectangle anew.
void Graphics::ClearFigureClip() {
    if (!CheckClip()) return;
    useFigureClip_ = false;
    SetClipStale();
    ResetRenderCache();
}

// ---- The device's group

Graphics::GuiGroup Graphics::guiGroup_;

// Forgets the group without closing it on the device; EndGUIGroup closes it first.
void Graphics::InitGUIGroup() {
    guiGroup_ = {};
}

void Graphics::EndGUIGroup() {
    if (guiGroup_.open) Drawing::Current().EndGroup();
    guiGroup_ = {};
}

void Graphics::UpdateGUIGroup() {
    // Labels in a row that share a region also share a group.
    if (IsFigureClip() || (guiGroup_.open && guiGroup_.rect == clip_.region)) return;
    guiGroup_ = {clip_.region, true};
    Drawing::Current().BeginGroup(RectangleF(clip_.region).ToRect());
}

// ---- Brackets that collect

void Graphics::BeginGLRender(bool clipEnable) {
    if (!isGUI_) return;
    if (glRender_) {
        // A nested begin first draws what the outer bracket has collected, since the clip switch
        // may change now.
        FlushGLRender(false);
    } else {
        for (const auto& manager : meshManList_)
            if (manager) manager->BeginMesh();
        glTextList_.clear();
        glRender_ = true;
    }
    glRenderCount_++;
    PushClipEnable(clipEnable);
}

// Only the outermost end draws and stops collecting: after two begins, the first end leaves a
// count of 1 and the meshes go on. With force the count drops to 0 from any depth.
void Graphics::EndGLRender(bool force) {
    if (!glRender_) return;
    PopClipEnable();
    glRenderCount_--;
    if (glRenderCount_ < 1 || force) {
        FlushGLRender(false);
        glRenderCount_ = 0;
        glRender_ = false;
    }
    ResetRenderCache();
}

void Graphics::FlushGLRender(bool meshOnly) {
    if (!glRender_) return;
    const Profiler::Controller sample(Profiler::BeginSample(u"FlushGLRender"));
    // Meshes are drawn in the order of the list, and texts after them, so that they lie on top.
    // Then the depth is cleared, or what follows could vanish behind what was just drawn, and the
    // meshes begin again because the bracket is still open.
    for (const auto& manager : meshManList_) {
        if (!manager) continue;
        manager->EndMesh();
        manager->RenderMesh({});
    }
    if (!meshOnly) DrawQueuedTexts();
    GLClear(true, false, false, -1);
    for (const auto& manager : meshManList_)
        if (manager) manager->BeginMesh();
}

void Graphics::DrawQueuedTexts() {
    if (glTextList_.empty()) return;
    const Rectangle region = clip_.region;
    // Put back on every way out. Only the region is borrowed for the texts, as UpdateGUIGroup
    // reads it; the float rectangle stays untouched.
    const Finally restore([&] {
        glTextList_.clear();
        clip_.region = region;
    });
    for (const GLText& text : glTextList_) {
        clip_.region = text.clip;
        UpdateGUIGroup();
        Drawing::Current().DrawLabel(text.position, text.text.View(), text.style);
        if (text.log) Log::AddLogDrawCall(u"* DrawString", 1);
    }
}

}  // namespace tarnwick::velto::teskel::ui
