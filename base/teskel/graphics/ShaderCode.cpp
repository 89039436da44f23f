// Shaders as text, for developers to read. The text is never compiled.
#include <algorithm>

#include "base/teskel/graphics/ShaderBuilder.h"
#include "base/teskel/io/Storage.h"
#include "host/drawing/ProgramSource.h"

namespace tarnwick::velto::teskel::graphics {
namespace {

using host::DrawState;
using io::Storage;
using SB = ShaderBuilder;
using Node = SB::Node;

// By their numbers. C and A are the colour and the alpha that are drawn, D and DA those that are there.
constexpr const char* kBlends[] = {"C, A",
                                   "C * A + D * (1 - A), A + DA * (1 - A)",
                                   "D + C * A, DA + A * A",
                                   "D * (1 - A), A + DA * (1 - A)",
                                   "D - C * A, DA * (1 - A) - A",
                                   "D - C * A, DA - A * A"};
// Picked by the number of state.stencil, as kBlends is by state.blend, so the texts have to stand
// in the order of that enumeration: number 2 reads "write 1".
constexpr const char* kStencils[] = {"ignore", "draw where it is not 0", "write 1", "write 0"};

// Both tables are indexed without a range check, so a new blend or stencil state needs its text
// there before it can be shown.
std::string State(const Shader& shader) {
    const DrawState& state = shader.state;
    const auto line = [](const char* what, const std::string& how) {
        return std::string(what) + ": " + how + "\n";
    };
    const auto isOn = [](bool on) { return std::string(on ? "on" : "off"); };
    return line("queue", std::to_string(shader.renderQueue)) +
           line("blend", kBlends[static_cast<size_t>(state.blend)]) +
           line("stencil", kStencils[static_cast<size_t>(state.stencil)]) +
           line("depth test", isOn(state.depthTest)) + line("depth write", isOn(state.depthWrite)) +
           line("color write", isOn(state.colorWrite)) + line("vertex color", isOn(state.vertexColor));
}

// Each line as deep as the braces that are open before it.
std::string Indent(const std::string& code) {
    // What stood in front of a line is trimmed away and replaced by one tab for each open brace.
    // "} else {" at depth 1 gets no tab, because its leading brace is taken off beforehand, and it
    // leaves the depth at 1 again.
    std::string text;
    size_t depth = 0;
    for (const String& line : String::FromUtf8(code).Replace(u"\t", u"    ").Split(u'\n')) {
        const std::string trimmed = line.Trim().ToUtf8();
        if (trimmed.empty()) continue;
        const size_t closed = trimmed.front() == '}' ? 1 : 0;
        if (!text.empty()) text += '\n';
        // The depth is unsigned: without std::min a surplus "}" at depth 0 would wrap round to an
        // enormous number of tabs.
        text.append(depth - std::min(closed, depth), '\t').append(trimmed);
        for (const char letter : trimmed) {
            if (letter == '{') depth++;
            if (letter == '}' && depth > 0) depth--;
        }
    }
    return text;
}

}  // namespace

// Takes the shader from ToShader, not from GetShader, so asking for the text doesn't go through
// the registration that GetShader does.
String ShaderBuilder::GetCode(int32_t mask) {
    const Shader shader = ToShader(mask);
    const host::ProgramSource source(shader.state.keep, shader.mixes);
    return String::FromUtf8("Shader \"" + shader.name.ToUtf8() + "\" {\n" + State(shader) + "Vertex {\n" +
                            source.vertex + "}\nFragment {\n" + source.fragment + "}\n}\n");
}

// ---- The files

void ShaderBuilder::OutputShaders() {
    const Node clears{{NAMEBIT_CLEAR_COLOR, NAMEBIT_CLEAR_DEPTH, NAMEBIT_CLEAR_STENCIL}};
    const Node parts{{0, NAMEBIT_OPATRANS1, NAMEBIT_OPATRANS2}};
    const Node alphas{{0, NAMEBIT_TRANSPARENT, NAMEBIT_ALPHATEST}, {parts}};
    const std::vector<int32_t> indices{NAMEBIT_INDEX0, NAMEBIT_INDEX1, NAMEBIT_INDEX2};
    const Node clip{{NAMEBIT_SETCLIP}, {{{0, NAMEBIT_MASKMODE}}}};
    // A mask either sets the clip or draws, so the clip node stands beside the USECLIP node and
    // carries no colours or operations.
    const auto shapesAndImages = [&](const Node& operation, const Node& replacing) {
        const Node colors{{0, NAMEBIT_BLEND, NAMEBIT_UNTICOLOR}, {operation, replacing}};
        return Node{{0, NAMEBIT_TEXTURE}, {clip, {{0, NAMEBIT_USECLIP}, {colors}}}};
    };
    const std::vector<int32_t> operations{NAMEBIT_ADD, NAMEBIT_SUB}, opaque{NAMEBIT_OPAQUE, 0};

    // Three levels offer the same three flags. Since a flag that is set twice changes nothing, the
    // 27 paths come down to the 7 combinations of one, two or three flags, some of them reached
    // repeatedly.
    OutputShaders({clears.Flags, {{clears.Flags, {clears}}}}, 0);
    OutputShaders(shapesAndImages({operations, {{indices}}}, {opaque}), NAMEBIT_GUI);
    OutputShaders(shapesAndImages({operations, {{indices, {alphas}}}}, {opaque, {{alphas.Flags, {alphas}}}}),
                  0);
}

// Walks down the tree and collects one flag of each level in `bits`. GUI 1, TEXTURE 16, USECLIP 4,
// no colour option and OPAQUE 256 arrive at the leaf as 277.
void ShaderBuilder::OutputShaders(const Node& node, int32_t bits) {
    for (const int32_t flag : node.Flags) {
        for (const Node& next : node.Nodes)
            OutputShaders(next, bits | flag);
        // Masks are complete at the leaves alone; a node with others below it writes nothing
        // itself.
        if (!node.Nodes.empty()) continue;
        const std::string text = Indent(GetCode(bits | flag).ToUtf8());
        Storage::Write(Storage::MEDIA_DATAFOLDER, u"shader/" + GetName(bits | flag) + u".shader",
                       Bytes::Of({reinterpret_cast<const uint8_t*>(text.data()), text.size()}));
    }
}

}  // namespace tarnwick::velto::teskel::graphics
