// What triangles are drawn with: a way of drawing and an image. Materials are shared, one for each image and
// state of drawing, so that all geometry of the same material goes to the device together.
//
//     const Ref<Material>& material = MaterialManager::GetMaterial(g, image, {.alpha = color.a});
#pragma once

#include <array>
#include <unordered_map>
#include <variant>
#include <vector>

#include "base/Ref.h"
#include "base/teskel/graphics/ShaderBuilder.h"

namespace tarnwick::velto::teskel::ui {
class Image;
}

namespace tarnwick::velto::teskel::graphics {

class Material : public Object {
public:
    // `mix` moves the image's colours; a higher `queueOffset` is drawn later.
    Material(const Shader& shader, const Ref<ui::Image>& image, const host::Color& mix = {0, 0, 0, 0},
             int32_t queueOffset = 0);
    ~Material() override;

    // The next draws are made with it. False when its image has lost its texture meanwhile: there is nothing
    // to draw.
    bool SetPass();

    const Shader& GetShader() const { return shader_; }
    const Ref<ui::Image>& GetImage() const { return image_; }  // null for shapes
    int32_t RenderQueueOffset() const { return renderQueueOffset_; }
    int32_t RenderQueue() const { return shader_.renderQueue + renderQueueOffset_; }
    bool UntiColor() const { return !shader_.state.vertexColor; }

    void LogDrawCall() const;  // for developers, when they ask for it

    // Whether it or its image is disposed. Mesh managers then drop it. If it is used again all the same,
    // SetPass makes it whole.
    bool IsBroken() const;
    void Dispose() { isDisposed_ = true; }

    int32_t NotAccessFrame = 0;  // sweeps since it was last asked for or drawn

private:
    friend class MaterialManager;

    const Shader& shader_;
    const Ref<ui::Image> image_;
    const host::Color mix_;
    const int32_t renderQueueOffset_;
    bool isDisposed_ = false;
};

class MaterialManager {
public:
    // The reference stays good until the next call.
    static const Ref<Material>& GetMaterial(const ui::Graphics& g, const Ref<ui::Image>& image,
                                            const MaterialUse& use);
    // For triangles whose corners differ in colour: the first alpha that lets something through decides.
    static const Ref<Material>& GetMaterial(const ui::Graphics& g, const Ref<ui::Image>& image,
                                            std::span<const host::Color> colors, bool clipRegion);
    // The same way of drawing for another image.
    static const Ref<Material>& GetMaterial(const Material& material, const Ref<ui::Image>& image);
    // A material with a shader of the caller's choice, for Graphics::SetMaterial. Shaders that mix take two
    // parameters: the colour "_BlendColor", and "_BlendAlpha", how far images move towards it. Any other
    // parameter is ignored.
    struct Parameter {
        String name;
        std::variant<float, host::Color> value;
    };
    static const Ref<Material>& GetMaterial(const Shader& shader, const Ref<ui::Image>& image,
                                            std::span<const Parameter> parameters);

    // Once a drawn frame: lets go of what was not used for a while, and of all that belongs to disposed
    // images.
    static void RemoveInvalidMaterials();
    static void Clear();

private:
    // What tells the materials of one image apart.
    struct Key {
        const Shader* shader = nullptr;
        int32_t queueOffset = 0;
        std::array<int32_t, 4> mix{};  // in thousandths: closer colours share a material
        bool operator==(const Key&) const = default;
    };
    struct Entry {
        Key key;
        Ref<Material> material;
    };
    struct Group {
        Ref<ui::Image> image;
        std::vector<Entry> materials;  // in the order of their first use
    };

    static const Ref<Material>& Find(const Ref<ui::Image>& image, const Shader& shader, int32_t queueOffset,
                                     const host::Color& mix);

    static std::unordered_map<const ui::Image*, Group> materials_;
};

}  // namespace tarnwick::velto::teskel::graphics
