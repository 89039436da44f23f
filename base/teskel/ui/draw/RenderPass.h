// One step in which a render mode draws a primitive. Replacing and blending by one ratio take one; other
// ratios first make the target darker and then add or subtract. Images with solid and translucent parts take
// each step twice. What a primitive does with its passes:
//
//     for (Graphics::RenderPass& pass : g.GetRenderPass(image.Get())) {
//         const Graphics::RenderPass::Scope scope(pass);
//         const host::Color color = pass.ImageColors()[0];
//         g.GetMeshManager().GetMeshBuilder(pass.GetMaterial(image, color.a)).AddQuad(…, color);
//     }
#pragma once

#include "base/teskel/graphics/Material.h"
#include "base/teskel/ui/draw/Graphics.h"

namespace tarnwick::velto::teskel::ui {

class Graphics::RenderPass {
public:
    // The pass's own render mode is in force as long as this lives.
    class Scope {
    public:
        explicit Scope(RenderPass& pass) : pass_(pass) { pass_.Begin(); }
        ~Scope() { pass_.End(); }
        Scope(const Scope&) = delete;
        Scope& operator=(const Scope&) = delete;

    private:
        RenderPass& pass_;
    };

    // The colours that GetRenderPass was given, as the vertices need them.
    std::span<const host::Color> ShapeColors();
    std::span<const host::Color> ImageColors();

    // With the colours of the vertices where they differ.
    const Ref<graphics::Material>& GetMaterial(const Ref<Image>& image, float alpha,
                                               std::span<const host::Color> colors = {}) const;

private:
    friend class Graphics;
    static constexpr int32_t kKeepMode = -1;

    void Begin();
    void End();
    template <class Change>
    std::span<const host::Color> Convert(Change change);

    Graphics* g_ = nullptr;
    RenderMode mode_{kKeepMode, 255, 255};
    int32_t colorRatio_ = 255, alphaRatio_ = 255;
    int32_t order_ = -1;  // 1 the solid, 2 the translucent part
    bool pushBlendColor_ = false;
    std::span<const host::Color> colors_;
};

}  // namespace tarnwick::velto::teskel::ui
