#pragma once

#include <memory>
#include <vector>

#include "host/drawing/Camera.h"
#include "host/drawing/Drawing.h"

namespace tarnwick::host {

// The device of a run that nobody watches. It passes on to a real one only the frames of which a picture is
// wanted. A target may show what was rendered many frames ago, so renders are kept until a later one clears
// the target, and are made up for when somebody looks. Only the screen's colour of a spared frame is lost:
// a picture needs a frame that covers every pixel.
class SparingDrawing final : public Drawing {
public:
    explicit SparingDrawing(Drawing& real);
    ~SparingDrawing() override;

    void WantNextFrame() { wanted_ = true; }
    void ForgetRenders();  // nobody will want a picture any more

    bool Discards() const override { return !live_ && open_.empty(); }
    void Use(const Material& material) override;
    void Draw(List kind, std::span<const Vertex> vertices) override;
    void Draw(const Mesh& mesh, const Matrix& matrix) override;
    void ClearColor(const Color& color) override;
    void ClearDepth() override;
    void BeginGroup(const Rect& area) override;
    void EndGroup() override;
    void DrawTexture(const Rect& at, const std::shared_ptr<Texture>& texture, const Rect& part,
                     bool blend) override;
    void DrawLabel(const Rect& at, std::u16string_view text, const TextStyle& style) override;
    void BeginCamera(const Camera& camera) override;
    void EndCamera(const Camera& camera) override;
    int32_t LargestTarget() const override { return real_.LargestTarget(); }
    void ReadTarget(const RenderTarget& target, int32_t x, int32_t y, int32_t width, int32_t height,
                    Texture& into) override;
    void BeginFrame() override;
    void EndFrame() override;
    void ReadScreen(Texture& into) override { real_.ReadScreen(into); }
    void Upload(Texture& texture, std::span<const int32_t> argb) override;
    void BeforeDestroy(const Texture& texture) override { CatchUpIfRead(texture); }

private:
    struct KeptRender;

    template <class Call>
    void Pass(Call call);
    void Keep(std::unique_ptr<KeptRender> render);
    void CatchUp();
    void CatchUpIfRead(const Texture& texture);

    Drawing& real_;
    std::vector<std::unique_ptr<KeptRender>> open_;  // one inside the other
    std::vector<std::unique_ptr<KeptRender>> kept_;  // in their order
    bool wanted_ = false;
    bool live_ = false;  // in a frame that is wanted
};

}  // namespace tarnwick::host
