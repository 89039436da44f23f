/*
 * Sets up a drawing context, keeps its state together with the values derived from it, and chooses
 * the mesh manager that collects triangles. Each constructor makes manager 0 and then calls Init,
 * which ends in ResetRender; that takes the target's size, empties the stacks and restores the
 * defaults. Later changes go through setters, which also work out derived values or empty the
 * render cache, and the pops do the same where it matters. BeginState and EndState bracket many
 * stacks at once by remembering their sizes. Image expansion and the current context are static,
 * so all contexts share them.
 */
#include "base/teskel/ui/draw/Graphics.h"

#include "base/teskel/graphics/MeshManager.h"
#include "base/teskel/graphics/Offscreen.h"
#include "base/teskel/ui/image/Image.h"
#include "base/teskel/ui/text/Font.h"
#include "host/drawing/Screen.h"

namespace tarnwick::velto::teskel::ui {

using graphics::MeshManager;
using graphics::Offscreen;

// ---- The context and its target

Graphics::Graphics() : isGUI_(true) {
    // Manager 0 has to exist before Init, since ResetRender asks it for the target and then
    // selects it.
    meshManList_.push_back(std::make_unique<MeshManager>(*this, nullptr, true));
    Init();
}

Graphics::Graphics(const Ref<Image>& image) : isGUI_(false), render_(image) {
    meshManList_.push_back(std::make_unique<MeshManager>(*this, nullptr, true));
    Init();
}

Graphics::Graphics(Offscreen& offscreen, bool dynamic)
    : isGUI_(false), render_(offscreen.GetImage()), offscreen_(dynamic ? &offscreen : nullptr) {
    // The manager gets the offscreen target in both cases, while offscreen_ stays null for a
    // static layer.
    meshManList_.push_back(std::make_unique<MeshManager>(*this, &offscreen, dynamic));
    Init();
}

Graphics::~Graphics() {
    // Otherwise GetCurrent would go on returning a destroyed context.
    if (current_ == this) current_ = nullptr;
}

void Graphics::Init() {
    // A font that is already there is kept and only reset, so Init can be called again on a used
    // context.
    if (!font_) font_ = std::make_unique<Font>();
    font_->useFontTexture_ = DefaultUseFontTexture;
    useFontTextureStack_.clear();
    gravityPoints_.clear();
    linearFilter_ = true;
    ResetRender();
}

// An offscreen target may have another picture by now.
void Graphics::TakeSize() {
    const Offscreen* target = GetMeshManager().GetOffscreen();
    const Ref<Image>& image = target ? target->GetImage() : render_;
    width_ = image ? image->GetWidth() : host::Screen::Width();
    height_ = image ? image->GetHeight() : host::Screen::Height();
}

void Graphics::ResetRender() {
    // The size comes first because SetCurrentMeshManager(0) below derives flipHeight_ from
    // height_.
    TakeSize();
    ResetFont();

    renderModeStack_.clear();
    blendModeStack_.clear();
    originStack_.clear();
    clipStack_.clear();
    clipEnableStack_.clear();
    renderQueueStack_.clear();
    imageClipStack_.clear();
    cullingStack_.clear();
    imageExpandStack_.clear();
    depthOffsetStack_.clear();
    stackState_.clear();

    localMatrixStack_.clear();
    localCoordinates_.clear();
    backupWorldMatrix_.clear();
    renderMatrixEnable_.clear();

    // This is the shared value: resetting any context changes it for all of them. Aside saves and
    // restores it for a paint inside another.
    SetImageExpand(DefaultImageExpand);
    ClearImageClip();
    ClearCulling();
    flipmode_ = FLIP_NONE;

    setFigureClip_ = useFigureClip_ = isFigureClipMask_ = false;
    clipEnable_ = isGUI_ && IsStencil();
    // What the stencil holds no longer counts as the present clip, so it has to be marked anew.
    SetClipStale();

    SetCurrentMeshManager(0);
    scale_ = 100;
    ClearRenderRect();
    SetRenderMode();
    SetBlendMode(BLEND_NONE, 0);
    SetColor(BLACK);
    renderQueue_ = 0;
    depthOffset_ = 0;
    cameraDepth_ = 0;
    guiGroup_ = {};
}

// Afterwards the context can't be reset or drawn into: GetMeshManager and SetCurrentMeshManager
// both throw on an empty list.
void Graphics::Dispose() {
    for (const auto& manager : meshManList_)
        if (manager) manager->Clear();
    meshManList_.clear();
}

int32_t Graphics::GetDepthBits() const {
    return render_ ? Offscreen::GetDepthBits() : DepthBits;
}

// ---- Colours

Graphics::ARGB Graphics::GetColorElements(int32_t argb) {
    // The shift of a negative word brings in sign bits, which the mask removes. TEAL, 0xFF008080,
    // gives 255, 0, 128, 128.
    return {argb >> 24 & 255, argb >> 16 & 255, argb >> 8 & 255, argb & 255};
}

int32_t Graphics::ColorToArgb(const host::Color& color) {
    // The small addition lifts a product that falls just short of a whole number, so 127.9999
    // isn't cut to 127. Values beyond 0 … 1 are clamped later by GetColorOfRGB.
    const auto channel = [](float value) { return ToInt(value * 255.0f + 0.001f); };
    return GetColorOfRGB(channel(color.r), channel(color.g), channel(color.b), channel(color.a));
}

int32_t Graphics::ColorToRgb(const host::Color& color) {
    return ColorToArgb({color.r, color.g, color.b, 1});
}

// ---- Render mode, blend mode, queue

void Graphics::SetRenderMode(int32_t op, int32_t src, int32_t dst) {
    // The ratios then add up to 255. The same step turns 255 and 1 into 255 and 0, which counts as
    // replacing.
    if (op == OP_ADD && src + dst == 256) dst--;  // 128 and 128 mean half and half
    renderMode_ = {op, src, dst};
    // True where the source has full weight and the target none; with OP_REPL, dst isn't looked
    // at.
    renderIsReplace_ = src >= 255 && (op == OP_REPL || (op == OP_ADD && dst == 0));
}

void Graphics::PushRenderMode() {
    renderModeStack_.push_back(renderMode_);
}

void Graphics::PushRenderMode(int32_t op, int32_t src, int32_t dst) {
    PushRenderMode();
    SetRenderMode(op, src, dst);
}

void Graphics::PopRenderMode() {
    RenderMode mode;
    // Goes through the setter so that renderIsReplace_ follows. With an empty stack the present
    // mode stays.
    if (TakeTop(renderModeStack_, mode)) SetRenderMode(mode.op, mode.src, mode.dst);
}

void Graphics::SetBlendMode(int32_t mode, int32_t argb) {
    // Checked before anything is stored, so a wrong mode leaves the old one in force.
    if (mode < BLEND_NONE || mode > BLEND_GRAYSCALE) throw ArgumentException();
    blendMode_ = {mode, argb};
    blendColor_ = ArgbToColor(argb);
}

void Graphics::SetBlendMode(int32_t mode, int32_t r, int32_t g, int32_t b, int32_t a) {
    SetBlendMode(mode, GetColorOfRGB(r, g, b, a));
}

void Graphics::PushBlendMode() {
    blendModeStack_.push_back(blendMode_);
}

void Graphics::PushBlendMode(int32_t mode, int32_t argb) {
    PushBlendMode();
    SetBlendMode(mode, argb);
}

void Graphics::PushBlendMode(int32_t mode, int32_t r, int32_t g, int32_t b, int32_t a) {
    PushBlendMode(mode, GetColorOfRGB(r, g, b, a));
}

void Graphics::PopBlendMode() {
    BlendMode mode;
    if (TakeTop(blendModeStack_, mode)) SetBlendMode(mode.mode, mode.argb);
}

void Graphics::SetRenderQueue(int32_t queue) {
    // The cache compares render and blend modes but not the queue, so without this the next part
    // of the same image would go into the meshes of the old queue.
    renderQueue_ = queue;
    ResetRenderCache();
}

void Graphics::PushRenderQueue() {
    renderQueueStack_.push_back(renderQueue_);
}

void Graphics::PushRenderQueue(int32_t queue) {
    PushRenderQueue();
    SetRenderQueue(queue);
}

void Graphics::PopRenderQueue() {
    if (TakeTop(renderQueueStack_, renderQueue_)) ResetRenderCache();
}

void Graphics::SetMaterial(const Ref<graphics::Material>& material) {
    renderForceMaterial_ = material;
    ResetRenderCache();
}

// ---- Depth

void Graphics::SetMeshDepth(float depth) {
    // Only the current manager is told. At the default scale of 100, a depth of 1.5 becomes 150.
    GetMeshManager().SetDepth(ToInt(depthScale_ * depth));
}

// GetDepth returns what was passed here, without the offset. With an offset of 2, a depth of 1
// reaches the manager as 300.
void Graphics::SetDepth(float depth) {
    SetMeshDepth(depthOffset_ + depth);
    setDepthValue_ = depth;
}

void Graphics::SetDepthOffset(float offset) {
    depthOffset_ = offset;
    SetMeshDepth(offset);
    setDepthValue_ = 0;
}

void Graphics::PushDepthOffset() {
    depthOffsetStack_.push_back(depthOffset_);
}

// Offsets add up: 3 pushed onto 2 gives 5, which the manager gets at once. The value of GetDepth
// isn't touched.
void Graphics::PushDepthOffset(float offset) {
    PushDepthOffset();
    depthOffset_ += offset;
    SetMeshDepth(depthOffset_);
}

void Graphics::PopDepthOffset() {
    TakeTop(depthOffsetStack_, depthOffset_);
}

// ---- All stacks at once

void Graphics::BeginState() {
    // The sizes are matched to the members of StackState by position, so a new stack needs the
    // same place in both, and a line in EndState. Values set without a push are not restored.
    stackState_.push_back({clipStack_.size(), fontStack_.size(), renderModeStack_.size(),
                           localMatrixStack_.size(), blendModeStack_.size(), clipEnableStack_.size(),
                           originStack_.size(), renderQueueStack_.size(), imageClipStack_.size(),
                           cullingStack_.size(), imageExpandStack_.size()});
}

void Graphics::EndState() {
    // An end without a begin does nothing.
    if (stackState_.empty()) return;
    const StackState state = stackState_.back();
    stackState_.pop_back();
    // Uses the ordinary pops, one entry at a time, so their side effects happen as well. Each pop
    // must shrink its stack or the loop never ends. A stack that is already shorter than at the
    // begin is left alone.
    const auto popTo = [this](const auto& stack, size_t size, void (Graphics::*pop)()) {
        while (stack.size() > size)
            (this->*pop)();
    };
    popTo(clipStack_, state.clip, &Graphics::PopClip);
    popTo(fontStack_, state.font, &Graphics::PopFont);
    popTo(renderModeStack_, state.renderMode, &Graphics::PopRenderMode);
    popTo(localMatrixStack_, state.matrix, &Graphics::PopMatrix);
    popTo(blendModeStack_, state.blendMode, &Graphics::PopBlendMode);
    popTo(clipEnableStack_, state.clipEnable, &Graphics::PopClipEnable);
    popTo(originStack_, state.origin, &Graphics::PopOrigin);
    popTo(renderQueueStack_, state.renderQueue, &Graphics::PopRenderQueue);
    popTo(imageClipStack_, state.imageClip, &Graphics::PopImageClip);
    popTo(cullingStack_, state.culling, &Graphics::PopCulling);
    popTo(imageExpandStack_, state.imageExpand, &Graphics::PopImageExpand);
}

// ---- Anchors

type::Point Graphics::GetAnchorPosition(int32_t x, int32_t y, int32_t w, int32_t h, int32_t anchor) {
    // Centre wins over right if both bits are set, and left is what remains without either. A box
    // 101 wide, centred at 200, begins at 150, since the half is cut to 50.
    const int32_t left = anchor & ANCHOR_CENTER ? w / 2 : anchor & ANCHOR_RIGHT ? w : 0;
    const int32_t top = anchor & ANCHOR_MIDDLE ? h / 2 : anchor & ANCHOR_BOTTOM ? h : 0;
    return {x - left, y - top};
}

type::PointF Graphics::GetAnchorPositionF(float x, float y, float w, float h, int32_t anchor) {
    // Half the size is made whole, so a centred box at a whole position stays on whole units. For
    // right and bottom the full size is used, with its fraction.
    const auto half = [](float size) { return static_cast<float>(ToInt(size * 0.5f)); };
    const float left = anchor & ANCHOR_CENTER ? half(w) : anchor & ANCHOR_RIGHT ? w : 0;
    const float top = anchor & ANCHOR_MIDDLE ? half(h) : anchor & ANCHOR_BOTTOM ? h : 0;
    return {x - left, y - top};
}

// ---- Layers

std::span<const std::unique_ptr<MeshManager>> Graphics::GetMeshManagers() const {
    return meshManList_;
}

MeshManager& Graphics::GetMeshManager() const {
    // Holds only after Dispose. Otherwise the slot is filled, because SetCurrentMeshManager
    // creates the manager before it moves meshId_.
    if (meshId_ >= meshManList_.size()) ThrowNullReference();
    return *meshManList_[meshId_];
}

void Graphics::SetCurrentMeshManager(int32_t id) {
    const size_t slot = static_cast<size_t>(id);
    // Slot 0 is the model for new managers, so an empty list can't be extended.
    if (id < 0 || meshManList_.empty()) ThrowIndexOutOfRange(id, static_cast<int64_t>(meshManList_.size()));
    // May leave gaps: id 3 with one manager makes slots 1 and 2 empty, so whoever walks the list
    // must check for null.
    if (slot >= meshManList_.size()) meshManList_.resize(slot + 1);
    if (!meshManList_[slot]) {
        meshManList_[slot] = meshManList_[0]->MakeAnother();
        meshManList_[slot]->BeginMesh();
    }
    // Must be set before the next line, which asks GetMeshManager for the new layer.
    meshId_ = slot;
    // FlipY subtracts from this: in a dynamic layer 600 high, y 10 becomes 590, in a static one
    // -10.
    flipHeight_ = GetMeshManager().IsDynamic() ? static_cast<float>(height_) : 0;
    // The cache points at meshes of the manager that was current before.
    ResetRenderCache();
}

void Graphics::BeginMeshRecord() {
    GetMeshManager().BeginRecord();
}

Ref<graphics::MeshRecord> Graphics::EndMeshRecord() {
    // Asks the manager that is current now, so the layer has to be the one that was selected at
    // BeginMeshRecord.
    return GetMeshManager().EndRecord();
}

}  // namespace tarnwick::velto::teskel::ui
