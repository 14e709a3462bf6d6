#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "assets/asset.h"
#include "assets/template.h"
#include "authored/authoring.h"
#include "authored/extending.h"
#include "authored/node_text.h"
#include "authored/object_builder.h"
#include "loop/session.h"
#include "object/event.h"
#include "object/log.h"
#include "object/type.h"
#include "scene/component.h"

using testing::ElementsAre;

namespace {

enum class Shade { Plain, Striped };

struct ICatch {
  virtual ~ICatch() = default;
};
struct Net : ICatch {
  float Width = 1;
  Event<> Full;
};
struct Hook : ICatch {
  int Size = 2;
};

class Glow : public Component {
 public:
  float Strength = 1;
  int Changes = 0;
  void SetStrength(float strength) { Strength = strength, ++Changes; }
};

class Stand : public Component {
 public:
  Event<float> Turned;
  Event<> Fell;
  Ref<Glow> Light;
  Ref<SceneObject> Top;
  Shade Look = Shade::Plain;
  Color Tint;
  Quat Tilt;
  std::vector<std::unique_ptr<ICatch>> Catches;
  std::map<std::string, int> Places;
  std::array<uint8_t, 2> Legs{4, 4};
  std::string Label = "stand";
  LayerMask Sees;
  int GetHeight() const { return _height; }
  void SetHeight(int height) {
    if (height < 0) throw RangeError("height");
    _height = height;
  }

 private:
  int _height = 3;
};

struct CranePart {
  int Size = 3;
};
class Crane : public Component {
 public:
  int Height = 1;
  Ref<Glow> Lamp;
  std::vector<CranePart> Parts;
  void Author(Authoring& authoring) {
    authoring.Default(Lamp, GetBelow<Glow>());
    if (Height > 10) authoring.Mistake("Height", "it is too high");
    Height = std::min(Height, 10);
    for (CranePart& part : Parts) part.Size = std::min(part.Size, 9);
  }
};

enum class Marks { Hour = 1, Minute = 4 };
class Dial : public Component {
 public:
  std::vector<float> Speeds;
  Vec2 Size;
  int Shown = 0;
  std::string Main = "Hour";
  std::unique_ptr<ICatch> Catch;
};

class Tune : public Asset {
 public:
  std::vector<std::string> Notes;
  float Speed = 1;
  void Author(Authoring&) { Speed = std::min(Speed, 100.0f); }
};

}  // namespace

TYPE(Tune, "Test.Authored.Tune") {
  type.Field("Notes", &Tune::Notes);
  type.Field("Speed", &Tune::Speed);
  type.Authoring(&Tune::Author);
}
TYPE(CranePart, "Test.Authored.CranePart") { type.Field("Size", &CranePart::Size); }
TYPE(Marks, "Test.Authored.Marks") {
  type.Member("Hour", Marks::Hour);
  type.Member("Minute", Marks::Minute);
}
TYPE(Dial, "Test.Authored.Dial") {
  type.Base<Component>();
  type.Field("Speeds", &Dial::Speeds).NonNegative().DisplayName("Turns a minute").ConditionalShow("Shown");
  type.Field("Size", &Dial::Size).NonNegative();
  type.Field("Shown", &Dial::Shown).Bitmask<Marks>();
  type.Field("Main", &Dial::Main).NamedValue<Marks>();
  type.Field("Catch", &Dial::Catch).Except<Hook>();
}
TYPE(Crane, "Test.Authored.Crane") {
  type.Base<Component>();
  type.Field("Height", &Crane::Height);
  type.Field("Lamp", &Crane::Lamp);
  type.Field("Parts", &Crane::Parts);
  type.Authoring(&Crane::Author);
}
TYPE(Shade, "Test.Authored.Shade") {
  type.Member("Plain", Shade::Plain);
  type.Member("Striped", Shade::Striped);
}
TYPE(Net, "Test.Authored.Net") {
  type.Field("Width", &Net::Width);
  type.Event("Full", &Net::Full);
}
TYPE(Hook, "Test.Authored.Hook") { type.Field("Size", &Hook::Size); }
TYPE(Glow, "Test.Authored.Glow") {
  type.Base<Component>();
  type.Field("Strength", &Glow::Strength);
  type.Method("SetStrength", &Glow::SetStrength);
}
TYPE(Stand, "Test.Authored.Stand") {
  type.Base<Component>();
  type.Event("Turned", &Stand::Turned);
  type.Event("Fell", &Stand::Fell);
  type.Field("Light", &Stand::Light);
  type.Field("Top", &Stand::Top);
  type.Field("Look", &Stand::Look);
  type.Field("Tint", &Stand::Tint);
  type.Field("Tilt", &Stand::Tilt);
  type.Field("Catches", &Stand::Catches);
  type.Field("Places", &Stand::Places);
  type.Field("Legs", &Stand::Legs);
  type.Field("Label", &Stand::Label);
  type.Field("Sees", &Stand::Sees);
  type.Field("Height", &Stand::GetHeight, &Stand::SetHeight);
}

