// How the state of drawing becomes masks, materials and meshes, and in which order these reach the device.
#include <gmock/gmock.h>

#include "base/teskel/form/FormManagerBase.h"
#include "base/teskel/graphics/MeshManager.h"
#include "base/teskel/graphics/Offscreen.h"
#include "base/teskel/io/Storage.h"
#include "base/teskel/ui/app/IApplication.h"
#include "base/teskel/ui/draw/Graphics.h"
#include "host/files/Files.h"
#include "host/recording/RecordingDrawing.h"
#include "tests/TemporaryFolder.h"

namespace tarnwick::velto::teskel::graphics {
namespace {

using host::DrawCall;
using testing::ElementsAre;
using ui::Graphics;
using ui::Image;
using SB = ShaderBuilder;

Ref<Image> MakeImage(int32_t alphaType = Image::ALPHATYPE_OPAQUE) {
    const Ref<Image> image = New<Image>(std::make_shared<host::Texture>(8, 8));
    image->SetAlphaType(alphaType);
    return image;
}

class MeshTest : public testing::Test {
protected:
    MeshTest() { ui::IApplication::SetUiThread(); }
    // Materials are cached for the whole program, so what one test asked for must not be found by
    // the next.
    ~MeshTest() override { MaterialManager::Clear(); }

