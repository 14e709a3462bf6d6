/*
 * Checks layouts, screen shapes, panels and expandable sections through what can be seen from
 * outside: corners, sizes, states and events. Most tests build a few objects under a
 * CanvasFixture, run frames so that layout and transitions can happen, and compare the result with
 * numbers worked out by hand. Private fields that would come from authored data are filled with
 * SetField. Thing and Places are shared by the tests of the flow layout and of the finalizer.
 */
#include <gmock/gmock.h>

#include "assets/asset_fixture.h"
#include "assets/template.h"
#include "canvas/canvas_fixture.h"
#include "game/core/set_field_fixture.h"
#include "game/ui/layout/aspect_ratio_transform.h"
#include "game/ui/layout/dynamic_legacy_transform.h"
#include "game/ui/layout/flow_layout_group.h"
#include "game/ui/layout/grid_layout_group_scaler.h"
#include "game/ui/layout/layout_finalizer.h"
#include "game/ui/layout/split_layout_group.h"
#include "game/ui/panels/panel.h"
#include "game/ui/panels/state_panel.h"
#include "game/ui/widgets/vui_expandable_layout_element.h"

namespace {
// The preferred size is what the flow layout reads when it wraps. CanvasRect::Of is called for its
// effect, since Places later expects a rectangle on each child.
SceneObject& Thing(SceneObject& parent, Vec2 size) {
  SceneObject& thing = SceneObject::Create("Thing", parent);
  CanvasRect::Of(thing);
  thing.AddComponent<LayoutElement>().SetPreferred(size);
  return thing;
}
// Lists the children in their own order, not in that of their places. The y axis points up, so a
// child at the top of a group 200 high has 200; fractions are cut off.
std::string Places(const SceneObject& group) {
  std::string places;
  for (const Ref<SceneObject>& child : group.Children()) {
    const Vec3 corner = child->GetComponent<CanvasRect>()->Corners()[1];  // upper left
    places += std::to_string(int(corner.x)) + "," + std::to_string(int(corner.y)) + " ";
  }
  return places;
}
}  // namespace

TEST(FlowLayoutGroup, WrapsLikeWords) {
  CanvasFixture canvas;
  SceneObject& group = canvas.Add("Group", canvas.Root(), {0, 0, 300, 200}).OwnObject();
  FlowLayoutGroup& layout = group.AddComponent<FlowLayoutGroup>();
  for (int i = 0; i < 3; ++i) Thing(group, {120, 40});
  canvas.Frame();
  // Two children take 240 of 300 and a third would need 360, so it wraps. Two rows of 40 make the
  // height of 80.
  EXPECT_EQ(Places(group), "0,200 120,200 0,160 ");
  EXPECT_EQ(layout.Size(Axis::Y).Preferred, 80);
  layout.SetChildAlignment(Alignment::UpperCenter);
  layout.SetSpacing({20, 10});
  canvas.Frame();
  // The first row is now 260 wide and leaves 40, half of it on the left. The last child leaves 180
  // and starts at 90, and the gap of 10 puts its row at 200 - 40 - 10 = 150.
  EXPECT_EQ(Places(group), "20,200 160,200 90,150 ");
  layout.SetChildAlignment(Alignment::LowerRight);
  canvas.Frame();
  // Filled from below, the first child is the one that stands alone. The rows take 90 of 200, so
  // the upper one begins 110 down, at 90, and its child at 300 - 120 = 180.
  EXPECT_EQ(Places(group), "180,90 40,40 180,40 ");
}

TEST(Transformer, CountsBetweenTwoShapesOfTheScreen) {
  const auto at = [](Vec2 min, Vec2 max, ClampMode clamp, int key) {
    return Transformer{.AspectMin = min, .AspectMax = max, .Clamp = clamp}.RatioAt(key);
  };
  EXPECT_FALSE(at({4, 3}, {16, 9}, ClampMode::ClampToRange, 1777));
  // Taken as a ratio of 1.777, the key lies (1.777 - 1.333) / (2 - 1.333) of the way, about 0.666.
  EXPECT_NEAR(*at({4, 3}, {2, 1}, ClampMode::ClampToRange, 1777), 0.666f, 0.001f);
  // Two equal shapes leave no range to divide by, and the answer is 0.
  EXPECT_EQ(at({4, 3}, {4, 3}, ClampMode::AllAspects, 1777), 0);
  // With this mode a wider screen counts as the upper end, while the next line expects no answer
  // below the lower one.
  EXPECT_EQ(at({4, 3}, {16, 9}, ClampMode::ClampToMaxOnly, 2000), 1);
  EXPECT_FALSE(at({4, 3}, {16, 9}, ClampMode::ClampToMaxOnly, 1000));
}

