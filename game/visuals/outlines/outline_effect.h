#pragma once
// OutlineEffect: while it is switched on, the stage camera draws a soft rim around its renderers.
//
//   "OutlineEffect": {}                                  // around everything that its object and those below it show
//
// Props don't switch it themselves: their VisualHandler does. How the rim looks is up to the OutlinePostProcess.
#include <vector>

#include "render/renderer.h"

class Authoring;

class OutlineEffect : public Component {
  DESCRIBED;

 public:
  const std::vector<Ref<Renderer>>& Renderers() const { return _renderers; }
  void AddRenderer(Ref<Renderer> renderer) { AddRenderers({renderer}); }
  void AddRenderers(const std::vector<Ref<Renderer>>& renderers);  // missing ones are left out
  void RemoveRenderer(Ref<Renderer> renderer) { RemoveRenderers({renderer}); }
  void RemoveRenderers(const std::vector<Ref<Renderer>>& renderers);

  // One more material on a renderer, drawn over those that it has, until it is taken away.
  static void Add(Renderer& renderer, const Handle<Material>& material);
  static void Add(const std::vector<Ref<Renderer>>& renderers, const Handle<Material>& material);
  static void Remove(Renderer& renderer, const Handle<Material>& material);
  static void Remove(const std::vector<Ref<Renderer>>& renderers, const Handle<Material>& material);

 protected:
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void Author(Authoring& authoring);
  template <class F>
  void Change(F change);

  std::vector<Ref<Renderer>> _renderers;
};

// Around every change. A renderer that two effects name loses its rim with the first that is removed.
struct OutlineGameEvent {
  enum EventType { Added = 0, Removed = 1 } Type;
  Ref<OutlineEffect> Effect;
};
