#include "tools/look/sheet.h"

#include <filesystem>
#include <map>
#include <set>
#include <sstream>

#include "loop/frame_loop.h"
#include "render/by_hand_fixture.h"
#include "render/effects.h"
#include "render/particles/particles.h"
#include "render/particles/trail.h"
#include "render/screen.h"
#include "scene/scenes.h"
#include "text/world_text.h"
#include "tools/look/stage.h"

namespace {
constexpr int Columns = 8, TileSize = 240, MoodWidth = 640, MoodHeight = 400, WordsLayer = 8;
constexpr Color Coral{0.95f, 0.45f, 0.4f}, Gold{1, 0.8f, 0.3f}, Teal{0.3f, 0.7f, 0.68f}, Plum{0.3f, 0.2f, 0.42f};

using Values = std::vector<std::pair<NameHash, ShaderValue>>;

Handle<Material> Make(std::string_view shader, const Values& values = {}) {
  Handle<Material> material = Material::Make(shader);
  for (const auto& [name, value] : values) material->Set(name, value);
  return material;
}

Handle<Texture> TextureOf(const Picture& picture) {
  Handle<Texture> texture = Texture::Make(1, 1, true);
  texture->SetPicture(picture);
  return texture;
}
Handle<Texture> Load(const std::string& name) {
  return TextureOf(DecodePicture(ReadFile("assets/" + name + ".png")).value());
}
Handle<Texture> Ramp() {
  Handle<Texture> ramp = TextureOf({3, 1, 4, {70, 40, 100, 255, 240, 110, 110, 255, 255, 235, 170, 255}});
  ramp->WrapMode = Wrap::Clamp;
  return ramp;
}

SceneObject& Doll(const std::string& name, const std::string& place = "0,0,0,170",
                  const std::string& clip = "daily.glb/Idle/0") {
  return Place("assets/dolls/" + name + "/" + name + ".glb@" + place + ":assets/clips/doll/" + clip);
}
SceneObject& Prop(const std::string& name, const std::string& place) {
  return Place("assets/props/" + name + ".glb@" + place);
}
template <class F>
void ForEachMaterial(SceneObject& model, F call) {
  for (const Ref<Renderer>& renderer : model.GetAllBelow<Renderer>())
    for (const Handle<Material>& material : renderer->OwnMaterials()) call(*material);
}

// Upright, as high as a doll.
MeshRenderer& Card(Handle<Material> material) {
  MeshRenderer& card = SceneObject::Create("Card").AddComponent<MeshRenderer>();
  card.OwnObject().SetLocalPose({{0, 0.6f, 0}, {1, 0, 0, 0}, Vec3(0.55f)});
  card.SetMesh(FullScreenQuad());
  card.SetMaterials({std::move(material)});
  return card;
}
MeshRenderer& Floor(Handle<Material> material = Make("surface", {{"_Color", Color{0.93f, 0.85f, 0.72f}}})) {
  MeshRenderer& floor = Card(std::move(material));
  floor.OwnObject().SetLocalPose({{}, FromAngles({90, 0, 0}), Vec3(3)});
  floor.CastsShadows = false;
  return floor;
}
WorldText& Words(const std::string& words, float size) {
  WorldText& text = SceneObject::Create("Words").AddComponent<WorldText>();
  text.SetText(words);
  text.CharacterSize = size;
  text.OwnColor = Plum;
  text.Pivot = Alignment::MiddleCenter;
  return text;
}

class Sheet {
 public:
  explicit Sheet(Stage& stage);
  Picture Draw();

 private:
  void Moods();
  void Solids();
  void Garments();
  void IconsAndOutlines();
  void Effects();
  void Cards();

  // What `build` puts up stands for one picture. Its title begins with the shaders that it shows.
  void Tile(const std::string& title, const std::function<void()>& build);
  void Shoot(const std::string& title, Int2 size, std::vector<Picture>& into);
  void Aim(Vec3 position, float down);

