/*
 * Collects rectangles whose layout is out of date and lays them out again, in Run or at once in
 * Rebuild. Each mark is traced up to the outermost rectangle that depends on it; that subtree is
 * then flattened into a Tree, measured from its end and arranged from its start, one axis after
 * the other. Callbacks may change sizes meanwhile: inside a running tree this is ignored,
 * elsewhere it marks rectangles for another round.
 */
#include "canvas/layout.h"

#include <algorithm>

#include "loop/session.h"
#include "object/guard.h"

namespace {
// Where the entries of one object begin. They end where those of the next node begin, so nodes and
// entries must be added in the same order.
struct Node {
  size_t FirstSource, FirstController;
};

// One subtree, from the outside in. What callbacks destroy keeps its memory until the frame's destruction step.
struct Tree {
  std::vector<Node> Nodes;
  std::vector<std::pair<ILayoutSource*, Component*>> Sources;
  std::vector<std::pair<ILayoutController*, Component*>> Controllers;

  void Add(CanvasRect& rect);
  void Measure(Axis axis);
  void Arrange(Axis axis);
};

struct LayoutState {
  std::vector<Ref<CanvasRect>> Old;
  std::vector<SceneObject*> Running;  // tops of the trees that are being laid out
  // Trees not in use, kept for their memory. A tree is taken out while it works, so a layout
  // started by a callback gets another one.
  std::vector<std::unique_ptr<Tree>> Spare;
};
LayoutState s_layoutState;
const EnginePart s_layoutPart(
    PartOrder::Canvases, [] {}, [] { s_layoutState = {}; });

// A parent enters its entries before its children do; Measure and Arrange rely on this order.
void Tree::Add(CanvasRect& rect) {
  SceneObject& object = rect.OwnObject();
  Nodes.push_back({Sources.size(), Controllers.size()});
  for (const Ref<ILayoutSource>& source : object.GetComponents<ILayoutSource>()) {
    Component* component = source.As<Component>().Get();
    if (component->IsActiveAndEnabled()) Sources.emplace_back(source.Get(), component);
  }
  size_t first = Controllers.size();
  for (const Ref<ILayoutController>& controller : object.GetComponents<ILayoutController>()) {
    Component* component = controller.As<Component>().Get();
    if (component->IsActiveAndEnabled()) Controllers.emplace_back(controller.Get(), component);
  }
  // Only this object's own entries are sorted, from first on; those of the objects above stay
  // where they are.
  std::stable_partition(Controllers.begin() + ptrdiff_t(first), Controllers.end(),
                        [](const auto& entry) { return !entry.first->PlacesChildren(); });
  for (int i = 0; i < object.ChildCount(); ++i) {
    SceneObject& child = object.Child(i);
    if (!child.IsActiveItself()) continue;
    if (Ref<CanvasRect> below = child.GetComponent<CanvasRect>()) Add(*below);
  }
}

// Going backwards meets children before their parents. If three nodes begin at sources 0, 2 and 3
// of five, the ranges are 3 to 4, then 2, then 0 to 1.
void Tree::Measure(Axis axis) {
  size_t sourcesEnd = Sources.size(), controllersEnd = Controllers.size();
  for (auto node = Nodes.rbegin(); node != Nodes.rend(); ++node) {
    for (size_t i = node->FirstSource; i < sourcesEnd; ++i)
      Guarded(Sources[i].second, [&] { Sources[i].first->Measure(axis); });
    for (size_t i = node->FirstController; i < controllersEnd; ++i)
      if (Controllers[i].first->FollowsContent())
        Guarded(Controllers[i].second, [&] { Controllers[i].first->Arrange(axis); });
    sourcesEnd = node->FirstSource;
    controllersEnd = node->FirstController;
  }
}

// Going forwards, a parent has placed its children before their own controllers read their sizes.
void Tree::Arrange(Axis axis) {
  for (const auto& [controller, component] : Controllers)
    Guarded(component, [&, which = controller] { which->Arrange(axis); });
}

void LayOut(CanvasRect& rect) {
  std::unique_ptr<Tree> tree;
  if (!s_layoutState.Spare.empty()) {
    tree = std::move(s_layoutState.Spare.back());
    s_layoutState.Spare.pop_back();
  } else {
    tree = std::make_unique<Tree>();
  }
  // Lets SizeChanged recognise sizes that this layout sets itself; without it they would be marked
  // again in each round.
  s_layoutState.Running.push_back(&rect.OwnObject());
  tree->Add(rect);
  if (!tree->Controllers.empty())
    for (Axis axis : {Axis::X, Axis::Y}) {
      tree->Measure(axis);
      tree->Arrange(axis);
    }
  s_layoutState.Running.pop_back();
  // Clearing keeps the capacity for the next layout.
  tree->Nodes.clear(), tree->Sources.clear(), tree->Controllers.clear();
  s_layoutState.Spare.push_back(std::move(tree));
}

// The outermost rectangle whose layout depends on this one.
CanvasRect& TopOf(CanvasRect& rect) {
  CanvasRect* top = &rect;
  for (Ref<CanvasRect> above = rect.Above(); above; above = above->Above()) {
    // One active controller that places children is enough to climb on. For a grid in a column in
    // a plain panel the column is the top.
    bool places = false;
    for (const Ref<ILayoutController>& controller : above->OwnObject().GetComponents<ILayoutController>())
      places |= controller->PlacesChildren() && controller.As<Component>()->IsActiveAndEnabled();
    if (!places) break;
    top = above.Get();
  }
  return *top;
}

// Disabled controllers count as well, so a group that is just being disabled can still have its
// rectangle marked.
bool IsLaidOut(const CanvasRect& rect) {
  const Ref<CanvasRect> above = rect.Above();
  return rect.GetComponent<ILayoutController>() || (above && above->GetComponent<ILayoutController>());
}

void Mark(const Ref<CanvasRect>& rect) {
  if (!rect || !rect->OwnObject().IsActive()) return;
  // Compares with the last mark only, which catches repeated changes of one object cheaply. Run
  // merges the other duplicates.
  if (s_layoutState.Old.empty() || !(s_layoutState.Old.back() == rect)) s_layoutState.Old.push_back(rect);
}
}  // namespace

