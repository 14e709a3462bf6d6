// What children make clothes of: each cut as it lies packed, and the whole way from a doll to its new dress.
#include <gtest/gtest.h>

#include <algorithm>
#include <set>

#include "assets/assets.h"
#include "assets/template.h"
#include "data/crypto.h"
#include "data/files.h"
#include "game/characters/character_customization_service.h"
#include "game/characters/customization_set.h"
#include "game/characters/designs/clothing_designer_clothing.h"
#include "game/characters/designs/clothing_designer_item.h"
#include "game/characters/designs/saved_designs.h"
#include "game/characters/editor/appearance_editor.h"
#include "game/core/scene/pictures.h"
#include "game/core/services/core_services.h"
#include "game/designer/rendering/garment_builder.h"
#include "render/renderer.h"
#include "tests/screens/packed_game.h"

// Dolls are small, and so are fingers: whatever can be changed is met from in front or from behind.
TEST(Designs, AreWithinReachOfAFinger) {
  const PackedGame game({});
  for (const std::string name : {"dress", "dungarees", "jumper", "t_shirt", "trousers", "skirt"}) {
    SCOPED_TRACE(name);
    const auto cut = Packaged::Find<ClothingDesignerTemplate>("clothes/designs/" + name);
    ASSERT_TRUE(cut);
    EXPECT_EQ(cut->CustomizationAssets.size(), 8u);
    SceneObject& model = Copy(Packaged::Find<Template>("clothes/designs/" + name)->Root());
    auto& builder = SceneObject::Create("Builder").AddComponent<ClothingDesignerClothingBuilder>();
    builder.SetTemplate(cut);
    builder.Follow(model.GetBelow<SkinnedMeshRenderer>());
    // Dolls front +z.
    const auto meets = [&](std::optional<Vec3> place, auto fits) {
      for (const float way : {-1.0f, 1.0f})
        if (const RayHit hit = place ? builder.Touch({*place - Vec3(0, 0, way), {0, 0, way}}) : RayHit();
            hit && fits(hit.Uv))
          return true;
      return false;
    };
    for (int i = 0; i < int(builder.Colors().size()); ++i)
      EXPECT_TRUE(meets(builder.WhereIsColor(i), [&](Vec2 uv) { return builder.ColorSlotAt(uv) == i; })) << "dye " << i;
    EXPECT_GE(builder.DecalCapacity(), 2);
    for (int i = 0; i < builder.DecalCapacity(); ++i)
      EXPECT_TRUE(meets(builder.WhereIsDecal(i), [&](Vec2 uv) { return builder.DecalSlotAt(uv) == i; }))
          << "sticker " << i;
    const int places = builder.DecalCapacity();
    const auto placesBeside = [&](const std::string& doll) {
      const Handle<Template> body = Packaged::Find<Template>("dolls/" + doll + "/" + doll + ".glb");
      builder.LeaveOutBelow(*Copy(body->Root()).Find("Tail")->GetComponent<SkinnedMeshRenderer>()->GetMesh());
      return builder.DecalCapacity();
    };
    EXPECT_EQ(placesBeside("osiria"), places);
    EXPECT_EQ(placesBeside("fangor"), places - (name != "jumper" && name != "t_shirt"));
    EXPECT_EQ(placesBeside("stonar"), places - 1) << "the last place, and no other, would lie below a shell";
    builder.SetTemplate(cut);
    builder.SetDecal(places - 1, ClothingDesignerDecal{.ID = "Heart"});
    EXPECT_EQ(placesBeside("stonar"), places) << "what is sewn on there stays";
  }
}

