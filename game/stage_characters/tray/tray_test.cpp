/*
 * Tests how one cell of the dolls' tray answers a finger: scrolling, tapping, being taken and
 * being pulled out. The fixture authors a tray of 400 by 100 with a scrolling row and one cell.
 * Its handlers append a word to Told for each signal, so a test checks both which signals came and
 * in what order.
 */
#include <gtest/gtest.h>

#include "canvas/canvas_fixture.h"
#include "game/core/authored_object_fixture.h"
#include "game/stage_characters/tray/character_tray_layout.h"
#include "game/ui/pointer/drag_out.h"
#include "game/ui/widgets/vui_scroll_rect.h"

namespace {
struct DollsTray : testing::Test, CanvasFixture {
  DollsTray() {
    Tray = PutObject("Tray", R"({
      "components": {
        "CanvasRect": { "AnchorMin": [0, 0], "AnchorMax": [0, 0], "Pivot": [0, 0], "SizeDelta": [400, 100] },
        "VUIScrollRect": { "Content": "Row", "Vertical": false }
      },
      "children": { "Row": {
        "components": { "CanvasRect": { "SizeDelta": [400, 100] }, "CharacterTrayLayout": { "EmptyTrayItem": "Empty" } },
        "children": { "Empty": { "active": false } } } } })",
                     {.Parent = Root()});
    Row = Tray->Find("Row")->GetComponent<CharacterTrayLayout>();
    // DragByZone is the one way out that is switched on: a doll leaves when the finger reaches the
    // child Above, not by holding or by distance.
    Cell = PutObject("Cell", R"({
      "components": {
        "CanvasRect": { "SizeDelta": [80, 80] },
        "Image": {},
        "VUIButton": {},
        "VUIDragOut": { "DragByHolding": false, "DragByDistance": false, "DragByZone": true, "DragZone": "Above" },
        "CharacterItem": { "Image": "Visual/Picture/Image", "DragAreas": ["Image"], "DragOffsetFromStage": "Grip" }
      },
      "children": {
        "Above": { "components": { "CanvasRect": { "SizeDelta": [2000, 400], "AnchoredPosition": [0, 250] } } },
        "Grip": { "components": { "CanvasRect": { "AnchoredPosition": [0, 30] } } },
        "Visual": { "components": { "CanvasRect": {} },
                    "children": { "Picture": { "components": { "Image": { "RaycastTarget": false } } } } } } })")
               .GetComponent<CharacterItem>();
    Cell->Initialize("Doll", {}, {});
    Row->Add(Cell->OwnObject());
    Cell->Selected.Add(Cell.Get(), [this] { Told += "tapped "; });
    Cell->CharacterDragged.Add(Cell.Get(), [this] { Told += "taken "; });
    Cell->DragOut()->DraggedOut.Add(Cell.Get(), [this] { Told += "out "; });
    Frame();
  }
  // Leaves the finger down, so that a test can look at the drag before it ends the touch. Each
  // step is measured from Middle, not from the step before.
  void Move(std::initializer_list<Vec2> way) {
    Touch(DeviceEvent::TouchBegan, Middle);
    for (const Vec2& to : way) Touch(DeviceEvent::TouchMoved, Middle + to);
  }
  const Vec2 Middle{200, 50};
  Ref<SceneObject> Tray;
  Ref<CharacterTrayLayout> Row;
  Ref<CharacterItem> Cell;
  std::string Told;
};
}  // namespace

TEST_F(DollsTray, AFingerScrollsTapsOrTakesADollOut) {
  // The first step decides. After 60 sideways, a climb to 150 no longer takes the doll; after 30
  // up it is taken, and 150 sideways adds nothing to Told.
  const struct {
    std::vector<Vec2> Way;
    const char* Tells;
  } cases[] = {
      {{}, "tapped "},
      {{{60, 0}, {150, 0}, {150, 30}, {150, 150}}, ""},       // sideways first: only scrolls
      {{{0, 30}, {150, 30}}, "taken "},                       // up first: taken, whatever follows
      {{{0, 15}, {0, 30}, {0, 90}, {0, 150}}, "taken out "},  // and out above the tray
      {{{130, 30}}, "taken "},  // up first, too, though a slow screen knows of one step only
  };
  for (const auto& one : cases) {
    Told.clear();
    Touch(DeviceEvent::TouchBegan, Middle);
    for (const Vec2& to : one.Way) Touch(DeviceEvent::TouchMoved, Middle + to);
    Touch(DeviceEvent::TouchEnded, Middle + (one.Way.empty() ? Vec2() : one.Way.back()));
    EXPECT_EQ(Told, one.Tells);
    // Scrolling has to be on again after each case, also after one that took the doll, or the next
    // case would meet a tray that cannot scroll.
    EXPECT_TRUE(Tray->GetComponent<VUIScrollRect>()->IsEnabled());
    Frame(2);  // what was scrolled comes back
    Frame(2);
  }
}

TEST_F(DollsTray, APictureFollowsTheFinger) {
  const SceneObject& picture = *Cell->OwnObject().Find("Visual");
  const Vec3 before = picture.Position();
  Move({{0, 15}, {0, 30}, {20, 35}});
  // The picture has moved by the finger's whole way since the touch, (20, 35), not just by the
  // part after the doll was taken.
  EXPECT_LT(glm::distance(picture.Position(), before + Vec3(20, 35, 0)), 0.01f);
  Touch(DeviceEvent::TouchEnded, Middle);
  EXPECT_LT(glm::distance(picture.Position(), before), 0.01f);

  EXPECT_FALSE(Row->OnWorldCharacterDraggedIn("Nobody"));
  EXPECT_EQ(Row->OnWorldCharacterDraggedIn(Cell->Id()), Cell);
  Cell->OnBeginDrag(nullptr);
  const auto finger = std::make_shared<PointerEvent>();
  // Grip is authored at (0, 30), so with the finger at (100, 80) the picture is expected at height
  // 80 - 30 = 50.
  finger->Position = {100, 80};
  Cell->OnDrag(finger);
  Frame();
  EXPECT_LT(glm::distance(picture.Position(), Vec3(100, 50, 0)), 0.01f) << "hangs from it";
  EXPECT_EQ(Row->OnWorldCharacterDraggedOut(Cell->Id()), Cell);
}
