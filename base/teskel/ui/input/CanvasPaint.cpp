// The brackets around every paint, of the screen and of all other contexts.
#include "base/teskel/graphics/MeshManager.h"
#include "base/teskel/ui/draw/Graphics.h"
#include "base/teskel/ui/input/Canvas.h"

namespace tarnwick::velto::teskel::ui {
namespace {

// The layer with this number, or with -1 all there are.
template <class Call>
void ForEachLayer(const Graphics& g, int32_t meshId, Call call) {
    // The list may have empty places, which are passed over. A number beyond its end matches
    // nothing and does no harm.
    const auto layers = g.GetMeshManagers();
    for (size_t id = 0; id < layers.size(); id++)
        if (layers[id] && (meshId == -1 || id == static_cast<size_t>(meshId))) call(*layers[id]);
}

}  // namespace

Graphics* Canvas::BeginPaint() {
    return BeginPaint(graphics_, -1);
}

void Canvas::EndPaint() {
    if (graphics_) EndPaint(*graphics_, -1);
}

// No context means the screen. The result is null if the screen is already open, so a caller must
// check it before drawing.
Graphics* Canvas::BeginPaint(Graphics* g, int32_t meshId) {
    if (!g && !(g = OpenScreen())) return nullptr;
    if (!g->IsRenderGUIMode())
        ForEachLayer(*g, meshId, [](graphics::MeshManager& layer) { layer.BeginMesh(); });
    Prepare(*g, meshId);
    return g;
}

// Leaves out BeginMesh, unlike BeginPaint, and is closed by EndAlterStaticRender, which calls
// EndAlterRender in place of EndMesh.
Graphics* Canvas::BeginAlterStaticRender(Graphics* g, int32_t meshId) {
    if (!g && !(g = OpenScreen())) return nullptr;
    Prepare(*g, meshId);
    return g;
}

Graphics* Canvas::OpenScreen() {
    if (graphics_) return nullptr;
    // The buffer is made once and used again for each paint. It owns the object; graphics_ only
    // points to it while the screen is open.
    if (!graphicsBuffer_) graphicsBuffer_ = std::make_unique<Graphics>();
    graphics_ = graphicsBuffer_.get();
    graphics_->Init();  // the screen may have another size now
    return graphics_;
}

void Canvas::Prepare(Graphics& g, int32_t meshId) {
    g.ResetRender();
    if (meshId != -1 && !g.IsRenderGUIMode()) g.SetCurrentMeshManager(meshId);
    Graphics::SetCurrent(&g);
}

void Canvas::EndPaint(Graphics& g, int32_t meshId) {
    if (!g.IsRenderGUIMode()) ForEachLayer(g, meshId, [](graphics::MeshManager& layer) { layer.EndMesh(); });
    Close(g);
}

void Canvas::EndAlterStaticRender(Graphics& g, int32_t meshId) {
    if (!g.IsRenderGUIMode())
        ForEachLayer(g, meshId, [](graphics::MeshManager& layer) { layer.EndAlterRender(); });
    Close(g);
}

void Canvas::Close(Graphics& g) {
    // Changes are cleared on all layers, even when just one was painted.
    if (!g.IsRenderGUIMode()) ForEachLayer(g, -1, [](graphics::MeshManager& layer) { layer.ClearChanges(); });
    g.EndGLRender(true);
    // Closing another context leaves the screen open. For the screen this allows OpenScreen to
    // succeed again.
    if (&g == graphics_) graphics_ = nullptr;
}

}  // namespace tarnwick::velto::teskel::ui
