#pragma once
// SegmentLayout: what a pot, a bowl, a ladle shows of what is in it: a row of places, filled one after the other.
//
//   _layout->AssignAsset(tomato->GetData<ChunkIngredientData>()->GetChunkAsset());
//   _layout->RemoveAsset(thatReference);       // the first one that shows it
#include <memory>
#include <vector>

#include "assets/asset_ref.h"
#include "scene/component.h"

class Authoring;
class Template;
class TemplateDisplay;
class VisualHandler;

// One of them. The same piece stands at each of its nodes.
class Segment : public Component {
  DESCRIBED;

 public:
  Segment();
  ~Segment() override;

  bool IsFilled() const { return bool(_assetReference); }
  const AssetRef<Template>& AssetReference() const { return _assetReference; }
  void SetAsset(const AssetRef<Template>& piece);
  void Clear();

 protected:
  void OnDestroyed() override { Clear(); }

 private:
  void Author(Authoring& authoring);
  std::vector<Ref<SceneObject>> _nodes;  // left out: everything below it
  Ref<VisualHandler> _visualHandler;     // that outlines the pieces too
  AssetRef<Template> _assetReference;
  std::vector<std::unique_ptr<TemplateDisplay>> _displays;
};

class SegmentLayout : public Component {
  DESCRIBED;

 public:
  int SegmentCount() const { return int(_segments.size()); }
  const std::vector<Ref<Segment>>& Segments() const { return _segments; }
  void AssignAsset(const AssetRef<Template>& piece);  // the first free one; nothing if all are full
  void RemoveAsset(const AssetRef<Template>& piece);  // a copy of the reference that it was given
  void Clear();

 private:
  void Author(Authoring& authoring);
  std::vector<Ref<Segment>> _segments;  // in the order of filling; left out: those below it
};
