#pragma once
// For tests: a small doll and its clothes, packed as the asset compiler packs them.
//
//   DollFixture dolls;                                    // before the Session
//   GameRun game;
//   dolls.Piece("top")                                    // worn on Torso; "bottom", "shoes", "dress", "cape", "bow"
//
// The body, "Mia", has 8 triangles over the bones Root_skn, Spine_skn and Head_skn. The top hides the first three
// triangles, the dress the third to the fifth. The cape brings bones of its own that follow Spine_skn, and the bow
// follows the last bone of the cape. The feather of the hat goes below Head_skn, its pin follows Spine_skn.
#include "assets/asset_fixture.h"
#include "assets/template.h"
#include "data/crypto.h"
#include "game/characters/character.h"
#include "game/characters/character_customization.h"
#include "game/core/startup/initializer.h"
#include "game/visuals/meshes/mesh_data.h"
#include "render/packed_assets.h"

class DollFixture : public AssetFixture {
 public:
  DollFixture() {
    AddPacked<Mesh>("mia.mesh", PackMesh(*Skinned(8)));
    AddPacked<Mesh>("cloth.mesh", PackMesh(*Skinned(1)));
    Add<Template>("mia/body",
                  R"({ "name": "Mia", "components": { "Animator": {} }, "children": {
      "Body": { "components": { "SkinnedMeshRenderer":
        { "Mesh": "#0", "RootBone": "../Root_skn", "Bones": ["../Root_skn", "../Root_skn/Spine_skn"] } } },)" +
                      Bones + "} }",
                  {{"mia.mesh", "Vantor.Engine.Mesh"}});
    Add<CharacterBodyAsset>("mia/body", R"({ "RootBoneName": "Root_skn", "LightProbeOverrideName": "Spine_skn",
      "ModelReference": ")" + Key("mia/body") +
                                            "\" }");
    Add<CharacterAsset>("mia", R"({ "ID": "Mia", "BodyReference": ")" + Key("mia/body") + "\" }");

    const std::string fitted = R"("Cloth": { "components": { "SkinnedMeshRenderer":
        { "Mesh": "#0", "RootBone": "../Root_skn", "Bones": ["../Root_skn", "../Root_skn/Spine_skn"] } } },)" +
                               Bones;
    AddPiece("top", R"("Torso")", fitted, "0, 3, 6");
    AddPiece("bottom", R"("Legs")", fitted);
    AddPiece("shoes", R"("Feet")", fitted);
    AddPiece("dress", R"("Torso", "Legs")", fitted, "6, 9, 12");
    AddPiece("night_top", R"("Torso")", fitted);
    AddPiece("night_bottom", R"("Legs")", fitted);
    AddPiece("bow", R"("Neck")", OwnRig("Bow", "Cape_end"));  // before what it follows
    AddPiece("cape", R"("Back")", OwnRig("Cape", "Spine_skn"));
    AddPiece("hat", R"("Hat")", fitted + R"(, "Feather": {}, "Pin": {})", "", R"(,
      "BoneReparent": { "BoneDatas": [{ "ParentName": "Head_skn", "Bone": "Feather" }] },
      "TransformSync": { "Transforms": [{ "SourceName": "Spine_skn", "DrivenTransform": "Pin" }] })");
    AddPiece("helmet", R"("Hat")", fitted, "3, 9", R"(, "HeadCover": { "Covered": "Body", "Hidden": "#1" })");
    AddPiece("lost", R"("Head")", "");
    AddSet("default", {"top", "bottom", "shoes"});
    AddSet("pyjama", {"night_top", "night_bottom"});
    AddAs("Vantor.Characters.Customization.Assets.CustomizationsDescriptorAsset", "mia/outfits",
          R"({ "CharacterID": "Mia", "DefaultOutfit": ")" + Key("default") + R"(", "FallbackOutfit": ")" +
              Key("pyjama") + "\" }");
    AddAs("Vantor.Characters.CharactersServiceInitializer", "characters", R"({ "CharacterAssets": ["#0"] })",
          {{"mia", "Vantor.Characters.Assets.CharacterAsset"}});
    const std::vector<std::pair<std::string, std::string>> outfits{
        {"mia/outfits", "Vantor.Characters.Customization.Assets.CustomizationsDescriptorAsset"}};
    AddAs(OutfitsInitializer, "outfits", R"({ "CustomizationsDescriptorAssets": ["#0"] })", outfits);
    AddAs(OutfitsInitializer, "updated_outfits",
          R"({ "CustomizationsDescriptorAssets": ["#0"], "TryUpdatingCurrentCharacterSet": true })", outfits);
    Use();
  }

  // Begins the services: "characters", and "outfits" or "updated_outfits".
  static void Start(const std::string& initializer) {
    Packaged::Find<ScriptableInitializer>(initializer)->Initialize();
  }

  static std::string Key(const std::string& path) { return GuidOfPath(path).Digits(); }
  static Handle<CharacterCustomizationAsset> Piece(const std::string& name) {
    return Packaged::Find<CharacterCustomizationAsset>(name);
  }
  static Outfit Pieces(const std::vector<std::string>& names) {
    Outfit outfit;
    for (const std::string& name : names) outfit.push_back(Piece(name));
    return outfit;
  }

 private:
  static constexpr const char* OutfitsInitializer =
      "Vantor.Characters.Customization.CharacterCustomizationServiceInitializer";
  static inline const std::string Bones = R"("Root_skn": { "children": {
    "Spine_skn": { "position": [0, 1, 0], "children": { "Head_skn": {} } } } })";

  static std::string OwnRig(const std::string& name, const std::string& bone) {
    const std::string root = "../" + name + "/" + name + "_root";
    return "\"Cloth\": { \"components\": { \"SkinnedMeshRenderer\": { \"Mesh\": \"#0\", \"RootBone\": \"" + root +
           "\", \"Bones\": [\"" + root + "\", \"" + root + '/' + name + "_end\"] } } }, \"" + name +
           "\": { \"components\": { \"Animator\": {} }, \"children\": { \"" + name + "_root\": { \"children\": { \"" +
           name + "_end\": {} } } } }, \"" + name + '_' + bone + "\": {}";
  }

  void AddPiece(const std::string& name, const std::string& regions, const std::string& children,
                const std::string& hidden = "", const std::string& components = "") {
    if (!children.empty())
      Add<Template>(name,
                    R"({ "components": { "CharacterCustomizationComponent": {})" + components + R"(}, "children": {)" +
                        children + "} }",
                    {{"cloth.mesh", "Vantor.Engine.Mesh"}, {name, "Vantor.Meshes.Assets.PolygonIndexListAsset"}});
    Add<PolygonIndexListAsset>(name, "{ \"Data\": [" + hidden + "] }");
    Add<CharacterCustomizationAsset>(name,
                                     "{ \"ID\": \"" + name + "\", \"CharacterID\": \"Mia\", \"Region\": [" + regions +
                                         "], \"ModelReference\": \"" + Key(name) + "\", \"OmittedPolygons\": \"#0\" }",
                                     {{name, "Vantor.Meshes.Assets.PolygonIndexListAsset"}});
  }
  void AddSet(const std::string& name, const std::vector<std::string>& pieces) {
    std::string places;
    std::vector<std::pair<std::string, std::string>> held;
    for (const std::string& piece : pieces) {
      places += (places.empty() ? "\"#" : ", \"#") + std::to_string(held.size()) + '"';
      held.emplace_back(piece, "Vantor.Characters.Customization.Assets.CharacterCustomizationAsset");
    }
    Add<CustomizationSetAsset>(name, "{ \"Customizations\": [" + places + "] }", held);
  }

  static Handle<Mesh> Skinned(int triangles) {
    const Handle<Mesh> mesh = MakeAsset<Mesh>();
    std::vector<Vec3> vertices;
    std::vector<int> indices;
    for (int i = 0; i < 3 * triangles; ++i) {
      vertices.emplace_back(float(i), float(i % 3), 0.0f);
      indices.push_back(i);
    }
    const size_t count = vertices.size();
    mesh->SetVertices(std::move(vertices));
    mesh->SetIndices(0, std::move(indices));
    std::vector<BoneWeights> weights(count, {{}, {1}});
    for (size_t i = 0; i < count; i += 2) weights[i].Bones[0] = 1;
    mesh->SetSkin(std::move(weights), {Mat4(1), Mat4(1)});
    return mesh;
  }
};
