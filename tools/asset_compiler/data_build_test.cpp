// Small projects are built, and then loaded as the game loads them. Messages: compiler_test.py.
#include "tools/asset_compiler/data_build.h"

#include <gmock/gmock.h>

#include <filesystem>

#include "animation/clip_player.h"
#include "assets/assets.h"
#include "assets/bundle.h"
#include "assets/data_asset.h"
#include "assets/template.h"
#include "audio/audio_clip.h"
#include "data/archive.h"
#include "data/crypto.h"
#include "data/files.h"
#include "data/json.h"
#include "game/scene/arrangement.h"
#include "game/scene/proxies/object_proxy_data.h"
#include "game/scene/theatre/stage.h"
#include "game/serialization/typeless.h"
#include "game/visuals/meshes/mesh_data.h"
#include "game/visuals/sprites/atlas_builder.h"
#include "object/field_value.h"
#include "object/type.h"
#include "physics/collider.h"
#include "render/render_fixture.h"
#include "scene/scenes.h"
#include "text/font.h"
#include "text/font_data.h"
#include "text/font_face.h"

using testing::AllOf;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::StartsWith;

namespace {
void Frames(int count) {
  for (int i = 0; i < count; ++i) FrameLoop::RunFrame(1 / 60.0f);
}

class DataBuildTest : public testing::Test {
 protected:
  DataBuildTest() {
    std::string folder = testing::TempDir() + "project-XXXXXX";
    _home = mkdtemp(folder.data());
    _build = {_home + "/assets", _home + "/cache", _home + "/data", _home + "/generated"};
  }
  ~DataBuildTest() override { std::filesystem::remove_all(_home); }

  void Write(const std::string& path, std::string_view text) { Files::WriteText(_build.Sources + "/" + path, text); }
  void Paint(const std::string& path, int width, int height, uint8_t grey) {
    const Picture picture{width, height, 4, Bytes(size_t(width * height * 4), grey)};
    Write(path, AsText(EncodePicture(picture, PictureFormat::Png)));
  }
  void Borrow(const std::string& path) { Files::Copy("assets/" + path, _build.Sources + "/" + path); }
  void Remove(const std::string& path) { Files::Delete(_build.Sources + "/" + path); }

  // The mistakes. Sessions after it see what was packed.
  std::vector<std::string> Build() {
    Files::UsePackaged("assets");
    const DataBuild::Result result = _build.Run();
    _compiled = result.CompiledCount;
    _furnished = result.FurnishedCount;
    Files::UsePackaged(_build.Output);
    return result.Found.Lines();
  }

  std::string _home;
  DataBuild _build;
  int _compiled = 0, _furnished = 0;
};

// Stands in for a room that saves: a list for its one layer, and a file for each thing with all that lies on it.
class Nursery : public Component, public IArrangedRoom {
 public:
  static constexpr const char* Layer = "0a0a0a0a-0000-0000-0000-000000000001";
  AssetRef<DataAsset> DefaultSave;
  Handle<Material> Spare;

  static std::string Path(const std::string& folder, const std::string& id) {
    return Files::Path(Folder::Persistent) + "/" + folder + "/" + id + ".bytes";
  }

 private:
  std::string LayerGuid(const std::string& layer) const override { return layer == "Props" ? Layer : ""; }

  Request<> Spawn(const ArrangedObject& object, const Place& place) override {
    const auto record = std::make_shared<ObjectProxyData>();
    record->ID = place.ID;
    record->Name = object.Name;
    record->AssetReference = AssetRef<>(object.Placeholder.Id());
    (place.Parent ? _records.at(*place.Parent)->Children : _list.Items)->push_back({place.ID, record->AssetReference});
    _records[place.ID] = record;
    const Request<Ref<SceneObject>> made = object.Placeholder.Instantiate({.Position = object.Position});
    made.Completed().Add(this, [made, record] { record->Position = made.Result()->Position(); });
    return made;
  }

  Request<> SaveAll() override {
    for (const auto& [id, record] : _records) {
      ByteStream stream;
      WriteTypeless(MessagePackSerializer(), stream, *record);
      Files::Write(Path("ObjectProxyData", id.Value()), stream.Take());
    }
    Files::WriteText(Path("Telemetry", "today"), "no part of a room");
    return Files::WriteAsync(Path("ProxyDescriptorList", Layer), MessagePackSerializer().ToBytes(_list));
  }

