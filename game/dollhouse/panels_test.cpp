// What lies over a floor while a finger holds something.
#include <gtest/gtest.h>

#include "canvas/canvas_fixture.h"
#include "game/core/authored_object_fixture.h"
#include "game/core/house_layers.h"
#include "game/core/services/core_services.h"
#include "game/core/services/game_event_dispatcher.h"
#include "game/core/set_field_fixture.h"
#include "game/interaction/dragdrop/dollhouse_drag_and_droppable.h"
#include "game/scene/registry/registry_service.h"
#include "game/ui/panels/panel.h"
#include "game/ui/panels/state_panel.h"
#include "render/camera.h"

namespace {
void Tell(SceneObject& object, DragAndDropStatus status, bool isFromTray = false) {
  GameEventDispatcher::DispatchEvent(
      DragAndDropGameEvent{.SceneObjectDragged = object, .Status = status, .CreatedFromTray = isFromTray});
}
constexpr auto Begin = DragAndDropStatus::DragStart, End = DragAndDropStatus::DragEnd;

struct PanelsTest : testing::Test, CanvasFixture {
  SceneObject& Floor = PutObject("Floor", R"({ "active": false,
    "components": { "DollhousePanels": { "CharacterTray": "Dolls/StatePanel", "CharacterTrayButton": "DollsButton/Panel",
                                         "StageEditTray": "Things/Panel", "StageEditTrayButton": "ThingsButton/Panel" } },
    "children": { "Dolls": { "components": { "StatePanel": { "ShownTransitionOnStart": "Hidden" } } },
                  "Things": { "components": { "Panel": {} } },
                  "DollsButton": { "components": { "Panel": { "ShowOnStart": true } } },
                  "ThingsButton": { "components": { "Panel": { "ShowOnStart": true } } } } })");
  SceneObject& Cup = SceneObject::Create("Cup");
  SceneObject &Hare = MakeDoll("Hare"), &Owl = MakeDoll("Owl");

  PanelsTest() {
    for (const Ref<Panel>& panel : Floor.GetAllBelow<Panel>(Inactive::Include))
      for (const char* transition : {"ShowTransition", "HideTransition"})
        SetField(*panel, transition, Handle<TransitionAsset>(MakeAsset<MoveTransitionAsset>()));
    Floor.SetActive(true);
    Frame(), Frame();
  }
  static SceneObject& MakeDoll(const char* name) {
    return PutObject(name, R"({ "components": { "SceneObjectTags": { "Tags": ["Character"] } } })");
  }
  Panel& Named(const char* name) const { return *Floor.Find(name)->GetComponent<Panel>(); }
  StatePanel& Dolls() const { return *Floor.GetBelow<StatePanel>(); }
  // What can be seen at the end of the frame.
  std::string Seen() const {
    Frame();
    std::string seen = Dolls().CurrentTransitionID();
    for (const char* name : {"Things", "DollsButton", "ThingsButton"})
      if (Named(name).IsShownOrShowing()) seen += std::string(" ") + name;
    return seen;
  }
  void OpenThings() const {
    Named("Things").Show();
    Named("ThingsButton").Hide();
  }
};
}  // namespace

TEST_F(PanelsTest, MakeRoomForThings) {
  EXPECT_EQ(Seen(), "Hidden DollsButton ThingsButton");
  OpenThings();
  Tell(Cup, Begin, true);
  Tell(Cup, End);
  EXPECT_EQ(Seen(), "Hidden Things DollsButton") << "a tapped tile lets its thing fall in the same call";
  Tell(Cup, Begin, true);
  EXPECT_EQ(Seen(), "Hidden");
  Tell(Cup, End);
  EXPECT_EQ(Seen(), "Hidden Things DollsButton");
  Tell(Cup, Begin);
  EXPECT_EQ(Seen(), "Hidden");
  Tell(Cup, End);
  EXPECT_EQ(Seen(), "Hidden DollsButton ThingsButton") << "who moves what stands in the room is done with the tray";
  Tell(Cup, Begin);
  EXPECT_EQ(Seen(), "Hidden");
  DestroyNow(Cup);
  EXPECT_EQ(Seen(), "Hidden DollsButton ThingsButton");
}

TEST_F(PanelsTest, MakeRoomForDolls) {
  OpenThings();
  Tell(Hare, Begin);
  EXPECT_EQ(Seen(), "SemiShown");
  Tell(Owl, Begin);
  Tell(Hare, End);
  EXPECT_EQ(Seen(), "SemiShown");
  Tell(Owl, End);
  EXPECT_EQ(Seen(), "Hidden DollsButton ThingsButton");
  Dolls().Show();
  Named("DollsButton").Hide();
  Tell(Owl, Begin);
  EXPECT_EQ(Seen(), "SemiShown");
  Tell(Owl, End);
  EXPECT_EQ(Seen(), "Shown ThingsButton");
  Send<IPointerClick>(Floor, std::make_shared<PointerEvent>());
  EXPECT_EQ(Seen(), "Hidden ThingsButton") << "a tap beside all things; the tray still covers its button's place";
  for (int i = 0; i < 20; ++i) Frame();
  EXPECT_EQ(Seen(), "Hidden DollsButton ThingsButton");
}

TEST_F(PanelsTest, WhatIsHeldBeforeATrayIsDrawnOverIt) {
  RegistryService& registry = CoreServices::Own<IRegistryService>(std::make_unique<RegistryService>());
  SceneObject& eye = SceneObject::Create("Eye");
  eye.SetPosition({0, 0, -10});
  eye.AddComponent<Camera>();
  registry.Add("StageCamera", eye);
  PutObject("Tray", R"({ "components": { "CanvasRect": { "SizeDelta": [400, 300] },
                                         "DraggedRendererLayerSetter": { "Range": "LowerHalf" } },
      "children": { "LowerHalf": { "components": {
          "CanvasRect": { "SizeDelta": [400, 150], "AnchoredPosition": [0, -75] } } } } })",
            {.Parent = Root()});

  SceneObject& cup = PutObject("Mug", R"({ "layer": "IgnoredByRays", "components": { "MeshRenderer": {} },
                                           "children": { "Steam": { "components": { "MeshRenderer": {} } } } })");
  const auto layersAt = [&](float height) {
    cup.SetPosition({0, height, 0});
    for (int i = 0; i < 8; ++i) Frame();
    return std::pair(cup.Layer(), cup.Child(0).Layer());
  };
  Tell(cup, Begin);
  EXPECT_EQ(layersAt(1), std::pair(2, 0));
  EXPECT_EQ(layersAt(-1), std::pair(18, 18));
  EXPECT_EQ(layersAt(1), std::pair(2, 0));
  EXPECT_EQ(layersAt(-1), std::pair(18, 18));
  cup.SetLayer(HouseLayers::Touchable);  // the end of the drag gives the collider its layer back
  Tell(cup, End);
  EXPECT_EQ(layersAt(-1), std::pair(7, 0)) << "a finger finds it again";
}