namespace {
constexpr int MostFrames = 1200;

void Press(const std::string& path) {
  constexpr int UntilItStandsStill = 30;
  for (int i = 0; i < MostFrames && !PackedGame::Find(path); ++i) PackedGame::Frames(1);
  PackedGame::Frames(UntilItStandsStill);
  PackedGame::Tap(path);
}

// From the choice of a doll to the hanger, undyed.
void MakeADress() {
  Press("Cells/Glacia");
  Press("GoOn");
  Press("Cells/Dress");
  for (const char* step : {"cut", "dyes", "prints", "stickers", "reward"}) {
    SCOPED_TRACE(step);
    Press("GoOn");
  }
}

// Whoever starts the game here comes back here.
void ExpectAnotherVisit() {
  for (int i = 0; i < MostFrames && !PackedGame::Find("Home"); ++i) PackedGame::Frames(1);
  EXPECT_TRUE(PackedGame::Find("Home")) << "the screen has not been left";
}

void KeepOneFor(const std::string& doll) {
  SavedDesigns::New design{.CharacterID = doll, .Garment = Pictures::Encode(*Texture::Make(4, 4))};
  design.Pieces.Set(doll, Packaged::Find<ClothingDesignerTemplate>("clothes/designs/jumper")->PiecesFor(doll));
  const Request<> kept = SavedDesigns::Keep(design);
  while (!kept.IsDone()) PackedGame::Frames(1);
}

bool WearsADesign(const std::string& doll) {
  const auto outfits = CoreServices::Get<ICharacterCustomizationService>();
  const auto worn = CustomizationSet::LoadData(outfits->GetCurrentCustomizationSetPath(doll))->CustomizationGuids();
  EXPECT_FALSE(worn.empty());
  return std::ranges::any_of(worn, [](const auto& piece) { return piece.CustomData && !piece.CustomData->empty(); });
}
}  // namespace

TEST(Designs, AreKeptWhateverTheScreenLacks) {
  for (const std::string missing : {"", "scenes/GarmentCapture", "scenes/CharacterCapture", "designer/Hangs"}) {
    SCOPED_TRACE(missing);
    const PackedGame game({.StartScene = "ClothingDesigner", .Without = missing});
    MakeADress();
    ExpectAnotherVisit();
    EXPECT_EQ(SavedDesigns::All().size(), 1u);
    const std::set<std::string> errors(game.Errors.begin(), game.Errors.end());
    EXPECT_LE(errors.size(), missing.empty() ? 0u : 2u) << testing::PrintToString(errors);
  }
}

TEST(Designs, LeaveTheScreenAlsoOntoAFullDisk) {
  const PackedGame game({.StartScene = "ClothingDesigner"});
  // Where the records' journal is written first.
  Files::Write(Files::JoinInside(Files::Path(Folder::Persistent), "Unfinished.bytes~new/full"), {});
  MakeADress();
  ExpectAnotherVisit();
  EXPECT_FALSE(game.Errors.empty());
}

TEST(Designs, MakeRoomOnlyForAYes) {
  const PackedGame game({.StartScene = "ClothingDesigner"});
  KeepOneFor("Stonar");
  for (int i = 1; i < 10; ++i) KeepOneFor("Osiria");
  MakeADress();
  Press("GoOn");
  Press("Question/Paper/No");
  PackedGame::Frames(60);
  EXPECT_FALSE(PackedGame::Find("Question"));
  EXPECT_TRUE(WearsADesign("Stonar"));
  Press("GoOn");
  Press("Question/Paper/Yes");
  ExpectAnotherVisit();
  EXPECT_EQ(SavedDesigns::All().size(), 10u);
  EXPECT_FALSE(WearsADesign("Stonar")) << "the oldest was Stonar's";
  EXPECT_TRUE(WearsADesign("Osiria"));
  EXPECT_TRUE(WearsADesign("Glacia"));
  EXPECT_TRUE(game.Errors.empty()) << testing::PrintToString(game.Errors);
}

TEST(Designs, AreMadeForAnotherDollIfOneCannotCome) {
  const PackedGame game({.StartScene = "ClothingDesigner", .Without = "dolls/velvetine/body"});
  PackedGame::Frames(60);
  EXPECT_TRUE(PackedGame::Find("Home"));
  EXPECT_FALSE(PackedGame::Find("GoOn"));
  MakeADress();
  ExpectAnotherVisit();
  EXPECT_TRUE(WearsADesign("Glacia"));
}

