/*
 * Turns the state of a draw into a bit mask, and the mask into a shader with its blending,
 * stencil, depth and queue settings. GetNameId builds the mask from the Graphics and the
 * MaterialUse; GetShader looks the mask up in a table, then its name among the registered shaders,
 * and builds and registers one when both fail. The name is made from the mask alone, so masks that
 * spell the same name would share one shader.
 */
#include "base/teskel/graphics/ShaderBuilder.h"

#include <algorithm>
#include <deque>
#include <unordered_map>

#include "base/teskel/ui/draw/Graphics.h"
#include "base/teskel/util/diagnostics/Log.h"

namespace tarnwick::velto::teskel::graphics {
namespace {

using host::DrawState;
using ui::Graphics;
using SB = ShaderBuilder;

// Base queues. With any offset in use they stay well below the 100,000 that lie between depth layers.
constexpr int32_t kOpaqueQueue = 2000, kAlphaTestQueue = 2450, kTransparentQueue = 3000;

int32_t ClearMask(const MaterialUse& use) {
    return (use.clearColor ? SB::NAMEBIT_CLEAR_COLOR : 0) | (use.clearDepth ? SB::NAMEBIT_CLEAR_DEPTH : 0) |
           (use.clearStencil ? SB::NAMEBIT_CLEAR_STENCIL : 0);
}

// A plain draw of an image in its own colours.
bool IsUntinted(int32_t operation, int32_t source, const Graphics& g, const MaterialUse& use) {
    // The source ratio counts too, since a smaller one would darken the image. With no colours
    // given, the test below holds.
    if (operation != Graphics::OP_REPL || source < 255 || g.GetBlendMode() != Graphics::BLEND_NONE)
        return false;
    if (use.alpha < kSolidAlpha) return false;
    return std::all_of(use.colors.begin(), use.colors.end(),
                       [](const host::Color& c) { return c.r >= 1 && c.g >= 1 && c.b >= 1; });
}

// Ratios that add up to 255 need a single pass, INDEX0. Others take one of two: when adding,
// 255/255 gives INDEX1, which adds, and 100/100 gives INDEX2, which dims what is there. When
// subtracting, the source decides, and 0/100 gives INDEX2.
int32_t OperatorMask(int32_t operation, int32_t source, int32_t target) {
    if (operation == Graphics::OP_SUB) {
        if (source + target == 255) return SB::NAMEBIT_SUB | SB::NAMEBIT_INDEX0;
        return SB::NAMEBIT_SUB | (source >= 1 ? SB::NAMEBIT_INDEX1 : SB::NAMEBIT_INDEX2);
    }
    if (source + target == 255) return SB::NAMEBIT_ADD | SB::NAMEBIT_INDEX0;
    return SB::NAMEBIT_ADD | (target == 255 ? SB::NAMEBIT_INDEX1 : SB::NAMEBIT_INDEX2);
}

// Returns 0 for opaque, 1 for alpha test and 2 for transparent. An order of 1 or 2 replaces the
// image's own type first, but an operation other than OP_REPL still ends as 2. A negative type, of
// a draw without texture, can pass through unchanged and then gets none of the three bits.
int32_t AlphaTypeFor(int32_t operation, int32_t alphaType, const MaterialUse& use) {
    if (use.order == 1 || use.order == 2) alphaType = use.order;
    if (operation != Graphics::OP_REPL) return 2;
    if (use.alpha < kNoAlpha) return alphaType == 0 ? 1 : alphaType;
    return use.alpha <= kSolidAlpha ? 2 : alphaType;
}

// INDEX2 has to be tested first, as the dimming pass is the same for adding and subtracting. ADD
// with INDEX0 matches no test and ends as Over, because GetNameId sets no OPAQUE bit beside ADD.
DrawState::Blend BlendFor(int32_t mask) {
    if (mask & SB::NAMEBIT_INDEX2) return DrawState::Blend::Dim;
    if (mask & SB::NAMEBIT_SUB)
        return mask & SB::NAMEBIT_INDEX0 ? DrawState::Blend::SubtractOver : DrawState::Blend::Subtract;
    if (mask & SB::NAMEBIT_INDEX1) return DrawState::Blend::Add;
    return mask & SB::NAMEBIT_OPAQUE ? DrawState::Blend::Replace : DrawState::Blend::Over;
}

// Without the depth test, whatever is already there can't hold the clearing back. What the mask
// doesn't name stays untouched: with the colour bit alone, depth and stencil are left as they are.
Shader ClearingShader(int32_t mask) {
    return {.state = {.blend = DrawState::Blend::Replace,
                      .stencil = mask & SB::NAMEBIT_CLEAR_STENCIL ? DrawState::Stencil::Clear
                                                                  : DrawState::Stencil::Ignore,
                      .depthTest = false,
                      .depthWrite = (mask & SB::NAMEBIT_CLEAR_DEPTH) != 0,
                      .colorWrite = (mask & SB::NAMEBIT_CLEAR_COLOR) != 0},
            .renderQueue = kOpaqueQueue};
}

// Touches the stencil and no colour. Draws with USECLIP are then tested against it; MASKMODE takes
// the shape out of the stencil instead of marking it.
Shader ClipShader(int32_t mask) {
    return {.state = {.keep = DrawState::Keep::Visible,
                      .stencil =
                          mask & SB::NAMEBIT_MASKMODE ? DrawState::Stencil::Clear : DrawState::Stencil::Mark,
                      .colorWrite = false,
                      .vertexColor = false},
            .renderQueue = kTransparentQueue};
}

Shader DrawingShader(int32_t mask) {
    Shader shader{.state = {.blend = BlendFor(mask), .vertexColor = !(mask & SB::NAMEBIT_UNTICOLOR)},
                  .renderQueue = kOpaqueQueue,
                  .mixes = (mask & SB::NAMEBIT_BLEND) && (mask & SB::NAMEBIT_TEXTURE)};
    DrawState& state = shader.state;
    if (mask & SB::NAMEBIT_USECLIP) state.stencil = DrawState::Stencil::Inside;
    // GUI draws leave here and stay in the opaque queue even when they blend, so transparency
    // doesn't change their base queue.
    if (mask & SB::NAMEBIT_GUI) return shader;

    if (mask & SB::NAMEBIT_TRANSPARENT) {
        shader.renderQueue = kTransparentQueue;
    } else {
        state.depthWrite = true;
        if (mask & SB::NAMEBIT_ALPHATEST) {
            shader.renderQueue = kAlphaTestQueue;
            state.keep = DrawState::Keep::Visible;
        }
    }
    if (mask & SB::NAMEBIT_INDEX2) shader.renderQueue--;  // before the pass that adds or subtracts
    // These come after the alpha test because they replace its Visible. An image drawn in two
    // orders can so write its solid pixels with depth at 2450, and blend its translucent ones over
    // them at 3000.
    if (mask & SB::NAMEBIT_OPATRANS1) state.keep = DrawState::Keep::Solid;
    if (mask & SB::NAMEBIT_OPATRANS2) state.keep = DrawState::Keep::Translucent;
    return shader;
}

struct NamePart {
    int32_t bit;
    const char16_t* text;
};

constexpr NamePart kClearParts[] = {
    {SB::NAMEBIT_CLEAR_COLOR, u"Color"},
    {SB::NAMEBIT_CLEAR_DEPTH, u"Depth"},
    {SB::NAMEBIT_CLEAR_STENCIL, u"Stencil"},
};
constexpr NamePart kParts[] = {
    {SB::NAMEBIT_BLEND, u"Blend"},      {SB::NAMEBIT_ADD, u"-Add"},
    {SB::NAMEBIT_SUB, u"-Sub"},         {SB::NAMEBIT_INDEX0, u"0"},
    {SB::NAMEBIT_INDEX1, u"1"},         {SB::NAMEBIT_INDEX2, u"2"},
    {SB::NAMEBIT_OPAQUE, u"-Opaque"},   {SB::NAMEBIT_TRANSPARENT, u"-Trans"},
    {SB::NAMEBIT_ALPHATEST, u"-Alpha"}, {SB::NAMEBIT_OPATRANS1, u"OT1"},
    {SB::NAMEBIT_OPATRANS2, u"OT2"},
};

// The order of the table is the order in the name, so moving a row renames shaders, and those
// registered under the old names are no longer found.
void Append(std::u16string& name, int32_t mask, std::span<const NamePart> parts) {
    for (const NamePart& part : parts)
        if (mask & part.bit) name += part.text;
}

}  // namespace

int32_t ShaderBuilder::GetNameId(const Graphics& g, int32_t alphaType, const MaterialUse& use) {
    // Clearing wins over everything else, and setting a clip over the drawing bits further down.
    if (const int32_t clear = ClearMask(use)) return clear;

    const bool gui = g.IsRenderGUIMode(), textured = alphaType >= 0;
    int32_t mask = (gui ? NAMEBIT_GUI : 0) | (textured ? NAMEBIT_TEXTURE : 0);
    if (use.clipRegion || g.IsFigureClipRecorded()) {
        const bool cutOut = g.IsFigureClipRecorded() && g.IsFigureClipMask();
        return mask | NAMEBIT_SETCLIP | (cutOut ? NAMEBIT_MASKMODE : 0);
    }

    const int32_t source = g.GetRenderModeSrcRatio(), target = g.GetRenderModeDstRatio();
    int32_t operation = g.GetRenderModeOperator();
    // Adding all of the source to none of the target is plain replacement, so 255/0 can still
    // count as opaque or untinted.
    if (operation == Graphics::OP_ADD && source >= 255 && target == 0) operation = Graphics::OP_REPL;

    if (g.IsClipEnable()) mask |= NAMEBIT_USECLIP;
    if (g.GetBlendMode() == Graphics::BLEND_COLOR) mask |= NAMEBIT_BLEND;
    if (textured && IsUntinted(operation, source, g, use)) mask |= NAMEBIT_UNTICOLOR;

    alphaType = AlphaTypeFor(operation, alphaType, use);
    if (operation == Graphics::OP_ADD || operation == Graphics::OP_SUB) {
        mask |= OperatorMask(operation, source, target);
    } else if (alphaType == 0) {
        mask |= NAMEBIT_OPAQUE;
    }
    // The bits below choose queue, depth and kept pixels, which DrawingShader doesn't read for GUI
    // draws.
    if (gui) return mask;

    if (alphaType == 2) mask |= NAMEBIT_TRANSPARENT;
    if (alphaType == 1) mask |= NAMEBIT_ALPHATEST;
    if (use.order == 1) mask |= NAMEBIT_OPATRANS1;
    if (use.order == 2) mask |= NAMEBIT_OPATRANS2;
    return mask;
}

// TEXTURE, ADD, INDEX1 and TRANSPARENT give "Velto/Texture-Add1-Trans". A new bit needs a text
// here, or GetShader would take two different masks for the same shader.
String ShaderBuilder::GetName(int32_t mask) {
    std::u16string name = u"Velto/";
    if (mask & NAMEBIT_CLEAR) {
        name += u"Clear/";
        Append(name, mask, kClearParts);
        return String(name);
    }
    if (mask & NAMEBIT_GUI) name += u"GUI/";
    if (mask & NAMEBIT_SETCLIP) name += mask & NAMEBIT_MASKMODE ? u"Mask/" : u"Clip/";
    if (mask & NAMEBIT_UNTICOLOR) name += u"Unc/";
    if (mask & NAMEBIT_USECLIP) name += u"Clipped";
    name += mask & NAMEBIT_TEXTURE ? u"Texture" : u"Shape";
    Append(name, mask, kParts);
    return String(name);
}

// ---- Shaders

namespace {

// The shaders by mask, kept because every image that is drawn asks for one. A new shader empties the table.
std::unordered_map<int32_t, const Shader*> known;

}  // namespace

Shader ShaderBuilder::ToShader(int32_t mask) {
    Shader shader = mask & NAMEBIT_CLEAR     ? ClearingShader(mask)
                    : mask & NAMEBIT_SETCLIP ? ClipShader(mask)
                                             : DrawingShader(mask);
    shader.name = GetName(mask);
    return shader;
}

const Shader& ShaderBuilder::GetShader(int32_t mask) {
    const auto found = known.find(mask);
    if (found != known.end()) return *found->second;
    // A shader registered beforehand under this name is used in place of a built one.
    const Shader* shader = ShaderManager::Find(GetName(mask));
    if (!shader) {
        shader = &ShaderManager::Regist(ToShader(mask));
        util::Log::Info(u"ｼｪｰﾀﾞｰのﾗﾝﾀｲﾑ生成:" + shader->name);
    }
    // Stored only now, because Regist has just emptied the table.
    return *(known[mask] = shader);
}

std::map<String, const Shader*> ShaderManager::shaders_;

const Shader* ShaderManager::Find(const String& name) {
    const auto found = shaders_.find(name);
    return found == shaders_.end() ? nullptr : found->second;
}

// Keeps a copy in a deque, whose elements stay in place as it grows, so references given out
// remain valid. Registering a name again points it to the new shader while the old one lives on;
// the table is emptied so that masks don't keep leading to the old one.
const Shader& ShaderManager::Regist(const Shader& shader) {
    static std::deque<Shader> all;
    known.clear();
    return *(shaders_[shader.name] = &all.emplace_back(shader));
}

}  // namespace tarnwick::velto::teskel::graphics