// Most graphics stand where nothing is laid out.
void Layout::Changed(const Component& component) {
  const Ref<CanvasRect> rect = component.GetComponent<CanvasRect>();
  if (rect && IsLaidOut(*rect)) Mark(rect);
}

void Layout::ChildrenChanged(const Ref<CanvasRect>& parent) {
  if (parent && parent->GetComponent<ILayoutController>()) Mark(parent);
}

void Layout::SizeChanged(CanvasRect& rect) {
  for (const SceneObject* top : s_layoutState.Running)
    if (rect.OwnObject().IsBelow(*top)) return;  // it is being laid out
  if (IsLaidOut(rect)) Mark(rect);
  SceneObject& object = rect.OwnObject();
  // Controllers one level below are marked too; deeper ones are not looked at here.
  for (int i = 0; i < object.ChildCount(); ++i)
    if (object.Child(i).GetComponent<ILayoutController>()) Mark(object.Child(i).GetComponent<CanvasRect>());
}

void Layout::Rebuild(CanvasRect& rect) {
  // Drops the marks that this layout settles. One whose top lies further out stays, because it
  // needs more than this subtree.
  std::erase_if(s_layoutState.Old, [&](const Ref<CanvasRect>& old) {
    return !old || (old->OwnObject().IsBelow(rect.OwnObject()) && TopOf(*old).OwnObject().IsBelow(rect.OwnObject()));
  });
  LayOut(rect);
}

void Layout::Run() {
  // Marks still left after the last round wait for the next Run.
  constexpr int mostRounds = 8;  // for listeners that change sizes again
  for (int round = 0; round < mostRounds && !s_layoutState.Old.empty(); ++round) {
    std::vector<CanvasRect*> tops;
    // The list is emptied first, so marks made by callbacks during this round gather for the next
    // one.
    for (const Ref<CanvasRect>& old : std::exchange(s_layoutState.Old, {})) {
      if (!old || !old->OwnObject().IsActive()) continue;
      CanvasRect* top = &TopOf(*old);
      if (std::find(tops.begin(), tops.end(), top) == tops.end()) tops.push_back(top);
    }
    for (CanvasRect* top : tops) {
      // A top below another top is left to that one, else it would be laid out twice.
      bool isPart = std::any_of(tops.begin(), tops.end(), [&](CanvasRect* other) {
        return other != top && top->OwnObject().IsBelow(other->OwnObject());
      });
      if (!isPart) LayOut(*top);
    }
  }
}

LayoutSize Layout::SizeOf(const CanvasRect& rect, Axis axis) {
  LayoutSize stated, largest;
  for (const Ref<ILayoutSource>& source : rect.OwnObject().GetComponents<ILayoutSource>()) {
    Ref<Component> component = source.As<Component>();
    if (!component->IsActiveAndEnabled()) continue;
    LayoutSize size = source->Size(axis);
    // Stated values are kept apart and chosen for each value singly. With a LayoutElement that
    // states only a preferred 50 beside a label that wishes 80, the result is minimum 0, preferred
    // 50, flexible 0.
    LayoutSize& into = component.As<LayoutElement>() ? stated : largest;
    into.Minimum = std::max(into.Minimum, size.Minimum);
    into.Preferred = std::max(into.Preferred, size.Preferred);
    into.Flexible = std::max(into.Flexible, size.Flexible);
  }
  auto choose = [](float first, float second) { return first >= 0 ? first : std::max(second, 0.0f); };
  LayoutSize size{choose(stated.Minimum, largest.Minimum), choose(stated.Preferred, largest.Preferred),
                  choose(stated.Flexible, largest.Flexible)};
  // A minimum of 60 lifts a preferred 50 to 60, so callers can count on Preferred >= Minimum.
  size.Preferred = std::max(size.Minimum, size.Preferred);
  return size;
}