    host::RecordingDrawing drawing;
    // Made over an image, unlike a plain Graphics, whose shaders have names under Velto/GUI.
    Graphics g{MakeImage()};  // collects what it draws
};

// ---- Masks

struct MaskCase {
    int32_t op, source, target;
    int32_t alphaType;  // -1: a shape
    MaterialUse use;
    String name;
};

TEST_F(MeshTest, NamesTheWaysOfDrawing) {
    // The colour that differs from white in green costs the name its "Unc". The one that differs
    // just in alpha does not: how much shows through is told by MaterialUse::alpha alone.
    const host::Color tinted[] = {{1, 0.9f, 1, 1}}, faded[] = {{1, 1, 1, 0.2f}};
    // An alpha of 0.005 counts as invisible and gives "Alpha", 0.5 gives "Trans". When
    // subtracting, a source of 0 gives Sub2, a target of 255 gives Sub1 and other pairs Sub0.
    // Clipping and clearing replace the usual ending of the name.
    const MaskCase cases[] = {
        {Graphics::OP_REPL, 255, 0, 0, {}, u"Velto/Unc/Texture-Opaque"},
        {Graphics::OP_ADD, 255, 0, 0, {}, u"Velto/Unc/Texture-Opaque"},
        {Graphics::OP_REPL, 255, 0, 0, {.colors = faded}, u"Velto/Unc/Texture-Opaque"},
        {Graphics::OP_REPL, 255, 0, 0, {.colors = tinted}, u"Velto/Texture-Opaque"},
        {Graphics::OP_REPL, 255, 0, 0, {.alpha = 0.5f}, u"Velto/Texture-Trans"},
        {Graphics::OP_REPL, 255, 0, 0, {.alpha = 0.005f}, u"Velto/Texture-Alpha"},
        {Graphics::OP_REPL, 255, 0, 3, {.order = 1}, u"Velto/Unc/Texture-AlphaOT1"},
        {Graphics::OP_REPL, 255, 0, 3, {.order = 2}, u"Velto/Unc/Texture-TransOT2"},
        {Graphics::OP_REPL, 255, 0, -1, {}, u"Velto/Shape"},
        {Graphics::OP_REPL, 255, 0, -1, {.alpha = 0.5f}, u"Velto/Shape-Trans"},
        {Graphics::OP_SUB, 0, 128, 0, {}, u"Velto/Texture-Sub2-Trans"},
        {Graphics::OP_SUB, 100, 255, 0, {}, u"Velto/Texture-Sub1-Trans"},
        {Graphics::OP_SUB, 100, 155, 0, {}, u"Velto/Texture-Sub0-Trans"},
        {Graphics::OP_REPL, 255, 0, 0, {.clipRegion = true}, u"Velto/Clip/Texture"},
        {Graphics::OP_REPL,
         255,
         0,
         -1,
         {.clearDepth = true, .clearStencil = true},
         u"Velto/Clear/DepthStencil"},
    };
    for (const MaskCase& each : cases) {
        g.SetRenderMode(each.op, each.source, each.target);
        EXPECT_EQ(SB::GetName(SB::GetNameId(g, each.alphaType, each.use)).ToUtf8(), each.name.ToUtf8());
    }
    // Back to the default mode, since g kept that of the last case.
    g.SetRenderMode();
    Graphics screen;
    // On the screen the clipped shader is taken even though no clipping was asked for.
    EXPECT_EQ(SB::GetName(SB::GetNameId(screen, 1, {.alpha = 0.5f})).ToUtf8(), "Velto/GUI/ClippedTexture");
}

// ---- Materials

TEST_F(MeshTest, SharesMaterialsByImageAndState) {
    const Ref<Image> image = MakeImage(), other = MakeImage();
    // The state comes from g at the moment of the call, so each change to g below asks for another
    // material.
    const auto get = [&](const Ref<Image>& of) { return MaterialManager::GetMaterial(g, of, {}); };
    const Ref<Material> plain = get(image);
    EXPECT_EQ(get(image), plain);
    EXPECT_NE(get(other), plain);
    EXPECT_FALSE(get(nullptr)->GetImage());

    g.SetRenderQueue(5);
    // The queue set on g is added to the material's own base, not put in its place.
    EXPECT_EQ(get(image)->RenderQueue(), plain->RenderQueue() + 5);
    g.SetRenderQueue(0);
    g.SetBlendMode(Graphics::BLEND_COLOR, Graphics::RED);
    // The blend colour belongs to what tells materials apart: red and blue differ in nothing else.
    const Ref<Material> red = get(image);
    g.SetBlendMode(Graphics::BLEND_COLOR, Graphics::BLUE);
    EXPECT_NE(get(image), red);
    EXPECT_EQ(get(nullptr), get(nullptr));
    g.SetBlendMode(Graphics::BLEND_NONE, 0);

    // A material that was not asked for during 50 sweeps is still whole and breaks at the 51st.
    // Holding a reference, as this test does, does not keep it from breaking.
    for (int32_t sweep = 0; sweep < 50; sweep++)
        MaterialManager::RemoveInvalidMaterials();
    EXPECT_FALSE(red->IsBroken());
    MaterialManager::RemoveInvalidMaterials();
    EXPECT_TRUE(red->IsBroken());
    EXPECT_FALSE(plain->IsBroken()) << "plain draws of images are kept longer";
    // Disposing of the image breaks its materials at once, without waiting for a sweep.
    image->Dispose();
    EXPECT_TRUE(plain->IsBroken());
}

TEST_F(MeshTest, MaterialsOutliveTheShaderThatTheyWereAskedForWith) {
    // A copy under another name, living on the stack of this test. The material must point to the
    // entry in the manager's table instead, which is why addresses are compared below.
    Shader passing = SB::ToShader(SB::NAMEBIT_TEXTURE);
    passing.name = u"Passing";
    const Ref<Material> material = MaterialManager::GetMaterial(passing, MakeImage(), {});
    EXPECT_EQ(&material->GetShader(), ShaderManager::Find(u"Passing"));
}

// ---- Meshes

class LayerTest : public MeshTest {
protected:
    // Sets the queue on g first, because the material takes it from there, and the material
    // decides which builder is given. Without an image the quads are shapes.
    MeshBuilder& Builder(int32_t queue = 0) {
        g.SetRenderQueue(queue);
        return manager.GetMeshBuilder(MaterialManager::GetMaterial(g, nullptr, {}));
    }
    // Goes around the unit square. The order matters: a quad becomes the triangles 0, 1, 2 and 0,
    // 2, 3.
    static constexpr MeshBuilder::Corners kCorners{{{0, 0}, {1, 0}, {1, 1}, {0, 1}}};

