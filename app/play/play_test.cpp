#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "app/play/player.h"
#include "canvas/canvas_raycaster.h"
#include "canvas/label.h"
#include "canvas/selectable.h"
#include "data/files.h"
#include "device/host.h"
#include "game/persistence/saves/save_manager.h"
#include "game/telemetry/vantor_telemetry.h"
#include "input/event_system.h"
#include "loop/session.h"
#include "loop/time.h"
#include "object/type.h"
#include "render/screen.h"
#include "scene/scenes.h"

// Stands on the screen at the object's position, 100 pixels a metre.
class Tile : public Component, public IPointerClick, public IDrag, public IDrop {
  DESCRIBED;

 public:
  void OnPointerClick(const PointerPtr&) override { ++_clicks; }
  void OnDrag(const PointerPtr& event) override { OwnObject().SetPosition(Vec3(event->Position / 100.0f, 0)); }
  void OnDrop(const PointerPtr& event) override { event->Dragged->SetParent(OwnObject(), Keep::World); }
  Rect Place() const {
    Vec3 at = OwnObject().Position() * 100.0f;
    return {at.x - 50, at.y - 50, 100, 100};
  }

 private:
  int _clicks = 0;
};
TYPE(Tile, "Test.Tile") {
  type.Base<Component>();
  type.Field("Clicks", &Tile::_clicks);
}

// Slides to the right for half a second.
class Slide : public Component {
  DESCRIBED;

 public:
  void OnUpdate() override {
    if (Time::Now() < 0.5) OwnObject().SetPosition(OwnObject().Position() + Vec3(10 * Time::Delta(), 0, 0));
  }
};
TYPE(Slide, "Test.Slide") { type.Base<Component>(); }

namespace {
class TileRaycaster : public Raycaster {
 public:
  Ref<Camera> EventCamera() const override { return {}; }
  void Raycast(const PointerPtr& event, std::vector<PointerHit>& hits) override {
    for (const Ref<Tile>& tile : Scenes::FindAll<Tile>()) {
      if (!tile->Place().Contains(event->Position) || (event->Dragging && event->Dragged == Ref(tile->OwnObject())))
        continue;
      PointerHit hit;
      hit.Object = tile->OwnObject();
      hit.Source = this;
      hit.DrawOrder = tile->OwnObject().InstanceId();
      hits.push_back(hit);
    }
  }
};

const PlayShape s_tiles([](const SceneObject& object) -> std::optional<Rect> {
  Ref<Tile> tile = object.GetComponent<Tile>();
  return tile ? tile->Place() : std::optional<Rect>();
});

class PlayTest : public testing::Test {
 protected:
  PlayTest() {
    Screen::SetSize({800, 400});
    Screen::IsDrawn = false;
    SceneObject& system = SceneObject::Create("Events");
    system.AddComponent<PointerModule>();
    system.AddComponent<EventSystem>();
    system.AddComponent<TileRaycaster>();
    Make("Table", {4, 2, 0});
    Make("Mug", {1, 1, 0});
  }
  SceneObject& Make(const char* name, Vec3 at) {
    SceneObject& object = SceneObject::Create(name);
    object.SetPosition(at);
    object.AddComponent<Tile>();
    return object;
  }
  static std::string Play(const std::string& text) {  // what failed
    try {
      Player({ParseScript(text, "test")}, {.OutFolder = Files::Profile()}).Play();
      return "";
    } catch (const Error& error) {
      return error.what();
    }
  }
  Session Run;
};
}  // namespace

TEST_F(PlayTest, AMugIsTappedAndDraggedOntoTheTable) {
  EXPECT_EQ(Play("tap \"Mug\"      # once\n"
                 "expect value \"Mug\" Tile.Clicks == 1\n"
                 "expect not on \"Mug\" \"Table\"\n"
                 "drag \"Mug\" to \"Table\" over 0.3\n"
                 "until on \"Mug\" \"Table\" within 1\n"
                 "expect value \"Table/Mug\" SceneObject.Position near 4 2 0 within 0.1\n"
                 "expect count \"Mug\" == 1\n"),
            "");
}

TEST_F(PlayTest, WhatCarriesSomethingIsTakenBesideIt) {
  SceneObject& plate = Make("Plate", {6, 2, 0});
  Make("Crumb", {6.3f, 2, 0}).SetParent(plate, Keep::World);
  EXPECT_EQ(Play("drag \"Plate\" to 0.25,0.25\n"
                 "expect value \"Plate/Crumb\" SceneObject.Position near 2.3 1 0 within 0.01"),
            "");
}