  ProxyDescriptorList _list;
  std::map<SerializableGuid, std::shared_ptr<ObjectProxyData>> _records;
};

std::shared_ptr<ObjectProxyData> RecordOf(const ProxyDescriptor& listed) {
  ByteStream stream(Files::Read(Nursery::Path("ObjectProxyData", listed.ID->Value())).value());
  return ReadTypeless<ObjectProxyData>(MessagePackSerializer(), stream);
}

std::vector<ProxyDescriptor> Listed(const std::string& id) {
  const Bytes file = Files::Read(Nursery::Path("ProxyDescriptorList", id)).value();
  return *MessagePackSerializer().FromBytes<ProxyDescriptorList>(file)->Items;
}

void Unpack(ByteView archive) {
  for (const TarFile& file : ReadTar(archive))
    Files::Write(Files::Path(Folder::Persistent) + "/" + file.Name, file.Data);
}

std::string Arranged(const std::string& objects, const std::string& more = "") {
  return R"({ "Room": "scenes/Nursery", )" + more + R"("Objects": [)" + objects + "] }";
}

class DefaultSavesTest : public DataBuildTest {
 protected:
  static constexpr const char* Tray = R"({ "Placeholder": "props/tray", "Name": "Tray", "Position": [1, 2, 3],
                                           "Children": [{ "Placeholder": "props/mug", "Name": "Mug" }] })";
  DefaultSavesTest() {
    Write("props/tray.template.json", "{}");
    Write("props/mug.template.json", "{}");
    Write("scenes/Nursery.scene.json", R"({ "objects": [{ "name": "Stage", "components": { "Nursery": {
                                            "DefaultSave": "generated/rooms/nursery.tar" } } }] })");
    Write("rooms/nursery.arrangement.json", Arranged(Tray));
  }
  Bytes Archive() const { return Files::Read(_build.Generated + "/rooms/nursery.tar").value(); }
};
}  // namespace

TYPE(Nursery, "Test.Compiler.Nursery") {
  type.Base<Component>();
  type.Field("DefaultSave", &Nursery::DefaultSave);
  type.Field("Spare", &Nursery::Spare);
}

TEST_F(DefaultSavesTest, AFreshProfileFindsTheRoomFurnished) {
  ASSERT_THAT(Build(), IsEmpty());
  const Session session;
  const Request<Scene> room = Scenes::Load("Nursery", SceneMode::Replace);
  Frames(1);
  const auto archive = Scenes::FindAll<Nursery>().at(0)->DefaultSave.Load();
  Frames(1);
  Unpack(archive.Result()->Data());
  EXPECT_EQ(Files::List(Files::Path(Folder::Persistent), true).size(), 3u);

  const std::vector<ProxyDescriptor> roots = Listed(Nursery::Layer);
  ASSERT_EQ(roots.size(), 1u);
  const auto tray = RecordOf(roots[0]);
  EXPECT_EQ(tray->Position, Vec3(1, 2, 3));
  const auto mug = RecordOf(tray->Children->at(0))->AssetReference.Instantiate();
  Frames(1);
  EXPECT_EQ(mug.Result()->Name(), "mug");
}

TEST_F(DefaultSavesTest, TheNextBuildGivesTheSameBytesAndThingsKeepTheirIdentity) {
  ASSERT_THAT(Build(), IsEmpty());
  const Bytes first = Archive();
  ASSERT_THAT(Build(), IsEmpty());
  EXPECT_EQ(_compiled, 0);
  for (const std::string& folder : {_build.Cache, _build.Generated, _build.Output}) Files::Delete(folder);
  ASSERT_THAT(Build(), IsEmpty());
  EXPECT_EQ(Archive(), first);

  const std::string cup = R"({ "Placeholder": "props/mug", "Name": "Cup" })";
  Write("rooms/nursery.arrangement.json", Arranged(cup + ", " + Tray));
  Write("rooms/later.arrangement.json", Arranged(cup, R"("AddedIn": "1.2.3", )"));
  ASSERT_THAT(Build(), IsEmpty());
  const Session session;
  Unpack(first);
  const ProxyDescriptor tray = Listed(Nursery::Layer).at(0);
  for (const char* key : {"generated/rooms/nursery.tar", "generated/rooms/later.tar"})
    Unpack(Packaged::Find<DataAsset>(key)->Data());
  EXPECT_THAT(Listed(Nursery::Layer), ElementsAre(Listed(Nursery::Layer + std::string("_1.2.3")).at(0), tray));
}