TEST(SplitLayoutGroup, GivesOneSideThePlaceOfAnEmptyOne) {
  CanvasFixture canvas;
  CanvasRect& row = canvas.Add("Row", canvas.Root(), {0, 0, 1000, 100});
  // Kept inactive until the fields are set, so that the group starts with all of them in place.
  row.OwnObject().SetActive(false);
  const Ref<CanvasRect> left = canvas.Add("Left", row.OwnObject(), {}),
                        right = canvas.Add("Right", row.OwnObject(), {});
  const Ref<CanvasRect> words = canvas.Add("Words", right->OwnObject(), {});
  SplitLayoutGroup& split = row.OwnObject().AddComponent<SplitLayoutGroup>();
  SetField(split, "ParentRectTransform", Ref<CanvasRect>(row));
  SetField(split, "LeftTransform", left);
  SetField(split, "RightTransform", right);
  SetField(split, "DefaultInverseRatio", 0.5f);
  row.OwnObject().SetActive(true);
  canvas.Frame();
  // The sides share 1000 as three to one. The height is the left width times the inverse ratio,
  // 750 * 0.5 = 375, and both sides have it.
  EXPECT_EQ(left->Size(), Vec2(750, 375)) << "without any listed child";
  EXPECT_EQ(right->Size(), Vec2(250, 375));
  SetField(split, "LeftChildren", std::vector{left});
  SetField(split, "RightChildren", std::vector{words});
  // What empties the right side is its listed child being inactive; the side itself is left
  // active. The left then gets all 1000, and a height of 500.
  words->OwnObject().SetActive(false);
  Layout::Rebuild(row);
  EXPECT_EQ(left->Size(), Vec2(1000, 500));
  EXPECT_EQ(right->Size().x, 0);
}

TEST(DynamicTransforms, TakeTheFirstEntryThatIsNearestToTheScreensShape) {
  CanvasFixture canvas;
  SceneObject& object = SceneObject::Create("Thing");
  auto& dynamic = object.AddComponent<DynamicLegacyTransform>();
  SetField(dynamic, "Transform", Ref<SceneObject>(object));
  SetField(dynamic, "TransformsByAspectRatios",
           std::vector<DynamicLegacyTransform::ScreenTransform>{
               {"", 1.33f, {{1, 0, 0}}}, {"", 2, {{2, 0, 0}}}, {"", 2, {{3, 0, 0}}}});
  // At 1.6 the entry of 1.33 is 0.27 away and those of 2 are 0.4 away; at 1.7 it is 0.37 against
  // 0.3. The two entries of 2 differ in their places, so a result of 3 would mean that the later
  // one had won.
  for (const auto& [width, place] : {std::pair(1600, 1), {1700, 2}}) {
    Screen::SetSize({width, 1000});
    dynamic.ApplyAspectRatio();
    EXPECT_EQ(object.LocalPosition().x, float(place));
  }
}

TEST(GridLayoutGroupScaler, SharesOutTheWidth) {
  CanvasFixture canvas;
  CanvasRect& rect = canvas.Add("Grid", canvas.Root(), {0, 0, 900, 100});
  GridLayout& grid = rect.OwnObject().AddComponent<GridLayout>();
  grid.SetColumns(3);
  grid.SetCell(Vec2(300));
  grid.SetSpacing(Vec2(30));
  // Added after the grid has its cell and spacing, because the scaler remembers those it finds
  // when enabled: 300 and 30.
  auto& scaler = rect.OwnObject().AddComponent<GridLayoutGroupScaler>();
  SetField(scaler, "ParentRectTransform", Ref<CanvasRect>(rect));
  scaler.UpdateCellSize();
  // 900 / 3 - 0.5 * 3 * 30 = 255, and the spacing shrinks by the same share, 255 / 300.
  EXPECT_EQ(grid.Cell(), Vec2(255));
  EXPECT_FLOAT_EQ(grid.Spacing().x, 25.5f);
}

