#include "game/alchemy/segments/segment_layout.h"

#include "authored/authoring.h"
#include "game/visuals/displays/template_display.h"
#include "game/visuals/outlines/visual_handler.h"
#include "object/type.h"

TYPE(Segment, "Vantor.VIX.SegmentedAnchors.Segment") {
  type.Base<Component>();
  type.Field("Nodes", &Segment::_nodes);
  type.Field("VisualHandler", &Segment::_visualHandler);
  type.Authoring(&Segment::Author);
}
TYPE(SegmentLayout, "Vantor.VIX.SegmentedAnchors.SegmentLayout") {
  type.Base<Component>();
  type.Field("Segments", &SegmentLayout::_segments);
  type.Authoring(&SegmentLayout::Author);
}

Segment::Segment() = default;
Segment::~Segment() = default;

void Segment::Author(Authoring& authoring) {
  authoring.Default(_nodes, OwnObject().Children());
  authoring.Default(_visualHandler, GetAbove<VisualHandler>());
}

void Segment::SetAsset(const AssetRef<Template>& piece) {
  if (piece && piece.IsSame(_assetReference)) return;
  Clear();
  _assetReference = piece;
  for (const Ref<SceneObject>& node : _nodes)
    if (node) _displays.emplace_back(std::make_unique<TemplateDisplay>())->Show(piece, node, _visualHandler);
}

void Segment::Clear() {
  for (const auto& display : _displays) display->Clear();
  _displays.clear();
  _assetReference = {};
}

void SegmentLayout::Author(Authoring& authoring) {
  authoring.Default(_segments, GetAllBelow<Segment>(Inactive::Include));
}

void SegmentLayout::AssignAsset(const AssetRef<Template>& piece) {
  for (const Ref<Segment>& segment : _segments)
    if (segment && !segment->IsFilled()) return segment->SetAsset(piece);
}

void SegmentLayout::RemoveAsset(const AssetRef<Template>& piece) {
  for (const Ref<Segment>& segment : _segments)
    if (segment && segment->IsFilled() && segment->AssetReference().IsSame(piece)) return segment->Clear();
}

void SegmentLayout::Clear() {
  for (const Ref<Segment>& segment : _segments)
    if (segment) segment->Clear();
}
