/*
 * Checks layout, scrolling and toggles by building small canvases, stepping them with Frame and
 * comparing the rectangles, logs or counts that result. The scroll tests feed in touches as well.
 * Changes to texts, sizes or children are made first and read after a frame, except where
 * Layout::Rebuild does the work at once. The expected numbers follow from the sizes given in each
 * test, with y growing upwards.
 */
#include <gtest/gtest.h>

#include "canvas/canvas_fixture.h"
#include "canvas/fitters.h"
#include "canvas/scroll_view.h"
#include "canvas/toggle.h"

namespace {
struct LayoutTest : testing::Test, CanvasFixture {
  // The content hangs from the top edge of the view: anchors and pivot are at the top, its width
  // follows the view, and its height comes from the fitter. Added rows therefore make it grow
  // downwards, and an anchored position of 0 means scrolled to the top.
  ScrollView& MakeList(Rect place) {
    SceneObject& view = Add<Image>("View", Root(), place).OwnObject();
    view.AddComponent<RectMask>();
    ScrollView& scroll = view.AddComponent<ScrollView>();
    CanvasRect& content = Add("Content", view, {0, 0, place.Width, 10});
    content.SetAnchorMin({0, 1});
    content.SetAnchorMax({1, 1});
    content.SetPivot({0, 1});
    content.SetSizeDelta({0, 10});
    content.SetAnchoredPosition({0, 0});
    LinearLayout& column = content.OwnObject().AddComponent<LinearLayout>();
    column.SetColumn(true);
    content.OwnObject().AddComponent<SizeFitter>().SetVertical(Fit::Preferred);
    scroll.Content = content;
    scroll.Horizontal = false;
    return scroll;
  }
  Button& AddRow(ScrollView& list, float height) {
    SceneObject& row = Add<Image>("Row", list.Content->OwnObject(), {0, 0, 10, 10}).OwnObject();
    row.AddComponent<LayoutElement>().SetPreferred({50, height});
    return row.AddComponent<Button>();
  }
};

// Writes down the order in which the canvas calls its elements. With AsksAgain it queues itself
// from within a step and even asks for another update there; the exchange clears the flag first,
// so this happens once and cannot go round forever.
struct Steps : Component, ICanvasElement {
  void OnRebuilt() override { Log += "rebuilt "; }
  void OnLayoutCompleted() override {
    Log += "layout ";
    if (!std::exchange(AsksAgain, false)) return;
    Canvas::Queue(*this);
    Canvas::UpdateAll();
  }
  void OnGraphicsCompleted() override { Log += "graphics "; }
  std::string Log;
  bool AsksAgain = false;
};
}  // namespace

TEST_F(LayoutTest, WrappedTextsInAColumnAreFinalAfterOneStep) {
  ScrollView& list = MakeList({0, 0, 200, 100});
  std::vector<Ref<Label>> labels;
  for (const char* text : {"One", "A longer text that needs more than a single line in this narrow column", "Three"}) {
    Label& label = Add<Label>("Text", list.Content->OwnObject(), {0, 0, 10, 10});
    label.SetText(text);
    labels.emplace_back(label);
  }
  Steps& steps = list.OwnObject().AddComponent<Steps>();
  Canvas::Queue(steps);
  // Queued twice, it is still told once, as the log below shows.
  Canvas::Queue(steps);
  Frame();
  EXPECT_EQ(steps.Log, "rebuilt layout graphics ");
  float height = 0;
  for (const Ref<Label>& label : labels) {
    // The second corner is the upper left one. The first label starts at the view's top, 100, and
    // each next one starts where the heights before it end.
    EXPECT_EQ(label->Rectangle().Corners()[1].y, 100 - height);
    EXPECT_FLOAT_EQ(label->Rectangle().Size().y, label->Arranged().Extent().y);
    height += label->Rectangle().Size().y;
  }
  EXPECT_GT(labels[1]->Rectangle().Size().y, 2 * labels[0]->Rectangle().Size().y);
  EXPECT_FLOAT_EQ(list.Content->Size().y, height);
  auto corners = labels[2]->Rectangle().Corners();
  // A second frame without changes must move nothing and call nobody, since the queue was emptied
  // by the first.
  Frame();
  EXPECT_EQ(labels[2]->Rectangle().Corners(), corners);
  EXPECT_EQ(steps.Log, "rebuilt layout graphics ");
  labels[0]->OwnObject().SetActive(false);
  // Rebuild works without a frame: the second label takes the place of the hidden first one right
  // away.
  Layout::Rebuild(*list.Content);
  EXPECT_EQ(labels[1]->Rectangle().Corners()[1].y, 100);
}

