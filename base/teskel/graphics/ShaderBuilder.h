// From the state of a drawing context to the way the device draws. What matters for pixels is condensed into
// a mask of options; each mask has a name, which the log shows, and a shader of that name.
#pragma once

#include <map>
#include <span>
#include <vector>

#include "base/String.h"
#include "host/drawing/Drawing.h"

namespace tarnwick::velto::teskel::ui {
class Graphics;
}

namespace tarnwick::velto::teskel::graphics {

// An alpha from the first value on counts as solid, and one below the second as invisible.
constexpr float kSolidAlpha = 0.99f, kNoAlpha = 0.01f;

struct Shader {
    String name;
    host::DrawState state;
    int32_t renderQueue = 0;
    bool mixes = false;  // the colours of images are moved towards one of the material
};

// What a draw asks for beside the state of its context.
struct MaterialUse {
    float alpha = 1;
    std::span<const host::Color> colors = {};  // of the vertices, where they differ
    int32_t order = -1;       // 1 the solid part and 2 the translucent part of an image that has both
    bool clipRegion = false;  // marks the clip in the stencil
    bool clearDepth = false, clearColor = false, clearStencil = false;
};

class ShaderBuilder {
public:
    static constexpr int32_t NAMEBIT_GUI = 1;       // drawn at once
    static constexpr int32_t NAMEBIT_SETCLIP = 2;   // into the stencil
    static constexpr int32_t NAMEBIT_USECLIP = 4;   // only where the stencil allows it
    static constexpr int32_t NAMEBIT_MASKMODE = 8;  // with SETCLIP: cuts out instead of in
    static constexpr int32_t NAMEBIT_TEXTURE = 16;
    static constexpr int32_t NAMEBIT_BLEND = 32;  // moved towards the blend colour
    static constexpr int32_t NAMEBIT_ADD = 64;
    static constexpr int32_t NAMEBIT_SUB = 128;
    static constexpr int32_t NAMEBIT_OPAQUE = 256;
    static constexpr int32_t NAMEBIT_TRANSPARENT = 512;
    static constexpr int32_t NAMEBIT_ALPHATEST = 1024;
    static constexpr int32_t NAMEBIT_OPATRANS1 = 2048;   // the solid part of an image
    static constexpr int32_t NAMEBIT_OPATRANS2 = 4096;   // the translucent part
    static constexpr int32_t NAMEBIT_INDEX0 = 8192;      // add or subtract by one ratio
    static constexpr int32_t NAMEBIT_INDEX1 = 16384;     // onto the target as it is
    static constexpr int32_t NAMEBIT_INDEX2 = 32768;     // before that: makes the target darker
    static constexpr int32_t NAMEBIT_UNTICOLOR = 65536;  // without colours of vertices
    static constexpr int32_t NAMEBIT_CLEAR_COLOR = 131072;
    static constexpr int32_t NAMEBIT_CLEAR_DEPTH = 262144;
    static constexpr int32_t NAMEBIT_CLEAR_STENCIL = 524288;
    static constexpr int32_t NAMEBIT_CLEAR =
        NAMEBIT_CLEAR_COLOR | NAMEBIT_CLEAR_DEPTH | NAMEBIT_CLEAR_STENCIL;

    // The mask for a draw of the context. `alphaType` is the image's, -1 without an image.
    static int32_t GetNameId(const ui::Graphics& g, int32_t alphaType, const MaterialUse& use);

    static String GetName(int32_t mask);
    static const Shader& GetShader(int32_t mask);  // of that name; made and registered at its first use
    static Shader ToShader(int32_t mask);

    // ---- For developers who want to read what is drawn with: the state, and the program that the device
    // runs
    static String GetCode(int32_t mask);
    // Writes the code of all masks into the folder "shader" of the player's files.
    static void OutputShaders();
    // The options that a mask is made of: each of the flags goes on with each of the nodes.
    struct Node {
        std::vector<int32_t> Flags{0};
        std::vector<Node> Nodes = {};
    };
    static void OutputShaders(const Node& node, int32_t bits);
};

// All shaders by their names. A program may put one of its own in the place of another, or draw with it
// through a material: MaterialManager::GetMaterial(shader, image, parameters).
class ShaderManager {
public:
    static const Shader* Find(const String& name);  // null when there is none
    // For all that is drawn from now on. Shaders live for good: materials refer to them.
    static const Shader& Regist(const Shader& shader);

private:
    static std::map<String, const Shader*> shaders_;
};

}  // namespace tarnwick::velto::teskel::graphics
