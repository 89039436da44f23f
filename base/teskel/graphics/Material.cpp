/*
 * Keeps one material for each combination of image, shader, queue offset and mixed colour, so that
 * repeated draws share it. The GetMaterial overloads work out these parts from different sources
 * and meet in Find, which looks the material up or makes it. Find also sets its NotAccessFrame
 * back to 0, while RemoveInvalidMaterials counts it up and drops what has gone unused too long.
 * SetPass then hands the material's state, texture and mix to the current drawing.
 */
#include "base/teskel/graphics/Material.h"

#include <algorithm>

#include "base/Number.h"
#include "base/teskel/ui/draw/Graphics.h"
#include "base/teskel/ui/image/Image.h"
#include "base/teskel/util/diagnostics/Log.h"

namespace tarnwick::velto::teskel::graphics {

using ui::Graphics;
using ui::Image;
using util::Log;

namespace {

constexpr host::Color kNoMix{0, 0, 0, 0};

std::array<int32_t, 4> InThousandths(const host::Color& color) {
    // Colours that differ by less than the rounding share a material: 0.25 and 0.2504 both become
    // 250.
    const auto round = [](float part) { return ToInt(part * 1000 + 0.5f); };
    return {round(color.r), round(color.g), round(color.b), round(color.a)};
}

}  // namespace

Material::Material(const Shader& shader, const Ref<Image>& image, const host::Color& mix, int32_t queueOffset)
    : shader_(shader), image_(image), mix_(mix), renderQueueOffset_(queueOffset) {}

Material::~Material() = default;

bool Material::SetPass() {
    // A material that was disposed of but is still held comes back into use here.
    isDisposed_ = false;
    // An image without its texture stops the pass before anything is set, and the caller learns it
    // from the false.
    if (image_ && !image_->GetImage()) return false;
    host::Drawing::Current().Use(
        {shader_.state, image_ ? image_->GetImage() : std::shared_ptr<host::Texture>(), mix_});
    return true;
}

bool Material::IsBroken() const {
    return isDisposed_ || (image_ && image_->IsDisposed());
}

void Material::LogDrawCall() const {
    if (!Log::IsLoggingDrawCall) return;
    const Log::Material material{RenderQueue(), shader_.name, image_ != nullptr,
                                 image_ ? image_->GetName() : String()};
    Log::AddLogDrawCall(&material, 1);
}

// ---- The materials of all images

std::unordered_map<const Image*, MaterialManager::Group> MaterialManager::materials_;

const Ref<Material>& MaterialManager::GetMaterial(const Graphics& g, const Ref<Image>& image,
                                                  const MaterialUse& use) {
    const int32_t mask = ShaderBuilder::GetNameId(g, image ? image->GetAlphaType() : -1, use);
    const Shader& shader = ShaderBuilder::GetShader(mask);
    // A shader that does not mix gets kNoMix, or every blend colour would make another material
    // that looks the same.
    return Find(image, shader, g.GetRenderQueue(),
                shader.mixes ? Graphics::ArgbToColor(g.GetBlendColor()) : kNoMix);
}

const Ref<Material>& MaterialManager::GetMaterial(const Graphics& g, const Ref<Image>& image,
                                                  std::span<const host::Color> colors, bool clipRegion) {
    float alpha = 1;
    for (const host::Color& color : colors) {
        // The first alpha from kNoAlpha up to below kSolidAlpha decides and ends the search. One
        // below kNoAlpha is taken for the time being, and a later colour may still replace it. If
        // all are solid, it stays 1.
        if (color.a < kSolidAlpha) alpha = color.a;
        if (color.a >= kNoAlpha && color.a < kSolidAlpha) break;
    }
    return GetMaterial(g, image, {.alpha = alpha, .colors = colors, .clipRegion = clipRegion});
}

const Ref<Material>& MaterialManager::GetMaterial(const Material& material, const Ref<Image>& image) {
    return Find(image, material.shader_, material.renderQueueOffset_, material.mix_);
}

const Ref<Material>& MaterialManager::GetMaterial(const Shader& shader, const Ref<Image>& image,
                                                  std::span<const Parameter> parameters) {
    host::Color mix = host::kWhite;
    for (const auto& [name, value] : parameters) {
        const auto* color = std::get_if<host::Color>(&value);
        const auto* number = std::get_if<float>(&value);
        // The colour leaves mix.a alone, so the two parameters may come in either order. Other
        // names, and values of the wrong type, are passed over.
        if (color && name == u"_BlendColor") mix = {color->r, color->g, color->b, mix.a};
        if (number && name == u"_BlendAlpha") mix.a = *number;
    }
    const Shader* known = ShaderManager::Find(shader.name);  // lives for good; `shader` may not
    return Find(image, known ? *known : ShaderManager::Regist(shader), 0, shader.mixes ? mix : kNoMix);
}

const Ref<Material>& MaterialManager::Find(const Ref<Image>& image, const Shader& shader, int32_t queueOffset,
                                           const host::Color& mix) {
    // The key holds the shader's address, so callers must pass a shader that stays where it is. A
    // copy of the same shader would count as another one.
    Key key{&shader, queueOffset, {}};
    if (mix != kNoMix) key.mix = InThousandths(mix);
    // Draws without an image share the group under the null pointer.
    Group& group = materials_[image.Get()];
    auto found = std::find_if(group.materials.begin(), group.materials.end(),
                              [&](const Entry& entry) { return entry.key == key; });
    if (found == group.materials.end()) {
        group.image = image;  // kept, so that no other image comes to lie at its address
        found = group.materials.insert(found, {key, New<Material>(shader, image, mix, queueOffset)});
    }
    found->material->NotAccessFrame = 0;
    // The reference leads into the group itself, where a sweep or Clear may erase the entry. To
    // keep the material longer, copy the Ref.
    return found->material;
}

void MaterialManager::RemoveInvalidMaterials() {
    // Plain draws of images come again more often than others.
    constexpr int32_t kUnusedSweeps = 51, kUnusedPlainSweeps = 500;

    for (auto entry = materials_.begin(); entry != materials_.end();) {
        auto& [image, group] = *entry;
        // The group without an image is never gone in this sense, so its materials leave by their
        // count alone.
        const bool isGone = group.image && group.image->IsDisposed();
        std::erase_if(group.materials, [isGone](const Entry& each) {
            Material& material = *each.material;
            const int32_t limit = material.UntiColor() ? kUnusedPlainSweeps : kUnusedSweeps;
            // Counts first and compares then: a material goes in the 51st sweep since its last
            // use, or in the 500th if UntiColor holds. A disposed image takes its materials along
            // at once.
            if (++material.NotAccessFrame < limit && !isGone) return false;
            // Other Refs may keep the object alive after its entry is erased, so it is disposed of
            // explicitly.
            material.Dispose();
            return true;
        });
        // An empty group goes too, which lets go of its image. erase returns the next entry, as
        // the old iterator is no longer valid.
        entry = group.materials.empty() ? materials_.erase(entry) : std::next(entry);
    }
}

void MaterialManager::Clear() {
    for (const auto& [image, group] : materials_)
        for (const Entry& entry : group.materials)
            entry.material->Dispose();
    materials_.clear();
}

}  // namespace tarnwick::velto::teskel::graphics