TEST_F(LayoutTest, QueueingInsideTheStepCountsForTheNextFrame) {
  Steps& steps = Root().AddComponent<Steps>();
  steps.AsksAgain = true;
  Canvas::Queue(steps);
  // The first frame logs one pass although UpdateAll was called inside it, the second handles what
  // was queued then, and the third has nothing left.
  for (const char* told : {"rebuilt layout graphics ", "rebuilt layout graphics ", ""}) {
    Frame();
    EXPECT_EQ(std::exchange(steps.Log, {}), told);
  }
}

TEST_F(LayoutTest, ChildrenThatFitThemselvesArePlacedInOneStep) {
  CanvasRect& row = Add("Row", Root(), {0, 0, 400, 20});
  // The row places its children but leaves their widths to them, so the label's own fitter has to
  // be done before the row sums up. A wrong order would leave Next at the place for the former
  // text.
  row.OwnObject().AddComponent<LinearLayout>().SetControlsWidth(false);
  row.OwnObject().AddComponent<SizeFitter>().SetHorizontal(Fit::Preferred);
  Label& word = Add<Label>("Word", row.OwnObject(), {0, 0, 5, 20});
  word.OwnObject().AddComponent<SizeFitter>().SetHorizontal(Fit::Preferred);
  CanvasRect& next = Add("Next", row.OwnObject(), {0, 0, 30, 20});
  for (const char* text : {"Gloamery", "Owl"}) {
    word.SetText(text);
    Frame();
    EXPECT_FLOAT_EQ(next.Corners()[0].x, word.Arranged().Extent().x);
    EXPECT_FLOAT_EQ(row.Size().x, word.Arranged().Extent().x + 30);
  }
  word.SetEnabled(false);
  Frame();
  // A disabled label asks for no width, which leaves the 30 of Next.
  EXPECT_EQ(row.Size().x, 30);
}

TEST_F(LayoutTest, AGridFillsRowsWithActiveChildren) {
  CanvasRect& sheet = Add("Sheet", Root(), {0, 0, 250, 300});
  GridLayout& grid = sheet.OwnObject().AddComponent<GridLayout>();
  grid.SetSpacing({10, 20});
  grid.SetPadding({5, 0, 0, 5});
  std::vector<Ref<CanvasRect>> cells;
  for (int i = 0; i < 4; ++i) cells.emplace_back(Add("Cell", sheet.OwnObject(), {0, 0, 5, 5}));
  cells[0]->OwnObject().AddComponent<LayoutElement>().SetIgnored(true);
  Frame();
  // The ignored first cell takes no place, so cells 1 and 2 form the first row. With cells of 100
  // the second starts at 5 + 100 + 10 = 115, and a third would not fit into 250. The next row
  // starts at 295 - 100 - 20 = 175.
  EXPECT_EQ(cells[2]->Corners()[1], Vec3(115, 295, 0));
  EXPECT_EQ(cells[3]->Corners()[1], Vec3(5, 175, 0));
  grid.SetEnabled(false);
  cells[1]->OwnObject().SetActive(false);
  Frame();
  EXPECT_EQ(cells[3]->Corners()[1], Vec3(5, 175, 0)) << "what it last set stays";
}

TEST_F(LayoutTest, RowsShareTheirSpace) {
  CanvasRect& row = Add("Row", Root(), {0, 0, 100, 20});
  LinearLayout& layout = row.OwnObject().AddComponent<LinearLayout>();
  layout.SetSpacing(10);
  std::vector<CanvasRect*> parts;
  std::vector<LayoutElement*> wishes;
  for (int i = 0; i < 2; ++i) {
    parts.push_back(&Add("Part", row.OwnObject(), {0, 0, 5, 5}));
    wishes.push_back(&parts.back()->OwnObject().AddComponent<LayoutElement>());
    wishes.back()->SetMinimum({10, -1});
    wishes.back()->SetPreferred({i == 0 ? 20.0f : 40.0f, -1});
  }
  struct Case {
    float Width, Flexible, First, Second;
  };
  // Spacing takes 10 of each width. At 50, the 40 left exceed the minimums by 20, half of the 40
  // that are wished for beyond them, so the parts get 10 + 5 and 10 + 15. At 170, 100 are left
  // over: nobody takes them unless the first part is flexible, which then gets 20 + 100.
  for (Case c : {Case{30, 0, 10, 10}, Case{50, 0, 15, 25}, Case{170, 0, 20, 40}, Case{170, 1, 120, 40}}) {
    row.SetSize(Axis::X, c.Width);
    wishes[0]->SetFlexible({c.Flexible, -1});
    Frame();
    EXPECT_EQ(parts[0]->Size().x, c.First) << c.Width;
    EXPECT_EQ(parts[1]->Size().x, c.Second) << c.Width;
    EXPECT_EQ(parts[1]->AnchoredPosition().x, c.First + 10) << c.Width;
  }
}

