#pragma once
// PropArrangement: a thing that arrives with others on it: a tray of cups, a box of cupcakes, a cake in slices. When it
// is new it brings one for each anchor of its sets; from then on they are things like all others.
//
//   "PropArrangement": { "AnchorSets": [{ "AssetReference": "props/baking/cupcake", "Anchors": ["A", "B", "C"] }] }
//   "wire": [{ "on": "PropArrangement.Emptied", "call": "DestructionBehaviour.DestroyRoot" }]  // if it has no look
//
// The anchors need the PropArrangementAttachingHandler. Until all have come none of them is saved: a visit that ends
// before begins anew with the next.
#include <memory>
#include <vector>

#include "assets/asset_ref.h"
#include "game/alchemy/recipes/alchemy_combination_service.h"
#include "game/alchemy/recipes/transfer.h"
#include "game/core/services/generic_data.h"
#include "game/interaction/spawning/coming_thing.h"

class Anchor;
class Authoring;
class DragAndDroppable;
class ObjectProxy;

class PropArrangement : public Component, public IGenericDataReceiver, public ITransferOutput, public IGradualResult {
  DESCRIBED;

 public:
  static constexpr const char* IsInitializedKey = "PropArrangement.IsInitialized";

  struct AnchorSet {
    AssetRef<Template> AssetReference;  // the placeholder of what it brings
    std::vector<Ref<Anchor>> Anchors;
    bool FixedReleaseOrder = false;  // whenever one is taken, those behind it move up
  };

  Event<Ref<PropArrangement>> ProxiesLoaded, ProxiesActivated;  // once each, when it is new
  Event<Ref<PropArrangement>> Emptied;                          // the last one has been taken

  void ActivateProxies() { _mayActivate = true; }           // for one that doesn't do so immediately
  void SimulateDragAndDrop() const;                         // each of them settles as if it had been dropped
  std::vector<Ref<ObjectProxy>> ProxiesToActivate() const;  // in the order of the anchors

  std::shared_ptr<IGenericData> Data() const override { return _data; }
  void SetData(std::shared_ptr<IGenericData> data) override { _data = std::move(data); }
  void DataOutOfScope() override {}
  void ProcessData(const std::shared_ptr<const TransferData>& data) override { _transferDatas.push_back(data); }
  bool IsComplete() const override { return _isComplete; }
  bool IsThere() const override { return !_things.empty(); }

  static size_t GetAttachmentCount(const std::vector<Ref<Anchor>>& anchors);
  // Filled anchors move forward into empty places.
  static void DoReleaseOrderCheck(std::vector<Ref<Anchor>>& anchors);

 protected:
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  Routine Fill();
  void ShowThings(bool areShown) const;
  void Attach(ComingThing& coming) const;
  void OnAttachmentRemoved();
  void OnDropEnded();
  void Author(Authoring& authoring);

  Ref<DragAndDroppable> _dragAndDroppable;  // left out: that of its object. It can be dropped once
  bool _activateProxiesImmediately = true;  // else they stay out of sight until ActivateProxies
  std::vector<AnchorSet> _anchorSets;

  std::shared_ptr<IGenericData> _data;
  std::vector<ComingThing> _things;
  std::vector<std::shared_ptr<const TransferData>> _transferDatas;
  bool _mayActivate = false, _isComplete = false;
};