TEST_F(DefaultSavesTest, WhatLaterVersionsAddStandsInAnyNumberOfFilesButOnceEach) {
  const auto add = [&](const char* file, const char* version, const char* thing) {
    Write(std::string("rooms/") + file + ".arrangement.json",
          Arranged(R"({ "Placeholder": "props/mug", "Name": ")" + std::string(thing) + "\" }",
                   R"("AddedIn": ")" + std::string(version) + "\", "));
  };
  Write("scenes/Attic.scene.json", R"({ "objects": [{ "name": "Attic", "parts": ["scenes/Nursery.furniture"] }] })");
  add("party", "1.4.0", "Balloon");
  add("music", "1.4.0", "Drum");
  ASSERT_THAT(Build(), IsEmpty());
  {
    const Session session;
    const Request<Scene> room = Scenes::Load("Attic", SceneMode::Add);
    Frames(1);
    const Ref<Stage> stage = room.Result().Roots()[0]->GetComponent<Stage>();
    const Value fields = ToValue(*Types::Of(*stage).Kind(), dynamic_cast<const void*>(stage.Get()),
                                 [](const Object&) { return Value(); });
    EXPECT_EQ(fields.Get<ValueMap>()->Find("DefaultSaveFiles")->Get<ValueList>()->size(), 3u);
  }
  add("music", "1.4.0", "Balloon");
  EXPECT_THAT(Build(), ElementsAre(HasSubstr("rooms/music.arrangement.json adds a \"Balloon\" already")));
}

TEST_F(DefaultSavesTest, ARoomIsFurnishedAnewForWhatItCouldMeetAlone) {
  const auto furnishedFor = [&](const char* path, const char* text) {
    Write(path, text);
    EXPECT_THAT(Build(), IsEmpty());
    return _furnished;
  };
  Paint("props/cat.png", 2, 2, 1);
  EXPECT_EQ(
      furnishedFor("props/mug.template.json", R"({ "components": { "SpriteRenderer": { "Picture": "props/cat" } } })"),
      1);
  Paint("props/cat.png", 4, 4, 2);
  EXPECT_EQ(furnishedFor("props/bed.template.json", "{}"), 0) << "a changed picture, and a thing that is not there";
  EXPECT_EQ(furnishedFor("props/mug.template.json", R"({ "scale": [2, 2, 2] })"), 1);
  _build.Code.Types["Test.Compiler.Nursery"] = "other";
  EXPECT_EQ(furnishedFor("props/bed.template.json", "{}"), 1);
  EXPECT_EQ(furnishedFor("props/bed.template.json", "{}"), 0);
}

TEST_F(DefaultSavesTest, WhatCannotBeExportedFailsTheBuild) {
  ASSERT_THAT(Build(), IsEmpty());
  const std::pair<std::string, const char*> cases[] = {
      {Arranged(R"({ "Placeholder": "props/mug", "Name": "Mug", "Layer": "Attic" })"), "no layer \"Attic\" for Mug"},
      {Arranged(Tray + std::string(R"(, { "Placeholder": "props/mug", "Name": "Mug" })")), "are called \"Mug\""},
      {R"({ "Room": "scenes/Bare" })", "No stage found."}};
  Write("scenes/Bare.scene.json", R"({ "objects": [] })");
  for (const auto& [text, message] : cases) {
    Write("rooms/nursery.arrangement.json", text);
    EXPECT_THAT(Build(), ElementsAre(HasSubstr(message)));
  }
  Remove("rooms/nursery.arrangement.json");  // only the first pass lets the reference stay open
  EXPECT_THAT(Build(), ElementsAre("scenes/Nursery.scene.json:2: Nursery.DefaultSave: there is no asset "
                                   "\"generated/rooms/nursery.tar\""));
}