namespace {

// Authored files in memory, read as the asset compiler reads them.
class Texts : public ObjectBuilder {
 public:
  Mistakes Found;
  Extending Extended{[this](std::string_view path) -> std::optional<Node> {
                       const auto text = _texts.find(std::string(path));
                       if (text == _texts.end()) return std::nullopt;
                       return ParseAuthored(text->second, path, Found);
                     },
                     Found};

  explicit Texts(std::map<std::string, std::string> texts) : _texts(std::move(texts)) {}
  const Node* Find(const std::string& path) { return Extended.Find(path); }
  std::unique_ptr<SceneObject> Make(const std::string& path) {
    const Node* node = Find(path);
    return node ? Build(*node, "root") : nullptr;
  }

 protected:
  void Mistake(const Node& where, std::string text) override { Found.Add(where, std::move(text)); }
  Object* FindAsset(const Node&, const ReferenceKind&) override { return nullptr; }
  std::string AssetKey(const Node& path, const AssetReferenceKind&) override { return std::string(path.Text()); }

 private:
  std::map<std::string, std::string> _texts;
};

Node Parsed(std::string_view text) {
  Mistakes mistakes;
  std::optional<Node> node = ParseAuthored(text, "expected", mistakes);
  EXPECT_THAT(mistakes.Lines(), ElementsAre());
  return node.value_or(Node());
}

}  // namespace

TEST(Authored, ExtendsMergesThreeLevelsInOrder) {
  Texts files({{"base.template.json", R"({
                  "id": "0123456789abcdef0123456789abcdef", "name": "Base", "layer": 3,
                  "components": {
                    "Stand": { "Label": "old", "Places": { "a": 1, "b": 2 }, "Catches": [{ "type": "Net", "Width": 2 }] },
                    "Glow": {}
                  },
                  "children": { "Lid": { "components": { "Glow:lid": { "Strength": 5 } } }, "Steam": {} },
                  "wire": [ { "on": "Stand.Fell", "call": "Lid/Glow:lid.SetEnabled", "with": false },
                            { "on": "Stand.Turned", "call": "Glow.SetStrength" } ]
                })"},
               {"middle.template.json", R"({
                  "extends": "base",  // a comment
                  "components": {
                    "Glow": null,
                    "Stand": { "Places": { "a": null, "c": 3 }, "Catches+": [{ "type": "Hook" }], "Light": null }
                  },
                  "children": { "Steam": null, "Lid": { "active": false } },
                  "wire": [ { "on": "Stand.Turned", "call": null }, { "on": "Stand.Fell", "call": "SceneObject.SetActive", "with": false } ]
                })"},
               {"top.template.json", R"({
                  "extends": "middle", "layer": 4,
                  "children": { "Lid": { "components": { "Glow:lid": { "Strength": 6 } } },
                                "Spare": { "extends": "middle", "name": "Second" } }
                })"}});
  const Node* top = files.Find("top.template.json");
  EXPECT_THAT(files.Found.Lines(), ElementsAre());
  ASSERT_TRUE(top);
  const char* stand = R"("Stand": { "Label": "old", "Places": { "b": 2, "c": 3 },
                                    "Catches": [{ "type": "Net", "Width": 2 }, { "type": "Hook" }], "Light": null })";
  const char* wire = R"("wire": [ { "on": "Stand.Fell", "call": "Lid/Glow:lid.SetEnabled", "with": false },
                                  { "on": "Stand.Fell", "call": "SceneObject.SetActive", "with": false } ])";
  const std::string expected = std::string("{ \"layer\": 4, \"components\": {") + stand + R"(},
      "children": {
        "Lid": { "components": { "Glow:lid": { "Strength": 6 } }, "active": false },
        "Spare": { "layer": 3, "components": {)" +
                               stand + R"(},
                   "children": { "Lid": { "components": { "Glow:lid": { "Strength": 5 } }, "active": false } }, )" +
                               wire +
                               R"(, "name": "Second" }
      }, )" + wire + "}";
  EXPECT_EQ(*top, Parsed(expected)) << top->Pack().size();
  EXPECT_THAT(files.Extended.SourcesOf("top.template.json"),
              ElementsAre("base.template.json", "middle.template.json", "top.template.json"));
}