TEST_F(LayoutTest, ADragScrollsAndATapClicks) {
  ScrollView& list = MakeList({0, 0, 200, 100});
  int clicks = 0;
  for (int i = 0; i < 20; ++i) AddRow(list, 30).Clicked.Add(&list, [&] { ++clicks; });
  Frame();
  EXPECT_EQ(list.Content->Size().y, 600);
  EXPECT_EQ(list.Position().y, 1);
  Tap({20, 50});
  EXPECT_EQ(clicks, 1);
  int moves = 0;
  list.ValueChanged.Add(&list, [&] { ++moves; });
  Drag({20, 10}, {20, 60});
  EXPECT_EQ(clicks, 1);
  EXPECT_GE(moves, 4);
  // 500 of the 600 are hidden, so a full move by 50 would give 0.9. The limit of 0.93 asks for 35
  // and leaves room for what the drag threshold takes.
  EXPECT_LT(list.Position().y, 0.93f);
  list.SetPosition(0, Axis::Y);
  EXPECT_EQ(list.Position().y, 0);
  EXPECT_EQ(list.Content->Corners()[0].y, 0);
}

TEST_F(LayoutTest, AFlingEndsAtTheSamePlaceAtAnyFrameRate) {
  auto fling = [&](int rate, float distance) {
    ScrollView& list = MakeList({0, 0, 200, 100});
    // So tall a row keeps the glide from reaching the lower end, which would hide differences
    // between the rates.
    AddRow(list, 10000);
    Frame();
    auto touch = [&](DeviceEvent::Kind kind, float y) {
      Input::Feed({.Is = kind, .Position = {50, y}, .Finger = 1});
      Frame(1 / float(rate));
    };
    touch(DeviceEvent::TouchBegan, 0);
    // The finger moves for a fifth of a second at any rate: 6 steps at 30 frames per second, 24 at
    // 120. Its speed is the same, so the glide has to be, too.
    int steps = rate / 5;
    for (int i = 1; i <= steps; ++i) touch(DeviceEvent::TouchMoved, distance * float(i) / float(steps));
    touch(DeviceEvent::TouchEnded, distance);
    for (int i = 0; i < 5 * rate; ++i) Frame(1 / float(rate));
    float end = list.Content->AnchoredPosition().y;
    // The list goes at once, so that the next fling's touches meet its own list in the same place.
    DestroyNow(Ref<Object>(list.OwnObject()));
    return end;
  };
  float slow = fling(30, 90);
  EXPECT_GT(slow, 150);
  EXPECT_NEAR(fling(120, 90) / slow, 1, 0.01f);
  EXPECT_NEAR(fling(30, -90), 0, 0.5f);  // pulled too far, it comes back
}

TEST_F(LayoutTest, AGroupTellsOneChoiceAndNeverNone) {
  ToggleGroup& group = Root().AddComponent<ToggleGroup>();
  std::string told;
  std::vector<Ref<Toggle>> toggles;
  for (int i = 0; i < 3; ++i) {
    Toggle& toggle = Add<Image>("Toggle", Root(), {float(i) * 100, 0, 100, 100}).OwnObject().AddComponent<Toggle>();
    toggle.SetOn(i == 0);
    toggle.SetGroup(group);
    toggles.emplace_back(toggle);
  }
  // Listeners are added after the setup, so the log holds what the taps cause. Each one also
  // checks that the group has a choice at that moment, even between one toggle going off and the
  // other going on.
  for (int i = 0; i < 3; ++i)
    toggles[size_t(i)]->ValueChanged.Add(&group, [&told, i, &group](bool on) {
      ASSERT_TRUE(group.Chosen());
      told += std::to_string(i) + (on ? "+ " : "- ");
    });
  Frame();
  Tap({150, 50});
  // Tapping the chosen toggle again must not switch it off, and adds nothing to the log.
  Tap({150, 50});
  toggles[2]->SetQuietly(true);
  EXPECT_EQ(told, "0- 1+ ");
  EXPECT_EQ(group.Chosen(), toggles[2]);
}