TEST_F(DataBuildTest, BundlesFollowChangesThatLeaveTheBytesOfAnAssetAlone) {
  Paint("cat.png", 2, 2, 1);
  Paint("dog.png", 2, 2, 2);
  for (const std::string shown : {"cat", "dog"}) {
    Write("frames/frame.template.json", R"({ "components": { "SpriteRenderer": { "Picture": ")" + shown + "\" } } }");
    ASSERT_THAT(Build(), IsEmpty());
    const Session session;
    EXPECT_EQ(Packaged::Find<Template>("frames/frame")->Root().GetComponent<SpriteRenderer>()->Picture()->Name(),
              shown);
  }
  const std::string id = "0123456789abcdef0123456789abcdef";
  Write("dog.png.import.json", R"({ "id": ")" + id + "\" }");
  ASSERT_THAT(Build(), IsEmpty());
  EXPECT_EQ(_compiled, 2);
  const Session session;
  EXPECT_TRUE(Packaged::Find<Texture>(id));
}

TEST_F(DataBuildTest, TheCacheForgetsNoMistakeAndKnowsTheCompilersVersion) {
  Paint("cat.png", 2, 2, 1);
  Write("a.template.json", R"({ "extends": "base" })");
  Write("base.template.json", R"({ "children": { "Lid": null } })");
  EXPECT_EQ(Build().size(), 1u);
  Remove("a.template.json");
  EXPECT_EQ(Build().size(), 1u);
  Write("base.template.json", "{}");
  ASSERT_THAT(Build(), IsEmpty());
  _build.Code.Language = "other";
  Build();
  EXPECT_EQ(_compiled, 1);
  _build.Code.Packers = "other";
  Build();
  EXPECT_EQ(_compiled, 2);
}

// A machine that ends suddenly leaves files that are cut off, or whose last pages were never written.
TEST_F(DataBuildTest, ADamagedCacheIsMadeAnew) {
  Paint("cat.png", 2, 2, 1);
  ASSERT_THAT(Build(), IsEmpty());
  for (const bool keepsLength : {false, true}) {
    for (const std::string& name : Files::List(_build.Cache)) {
      Bytes entry = *Files::Read(_build.Cache + "/" + name);
      const size_t length = entry.size();
      entry.resize(length - 8);
      if (keepsLength) entry.resize(length);
      Files::Write(_build.Cache + "/" + name, entry);
    }
    ASSERT_THAT(Build(), IsEmpty());
    EXPECT_EQ(_compiled, 1);
  }
}

TEST_F(DataBuildTest, WhatWasReleasedMayMoveOnlyWithItsId) {
  Write("packing.json", R"({ "Saved": ["props"] })");
  Write("props/tea cup.template.json", "{}");
  Write("UI/panel.template.json", "{}");
  _build.IsRelease = true;
  ASSERT_THAT(Build(), IsEmpty());
  _build.IsRelease = false;
  const std::string id = GuidOfPath("props/tea cup.template.json").Digits();
  Remove("UI");
  Remove("props");
  Write("props/cups/tea.template.json", "{}");
  EXPECT_THAT(Build(), ElementsAre("released_ids.txt:1: props/tea cup is gone, but saves may name it; moved? "
                                   "give it its old id " +
                                   id));
  Write("props/cups/tea.template.json", R"({ "id": ")" + id + "\" }");
  EXPECT_THAT(Build(), IsEmpty());
}

TEST_F(DataBuildTest, APlanThatNamesWhatIsNotThereIsRefused) {
  Write("toys/ball.template.json", "{}");
  Write("packing.json", R"({ "Scenes": ["toys/ball"],
                             "Voiceovers": { "en": "voices" },
                             "Packs": [{ "Name": "toys", "Groups": ["Toys", "Books"] }] })");
  EXPECT_THAT(Build(), ElementsAre("packing.json:1: there is no scene called \"toys/ball\"",
                                   "packing.json:2: there is no asset in \"voices\"",
                                   "packing.json:3: there is no group called \"Books\""));
}