TEST(Authored, PartsReachEachOtherAndCountAsIfTheyStoodInTheirWhole) {
  Session session;
  Texts files(
      {{"base.template.json", R"({ "children": { "Shade": { "components": { "Glow": {} } } } })"},
       {"switch.part.json", R"({ "components": { "Stand": { "Light": "/Shade/Glow", "Top": "/Socket", "Height": 4 } },
                                         "children": { "Shade": { "active": false } } })"},
       {"socket.part.json", R"({ "children": { "Socket": { "extends": "base", "components": { "Glow": {} } } },
                                         "wire": [{ "on": "Stand.Turned", "call": "/Shade/Glow.SetStrength" }] })"},
       {"lamp.template.json", R"({ "extends": "base", "parts": ["switch", "socket"],
                                           "components": { "Stand": { "Height": 9 } } })"},
       {"room.template.json", R"({ "children": { "Lamp": { "extends": "lamp" } } })"},
       {"dark.template.json", R"({ "extends": "base", "parts": ["misspelt", "looped"] })"},
       {"misspelt.part.json", R"({ "children": { "Shadee": { "components": { "Glow": {} } } } })"},
       {"looped.part.json", R"({ "parts": ["looped"] })"}});
  const auto room = files.Make("room.template.json");
  ASSERT_THAT(files.Found.Lines(), ElementsAre());
  const Ref<SceneObject> lamp = room->Find("Lamp");
  const Ref<Stand> stand = lamp->GetComponent<Stand>();
  EXPECT_EQ(stand->GetHeight(), 9);
  EXPECT_EQ(stand->Top, lamp->Find("Socket"));
  EXPECT_EQ(lamp->ChildCount(), 2);
  EXPECT_FALSE(lamp->Find("Shade")->IsActiveItself());
  stand->Turned(4);
  EXPECT_EQ(stand->Light->Strength, 4);
  EXPECT_THAT(files.Extended.SourcesOf("room.template.json"),
              ElementsAre("base.template.json", "lamp.template.json", "room.template.json", "socket.part.json",
                          "switch.part.json"));

  files.Find("dark.template.json");
  EXPECT_THAT(
      files.Found.Lines(),
      ElementsAre("looped.part.json:1: parts: \"looped\" is itself made from this file",
                  testing::StartsWith("misspelt.part.json:1: children: is \"Shadee\" the inherited \"Shade\"?")));
}

