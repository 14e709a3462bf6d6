#pragma once
// Everything that can be seen, with what was worked out about it, so that things at rest cost next to nothing.
#include <functional>
#include <memory>
#include <vector>

#include "render/frame/frustum.h"
#include "render/frame/probes.h"
#include "render/light.h"
#include "render/painter.h"
#include "render/renderer.h"
#include "scene/moved_list.h"

class Camera;
class AmbientLight;
class Enclosure;
class Partition;
class InstancedDraws;
class ShadowMap;

struct SeenThing {
  Renderer* Owner = nullptr;  // while it is enabled
  Bounds Box;
  float Diagonal = 0;  // of the box
  uint32_t Layer = 1;  // as a bit
  std::vector<DrawItem> Parts;
  Vec3 Origin;
  bool IsDirty = true;
  uint64_t State = 0;  // of mesh, pose and bones; another one after every change that moves its shadow
  int ChangedFrame = -1000;
  ProbedLight Light;
};

class RenderWorld {
 public:
  static RenderWorld& Get();
  static void Reset();  // at the end of a session
  RenderWorld();
  ~RenderWorld();

  void Add(Renderer& renderer);
  void Remove(Renderer& renderer);
  void LookChanged(Renderer& renderer);
  // Its parts as they are now, for those who draw it by hand.
  void PartsOf(Renderer& renderer, std::vector<DrawItem>& into);
  void LetGo();  // of what the last frame no longer used

  InstancedDraws& Instanced();

  std::vector<IDrawn*> Drawn;
  std::vector<IOverlay*> Overlays;
  std::vector<Ref<Camera>> Cameras;
  std::vector<Ref<class Light>> Lights;
  std::vector<Ref<AmbientLight>> Ambients;
  std::vector<Ref<Enclosure>> Enclosures;
  std::vector<Ref<Partition>> Partitions;

  void Refresh();  // what changed since the last look
  std::vector<SeenThing>& Things() { return _things; }

  // What this camera sees, with the light that reaches it.
  void Collect(const Camera& camera, const ViewPoint& view, const ViewLight& light, DrawList& list);
  // For each part the coarsest form of its mesh that nobody can tell from the true one.
  static void ChooseForms(std::span<DrawItem> parts, const Camera& camera, const ViewPoint& view);
  // The light of the active scene, with its shadow map up to date for this camera.
  ViewLight LightFor(const Camera& camera, const ViewPoint& view);

 private:
  void Renew(SeenThing& thing);
  std::function<bool(const Bounds&)> WhatIsHidden(const ViewPoint& view) const;
  void AddOthers(ViewLight& light, Ref<class Light> sun, const ViewPoint& view) const;
  void AddShadow(ViewLight& light, Ref<class Light> sun, const Camera& camera, const ViewPoint& view);

  MovedList _moved;
  std::vector<SeenThing> _things;
  Harmonics _ambient;
  std::vector<std::unique_ptr<ShadowMap>> _shadows;
  std::unique_ptr<InstancedDraws> _instanced;
};