TEST_F(DataBuildTest, WhatIsForTheContentServerIsNoPartOfTheGame) {
  const std::string downloads = _home + "/downloads/", bundle = "Bundles/parcels.bundle";
  Write("toys/ball.template.json", "{}");
  Write("parcels/kite.template.json", "{}");
  Write("packing.json", R"({ "Downloads": ["Parcels"] })");
  ASSERT_THAT(Build(), IsEmpty());
  {
    const Session session;
    EXPECT_TRUE(Packaged::Find<Template>("toys/ball"));
    EXPECT_FALSE(Packaged::Find<Template>("parcels/kite"));
    EXPECT_TRUE(AssetBundle::Open(downloads + bundle)->Load<Template>("kite"));
    EXPECT_EQ(ParseJson(*Files::ReadText(downloads + "Manifest.json")),
              Value(ValueMap{{bundle, ValueMap{{"hash", HashFile(Digest::Md5, downloads + bundle)}}}}));
  }
  Write("packing.json", "{}");
  ASSERT_THAT(Build(), IsEmpty());
  EXPECT_THAT(Files::List(downloads, true), IsEmpty());
}

TEST_F(DataBuildTest, EachCornerHasALineAndEachLineAName) {
  Write("Voiceovers/Hello.asset.json", R"({ "type": "TimedAddressedVoiceover" })");
  Write("Voiceovers/more/Hello.asset.json", R"({ "type": "TimedAddressedVoiceover" })");
  Write("floors/Corners.asset.json", R"({ "type": "TagVoiceoverMapAsset", "Entries": [
                                          { "Key": "SubRegionFridge", "Value": "Voiceovers/Hello" },
                                          { "Key": "SubRegionCellar", "Value": "Voiceovers/Hello" }] })");
  const std::vector<std::string> mistakes = Build();
  EXPECT_THAT(mistakes, Contains(HasSubstr("Hello.asset.json:1: there is another line called \"Hello\"")));
  EXPECT_THAT(mistakes, Contains(AllOf(StartsWith("floors/Corners.asset.json:3"), HasSubstr("SubRegionCellar"))));
  EXPECT_THAT(mistakes, Contains("floors/Corners.asset.json:1: there is no line for SubRegionOven"));
}

// Two renderers may disagree by a pixel about an edge.
static bool IsNear(const std::array<int, 4>& color, const Picture& picture, int x, int y) {
  for (int row = std::max(y - 1, 0); row <= std::min(y + 1, picture.Height - 1); ++row)
    for (int column = std::max(x - 1, 0); column <= std::min(x + 1, picture.Width - 1); ++column) {
      const std::array<int, 4> there = RenderFixture::Pixel(picture, column, row);
      if (std::abs(color[0] - there[0]) + std::abs(color[1] - there[1]) + std::abs(color[2] - there[2]) < 260)
        return true;
    }
  return false;
}

// Blender has drawn the same moment of the same clip.
TEST_F(DataBuildTest, ALeftHandWavesOnTheViewersRight) {
  Borrow("shaders/unlit.shader");
  Files::Copy("tests/fixtures/hand/hand.glb", _build.Sources + "/hand.glb");
  Write("waver.template.json", R"({ "extends": "hand.glb", "rotation": [0, 180, 0],
                                    "components": { "ClipPlayer": { "Default": "hand.glb#Wave" } } })");
  ASSERT_THAT(Build(), IsEmpty());
  const Picture expected = DecodePicture(Files::Read("tests/fixtures/hand/waving.png").value()).value();
  {
    RenderFixture view;
    Screen::SetSize({expected.Width, expected.Height});
    Screen::IsDrawn = true;
    Copy(Packaged::Find<Template>("waver")->Root());
    for (int i = 0; i < 16; ++i) view.Frame();
    const Picture seen = Screen::Read();
    int different = 0, redLeft = 0, redRight = 0;
    for (int y = 0; y < seen.Height; ++y)
      for (int x = 0; x < seen.Width; ++x) {
        const auto ours = view.Pixel(seen, x, y);
        different += !IsNear(ours, expected, x, y);
        (x < seen.Width / 2 ? redLeft : redRight) += ours[0] > 200 && ours[1] < 60;
      }
    EXPECT_EQ(redLeft, 0);
    EXPECT_GT(redRight, 100);
    EXPECT_EQ(different, 0);
  }

  // A material of the slot's name wins as soon as there is one, the nearest first.
  for (const std::string folder : {"materials/", ""}) {
    Write(folder + "glow.material.json", R"({ "shader": "unlit" })");
    ASSERT_THAT(Build(), IsEmpty());
    const Session session;
    EXPECT_EQ(Packaged::Find<Template>("waver")->Root().GetBelow<Renderer>()->Materials()[0],
              Packaged::Find<Material>(folder + "glow"));
  }
}