TEST_F(PlayTest, AFingerWaitsForWhatStillMoves) {
  Make("Cart", {1, 3, 0}).AddComponent<Slide>();
  EXPECT_EQ(Play("finger 1 down \"Cart\"\n"
                 "wait 0.1\n"
                 "finger 1 up\n"
                 "expect value \"Cart\" Tile.Clicks == 0\n"
                 "tap \"Cart\" 3 times\n"
                 "expect value \"Cart\" Tile.Clicks == 3"),
            "");
}

TEST_F(PlayTest, SaysWhatIsWrongAndWhere) {
  struct Case {
    const char *Script, *Message;
  } cases[] = {
      {"\ntap \"Cup\"", "test:2: tap \"Cup\"\n  there is no \"Cup\""},
      {"expect count \"Mug\" > 1", "test:1: expect count \"Mug\" > 1\n  there are 1"},
      {"expect value \"Mug\" Tile.Size == 1", "test:1: expect value \"Mug\" Tile.Size == 1\n  Mug has no Tile.Size"},
      {"until gone \"Mug\" within 0", "test:1: until gone \"Mug\" within 0\n  after 0 s: it is still there"},
      {"clock later", "test:1: expected a span of time such as +3h, found later"},
      {"wait soon", "test:1: expected a number, found soon"},
      {"tap 0.5,0.5 twice", "test:1: nothing should follow before twice"},
      {"tap hat:Red", "test:1: no target begins with \"hat:\""},
      {"tap \"Mug", "test:1: a quoted text has no end"},
  };
  for (const Case& tried : cases) EXPECT_EQ(Play(tried.Script), tried.Message);
  Make("Cat", {1, 1, 0});
  EXPECT_EQ(Play("tap \"Mug\""), "test:1: tap \"Mug\"\n  a finger cannot reach \"Mug\" (Mug): Cat is in the way");
}

TEST_F(PlayTest, AButtonIsTappedByWhatStandsOnIt) {
  SceneObject& screen = SceneObject::Create("Screen");
  screen.AddComponent<Canvas>();
  screen.AddComponent<CanvasRaycaster>();
  SceneObject& shape = SceneObject::Create("Start", screen);
  shape.AddComponent<Image>().Rectangle().SetAnchoredPosition({300, 100});
  int clicks = 0;
  shape.AddComponent<Button>().Clicked.Add(&screen.AddComponent<CanvasGroup>(), [&] { ++clicks; });
  SceneObject::Create("Label", shape).AddComponent<Label>().SetText("<b>Play</b>");
  EXPECT_EQ(Play("tap text:\"Play\"\ntap \"Start\"\nexpect count text:\"Stop\" == 0"), "");
  EXPECT_EQ(clicks, 2);
}

TEST_F(PlayTest, KnowsWhatWasSavedAndReported) {
  SaveManager& saves = SaveManager::Instance();
  saves.Save("Count", 3);
  saves.Save("Volume", 0.25f);
  saves.Save("Name", "3 mugs");
  EXPECT_EQ(Play("expect saved \"Count\" == 3\nexpect saved \"Volume\" < 0.3\nexpect saved \"Name\" == \"3 mugs\""),
            "");
  EXPECT_EQ(Play("expect saved \"Other\" == 3"),
            "test:1: expect saved \"Other\" == 3\n  nothing is saved under that key");

  Host::Current().Analytics->Log("EnterRoom", {{"room", "kitchen"}, {"from", "main menu"}});
  EXPECT_EQ(Play("expect event \"EnterRoom\"\n"
                 "until event \"EnterRoom\" room=kitchen from=\"main menu\" within 1\n"
                 "expect not event \"ExitRoom\""),
            "");
  EXPECT_EQ(Play("expect event \"EnterRoom\" room=hall"),
            "test:1: expect event \"EnterRoom\" room=hall\n"
            "  the last one had {\"room\":\"kitchen\",\"from\":\"main menu\"}");

  Player player({ParseScript("expect event \"LeaveRoom\"", "test")}, {.OutFolder = Files::Profile()});
  VantorTelemetry::LogEvent("LeaveRoom");
  EXPECT_THAT([&] { player.Play(); },
              testing::ThrowsMessage<PlayFailure>(testing::HasSubstr("it was reported, but not listed")));
}
