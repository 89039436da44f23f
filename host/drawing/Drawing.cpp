#include "host/drawing/Drawing.h"

#include "host/drawing/Screen.h"

namespace tarnwick::host {
namespace {

// Stands in while no device is installed, so that pictures can be made before there is a display.
class NoDrawing : public Drawing {
public:
    void Use(const Material&) override {}
    void Draw(List, std::span<const Vertex>) override {}
    void Draw(const Mesh&, const Matrix&) override {}
    void ClearColor(const Color&) override {}
    void ClearDepth() override {}
    void BeginGroup(const Rect&) override {}
    void EndGroup() override {}
    void DrawTexture(const Rect&, const std::shared_ptr<Texture>&, const Rect&, bool) override {}
    void DrawLabel(const Rect&, std::u16string_view, const TextStyle&) override {}
    void BeginCamera(const Camera&) override {}
    void EndCamera(const Camera&) override {}
    void ReadTarget(const RenderTarget&, int32_t, int32_t, int32_t, int32_t, Texture&) override {}
    void BeginFrame() override {}
    void EndFrame() override {}
    // Callers may rely on the texture's size after this call, even though no pixels are read.
    void ReadScreen(Texture& into) override { into.Resize(Screen::Width(), Screen::Height()); }
    void Upload(Texture&, std::span<const int32_t>) override {}
};

// Not owned: whoever installs a device must keep it alive until another, or null, replaces it.
Drawing* installedDrawing = nullptr;

}  // namespace

Drawing& Drawing::Current() {
    static NoDrawing none;
    return installedDrawing ? *installedDrawing : none;
}

void Drawing::Install(Drawing* device) {
    installedDrawing = device;
}

}  // namespace tarnwick::host