TEST(Authored, ObjectsAreBuiltFilledAndWired) {
  Session session;
  Layers::SetName(9, "Floor");
  Texts files({{"lamp.template.json", R"({
                  "position": [1, 2, 3], "rotation": [0, 90, 0], "scale": [2, 2, 2], "layer": 5,
                  "components": {
                    "Stand": {
                      "Light": "Shade", "Top": "/Shade/Bulb", "Look": "Striped", "Tint": "#FF000080", "Tilt": [0, 90, 0],
                      "Places": { "shelf": 2 }, "Legs": [1, 2], "Height": 7, "Sees": ["Floor"],
                      "Catches": [{ "type": "Net", "Width": 3, "Full": [{ "call": "Shade/Glow.SetStrength", "with": 8 }] },
                                  { "type": "Hook" }]
                    },
                    "Stand:second": { "enabled": false, "Light": "Shade/Glow:spare" }
                  },
                  "children": {
                    "Shade": {
                      "components": { "Glow": {}, "Glow:spare": { "enabled": false } },
                      "children": { "Bulb": { "components": { "Stand": { "Light": "..", "Top": "/" } } }, "b2": { "name": "Bulb" } }
                    }
                  },
                  "wire": [
                    { "on": "Stand.Turned", "call": "Shade/Glow.SetStrength" },
                    { "on": "Stand.Fell", "call": "Shade/Glow.SetStrength", "with": 9.5 },
                    { "on": "Stand.Fell", "call": "/Shade/Bulb/SceneObject.SetActive", "with": false }
                  ]
                })"},
               {"room.template.json", R"({ "children": { "Lamp": { "extends": "lamp" } } })"}});
  const auto room = files.Make("room.template.json");
  ASSERT_THAT(files.Found.Lines(), ElementsAre());
  SceneObject& copy = Copy(*room);
  for (const SceneObject* lamp : {room->Find("Lamp").Get(), copy.Find("Lamp").Get()}) {
    const Ref<SceneObject> shade = lamp->Find("Shade");
    const Ref<Stand> stand = lamp->GetComponent<Stand>();
    const Ref<Stand> second = lamp->GetComponents<Stand>()[1];
    const std::vector<Ref<Glow>> glows = shade->GetComponents<Glow>();
    EXPECT_EQ(lamp->LocalPosition(), Vec3(1, 2, 3));
    EXPECT_TRUE(Same(lamp->LocalRotation(), FromAngles({0, 90, 0})));
    EXPECT_EQ(lamp->Layer(), 5);
    EXPECT_EQ(stand->Light, glows[0]);
    EXPECT_EQ(stand->Top, shade->Find("Bulb"));
    EXPECT_EQ(stand->Look, Shade::Striped);
    EXPECT_EQ(stand->Tint, (Color{1, 0, 0, 128 / 255.0f}));
    EXPECT_TRUE(Same(stand->Tilt, lamp->LocalRotation()));
    EXPECT_EQ(stand->Places["shelf"], 2);
    EXPECT_EQ(stand->Legs[1], 2);
    EXPECT_EQ(stand->Sees, LayerMask::Of(9));
    EXPECT_EQ(stand->GetHeight(), 7);
    EXPECT_EQ(stand->Label, "stand");
    EXPECT_FALSE(second->IsEnabled());
    EXPECT_EQ(second->Light, glows[1]);
    EXPECT_EQ(shade->Child(1).Name(), "Bulb");
    const Ref<Stand> bulb = shade->Child(0).GetComponent<Stand>();
    EXPECT_EQ(bulb->Light, glows[0]);
    EXPECT_EQ(bulb->Top, Ref<const SceneObject>(lamp));

    stand->Turned(4);
    EXPECT_EQ(glows[0]->Strength, 4);
    dynamic_cast<Net&>(*stand->Catches[0]).Full();
    EXPECT_EQ(glows[0]->Strength, 8);
    stand->Fell();
    EXPECT_EQ(glows[0]->Strength, 9.5f);
    EXPECT_EQ(glows[0]->Changes, 3);
    EXPECT_FALSE(shade->Child(0).IsActiveItself());
  }
}