TEST_F(DataBuildTest, ABoxWithoutSizeStandsAroundTheModel) {
  for (const char* path : {"shaders/unlit.shader", "shaders/surface.shader", "props/mug/mug.glb"}) Borrow(path);
  Write("materials/glaze.material.json", R"({ "shader": "unlit" })");
  Write("cup.template.json", R"({ "scale": [2, 2, 2], "components": { "BoxCollider": {} },
      "children": { "Model": { "extends": "props/mug/mug.glb", "position": [0, 1, 0], "rotation": [0, 90, 0],
                                "children": { "Cream": { "active": false } } } } })");
  ASSERT_THAT(Build(), IsEmpty());
  const Session session;
  const auto box = Packaged::Find<Template>("cup")->Root().GetComponent<BoxCollider>();
  const Bounds mug = Packaged::Find<Mesh>("props/mug/mug.glb#Mug")->LocalBounds();
  EXPECT_TRUE(Same(box->Center(), {mug.Center.z, mug.Center.y + 1, -mug.Center.x})) << box->Center().x;
  EXPECT_TRUE(Same(box->Size(), {mug.Size().z, mug.Size().y, mug.Size().x}));
}

TEST_F(DataBuildTest, AllThatASceneHoldsReachesTheDeviceWithIt) {
  Borrow("shaders/unlit.shader");
  Files::Copy("tests/fixtures/hand/hand.glb", _build.Sources + "/hand.glb");
  Paint("night.png", 512, 512, 9);
  Write("night.material.json", R"({ "shader": "unlit", "values": { "_MainTex": "night" } })");
  Write("Room.scene.json", R"({ "objects": [{ "name": "Hidden", "extends": "hand.glb", "active": false },
                                            { "name": "Stage", "components": { "Nursery": { "Spare": "night" } } }] })");
  ASSERT_THAT(Build(), IsEmpty());
  const Session session;
  Screen::IsDrawn = true;
  Scenes::LoadNow("Room", SceneMode::Replace);
  Frames(1);  // without a camera
  for (const char* key : {"hand.glb#Mark", "night"}) EXPECT_GT(Packaged::Find<Texture>(key)->DeviceBytes(), 0u) << key;
}

TEST_F(DataBuildTest, AnAtlasShowsEachPictureAtEachResolution) {
  Borrow("shaders/sprite.shader");
  const std::map<std::string, uint8_t> greys{{"frame_9", 60}, {"frame_10", 120}, {"frame_11", 180}, {"flag", 240}};
  for (const auto& [name, grey] : greys) {
    Picture picture{40, name == "flag" ? 20 : 40, 1};
    picture.Pixels.assign(size_t(picture.Width * picture.Height), grey);
    if (name == "flag") std::fill_n(picture.Pixels.begin(), 40 * 10, 0);  // its lower half
    Write("faces/" + name + ".png", AsText(EncodePicture(picture, PictureFormat::Png)));
    if (name != "flag") continue;
    Write("UI/faces.atlas.json", R"({
      "TextureInfoContainer": ["faces", { "TexturePath": "faces/flag", "Anchor": "Custom", "CustomAnchorY": 0 }],
      "Resolutions": [{ "MaxAtlasSize": 80 }, { "Scale": 2, "MaxAtlasSize": 80 }], "Settings": { "ScaleFactor": 0.05 } })");
    ASSERT_THAT(Build(), IsEmpty());  // the others are noticed when they come
  }
  ASSERT_THAT(Build(), IsEmpty());
  RenderFixture view;
  Screen::IsDrawn = true;
  const auto atlas = Packaged::Find<Template>("UI/faces")->Root().GetComponent<VantorSpriteAtlasData>();
  EXPECT_THAT(atlas->Sprites, ElementsAre("flag", "frame_9", "frame_10", "frame_11"));
  EXPECT_GT(atlas->Resolutions.at(0).MaterialAssetReferences.size(), 1u);
  EXPECT_EQ(atlas->Resolutions.at(1).MaterialAssetReferences.size(), 1u);
  for (const AtlasDataResolution& resolution : atlas->Resolutions)
    for (const auto& [name, sprite] : resolution.SpriteDataList) {
      SCOPED_TRACE(name + " at " + std::to_string(resolution.Scale));
      const Handle<Mesh> quad = MakeAsset<Mesh>();
      quad->SetVertices(sprite.Vertices);
      quad->SetUvs(0, sprite.Uvs);
      quad->SetIndices(0, sprite.Indices);
      const Handle<Material> material = Packaged::Find<Material>(sprite.Material);
      EXPECT_EQ(material->Id().Digits(), sprite.MaterialAssetReferenceGuid);
      SceneObject& shown = view.Put(quad, material).OwnObject();
      view.Frame();
      // The screen has 32 pixels a metre: a frame covers 16 to 47, the flag 32 to 63 and 32 to 47.
      const Int2 low = name == "flag" ? Int2(32, 42) : Int2(16, 16), high(name == "flag" ? 63 : 47, 47);
      EXPECT_NEAR(view.Pixel(low.x, low.y)[0], greys.at(name), 1);
      EXPECT_NEAR(view.Pixel(high.x, high.y)[0], greys.at(name), 1);
      EXPECT_EQ(view.Pixel(low.x - 1, 45)[0] + view.Pixel(40, 48)[0] + view.Pixel(40, low.y - 6)[0], 0);
      DestroyNow(shown);
    }
}

