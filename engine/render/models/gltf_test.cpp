#include <gmock/gmock.h>

#include <fstream>

#include "render/gltf_reader.h"
#include "render/light.h"
#include "render/painter.h"
#include "render/render_fixture.h"
#include "scene/object_tree.h"

using testing::ElementsAre;

namespace {
struct GltfTest : testing::Test, RenderFixture {
  static Bytes File(const char* path) {
    std::ifstream file(path, std::ios::binary);
    return Bytes(std::istreambuf_iterator<char>(file), {});
  }
};

// One triangle that faces +z, on a node that is turned by a quarter about y and moved to the side.
Bytes Triangle() {
  std::string json = R"({"asset":{"version":"2.0"},"scene":0,"scenes":[{"nodes":[0]}],
    "nodes":[{"name":"Flag","mesh":0,"translation":[1,2,3],"rotation":[0,0.70710678,0,0.70710678]}],
    "meshes":[{"name":"Flag","primitives":[{"attributes":{"POSITION":0,"TEXCOORD_0":1},"indices":2,"material":0}]}],
    "materials":[{"name":"cloth","pbrMetallicRoughness":{"baseColorFactor":[0.21404114,1,0,1]}}],
    "accessors":[
      {"bufferView":0,"componentType":5126,"count":3,"type":"VEC3","min":[0,0,0],"max":[1,1,0]},
      {"bufferView":0,"byteOffset":36,"componentType":5126,"count":3,"type":"VEC2"},
      {"bufferView":0,"byteOffset":60,"componentType":5123,"count":3,"type":"SCALAR"}],
    "bufferViews":[{"buffer":0,"byteLength":66}],"buffers":[{"byteLength":68}]})";
  while (json.size() % 4) json += ' ';
  const float numbers[] = {0, 0, 0, 1, 0, 0, 0, 1, 0, /* uvs */ 0, 1, 1, 1, 0, 0.25f};
  const uint16_t indices[] = {0, 1, 2, 0};
  Bytes file;
  auto add = [&](const void* data, size_t size) {
    file.insert(file.end(), static_cast<const uint8_t*>(data), static_cast<const uint8_t*>(data) + size);
  };
  uint32_t head[] = {0x46546C67, 2, uint32_t(12 + 8 + json.size() + 8 + 68), uint32_t(json.size()), 0x4E4F534A};
  add(head, sizeof head);
  add(json.data(), json.size());
  uint32_t chunk[] = {68, 0x004E4942};
  add(chunk, sizeof chunk);
  add(numbers, sizeof numbers);
  add(indices, sizeof indices);
  return file;
}
}  // namespace

TEST_F(GltfTest, ModelsTurnIntoOurSpace) {
  GltfModel model = ReadGltf(Triangle());
  const Mesh& mesh = *model.Meshes[0].Shape;
  EXPECT_THAT(mesh.Vertices(), ElementsAre(Vec3(0, 0, 0), Vec3(-1, 0, 0), Vec3(0, 1, 0)));
  EXPECT_THAT(mesh.Indices(0), ElementsAre(0, 2, 1));
  EXPECT_THAT(mesh.Uvs(0), ElementsAre(Vec2(0, 0), Vec2(1, 0), Vec2(0, 0.75f)));
  EXPECT_NEAR(model.Materials[0].Tint.R, 0.5f, 0.002f);

  // What faced +x there after its turn faces -x here.
  std::unique_ptr<SceneObject> root = BuildTree(model, {Paint({1, 0, 0, 1})}, "Flag");
  EXPECT_EQ(root->Name(), "Flag");
  EXPECT_TRUE(Same(root->Position(), Vec3(-1, 2, 3)));
  EXPECT_TRUE(Same(root->Rotation() * Vec3(0, 0, 1), Vec3(-1, 0, 0)));
  SceneObject& flag = ObjectTree::Plant(std::move(root), {});
  flag.SetPosition({});
  flag.SetAngles({0, 180, 0});  // a model's front is +z: now it looks at the viewer
  Frame();
  EXPECT_THAT(Pixel(36, 36), ElementsAre(255, 0, 0, 255));

  Bytes broken = Triangle();
  broken.resize(broken.size() - 20);
  EXPECT_THROW(ReadGltf(broken), FormatError);
}

// Drawn by the device, baked on the CPU, and as a clip would pose it.
TEST_F(GltfTest, DollsFollowTheirBones) {
  GltfModel model = ReadGltf(File("assets/dolls/velvetine/velvetine.glb"));
  ASSERT_FALSE(model.Skins.empty());
  std::vector<Handle<Material>> red(model.Materials.size(), Paint({1, 0, 0, 1}));
  SceneObject& doll = ObjectTree::Plant(BuildTree(model, red, "Doll"), {});
  doll.SetPosition({0, -0.6f, 0});
  doll.SetAngles({0, 180, 0});
  Screen::SetSize({128, 128});
  Frame();
  auto covered = [&] {
    Picture picture = Screen::Read();
    Rect box{1000, 1000, -1000, -1000};
    for (int y = 0; y < 128; ++y)
      for (int x = 0; x < 128; ++x)
        if (Pixel(picture, x, y)[0] > 0) {
          box.X = std::min(box.X, float(x)), box.Y = std::min(box.Y, float(y));
          box.Width = std::max(box.Width, float(x)), box.Height = std::max(box.Height, float(y));
        }
    return box;
  };
  auto baked = [&] {
    Vec2 low(1e9f), high(-1e9f);
    for (const Ref<SkinnedMeshRenderer>& renderer : doll.GetAllBelow<SkinnedMeshRenderer>()) {
      std::vector<Vec3> world;
      renderer->SkinnedPositions(world);
      for (Vec3 v : world) low = glm::min(low, Vec2(v)), high = glm::max(high, Vec2(v));
    }
    return Rect{(low.x + 1) * 64, (low.y + 1) * 64, (high.x + 1) * 64, (high.y + 1) * 64};
  };
  auto agree = [&] {
    const Rect expected = baked();
    Rect seen;
    for (const bool isPosedBefore : {false, true}) {  // in the vertex stage, or once for all draws
      Painter::Get().Posed.IsOn = isPosedBefore;
      Frame();
      seen = covered();
      EXPECT_NEAR(seen.X, expected.X, 1.5f);
      EXPECT_NEAR(seen.Y, expected.Y, 1.5f);
      EXPECT_NEAR(seen.Width, expected.Width, 1.5f);
      EXPECT_NEAR(seen.Height, expected.Height, 1.5f);
    }
    return seen;
  };
  Rect standing = agree();
  std::vector<Ref<SceneObject>> all{doll};
  for (size_t i = 0; i < all.size(); ++i)
    for (const Ref<SceneObject>& child : all[i]->Children()) all.push_back(child);
  for (const Ref<SceneObject>& bone : all)
    if (bone->Name().starts_with("Head_")) bone->SetLocalAngles({0, 0, 40});
  Frame();
  EXPECT_NE(agree(), standing);
}