TEST(Authored, EachMistakeIsToldWithItsLine) {
  struct {
    const char* Text;
    const char* Mistake;
  } const cases[] = {
      {"{\n \"layer\": 1,\n}",
       "3: not JSON: syntax error while parsing object key - unexpected '}'; expected string literal"},
      {"{\n \"layer\": 1,\n\n \"layer\": 2 }", "4: \"layer\" stands already in line 2"},
      {"{ \"components\": {\n \"Lamp\": {} } }", "2: components: there is no component called \"Lamp\""},
      {"{\n \"colour\": 1 }", "2: colour: a scene object has no such key"},
      {"{\n \"layer\": \"Sky\" }", "2: layer: expected the name of a layer or a number from 0 to 31, got \"Sky\""},
      {"{\n \"position\": [1, 2] }", "2: position: expected 3 numbers, got a list of 2"},
      {"{\n \"extends\": \"nothing\" }", "2: extends: there is no nothing.template.json"},
      {"{\n \"parts\": [\"nothing\"] }", "2: parts: there is no nothing.part.json"},
      {"{\n \"extends\": \"broken\" }", "2: extends: \"broken\" is itself made from this file"},
      {"{ \"children\": {\n \"Lid\": null } }", "2: children: there is no inherited \"Lid\" to remove"},
      {"STAND \"Lable\": 1 } } }",
       "3: Stand: there is no field called \"Lable\", only Turned, Fell, Light, Top, Look, Tint, Tilt, Catches, "
       "Places, "
       "Legs, Label, Sees, Height"},
      {"STAND \"Label\": 1 } } }", "3: Stand.Label: expected a text, got 1"},
      {"STAND \"Height\": 1.5 } } }", "3: Stand.Height: expected a whole number, got 1.5"},
      {"STAND \"Height\": -1 } } }", "3: Stand.Height: Not a valid value (height)"},
      {"STAND \"Legs\": [1,\n 256] } } }", "4: Stand.Legs[1]: expected a whole number from 0 to 255, got 256"},
      {"STAND \"Legs\": [1, 2, 3] } } }", "3: Stand.Legs: expected a list of no more than 2, got a list of 3"},
      {"STAND \"Look\": \"striped\" } } }", "3: Stand.Look: expected one of Plain, Striped, got \"striped\""},
      {"STAND \"Tint\": \"red\" } } }",
       "3: Stand.Tint: expected a colour: 3 or 4 numbers or \"#RRGGBBAA\", got \"red\""},
      {"STAND \"Places\": { \"a\":\n true } } } }", "4: Stand.Places[\"a\"]: expected a whole number, got true"},
      {"STAND \"Sees\": [\"Sky\"] } } }", "3: Stand.Sees: There is no layer called \"Sky\" (layers)"},
      {"STAND \"Catches\": [\n { \"type\": \"Glow\" }] } } }",
       "4: Stand.Catches[0]: there is no ICatch called \"Glow\", only Hook, Net"},
      {"STAND \"Light\": \"Shade\" } } }", "3: Stand.Light: there is no \"Shade\""},
      {"STAND \"Light\": \"Stand\" } } }", "3: Stand.Light: expected a Glow, \"Stand\" is a Stand"},
      {"STAND \"Light\": \".\" } } }", "3: Stand.Light: \".\" has no Glow"},
      {"DIAL \"Speeds\": [1, -2] } } }", "3: Dial.Speeds: it cannot be negative"},
      {"DIAL \"Size\": [1, -2] } } }", "3: Dial.Size: it cannot be negative"},
      {"DIAL \"Shown\": [\"Second\"] } } }", "3: Dial.Shown: expected members of Marks, got a list of 1"},
      {"DIAL \"Main\": \"Second\" } } }", "3: Dial.Main: it must be the name of one of Marks"},
      {"DIAL \"Catch\": { \"type\": \"Hook\" } } } }", "3: Dial.Catch: it cannot be a Hook"},
      {"WIRE \"on\": \"Stand.Fallen\", \"call\": \"Stand.SetEnabled\" }] }",
       "3: wire: there is no event of Stand called \"Fallen\", only Turned, Fell"},
      {"WIRE \"on\": \"Glow.Fell\", \"call\": \"Stand.SetEnabled\" }] }", "3: wire: there is no Glow on this object"},
      {"WIRE \"on\": \"Stand.Fell\",\n \"call\": \"Stand.Fall\" }] }",
       "4: wire: there is no method of Stand called \"Fall\", only SetEnabled"},
      {"WIRE \"on\": \"Stand.Fell\",\n \"call\": \"../Lid/Glow.SetStrength\" }] }",
       "4: wire: there is no \"../Lid/Glow\""},
      {"WIRE \"on\": \"Stand.Fell\", \"call\": \"Stand.SetEnabled\" }] }",
       "3: wire: \"Stand.SetEnabled\" takes true or false, which the event does not give; say it in \"with\""},
      {"WIRE \"on\": \"Stand.Fell\", \"call\": \"Stand.SetEnabled\",\n \"with\": 1 }] }",
       "4: wire.with: expected true or false, got 1"},
      {"WIRE \"on\": \"Stand.Fell\", \"call\": null }] }",
       "3: wire: there is no inherited call on \"Stand.Fell\" to drop"},
  };
  for (const auto& [text, mistake] : cases) {
    std::string file(text);
    for (const auto& [sign, meaning] : {std::pair("STAND", "{ \"components\": {\n  \"Stand\": {\n"),
                                        std::pair("DIAL", "{ \"components\": {\n  \"Dial\": {\n"),
                                        std::pair("WIRE", "{ \"components\": { \"Stand\": {} },\n  \"wire\": [{\n")})
      if (file.starts_with(sign)) file.replace(0, std::string_view(sign).size(), meaning);
    Texts files({{"broken.template.json", file}});
    files.Make("broken.template.json");
    EXPECT_THAT(files.Found.Lines(), ElementsAre(std::string("broken.template.json:") + mistake)) << file;
  }
}

