#pragma once

#include <map>
#include <string>
#include <utility>
#include <vector>

#include "host/drawing/Drawing.h"

namespace tarnwick::host {

// One call to the drawing device, with all that it was given.
struct DrawCall {
    // clang-format off
    enum class Kind {
        Lines, Triangles, Quads,  // vertices, material
        Mesh,                     // the same, three vertices a triangle; matrix
        Texture,                  // at, part; the material says which and whether it was blended
        Label,                    // at, text, style
        BeginGroup, EndGroup,     // at
        ClearColor, ClearDepth,   // color
        BeginCamera, EndCamera,   // the material's texture is the target
        ReadTarget,               // at
        BeginFrame, EndFrame,
    };
    // clang-format on

    Kind kind;
    Material material = {};
    std::vector<Vertex> vertices = {};
    Matrix matrix = {};
    Rect at = {}, part = {};
    std::u16string text = {};
    TextStyle style = {};
    Color color = kWhite;
};

// A drawing device that keeps the calls instead of painting, so that tests can compare what the code above
// draws with tables of calls or of lines. It is the installed device as long as it lives.
//
//     RecordingDrawing drawing;
//     drawing.Name(texture, "map");
//     graphics.DrawImage(image, 0, 0);
//     EXPECT_THAT(drawing.TakeLines(), ElementsAre("Texture map 0,0 8x8 part 0,0 1x1"));
class RecordingDrawing final : public Drawing {
public:
    RecordingDrawing();
    ~RecordingDrawing() override;

    const std::vector<DrawCall>& Calls() const { return calls_; }
    std::vector<DrawCall> Of(DrawCall::Kind kind) const;

    // Gives the calls away; the next ones are kept from the start.
    std::vector<DrawCall> Take() { return std::exchange(calls_, {}); }

    // The same as text, a line for each call. What is as usual is left out: z at 0, white, blending Over.
    std::vector<std::string> TakeLines();
    std::string Describe(const DrawCall& call) const;

    // A texture without a name goes by its size, such as "8x4".
    void Name(const std::shared_ptr<Texture>& texture, std::string name);

    int32_t largestTarget = 8192;  // what the device says it can draw

    void Use(const Material& material) override { materials_.back() = material; }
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
    int32_t LargestTarget() const override { return largestTarget; }
    void ReadTarget(const RenderTarget& target, int32_t x, int32_t y, int32_t width, int32_t height,
                    Texture& into) override;
    void BeginFrame() override;
    void EndFrame() override;

    // There are no pixels: what is read stays as it was, what is uploaded goes nowhere.
    void ReadScreen(Texture&) override {}
    void Upload(Texture&, std::span<const int32_t>) override {}

private:
    Drawing& before_;
    std::vector<Material> materials_;  // one more for each camera that renders
    std::vector<DrawCall> calls_;
    std::map<const Texture*, std::string> names_;
};

}  // namespace tarnwick::host