  Stage& _stage;
  Camera& _captions = SceneObject::Create("Captions").AddComponent<Camera>();
  std::vector<Picture> _moods, _tiles;
  std::set<std::string> _shown;
  Handle<Texture> _icon;
};

Sheet::Sheet(Stage& stage) : _stage(stage) {
  stage.Eye.Mask = LayerMask::AllBut(WordsLayer);
  _captions.Mask = LayerMask::Of(WordsLayer);
  _captions.Depth = 1;
  _captions.IsOrthographic = true;
  _captions.Background = {1, 0.97f, 0.92f, 1};
  _captions.OrthographicSize = 10;
  _captions.OwnObject().SetPosition({0, 0, -1});
}

void Sheet::Aim(Vec3 position, float down) {
  _stage.Eye.OwnObject().SetPosition(position);
  _stage.Eye.OwnObject().SetAngles({down, 0, 0});
}

void Sheet::Shoot(const std::string& title, Int2 size, std::vector<Picture>& into) {
  Screen::SetSize(size);
  _captions.Viewport = {0, 0, 1, 20 / float(size.y)};
  SceneObject& caption = Words(title, 13).OwnObject();
  caption.SetLayer(WordsLayer);
  FrameLoop::RunFrame(1 / 30.0f);
  into.push_back(Screen::Read());
  DestroyNow(caption);
}

void Sheet::Tile(const std::string& title, const std::function<void()>& build) {
  std::istringstream names(title.substr(0, title.find(':')));
  for (std::string name; names >> name;) _shown.insert(name);
  const Scene stage = Scenes::Active(), own = Scenes::Create("Tile");
  Scenes::SetActive(own);
  Screen::SetSize({TileSize, TileSize});
  Aim({0, 1.05f, -3}, 9);
  build();
  Shoot(title, {TileSize, TileSize}, _tiles);
  Scenes::SetActive(stage);
  for (const Ref<SceneObject>& root : own.Roots()) DestroyNow(root);
}

void Sheet::Moods() {
  struct Mood {
    const char* Name;
    Color Sun;
    float Strength, Lamp;
    Vec3 Angles;
    LightAround Around;
  };
  const Mood moods[] = {
      {"dusk",
       {1, 0.68f, 0.5f},
       1.1f,
       1.5f,
       {18, 48, 0},
       {{0.72f, 0.62f, 0.82f}, {0.85f, 0.7f, 0.7f}, {0.75f, 0.55f, 0.5f}}},
      {"night",
       {0.6f, 0.7f, 1},
       0.35f,
       6,
       {40, -30, 0},
       {{0.44f, 0.46f, 0.7f}, {0.62f, 0.57f, 0.72f}, {0.46f, 0.38f, 0.52f}}},
      {"afternoon", _stage.Sun.Tint, _stage.Sun.Intensity, 0, _stage.Sun.OwnObject().Angles(), {}},
  };
  SceneObject& all = SceneObject::Create("Kitchen");
  Light& lamp = SceneObject::Create("Lamp", all).AddComponent<Light>();
  lamp.OwnObject().SetPosition({-0.05f, 1.7f, -0.7f});
  lamp.Tint = {1, 0.77f, 0.42f};
  lamp.Range = 3.5f;
  for (SceneObject* model :
       {&PlaceRoom("assets/rooms/kitchen/kitchen.glb@0,0,0,180"), &Prop("fridge/fridge", "-1.5,0,0.5,180"),
        &Prop("oven/oven", "-0.75,0,0.55,180"), &Prop("dining_table/dining_table", "1.2,0,0.4,180"),
        &Doll("velvetine", "-0.35,0,-0.3,165", "company.glb/Waving/0.6+smile=1"),
        &Doll("fangor", "0.35,0,-0.2,195", "dances.glb/Dancing1/0.4"), &Doll("howlina", "-1.3,0,-0.4,160"),
        &Doll("boltessa", "1.4,0,-0.45,200")})
    model->SetParent(all, Keep::World);
  for (const bool isNear : {false, true})
    for (const Mood& mood : moods) {
      _stage.Sun.Tint = mood.Sun;
      _stage.Sun.Intensity = mood.Strength;
      _stage.Sun.OwnObject().SetAngles(mood.Angles);
      static_cast<LightAround&>(_stage.Sky) = mood.Around;
      lamp.Intensity = mood.Lamp;
      isNear ? Aim({0, 1.1f, -2.9f}, 9) : Aim({0, 1.6f, -6.2f}, 4.5f);
      Shoot(mood.Name, {MoodWidth, MoodHeight}, _moods);
    }
  DestroyNow(all);
}

void Sheet::Solids() {
  Tile("surface: felt", [] { Floor(), Doll("osiria"); });
  Tile("surface: wood", [] { Floor(), Prop("small_furniture/chair", "0,0,0,150,1.6"); });
  Tile("surface: paper", [] { Floor(), Prop("books/book_pile", "0,0,0,150,3.5"); });
  Tile("surface: glaze", [] { Floor(), Prop("crockery/teapot", "0,0,0,170,3.5"); });
  Tile("clip_fade: surface, cut", [] {
    SceneObject& doll = Doll("tidelle");
    ForEachMaterial(doll, [](Material& material) {
      material.SetKeyword("_CLIPPING_ON", true);
      material.Set("_Clipping", 1);
      material.Set("_ClipHeight", 0.85f);
    });
    for (const Ref<Renderer>& renderer : doll.GetAllBelow<Renderer>()) {
      std::vector<Handle<Material>> materials = renderer->Materials();
      materials.push_back(Make("clip_fade", {{"_ClipHeight", 0.85f}}));
      renderer->SetMaterials(materials);
    }
  });
  Tile("surface: painted over", [] {
    Handle<Material> wall = Make(
        "surface", {{"_TilingTex", Load("screens/wallpapers/wall_hall")}, {"_TilingColor", Color{1, 0.85f, 0.85f}}});
    wall->SetKeyword("_RETEXTURABLE_ON", true);
    Floor(), Card(wall);
  });
  Tile("surface: lightmap and probe", [] {
    MeshRenderer& floor = Floor();
    const Handle<Mesh> shape = floor.GetMesh()->Copy();
    shape->SetUvs(1, shape->Uvs(0));
    floor.SetMesh(shape);
    floor.Lightmap = 0;
    floor.LightmapPlace = {3, 1, -1, 0};
    floor.UsesProbes = false;
    Lighting::Lightmaps() = {{Ramp()}};
    Doll("glacia").AddComponent<LightProbe>().Light.AddLight({1, 0, -0.5f}, Coral, 3);
    Lighting::RebuildProbes();
  });
  Lighting::RemoveProbes();
  Tile("liquid glass", [] {
    SceneObject& juice = Prop("crockery/juice", "0,0,0,180,5");
    Renderer& drink = *juice.Find("Liquid")->GetComponent<Renderer>();
    const Bounds box = drink.WorldBounds();
    const float level = box.Min().y + 0.8f * box.Size().y - drink.OwnObject().Position().y;
    drink.SetMaterials({Make("liquid", {{"_FillAmount", 0.2f},
                                        {"_Height", box.Size().y},
                                        {"_WobbleX", 0.15f},
                                        {"_FillWorldPosition", Vec4(0, level, 0, 0)},
                                        {"_TopLayerColor", Coral},
                                        {"_MiddleLayerColor", Gold},
                                        {"_BottomLayerColor", Teal}})});
    Floor();
  });
  Tile("ramp", [] {
    ForEachMaterial(Doll("stonar"), [](Material& material) {
      if (!material.Get<Handle<Texture>>("_MainTex")) return;
      material.SetShader(Shaders::Find("ramp"));
      material.Set("_RampTex", Ramp());
    });
    Floor();
  });
}

void Sheet::Garments() {
  const Handle<RenderTexture> square = RenderTexture::Make({.Width = 1024, .Height = 1024, .Mips = true});
  Tile("surface: the garment, worn", [&] {
    Floor(), Place("assets/dolls/velvetine/velvetine.glb@0,0,0,180");
    MeshRenderer& dress = *Place("assets/clothes/velvetine_default/dress.glb@0,0,0,180").GetBelow<MeshRenderer>();
    Handle<Material> cloth = Make("garment", {{"_Color0", Teal},
                                              {"_Pattern", 1},
                                              {"_PatternColor1", Gold},
                                              {"_PatternColor2", Coral},
                                              {"_PatternColor3", Plum},
                                              {"_PatternTex", Load("screens/patterns/flowers")}});
    cloth->SetKeyword("_PATTERN_ENABLED", true);
    cloth->SetTiling("_PatternTex", {3, 3}, {});
    Handle<Material> sticker = Make("sticker", {{"_MainTex", Load("screens/stickers/heart")}, {"_Rotation", 15}});
    sticker->SetTiling("_MainTex", {6, 6}, {0.25f, 0.3f});
    ByHand::Unwrap(square, dress.GetMesh(), {cloth, sticker});
    dress.OwnMaterials()[0]->Set("_MainTex", square);
    Aim({0, 0.6f, -1.8f}, 7);
  });
  Tile("garment sticker: flat", [&] { Card(Make("unlit", {{"_MainTex", square}})); });
}

void Sheet::IconsAndOutlines() {
  std::shared_ptr<CommandList> outline;
  Tile("outline outline_mask outline_mark", [&] {
    outline = ByHand::Outline(_stage.Eye, Doll("glacia", "-0.1,0,0.3,170").GetAllBelow<Renderer>(), {}, Gold);
    _stage.Eye.Attach(CameraMoment::AfterTransparent, outline);
    Floor(), Prop("dining_table/dining_table", "0.6,0,-0.5,180");
  });
  _stage.Eye.Detach(CameraMoment::AfterTransparent, outline);
  ByHand::Icon icon;
  Tile("shrink: an icon", [&] {
    SceneObject& doll = Doll("velvetine", "0,-0.1,0,170", "company.glb/Waving/0.6+smile=1");
    Camera& camera = SceneObject::Create("Icons", _stage.Eye.OwnObject()).AddComponent<Camera>();
    camera.CopyFrom(_stage.Eye);
    icon = ByHand::CaptureIcon(camera, doll.GetAllBelow<Renderer>(), {256, 256});
    DestroyNow(camera.OwnObject());
    DestroyNow(doll);
    _icon = TextureOf(icon.Colors);
    Card(Make("sprite", {{"_MainTex", _icon}}));
  });
  Tile("silhouette", [&] { Card(Make("unlit", {{"_MainTex", TextureOf(icon.Silhouette)}})); });
  Tile("inverse: the icon's outline", [&] { Card(Make("unlit", {{"_MainTex", TextureOf(icon.Outline)}})); });
}

void Sheet::Effects() {
  SceneObject& eye = _stage.Eye.OwnObject();
  const Color background = _stage.Eye.Background;
  Tile("blur", [&] { Floor(), Doll("fangor"), eye.AddComponent<Blur>(); });
  DestroyNow(eye.GetComponent<Blur>());
  Tile("bright add: bloom", [&] {
    const Handle<PostProfile> profile = MakeAsset<PostProfile>();
    profile->Bloom.emplace();
    eye.AddComponent<PostProcess>().Profile = profile;
    Doll("howlina", "-0.3,0,0,170"), Prop("lamps/star_light", "0.45,0,0,180,2");
    _stage.Eye.Background = Plum;
  });
  DestroyNow(eye.GetComponent<PostProcess>());
  _stage.Eye.Background = background;
  Tile("mirror", [&] {
    Floor(), Doll("stonar", "-0.3,0,-0.4,40,0.8");
    Camera& camera = SceneObject::Create("Mirror").AddComponent<Camera>();
    camera.CopyFrom(_stage.Eye);
    camera.Depth = -1;
    camera.FieldOfView = 70;
    camera.Background = {0.8f, 0.9f, 0.95f};
    camera.OwnObject().SetWorldPose({{0.2f, 0.6f, 0.6f}, FromAngles({0, 195, 0}), Vec3(1)});
    camera.SetTarget(RenderTexture::Make({.Width = 256, .Height = 256, .DepthBits = 8}));
    Card(Make("mirror", {{"_MainTex", camera.Target()}})).OwnObject().SetPosition({0.25f, 0.6f, 0.6f});
  });
  Tile("blob_shadow", [] {
    Floor().OwnObject().SetLocalScale(Vec3(9));
    Floor(Make("blob_shadow", {{"_MainTex", Load("Sprites/Circle")}})).OwnObject().SetLocalScale(Vec3(0.35f));
    Prop("toys/ball", "0,0.3,0,0,3").GetBelow<Renderer>()->CastsShadows = false;
  });
  Tile("particle: and a trail", [] {
    ParticleSystem& sparks = SceneObject::Create("Sparks").AddComponent<ParticleSystem>();
    sparks.EmissionRate = 70, sparks.StartSpeed = 3.5f, sparks.Gravity = 0.6f, sparks.ShapeSize = {0.05f, 0, 16};
    sparks.StartColor = {ParticleColorMode::TwoColors, Coral, Gold};
    TrailRenderer& trail = SceneObject::Create("Star").AddComponent<TrailRenderer>();
    trail.Colors.Colors = {{0, Teal}, {1, Plum}};
    Screen::IsDrawn = false;
    for (float turn = 0; turn < 6; turn += 0.2f) {
      trail.OwnObject().SetPosition({0.55f * std::cos(turn), 0.6f + 0.5f * std::sin(turn), 0});
      FrameLoop::RunFrame(1 / 30.0f);
    }
    Screen::IsDrawn = true;
  });
  for (const char* shader : {"copy", "fade", "depth_test"})
    Tile(shader, [&] {
      Doll("boltessa");
      const Handle<RenderTexture> picture = RenderTexture::Make({.Width = 256, .Height = 256, .DepthBits = 16});
      CommandList list;
      list.SetTarget(picture);
      list.Clear(Teal, 1.0f);
      list.Blit(ByHand::Capture(_stage.Eye, {256, 256}), picture, Make(shader, {{"_Opacity", 0.5f}}));
      list.Run();
      Card(Make("unlit", {{"_MainTex", picture}})).OwnObject().SetPosition({0, 0.7f, -0.8f});
      _stage.Eye.Background = background;
    });
}

void Sheet::Cards() {
  const Values vertical{{"_PositionTop", 0.8f}, {"_PositionBottom", 0.4f}};
  const Values horizontal{{"_PositionTop", -0.15f}, {"_PositionBottom", 0.2f}};
  for (const auto& [shader, values] : {std::pair("clip_text_vertical", vertical), {"clip_text_horizontal", horizontal}})
    Tile(shader, [&shader = shader, &values = values] {
      WorldText& text = Words("Doll\nHouse", 0.3f);
      text.OwnObject().SetPosition({0, 0.6f, 0});
      text.SetMaterials({Make(shader, values)});
    });
  const std::map<std::string, Values> values = {
      {"clip_vertical", vertical},
      {"clip_horizontal", horizontal},
      {"canvas_grayscale", {{"_GrayscaleBaseColor", Teal}, {"_GrayscaleOutlineColor", Plum}}},
      {"canvas_ramp", {{"_ColorRampTex", Ramp()}}},
      {"icon_flash", {{"_FlashAmount", 0.5f}, {"_MaskTex", Load("Sprites/Heart")}}},
      {"shine", {{"_ShineLocation", 0.75f}, {"_ShineWidth", 0.12f}}},
  };
  std::set<std::string> library;
  for (const auto& file : std::filesystem::directory_iterator("assets/shaders"))
    if (file.path().extension() == ".shader") library.insert(file.path().stem().string());
  for (const std::string& shader : library) {
    if (_shown.contains(shader)) continue;
    Tile(shader, [&] {
      const Handle<Material> material = Make(shader, values.contains(shader) ? values.at(shader) : Values());
      material->Set("_MainTex", _icon);
      material->SetKeyword("USE_GRAYSCALE_COLORING", true);
      Card(material);
    });
  }
}

// Rows count from the top.
void Paste(const Picture& part, Int2 corner, Picture& whole) {
  for (int y = 0; y < part.Height; ++y)
    for (int x = 0; x < part.Width; ++x) {
      const size_t row = size_t(whole.Height - corner.y - part.Height + y);
      std::copy_n(&part.Pixels[size_t(y * part.Width + x) * 4], 3,
                  &whole.Pixels[(row * size_t(whole.Width) + size_t(corner.x + x)) * 4]);
    }
}

Picture Sheet::Draw() {
  Moods();
  Solids();
  Garments();
  IconsAndOutlines();
  Effects();
  Cards();
  const int tiles = int(_tiles.size()), top = 2 * MoodHeight;
  Picture whole{Columns * TileSize, top + (tiles + Columns - 1) / Columns * TileSize};
  whole.Pixels.assign(size_t(whole.Width) * size_t(whole.Height) * 4, 255);
  for (int i = 0; i < int(_moods.size()); ++i) Paste(_moods[size_t(i)], {i % 3 * MoodWidth, i / 3 * MoodHeight}, whole);
  for (int i = 0; i < tiles; ++i)
    Paste(_tiles[size_t(i)], {i % Columns * TileSize, top + i / Columns * TileSize}, whole);
  return whole;
}
}  // namespace

Picture ContactSheet(Stage& stage) { return Sheet(stage).Draw(); }