TEST(Authored, WholeNumbersCanBeWrittenAsFlags) {
  Session session;
  const std::string text = R"({ "components": { "Dial": {
      "Speeds": [0, 2], "Shown": ["Hour", "Minute"], "Main": "Minute", "Catch": { "type": "Net" } } } })";
  Texts files({{"clock.template.json", text}});
  const auto clock = files.Make("clock.template.json");
  EXPECT_THAT(files.Found.Lines(), ElementsAre());
  EXPECT_EQ(clock->GetComponent<Dial>()->Shown, 5);
}

TEST(Authored, PackedNodesComeBackAndDamagedOnesAreRefused) {
  const Node node = Parsed(R"({ "children": { "a": { "components": { "X": {
      "Path": "/b", "Numbers": [0, -1, 64, 9223372036854775807, -9223372036854775808, 0.1, 1e300], "No": null,
      "Switches": [true, false], "Text": "ü", "Empty": [{}, [], ""] } } } } })");
  const Bytes packed = node.Pack();
  EXPECT_EQ(Node::Unpack(packed), node);

  // Every cut, and every single wrong byte: an error or some other node, never a crash.
  int refused = 0;
  const auto read = [&](const Bytes& bytes) {
    try {
      Node::Unpack(bytes).Pack();
    } catch (const FormatError&) {
      ++refused;
    }
  };
  for (size_t size = 0; size < packed.size(); ++size) read(Bytes(packed.begin(), packed.begin() + ptrdiff_t(size)));
  EXPECT_EQ(refused, int(packed.size()));
  for (size_t place = 0; place < packed.size(); ++place) {
    for (const uint8_t value : {0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 0x7F, 0x80, 0xFF}) {
      Bytes wrong = packed;
      wrong[place] = value;
      read(wrong);
    }
  }
  read(Bytes(100000, 7));  // lists in lists
  EXPECT_GT(refused, int(packed.size()));
}

