/*
 * Splits the drawing of a primitive into passes and gives each its render mode, vertex colours and
 * material. GetRenderPass derives the passes from the modes in force at the call. Colours are to
 * be asked for between Begin and End, because Begin may change the blend mode that decides how
 * they are converted. Passes and converted colours live in static storage, so later calls
 * overwrite them.
 */
#include "base/teskel/ui/draw/RenderPass.h"

#include "base/teskel/ui/image/Image.h"

namespace tarnwick::velto::teskel::ui {
namespace {

constexpr int32_t kSolidAndTranslucent = 3;  // the alpha type of images that are drawn in two parts

// The light's alpha is its strength: a red of 1 under a light with r = 0.5 and a = 0.5 becomes
// 0.25.
host::Color Light(host::Color color, const host::Color& light) {
    color.r *= light.r * light.a;
    color.g *= light.g * light.a;
    color.b *= light.b * light.a;
    return color;
}

}  // namespace

// ---- Which passes there are

std::span<Graphics::RenderPass> Graphics::GetRenderPass(const Image* image, const host::Color& color) {
    static host::Color one;
    // A pass keeps only a view of its colours, so the single colour is copied to a place that
    // outlives this call.
    one = color;
    return GetRenderPass(image, {&one, 1});
}

std::span<Graphics::RenderPass> Graphics::GetRenderPass(const Image* image,
                                                        std::span<const host::Color> colors) {
    static std::array<RenderPass, 4> passes;
    size_t count = 0;
    const auto add = [&](const RenderMode& mode, int32_t colorRatio, int32_t alphaRatio) {
        RenderPass& pass = passes[count++] = RenderPass();
        pass.g_ = this;
        pass.mode_ = mode;
        pass.colorRatio_ = colorRatio;
        pass.alphaRatio_ = alphaRatio;
        pass.colors_ = colors;
    };
    constexpr RenderMode kKeep{RenderPass::kKeepMode, 255, 255};
    if (renderForceMaterial_) {
        add(kKeep, 255, 255);
        return {passes.data(), count};
    }

    const auto [op, source, target] = renderMode_;
    if (renderIsReplace_ || setFigureClip_ || (op != OP_ADD && op != OP_SUB)) {
        // Here the source ratio dims the colour itself: 128 about halves red, green and blue and
        // leaves alpha alone.
        add(kKeep, source, 255);
    } else if (source + target == 255) {
        // Source 0 with target 255 would leave the target as it is, so the result is empty.
        if (source > 0) add({op, source, target}, 255, source);
    } else {
        // Source 200 and target 100 give a darkening pass with alpha scaled by 155/255, then one
        // that adds or subtracts with alpha scaled by 200/255.
        if (target < 255) add({op, 0, target}, 255, 255 - target);
        if (source >= 1) add({op, source, 255}, 255, source);
    }

    if (image && !IsRenderGUIMode() && image->GetAlphaType() == kSolidAndTranslucent) {
        // The solid part takes its steps before the translucent part starts. Two steps doubled
        // just fill the four places of the array.
        for (size_t i = 0; i < count; i++) {
            passes[i].order_ = 1;
            passes[count + i] = passes[i];
            passes[count + i].order_ = 2;
        }
        count *= 2;
    }
    return {passes.data(), count};
}

// ---- One pass

void Graphics::RenderPass::Begin() {
    if (mode_.op == kKeepMode) return;
    g_->PushRenderMode(mode_.op, mode_.src, mode_.dst);
    // The target gets darker whatever colour the primitive is moved to.
    pushBlendColor_ = mode_.src == 0 && mode_.dst < 255 && g_->GetBlendMode() == BLEND_COLOR;
    if (pushBlendColor_) g_->PushBlendMode(BLEND_NONE, 0);
}

void Graphics::RenderPass::End() {
    if (mode_.op == kKeepMode) return;
    g_->PopRenderMode();
    // The flag is needed because the blend mode that Begin tested is no longer the one in force
    // once it has pushed its own.
    if (pushBlendColor_) g_->PopBlendMode();
}

template <class Change>
std::span<const host::Color> Graphics::RenderPass::Convert(Change change) {
    // Backs the returned view until the same method converts again, for whichever pass.
    static std::vector<host::Color> results;
    results.assign(colors_.begin(), colors_.end());
    const float colorRatio = static_cast<float>(colorRatio_) / 255;
    const float alphaRatio = static_cast<float>(alphaRatio_) / 255;
    const bool lights = g_->GetBlendMode() == BLEND_LIGHT;
    for (host::Color& color : results) {
        change(color);
        color = {color.r * colorRatio, color.g * colorRatio, color.b * colorRatio, color.a * alphaRatio};
        if (lights) color = Light(color, g_->blendColor_);
    }
    return results;
}

std::span<const host::Color> Graphics::RenderPass::ShapeColors() {
    const host::Color& to = g_->blendColor_;
    // The blend colour's alpha says how far to move towards it: at 0.25, white under a black blend
    // colour becomes 0.75. In other blend modes 0 keeps the colour.
    const float part = g_->GetBlendMode() == BLEND_COLOR ? to.a : 0;
    return Convert([&](host::Color& color) {
        color.r = to.r * part + color.r * (1 - part);
        color.g = to.g * part + color.g * (1 - part);
        color.b = to.b * part + color.b * (1 - part);
    });
}

std::span<const host::Color> Graphics::RenderPass::ImageColors() {
    return Convert([](host::Color&) {});  // the material mixes the blend colour in
}

const Ref<graphics::Material>& Graphics::RenderPass::GetMaterial(const Ref<Image>& image, float alpha,
                                                                 std::span<const host::Color> colors) const {
    using graphics::MaterialManager;
    // A forced material is chosen by image only; alpha, colours and order play no part.
    if (g_->renderForceMaterial_) return MaterialManager::GetMaterial(*g_->renderForceMaterial_, image);
    return MaterialManager::GetMaterial(*g_, image, {.alpha = alpha, .colors = colors, .order = order_});
}

}  // namespace tarnwick::velto::teskel::ui