    MeshManager& manager = g.GetMeshManager();
};

TEST_F(LayerTest, LaterPrimitivesLieNearer) {
    manager.BeginMesh();
    MeshBuilder& builder = Builder();
    // Depth 0 lies at 750000, and smaller values are nearer.
    manager.SetDepth(0);
    EXPECT_EQ(manager.CurrentDepth, 750000);
    builder.AddQuad(kCorners, 0, 0, 1, 1);
    builder.AddQuad(kCorners, 0, 0, 1, 1);
    // The switch is static and would reach other tests, so it is turned on again right after the
    // third quad, which therefore shares the depth of the second.
    MeshBuilder::DepthStepEnable = false;
    builder.AddQuad(kCorners, 0, 0, 1, 1);
    MeshBuilder::DepthStepEnable = true;

    // Four vertices for each quad, so 0, 4 and 8 are the first corners of the three.
    const std::vector<host::Vertex>& vertices = builder.GetLayers()[0]->groups[0]->mesh.vertices;
    EXPECT_NEAR(vertices[0].z - vertices[4].z, 107.5, 0.1);
    EXPECT_EQ(vertices[8].z, vertices[4].z);
    EXPECT_EQ(vertices[0].v, 1) << "textures count from the bottom";
    EXPECT_EQ(vertices[3].v, 0);

    // With true the depth counts from twice the distance: 1500000 - 100.
    manager.SetDepth(100, true);
    EXPECT_EQ(manager.CurrentDepth, 1499900);
    // Continues from the nearest depth used so far, here that of the second quad.
    manager.SetDepthFront();
    EXPECT_EQ(manager.CurrentDepth, vertices[4].z);
    // Scales the step from the middle: 750000 - 100 * 0.5 = 749950. The factor is static too and
    // is set back to 1 at the end.
    Offscreen::SetLowDepthScaling(0.5f);
    manager.SetDepth(100);
    EXPECT_EQ(manager.CurrentDepth, 749950);
    Offscreen::SetLowDepthScaling(1);
}

TEST_F(LayerTest, DrawsByQueueAndLayer) {
    manager.BeginMesh();
    Builder(7).AddQuad(kCorners, 0, 0, 1, 1);
    Builder(3).AddQuad(kCorners, 0, 0, 1, 1);
    manager.SetDepthLayer(1);
    Builder(1).AddQuad(kCorners, 0, 0, 1, 1);
    // Asking for a builder is not enough to get a mesh: one without primitives is left out of the
    // list.
    Builder(9);  // stays empty
    manager.EndMesh();
    std::vector<int32_t> queues;
    for (const MeshManager::LayerMesh& mesh : manager.GetLayerMeshes())
        queues.push_back(mesh.queue);
    // The sort key is 2000 for the base, plus the queue, plus 100000 for each depth layer. So
    // queue 1 of layer 1 comes after queue 7 of layer 0, although it is the smaller number.
    EXPECT_THAT(queues, ElementsAre(2003, 2007, 102001));

    // Drops what was recorded before, so that just the calls of RenderMesh are looked at.
    drawing.Take();
    manager.RenderMesh({});
    std::vector<bool> clears;
    for (const DrawCall& call : drawing.Take())
        clears.push_back(call.kind == DrawCall::Kind::ClearDepth);
    // The depth is cleared once, between the layers, and not before the first.
    EXPECT_THAT(clears, ElementsAre(false, false, true, false)) << "a higher layer covers all of a lower one";
}

// The steps of the sort decide the order of equal queues.
TEST_F(LayerTest, SortsEqualQueuesAlwaysTheSameWay) {
    // The list points into layers, which has its full size from the start and must not grow while
    // the list is in use.
    std::vector<MeshManager::LayerMesh> list;
    std::vector<MeshBuilder::Layer> layers(6);
    const int32_t queues[] = {3, 1, 3, 2, 1, 2};
    for (size_t i = 0; i < layers.size(); i++) {
        // The number remembers the place before sorting.
        layers[i].layer = static_cast<int32_t>(i);
        list.push_back({nullptr, &layers[i], queues[i]});
    }
    MeshManager::QuickSort(list, 0, 5);
    std::vector<int32_t> order;
    for (const MeshManager::LayerMesh& mesh : list)
        order.push_back(mesh.layer->layer);
    // Equal queues come out turned around, 4 before 1, 5 before 3 and 2 before 0. A stable sort
    // would give 1, 4, 3, 5, 0, 2 and change what covers what.
    EXPECT_THAT(order, ElementsAre(4, 1, 5, 3, 2, 0));
}

TEST_F(LayerTest, SplitsGroupsBetweenPrimitives) {
    manager.BeginMesh();
    MeshBuilder& builder = Builder();
    // One short of 60000. The quad after it still fits in and takes the group to 60003, and the
    // one after that opens a new group. The size is looked at before adding, so a primitive is
    // never cut in two.
    const std::vector<host::Vertex> many(59999);
    const uint32_t triangle[] = {0, 1, 2};
    builder.Add(many, triangle);
    builder.AddQuad(kCorners, 0, 0, 1, 1);
    // A reference, used again after the next BeginMesh: the builder keeps its groups and empties
    // them, so both references stay good.
    const auto& groups = builder.GetLayers()[0]->groups;
    EXPECT_EQ(groups.size(), 1U);
    EXPECT_EQ(builder.GetVertexCount(), 60003U);
    builder.AddQuad(kCorners, 0, 0, 1, 1);
    EXPECT_EQ(groups.size(), 2U);

    manager.BeginMesh();
    EXPECT_EQ(builder.GetVertexCount(), 0U);
    builder.AddQuad(kCorners, 0, 0, 1, 1);
    EXPECT_EQ(groups[0]->mesh.vertices.size(), 4U) << "from the first one again";
}

TEST_F(LayerTest, TakesRecordedGeometryOut) {
    manager.BeginMesh();
    MeshBuilder& builder = Builder();
    // What is added between begin and end is remembered by the record that EndMeshRecord gives.
    g.BeginMeshRecord();
    builder.AddQuad(kCorners, 0, 0, 1, 1, {1, 0, 0, 1});
    const Ref<MeshRecord> red = g.EndMeshRecord();
    g.BeginMeshRecord();
    builder.AddQuad(kCorners, 0, 0, 1, 1, {0, 1, 0, 1});
    // Combining with null is allowed, so records can be gathered in a loop that starts from
    // nothing.
    const Ref<MeshRecord> green = MeshRecord::Combine(nullptr, g.EndMeshRecord());
    // Belongs to no record and must survive both deletions.
    builder.AddQuad(kCorners, 0, 0, 1, 1, {0, 0, 1, 1});
    manager.EndMesh();
    // Forgets the changes made by building, so that the flag checked below can come just from
    // Delete.
    manager.ClearChanges();

    const host::Mesh& mesh = builder.GetLayers()[0]->groups[0]->mesh;
    EXPECT_TRUE(red->Delete());
    EXPECT_FALSE(red->Delete()) << "only once";
    EXPECT_TRUE(manager.AlterStaticMesh);
    // The vertices go here, not in Delete. Of 12 vertices 8 stay, and the indices of the later
    // quads move down by 4 to match.
    manager.EndAlterRender();
    EXPECT_EQ(mesh.vertices.size(), 8U);
    EXPECT_EQ(mesh.vertices[0].color.g, 1);
    EXPECT_THAT(mesh.indices, ElementsAre(0, 1, 2, 0, 2, 3, 4, 5, 6, 4, 6, 7));

    // Green was recorded at vertex 4 and lies at 0 since red went. The record has to follow that
    // move, or blue would be taken out instead.
    green->Delete();
    manager.EndAlterRender();
    EXPECT_EQ(mesh.vertices[0].color.b, 1);
    EXPECT_THAT(mesh.indices, ElementsAre(0, 1, 2, 0, 2, 3));

    g.BeginMeshRecord();
    builder.AddQuad(kCorners, 0, 0, 1, 1);
    const Ref<MeshRecord> old = g.EndMeshRecord();
    // The next quad takes the very place that the old record remembers. Without noticing the new
    // start, Delete would remove a quad that it never recorded.
    manager.BeginMesh();
    builder.AddQuad(kCorners, 0, 0, 1, 1);
    EXPECT_FALSE(old->Delete()) << "what it remembered is gone";
}

TEST_F(LayerTest, DropsTheMeshesOfDisposedImages) {
    const Ref<Image> image = MakeImage();
    manager.BeginMesh();
    manager.GetMeshBuilder(MaterialManager::GetMaterial(g, image, {})).AddQuad(kCorners, 0, 0, 1, 1);
    manager.EndMesh();
    // Checked before the image goes as well, so the true below is due to Dispose.
    EXPECT_FALSE(manager.CheckBrokenMesh());
    image->Dispose();
    EXPECT_TRUE(manager.CheckBrokenMesh());
    // Starting anew drops the broken mesh, and with it the reason to build again.
    manager.BeginMesh();
    EXPECT_FALSE(manager.CheckBrokenMesh());
    EXPECT_TRUE(manager.GetLayerMeshes().empty());
}

TEST_F(LayerTest, WhatLostItsPictureBeforeTheEndIsNotDrawn) {
    const Ref<Image> image = MakeImage();
    manager.BeginMesh();
    manager.GetMeshBuilder(MaterialManager::GetMaterial(g, image, {})).AddQuad(kCorners, 0, 0, 1, 1);
    Builder(9).AddQuad(kCorners, 0, 0, 1, 1);
    manager.EndMesh();
    // The mesh is already in the list by now, so RenderMesh itself has to pass over materials that
    // are broken. The shape in queue 9 is the one mesh left.
    image->Dispose();
    manager.RenderMesh({});
    EXPECT_EQ(drawing.Of(DrawCall::Kind::Mesh).size(), 1U) << "no white rectangle in its place";
}

// ---- Shaders by name

TEST_F(MeshTest, AShaderCanTakeThePlaceOfAnother) {
    const Ref<Image> image = MakeImage();
    // Gives a copy, so changing own does not touch the shader in use until it is registered.
    const auto shader = [&] { return MaterialManager::GetMaterial(g, image, {.alpha = 0.3f})->GetShader(); };
    Shader own = shader();
    EXPECT_EQ(own.name, u"Velto/Texture-Trans");
    const Shader before = own;
    own.state.blend = host::DrawState::Blend::Add;
    // The name is unchanged, so this replaces the entry. The next request with the same image and
    // state gets the new blend, even though its material was asked for before.
    ShaderManager::Regist(own);
    EXPECT_EQ(shader().state.blend, host::DrawState::Blend::Add);
    // The table is shared by the whole program, so the old shader has to be put back.
    ShaderManager::Regist(before);
    EXPECT_EQ(shader().state.blend, host::DrawState::Blend::Over);
    EXPECT_EQ(ShaderManager::Find(u"Velto/Unheard"), nullptr);
}

TEST_F(MeshTest, MaterialsTakeParametersByName) {
    using Parameter = MaterialManager::Parameter;
    const Ref<Image> image = MakeImage();
    const auto mixOf = [&](int32_t mask, std::vector<Parameter> parameters) {
        const Ref<Material> material =
            MaterialManager::GetMaterial(SB::GetShader(mask), image, std::span<const Parameter>(parameters));
        // SetPass makes the material current, and the draw after it records that material. In the
        // other order the mix read below would be that of an earlier one.
        material->SetPass();
        host::Drawing::Current().Draw(host::Drawing::List::Quads, std::vector<host::Vertex>(4));
        return drawing.Take().back().material.mix;
    };
    constexpr int32_t kMixing = SB::NAMEBIT_TEXTURE | SB::NAMEBIT_BLEND;
    EXPECT_EQ(mixOf(kMixing, {}), host::kWhite);
    // The colour comes from one parameter and its alpha from the other: 0.25 replaces the 0. Names
    // that the shader does not know are passed over.
    EXPECT_EQ(mixOf(kMixing,
                    {{u"_BlendColor", host::Color{1, 0, 0, 0}}, {u"_BlendAlpha", 0.25f}, {u"_Other", 1.0f}}),
              (host::Color{1, 0, 0, 0.25f}));
    // Without the blend bit the same parameter has no effect and the mix stays zero.
    EXPECT_EQ(mixOf(SB::NAMEBIT_TEXTURE, {{u"_BlendAlpha", 0.25f}}), (host::Color{0, 0, 0, 0}));
}

// Alphas of 1 and 0 are passed over until one lies between: 0.5 gives "Trans" whether a 0 stands
// before or after it. With none between, a single 0 is enough for "Alpha", and no colours at all
// count as opaque.
TEST_F(MeshTest, TheFirstAlphaThatLetsSomethingThroughDecides) {
    struct {
        std::vector<float> alphas;
        const char* name;
    } const cases[] = {{{}, "Velto/Unc/Texture-Opaque"},
                       {{1, 1}, "Velto/Unc/Texture-Opaque"},
                       {{1, 0.5f, 0}, "Velto/Texture-Trans"},
                       {{0, 0.5f}, "Velto/Texture-Trans"},
                       {{1, 0}, "Velto/Texture-Alpha"}};
    const Ref<Image> image = MakeImage();
    for (const auto& each : cases) {
        std::vector<host::Color> colors;
        for (const float alpha : each.alphas)
            colors.push_back({1, 1, 1, alpha});
        EXPECT_EQ(MaterialManager::GetMaterial(g, image, colors, false)->GetShader().name.ToUtf8(),
                  each.name);
    }
    // The last argument asks for clipping, which decides the shader before any alpha is looked at.
    EXPECT_EQ(MaterialManager::GetMaterial(g, image, {}, true)->GetShader().name, u"Velto/Clip/Texture");
}

TEST_F(MeshTest, DevelopersCanReadShaders) {
    const TemporaryFolder folder;
    host::Files::SetDataFolder(folder);
    // Writes a file for each combination of the bits, with the last argument added to all of them.
    // The second group offers either nothing or adding with index 1, which makes the two files
    // read below.
    SB::OutputShaders({{SB::NAMEBIT_TEXTURE}, {{{0, SB::NAMEBIT_ADD | SB::NAMEBIT_INDEX1}}}},
                      SB::NAMEBIT_GUI);
    const auto read = [](const String& name) {
        const Bytes file = io::Storage::Read(io::Storage::MEDIA_DATAFOLDER, name);
        // A missing file reads as empty text, so comparing with "" is enough to show that the file
        // was written.
        return file.IsNull() ? std::string() : std::string(file.begin(), file.end());
    };
    EXPECT_NE(read(u"shader/Velto/GUI/Texture.shader"), "");
    const std::string code = read(u"shader/Velto/GUI/Texture-Add1.shader");
    EXPECT_TRUE(code.starts_with("Shader \"Velto/GUI/Texture-Add1\" {\n\tqueue: 2000\n\tblend: D + C * A"))
        << code;
    EXPECT_NE(code.find("\n\t\tvoid main() {\n\t\t\tcolor = texture(picture, at);"), std::string::npos)
        << code;
    EXPECT_TRUE(code.ends_with("\n\t}\n}")) << code;
}

}  // namespace
}  // namespace tarnwick::velto::teskel::graphics