TEST(Authored, HooksFillWhatTheDataLeavesOutAndTheCompiledNodeKeepsIt) {
  Session session;
  Texts files({std::pair("rig.template.json", R"({
                  "components": { "Crane": { "Height": 12, "Parts": [{ "Size": 1 }, { "Size": 50 }] } },
                  "children": { "Bulb": { "components": { "Crane": { "Height": 2, "Lamp": null }, "Glow": {} } } }
                })")});
  Node node = *files.Find("rig.template.json");
  files.BuildAuthored(node, "rig");
  EXPECT_THAT(files.Found.Lines(), ElementsAre("rig.template.json:2: Crane.Height: it is too high"));
  EXPECT_EQ(node, Parsed(R"({
    "components": { "Crane": { "Height": 10, "Parts": [{ "Size": 1 }, { "Size": 9 }], "Lamp": "/Bulb/Glow" } },
    "children": { "Bulb": { "components": { "Crane": { "Height": 2, "Lamp": null }, "Glow": {} } } } })"));
  const auto rig = files.Build(node, "rig");
  EXPECT_EQ(rig->GetComponent<Crane>()->Lamp, rig->Find("Bulb")->GetComponent<Glow>());
}

TEST(Authored, AssetsExtendAssets) {
  Texts files({{"tune.asset.json",
                R"({ "type": "Tune", "id": "0123456789abcdef0123456789abcdef", "Notes": ["c", "d"], "Speed": 2 })"},
               {"fast.asset.json", R"({ "extends": "tune", "Speed": 200, "Notes+": ["e"], "Title": 1 })"}});
  Node node = *files.Find("fast.asset.json");
  const TypeInfo* type = Types::Find(node.Find("type")->Text());
  const auto asset = type->Make<Asset>();
  files.ReadAuthoredAsset(node, *asset);
  const auto& tune = static_cast<const Tune&>(*asset);
  EXPECT_THAT(tune.Notes, ElementsAre("c", "d", "e"));
  EXPECT_THAT(files.Found.Lines(),
              ElementsAre("fast.asset.json:1: Tune: there is no field called \"Title\", only Notes, Speed"));
  EXPECT_EQ(*node.Find("Speed"), Node(100.0));
}

// As files of moves do with the layers of one controller.
TEST(Authored, WhatIsAppendedGoesIntoItsInheritedNamesake) {
  Texts files({{"idle.controller.json", R"({ "layers": [
                  { "name": "Body", "start": "Idle", "states": { "Idle": {}, "Seat": { "states": { "Sit": {} } } },
                    "transitions": [{ "to": "Idle" }] },
                  { "name": "Eyes", "start": "Open" } ] })"},
               {"dance.controller.json", R"({ "extends": "idle", "layers+": [
                  { "name": "Body", "transitions+": [{ "to": "Dance" }],
                    "states": { "Dance": {}, "Seat": { "states": { "Sway": {} }, "entry+": [{ "to": "Sway" }] } } },
                  { "name": "Ears", "start": "Up" }, { "name": "Ears", "start": "Down" }, { "start": "Nameless" } ] })"}});
  const Node* dance = files.Find("dance.controller.json");
  EXPECT_THAT(files.Found.Lines(), ElementsAre());
  EXPECT_EQ(*dance, Parsed(R"({ "layers": [
      { "name": "Body", "start": "Idle",
        "states": { "Idle": {}, "Seat": { "states": { "Sit": {}, "Sway": {} }, "entry": [{ "to": "Sway" }] }, "Dance": {} },
        "transitions": [{ "to": "Idle" }, { "to": "Dance" }] },
      { "name": "Eyes", "start": "Open" },
      { "name": "Ears", "start": "Up" }, { "name": "Ears", "start": "Down" }, { "start": "Nameless" } ] })"));
}

TEST(Authored, TheGameLogsWhatDoesNotFitOnceAndBuildsTheRest) {
  struct GameReader : ObjectBuilder {
    using ObjectBuilder::ObjectBuilder;
    Object* FindAsset(const Node&, const ReferenceKind&) override { return nullptr; }
    std::string AssetKey(const Node& path, const AssetReferenceKind&) override { return std::string(path.Text()); }
  };
  Session session;
  const Bytes packed =
      Parsed(R"({ "components": { "Gone": {}, "Stand": { "Light": "Lid", "Size": 2, "Label": "kept" } },
                                   "wire": [{ "on": "Stand.Fell", "call": "Lid/Glow.Vanish" }] })")
          .Pack();
  std::vector<std::string> lines;
  Object listener;
  Log::Written.Add(&listener, [&](const LogLine& line) { lines.push_back(line.Text); });
  for (int i = 0; i < 2; ++i) {
    const auto object = GameReader("props/shelf").Build(Node::Unpack(packed), "shelf");
    EXPECT_EQ(object->GetComponent<Stand>()->Label, "kept");
  }
  EXPECT_THAT(lines, ElementsAre("props/shelf: components: there is no component called \"Gone\"",
                                 "props/shelf: Stand.Light: there is no \"Lid\"",
                                 testing::StartsWith("props/shelf: Stand: there is no field called \"Size\""),
                                 "props/shelf: wire: there is no \"Lid/Glow\""));
}
