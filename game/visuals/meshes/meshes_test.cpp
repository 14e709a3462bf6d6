/*
 * Tries the mesh tools on small skinned triangles: merging pieces by material, swapping bones by
 * name, and taking a snapshot and writing it back. Piece builds the renderers for all three tests,
 * with as many sub-meshes and bones as asked.
 */
#include <gmock/gmock.h>

#include "game/core/game_run_fixture.h"
#include "game/visuals/meshes/mesh_data.h"
#include "game/visuals/meshes/skinned_mesh_utility.h"
#include "object/log.h"
#include "render/renderer.h"
#include "scene/scene_object.h"

using ::testing::ElementsAre;

namespace {
struct MeshesTest : testing::Test {
  // A triangle for each material.
  static SkinnedMeshRenderer& Piece(std::vector<Handle<Material>> materials, int subMeshes,
                                    const std::vector<Ref<SceneObject>>& bones) {
    const Handle<Mesh> mesh = MakeAsset<Mesh>();
    mesh->SetVertices({{0, 0, 0}, {0, 1, 0}, {1, 0, 0}});
    mesh->SetUvs(0, {{0, 0}, {0, 1}, {1, 0}});
    // The sub-meshes share the same three vertices.
    for (int i = 0; i < subMeshes; ++i) mesh->SetIndices(i, {0, 1, 2});
    // All three vertices hang on bone 1 with full weight, so bone 0 moves nothing and Combine
    // should drop it.
    mesh->SetSkin(std::vector<BoneWeights>(3, {{1}, {1}}), std::vector<Mat4>(bones.size(), Mat4(1)));
    SkinnedMeshRenderer& piece = SceneObject::Create("Piece").AddComponent<SkinnedMeshRenderer>();
    piece.SetMesh(mesh);
    piece.SetMaterials(std::move(materials));
    piece.Bones = bones;
    return piece;
  }
  GameRun Game;
};
}  // namespace

TEST_F(MeshesTest, PiecesBecomeOneMeshWithAPartForEachMaterial) {
  const Handle<Material> felt = Material::Make("unlit"), wool = Material::Make("unlit"), silk = Material::Make("unlit");
  const Ref<SceneObject> idle = SceneObject::Create("Idle"), hand = SceneObject::Create("Hand");
  // Silk is used by this piece alone, so it would show up among the materials if a disabled
  // renderer were merged.
  SkinnedMeshRenderer& off = Piece({silk}, 1, {idle, hand});
  off.SetEnabled(false);
  SkinnedMeshRenderer& whole = SceneObject::Create("Whole").AddComponent<SkinnedMeshRenderer>();
  // The second piece has three parts but two materials, so its last part takes felt again. Felt
  // gathers three triangles and wool one, felt first because it was met first. Each part brings
  // its one moving bone: four times the hand.
  SkinnedMeshRendererUtility::Combine(
      whole, {Piece({felt}, 1, {idle, hand}), Piece({wool, felt}, 3, {idle, hand}), off, nullptr});
  EXPECT_THAT(whole.Materials(), ElementsAre(felt, wool));
  EXPECT_EQ(whole.GetMesh()->SubMeshCount(), 2);
  EXPECT_THAT(whole.Bones, ElementsAre(hand, hand, hand, hand)) << "one for each triangle; none that moves nothing";
  // Merging nothing must clear what the last call left on the renderer.
  SkinnedMeshRendererUtility::Combine(whole, {});
  EXPECT_THAT(whole.Materials(), ElementsAre());
}

TEST_F(MeshesTest, BonesGiveWayToThoseOfTheSameName) {
  const Ref<SceneObject> known = SceneObject::Create("Hand"), other = SceneObject::Create("Hand"),
                         own = SceneObject::Create("Bow");
  // One bone that the map knows, one that it lacks, and one that is missing: replaced, kept with a
  // warning, and passed over in silence.
  SkinnedMeshRenderer& piece = Piece({}, 1, {other, own, nullptr});
  piece.RootBone = other;
  Object listener;
  std::vector<std::string> lines;
  Log::Written.Add(&listener, [&](const LogLine& line) { lines.push_back(line.Text); });
  SkinnedMeshRendererUtility::RemapBones(piece, {{"Hand", known}});
  EXPECT_THAT(piece.Bones, ElementsAre(known, own, Ref<SceneObject>()));
  EXPECT_EQ(piece.RootBone, known);
  EXPECT_THAT(lines, ElementsAre("Cannot find bone Bow to remap Piece"));
}

TEST_F(MeshesTest, ASnapshotGivesBackItsMesh) {
  // Two sub-meshes, so that the order and the count of the parts are tested too.
  const Handle<Mesh> mesh = Piece({}, 2, {nullptr, nullptr}).GetMesh();
  MeshData data, turned;
  data.CopyVerticesFrom(*mesh), data.CopySubMeshesFrom(*mesh), data.CopyUVsFrom(*mesh);
  // Only channel 0 was filled, but the empty ones get an entry as well.
  EXPECT_EQ(data.Uvs.size(), 8u);
  const Handle<Mesh> copy = MakeAsset<Mesh>();
  data.CopyTo(*copy);
  EXPECT_EQ(copy->Vertices(), mesh->Vertices());
  EXPECT_EQ(copy->Uvs(0), mesh->Uvs(0));
  EXPECT_EQ(copy->SubMeshCount(), 2);
  // Index 0 becomes 2, 1 becomes 0 and 2 becomes 1, in both sub-meshes.
  turned.CopySubMeshesFrom(data, {2, 0, 1});
  EXPECT_THAT(turned.GetAllIndices(), ElementsAre(2, 0, 1, 2, 0, 1));
}