TEST(Designs, LeaveADollItsClothesIfACutCannotCome) {
  const PackedGame game({.StartScene = "ClothingDesigner"});
  const auto dress = Packaged::Find<CharacterCustomizationAsset>("clothes/designs/dress_velvetine");
  const AssetRef<Template> model = std::exchange(dress->ModelReference, AssetRef<Template>(Guid::Make()));
  const auto worn = [] {
    return CoreServices::Get<IAppearanceEditorService>()->GetCustomizationSet()->Customizations();
  };
  Press("GoOn");
  const size_t pieces = worn().size();
  Press("Cells/Dress");
  PackedGame::Frames(120);
  EXPECT_FALSE(PackedGame::Find("GoOn"));
  EXPECT_EQ(worn().size(), pieces);
  EXPECT_FALSE(std::ranges::count(worn(), dress->ID, &CharacterCustomizationAsset::ID));
  Press("Cells/Jumper");
  Press("GoOn");
  Press("Cells/E98B6FFF");
  dress->ModelReference = model;
}

// A finished design is a picture that fits one model. Whoever lays a cut's cloth otherwise on its texture keeps the
// former model for what children have made: see cuts_compile.cpp.
TEST(Designs, StayOnTheClothThatTheyWereMadeFor) {
  const PackedGame game({});
  struct {
    std::string Cut;
    Vec3 Place;  // near its cloth, on a resting doll
    Vec2 Uv;     // where that lies on the picture
  } const known[] = {
      {"dress", {0.2f, 0.44f, 0}, {0.118f, 0.645f}},          {"dungarees", {-0.08f, 0.15f, 0.08f}, {0.123f, 0.783f}},
      {"jumper", {-0.25f, 0.36f, 0}, {0.713f, 0.56f}},        {"t_shirt", {-0.2f, 0.42f, 0}, {0.731f, 0.465f}},
      {"trousers", {-0.08f, 0.15f, 0.08f}, {0.129f, 0.393f}}, {"skirt", {0, 0.15f, 0.2f}, {0.241f, 0.048f}}};
  for (const auto& [cut, place, uv] : known) {
    SCOPED_TRACE(cut);
    const Guid saved = GuidOfPath("clothes/designs/" + cut + "_velvetine.asset.json");
    const auto piece = Packaged::Find<CharacterCustomizationAsset>(saved.Digits());
    ASSERT_TRUE(piece);
    const auto model = Packaged::Find<Template>(*piece->ModelReference.Text());
    ASSERT_TRUE(model);
    const Mesh& cloth = *Copy(model->Root()).GetBelow<SkinnedMeshRenderer>()->GetMesh();
    const auto away = [&](const Vec3& vertex) { return glm::distance(vertex, place); };
    const size_t nearest = size_t(std::ranges::min_element(cloth.Vertices(), {}, away) - cloth.Vertices().begin());
    EXPECT_LT(glm::distance(cloth.Uvs(0)[nearest], uv), 0.02f)
        << cloth.Uvs(0)[nearest].x << ' ' << cloth.Uvs(0)[nearest].y;
    EXPECT_TRUE(Copy(model->Root()).GetBelow<ClothingDesignerClothing>(Inactive::Include));
  }
}

TEST(Designs, LieInMemoryOnceForAllWhoWearThem) {
  const PackedGame game({.StartScene = "ClothingDesigner"});
  KeepOneFor("Stonar");
  std::vector<Ref<ClothingDesignerClothing>> worn;
  for (const std::string doll : {"stonar", "osiria", "osiria"}) {
    const auto piece = Packaged::Find<CharacterCustomizationAsset>("clothes/designs/jumper_" + doll)->Copy();
    piece->CustomData.Set(ClothingDesignerItem::CustomDataKey, SavedDesigns::All()[0]->ID());
    SceneObject& model = Copy(Packaged::Find<Template>("clothes/designs/jumper")->Root());
    worn.push_back(model.GetBelow<ClothingDesignerClothing>(Inactive::Include));
    worn.back()->Copy(*piece);
    if (worn.size() == 2) PackedGame::Frames(60);  // the third comes when it is there
  }
  std::set<const Texture*> pictures;
  for (const auto& garment : worn)
    pictures.insert(garment->Renderers()[0]->OwnMaterials()[0]->Get<Handle<Texture>>("_MainTex").Get());
  EXPECT_EQ(pictures.size(), 1u);
  EXPECT_EQ((*pictures.begin())->Width(), 4) << "it is the design's";
}
