/*
 * Turns drawing calls into DrawCall records in calls_ instead of painting them. Lists and meshes
 * take their material from the top of materials_, which Use() overwrites and a camera covers with
 * a fresh one until it ends. Textures and labels bring their own look and leave that stack alone.
 * TakeLines() empties the record and has Describe() turn it into text, with the texture names
 * looked up in names_.
 */
#include "host/recording/RecordingDrawing.h"

#include <algorithm>
#include <iomanip>
#include <sstream>

#include "host/Utf16.h"
#include "host/drawing/Camera.h"

namespace tarnwick::host {
namespace {

using Kind = DrawCall::Kind;

// NameOf() picks from these tables by the enumerator's value, so their order must follow the
// enums. A new Kind needs its name at the same position.
constexpr const char* kKinds[] = {
    "Lines",       "Triangles",  "Quads",      "Mesh",       "Texture",
    "Label",       "BeginGroup", "EndGroup",   "ClearColor", "ClearDepth",
    "BeginCamera", "EndCamera",  "ReadTarget", "BeginFrame", "EndFrame",
};
// The blank belongs to the name, so the usual value, an empty text, leaves no gap in the line.
constexpr const char* kBlends[] = {" Replace", "", " Add", " Dim", " SubtractOver", " Subtract"};
constexpr const char* kKeeps[] = {"", " Visible", " Solid", " Translucent"};
constexpr const char* kStencils[] = {"", " Inside", " Mark", " Clear"};
constexpr const char* kStyles[] = {"", " Bold", " Italic"};

template <class Enum, size_t Count>
const char* NameOf(const char* const (&names)[Count], Enum value) {
    return names[static_cast<size_t>(value)];
}

std::ostream& operator<<(std::ostream& out, const Rect& rect) {
    return out << ' ' << rect.x << ',' << rect.y << ' ' << rect.width << 'x' << rect.height;
}

// As #AARRGGBB.
std::ostream& operator<<(std::ostream& out, const Color& color) {
    // Opaque red gives " #FFFF0000". The width holds for one number only, but hex would stay on
    // and spoil the coordinates that follow, hence the std::dec.
    return out << " #" << std::hex << std::uppercase << std::setfill('0') << std::setw(8) << ToArgb(color)
               << std::dec;
}

std::ostream& operator<<(std::ostream& out, const DrawState& state) {
    out << NameOf(kBlends, state.blend) << NameOf(kKeeps, state.keep) << NameOf(kStencils, state.stencil);
    if (!state.depthTest) out << " noDepthTest";
    if (state.depthWrite) out << " depthWrite";
    if (!state.colorWrite) out << " noColorWrite";
    if (!state.vertexColor) out << " noVertexColor";
    return out;
}

// Texture coordinates are shown only when the call has a texture: a white corner at 8,0 reads "
// (8,0 @1,0)" with one and " (8,0)" without.
void Describe(std::ostream& out, const Vertex& vertex, bool textured) {
    out << " (" << vertex.x << ',' << vertex.y;
    if (vertex.z != 0) out << ',' << vertex.z;
    if (textured) out << " @" << vertex.u << ',' << vertex.v;
    if (vertex.color != kWhite) out << vertex.color;
    out << ')';
}

}  // namespace

// Current() must be asked before Install(this) replaces it. The one material at the start lets
// Use() and Draw() work outside a camera.
RecordingDrawing::RecordingDrawing() : before_(Current()), materials_(1) {
    Install(this);
}

// Puts back the device found at the start, so nested recordings must end in the opposite order of
// their making.
RecordingDrawing::~RecordingDrawing() {
    Install(&before_);
}

std::vector<DrawCall> RecordingDrawing::Of(DrawCall::Kind kind) const {
    std::vector<DrawCall> found;
    std::copy_if(calls_.begin(), calls_.end(), std::back_inserter(found),
                 [kind](const DrawCall& call) { return call.kind == kind; });
    return found;
}

// ---- As text

std::vector<std::string> RecordingDrawing::TakeLines() {
    std::vector<std::string> lines;
    for (const DrawCall& call : Take())
        lines.push_back(Describe(call));
    return lines;
}

// The key is the bare address and does not keep the texture alive, so a name is good only as long
// as its texture lives.
void RecordingDrawing::Name(const std::shared_ptr<Texture>& texture, std::string name) {
    names_[texture.get()] = std::move(name);
}

std::string RecordingDrawing::Describe(const DrawCall& call) const {
    std::ostringstream out;
    out << NameOf(kKinds, call.kind);
    if (const Texture* texture = call.material.texture.get()) {
        const auto name = names_.find(texture);
        out << ' ';
        if (name != names_.end())
            out << name->second;
        else
            out << texture->Width() << 'x' << texture->Height();
    }
    out << call.material.state;
    if (call.material.mix.a != 0) out << " mix" << call.material.mix;
    // A rectangle of zeros counts as not given and is left out, here and for the part.
    if (call.at != Rect{}) out << call.at;
    if (call.part != Rect{}) out << " part" << call.part;
    if (call.kind == Kind::Label) {
        out << " size " << call.style.size << NameOf(kStyles, call.style.style);
        if (call.style.align == TextStyle::Align::MiddleLeft) out << " MiddleLeft";
        if (call.style.color != kWhite) out << call.style.color;
        out << ": " << Utf8(call.text);
    }
    if (call.kind == Kind::ClearColor) out << call.color;
    if (!call.vertices.empty()) out << ':';
    // The qualifier is needed: inside the class, the member Describe() hides the function for
    // vertices.
    for (const Vertex& vertex : call.vertices)
        host::Describe(out, vertex, call.material.texture != nullptr);
    return out.str();
}

// ---- What is kept

void RecordingDrawing::Draw(List kind, std::span<const Vertex> vertices) {
    // Indexed by the value of List, so the order must match that enum. The vertices are copied, as
    // the span only borrows them.
    constexpr Kind kLists[] = {Kind::Lines, Kind::Triangles, Kind::Quads};
    calls_.push_back({.kind = kLists[static_cast<size_t>(kind)],
                      .material = materials_.back(),
                      .vertices = {vertices.begin(), vertices.end()}});
}

// Writes the indices out: four vertices with the indices 0 1 2 2 1 3 are kept as six. The matrix
// is stored beside them, neither applied to the vertices nor shown by Describe().
void RecordingDrawing::Draw(const Mesh& mesh, const Matrix& matrix) {
    DrawCall call{.kind = Kind::Mesh, .material = materials_.back(), .matrix = matrix};
    for (const uint32_t index : mesh.indices)
        call.vertices.push_back(mesh.vertices.at(index));
    calls_.push_back(std::move(call));
}

void RecordingDrawing::ClearColor(const Color& color) {
    calls_.push_back({.kind = Kind::ClearColor, .color = color});
}

void RecordingDrawing::ClearDepth() {
    calls_.push_back({.kind = Kind::ClearDepth});
}

void RecordingDrawing::BeginGroup(const Rect& area) {
    calls_.push_back({.kind = Kind::BeginGroup, .at = area});
}

void RecordingDrawing::EndGroup() {
    calls_.push_back({.kind = Kind::EndGroup});
}

void RecordingDrawing::DrawTexture(const Rect& at, const std::shared_ptr<Texture>& texture, const Rect& part,
                                   bool blend) {
    // Only the blending differs from a default state; what Use() has set plays no part here.
    const DrawState state{.blend = blend ? DrawState::Blend::Over : DrawState::Blend::Replace};
    calls_.push_back({.kind = Kind::Texture, .material = {state, texture}, .at = at, .part = part});
}

void RecordingDrawing::DrawLabel(const Rect& at, std::u16string_view text, const TextStyle& style) {
    calls_.push_back({.kind = Kind::Label, .at = at, .text = std::u16string(text), .style = style});
}

void RecordingDrawing::BeginCamera(const Camera& camera) {
    // The target takes the place of the texture, so Describe() shows its name or size, and nothing
    // for a camera without a target.
    calls_.push_back({.kind = Kind::BeginCamera, .material = {{}, camera.target}});
    materials_.emplace_back();
}

void RecordingDrawing::EndCamera(const Camera& camera) {
    calls_.push_back({.kind = Kind::EndCamera, .material = {{}, camera.target}});
    // Brings back the material from before BeginCamera(). The calls must come in pairs, or the
    // bottom material, which back() relies on, would go too.
    materials_.pop_back();
}

void RecordingDrawing::ReadTarget(const RenderTarget&, int32_t x, int32_t y, int32_t width, int32_t height,
                                  Texture&) {
    const Rect block{static_cast<float>(x), static_cast<float>(y), static_cast<float>(width),
                     static_cast<float>(height)};
    calls_.push_back({.kind = Kind::ReadTarget, .at = block});
}

void RecordingDrawing::BeginFrame() {
    calls_.push_back({.kind = Kind::BeginFrame});
}

void RecordingDrawing::EndFrame() {
    calls_.push_back({.kind = Kind::EndFrame});
    // The next frame begins with a default material. Calls already kept have their own copies and
    // do not change.
    materials_.back() = {};
}

}  // namespace tarnwick::host