TEST(LayoutFinalizer, EndsTheLayoutAfterItsFirstPass) {
  CanvasFixture canvas;
  SceneObject& group = canvas.Add("Group", canvas.Root(), {0, 0, 300, 200}).OwnObject();
  FlowLayoutGroup& layout = group.AddComponent<FlowLayoutGroup>();
  Thing(group, {50, 50});
  // Left at its defaults, which cover every kind on the object itself. The group is looked for as
  // a LayoutGroup, so this also shows that a derived class is found.
  group.AddComponent<LayoutFinalizer>();
  canvas.Frame();
  // The child has its place although the group is off by now, so the pass was finished first.
  EXPECT_EQ(Places(group), "0,200 ");
  EXPECT_FALSE(layout.IsEnabled());
}

TEST(Panels, ButtonsWorkOnlyWhileTheyAreShown) {
  AssetFixture assets;
  assets.Add<ScaleTransitionAsset>("Grow",
                                   R"({ "type": "ScaleTransitionAsset", "Duration": 0.1, "Target": [1, 1, 1] })");
  assets.Add<ScaleTransitionAsset>("Shrink",
                                   R"({ "type": "ScaleTransitionAsset", "Duration": 0.1, "Target": [0, 0, 0] })");
  assets.Add<Template>("Panel", R"({ "components": { "CanvasRect": {}, "Selectable": {},
      "Panel": { "ShowTransition": "#0", "HideTransition": "#1", "Selectables": ["Selectable"] } } })",
                       {{"Grow", "Vantor.VUI.ScaleTransitionAsset"}, {"Shrink", "Vantor.VUI.ScaleTransitionAsset"}});
  assets.Use();
  CanvasFixture canvas;
  SceneObject& object = Copy(Packaged::Find<Template>("Panel")->Root(), {.Parent = canvas.Root()});
  const Ref<Panel> panel = object.GetComponent<Panel>();
  const Ref<Selectable> button = object.GetComponent<Selectable>();
  canvas.Frame();
  // The button is off before the panel was ever shown, not just after hiding.
  EXPECT_FALSE(button->Interactable());
  panel->Show();
  EXPECT_EQ(panel->PanelStatus(), Panel::Status::Showing);
  // Ten frames give the transition of 0.1 seconds time to end; until then the status is Showing.
  for (int i = 0; i < 10; ++i) canvas.Frame();
  EXPECT_EQ(panel->PanelStatus(), Panel::Status::Shown);
  EXPECT_TRUE(button->Interactable());
  panel->Hide();
  // No frame runs after Hide, so the button has to go off at once and not when the transition
  // ends.
  EXPECT_FALSE(button->Interactable());
}

TEST(StatePanels, AStateWithoutATransitionStandsAtOnce) {
  CanvasFixture canvas;
  StatePanel& panel = canvas.Add("Panel", canvas.Root(), {0, 0, 100, 100}).OwnObject().AddComponent<StatePanel>();
  std::string trace;
  // Both events write into one string, so their order and number can be checked together.
  panel.TransitionComplete.Add(&panel, [&](Ref<StatePanel>, const std::string& state) { trace += state + ","; });
  panel.Shown.Add(&panel, [&] { trace += "!"; });
  panel.TransitionTo("Half");
  panel.Show();
  // No frame is run, so both states were reached within the calls. Show is reported as a state
  // named Shown, and the mark of the Shown event is not expected.
  EXPECT_EQ(trace, "Half,Shown,");
}

TEST(Expandables, OpenAndCloseWithTheirContent) {
  CanvasFixture canvas;
  SceneObject& object = canvas.Add("Section", canvas.Root(), {0, 0, 100, 100}).OwnObject();
  auto& section = object.AddComponent<VUIExpandableLayoutElement>();
  int opened = 0, closed = 0;
  section.Opened.Add(&section, [&] { ++opened; });
  section.Closed.Add(&section, [&] { ++closed; });
  section.Open();
  // Opening takes time: straight after the call the section does not yet count as open.
  EXPECT_FALSE(section.IsOpen());
  for (int i = 0; i < 20; ++i) canvas.Frame();
  EXPECT_TRUE(section.IsOpen());
  section.Close();
  for (int i = 0; i < 20; ++i) canvas.Frame();
  EXPECT_TRUE(section.IsClosed());
  // One opening and one closing make 11; a second opening would make 21 and a second closing 12.
  EXPECT_EQ(opened * 10 + closed, 11);
}