TEST_F(DataBuildTest, AnAtlasHasNoRoomForClearEdgesNorForTheSameTwice) {
  Borrow("shaders/sprite.shader");
  Picture dot{40, 40, 4, Bytes(40 * 40 * 4)};  // 10 pixels wide, 4 from the lower left
  for (int y = 4; y < 14; ++y) std::fill_n(&dot.Pixels[size_t(y * 40 + 4) * 4], 10 * 4, 255);
  for (const char* name : {"dots/left", "dots/right"})
    Write(name + std::string(".png"), AsText(EncodePicture(dot, PictureFormat::Png)));
  Write("dots.atlas.json",
        R"({ "TextureInfoContainer": ["dots"], "Settings": { "DetectIdentical": true, "ScaleFactor": 0.5 } })");
  Write("groups.atlas.json", R"({ "TextureGroupInfoContainers": [["dots/left"], ["dots/right"]],
                                  "Settings": { "DetectIdentical": true, "UseSpriteGroups": true } })");
  ASSERT_THAT(Build(), IsEmpty());
  const Session session;
  const SceneObject& atlas = Packaged::Find<Template>("dots")->Root();
  const AtlasBuilderResolution& built = atlas.GetComponent<VantorSpriteAtlasBuilder>()->Resolutions.at(0);
  EXPECT_EQ(built.Atlases.at(0).ToString(), "16 x 16, 43.75% of wastage");  // with a clear pixel around, and the border
  EXPECT_EQ(built.Reuse(), 0.5f);
  const auto& sprites = atlas.GetComponent<VantorSpriteAtlasData>()->Resolutions.at(0).SpriteDataList;
  EXPECT_EQ(sprites.at("left").Uvs, sprites.at("right").Uvs);
  EXPECT_EQ(sprites.at("left").Vertices.front(), Vec3(-8.5f, -8.5f, 0));

  const auto groups = Packaged::Find<Template>("groups")->Root().GetComponent<VantorSpriteAtlasBuilder>();
  EXPECT_EQ(groups->Resolutions.at(0).Atlases.size(), 2u) << "a texture for each";
  EXPECT_THAT(groups->Resolutions.at(0).TextureGroups,
              ElementsAre(ElementsAre("dots/left.png"), ElementsAre("dots/right.png")));
  ASSERT_EQ(groups->NumberOfAtlases(), 2u);
  EXPECT_EQ(groups->AtlasTextures()[1]->Width(), 16);
  EXPECT_EQ(groups->FinalAtlasWidth, 16);
  EXPECT_EQ(groups->FinalAtlasWastage, 43.75f);
}

// What the build has packed for the game itself.
struct ShippedDataTest : testing::Test {
  ShippedDataTest() { Files::UsePackaged(Data); }
  const std::string Data = std::filesystem::canonical("/proc/self/exe").parent_path() / "data";
  Session Run;
};

TEST_F(ShippedDataTest, AShirtHidesTheChestAndNeitherHandsNorFeet) {
  const MeshData& body = Packaged::Find<MeshDataAsset>("dolls/body")->Data;
  const Handle<Mesh> drawn = Packaged::Find<Mesh>("dolls/fangor/fangor.glb#Body");
  const std::vector<int> indices = body.GetAllIndices();
  EXPECT_EQ(indices.size(), drawn->Indices(0).size());
  EXPECT_EQ(body.Uvs.size(), 8u);
  for (const std::string model : {"clothes/fangor_default/shirt.glb", "clothes/fangor_default/boots.glb"}) {
    const Handle<Template> garment = Packaged::Find<Template>(model);
    const Bounds cloth = garment->Root().GetBelow<MeshRenderer>()->GetMesh()->LocalBounds();
    const std::vector<int>& hidden = Packaged::Find<PolygonIndexListAsset>(model + "#hides_Body")->Data.Indices;
    EXPECT_GT(hidden.size(), 50u);
    for (const int first : hidden)
      for (const size_t corner : {size_t(first), size_t(first) + 2}) {
        const Vec3 place = body.Vertices.at(size_t(indices.at(corner)));
        ASSERT_TRUE(cloth.Contains(place)) << model << ' ' << first;
        ASSERT_TRUE(Same(place, drawn->Vertices().at(size_t(drawn->Indices(0).at(corner))))) << "all dolls alike";
      }
  }
}

TEST_F(ShippedDataTest, LettersOfAllLanguagesComeFromPackedFonts) {
  const std::vector<std::string> installed = std::exchange(Font::Folders, {});
  const auto isOpen = [](const LoadedAsset& asset) { return asset.Path.ends_with(".ttc"); };
  EXPECT_TRUE(Font::Default()->FaceFor(U'é', false).Has(U'é'));
  EXPECT_THAT(Assets::Report(), testing::Not(testing::Contains(testing::Truly(isOpen))));
  for (const char32_t letter : std::u32string(U"家हก"))
    for (const bool bold : {false, true}) EXPECT_TRUE(Font::Default()->FaceFor(letter, bold).Has(letter));
  EXPECT_EQ(FontData::Locate("noto/NotoSansCJK-Regular.ttc")->Offset % 4096, 0u);
  Font::Folders = installed;
}

TEST_F(ShippedDataTest, VoicesLieInABundleOfTheirLanguage) {
  const Ref<AssetBundle> voices = AssetBundle::Open(Data + "/Bundles/Linux/voiceovers.en.bundle");
  ASSERT_TRUE(voices);
  const Handle<AudioClip> line = voices->Load<AudioClip>("NarratorFridge_1");
  const Handle<AudioClip> packaged = Packaged::Find<AudioClip>("voices/narrator/NarratorFridge_1");
  EXPECT_EQ(line->Samples(), packaged->Samples());
  voices->Unload(true);
  EXPECT_FALSE(line);
  EXPECT_TRUE(packaged);
}

TEST_F(ShippedDataTest, MusicIsReadInPlace) {
  const Handle<AudioClip> music = Packaged::Find<AudioClip>("music/cafe/cafe");
  EXPECT_GT(music->Length(), 10);
  EXPECT_EQ(reinterpret_cast<uintptr_t>(music->Open().File->Data().data()) % 4096, 0u);
}

TEST_F(ShippedDataTest, ARecordOfAPropThatThisBuildLacksIsKeptAsItIs) {
  const auto write = [](const ObjectProxyData& record) {
    ByteStream stream;
    WriteTypeless(MessagePackSerializer(), stream, record);
    return stream.Take();
  };
  ObjectProxyData newer;
  newer.ID = SerializableGuid::NewGuid();
  newer.AssetReference = AssetRef<>(std::optional<std::string>("0123456789ABCDEF0123456789abcdef"));
  ByteStream file(write(newer));
  const auto record = ReadTypeless<ObjectProxyData>(MessagePackSerializer(), file);
  const auto made = record->AssetReference.Instantiate();
  Frames(1);
  EXPECT_TRUE(made.IsValid());
  EXPECT_EQ(made.State(), RequestState::Failed);
  EXPECT_TRUE(record->IsValid());
  EXPECT_EQ(write(*record), file.Data());
}
