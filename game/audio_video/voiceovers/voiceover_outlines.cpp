// What the narrator speaks of glows while she does.
//
//   "OutlineEffect": { "enabled": false },
//   "VoiceoverOutlines": { "HintColor": "#FFD36E", "OutlineDatas": [
//       { "VoiceoverResource": "Voiceovers/NarratorFridge", "OutlineTag": "Fridge", "VFX": "effects/sparkle" }] }
//
// All rims of a room have one colour: the glow steps aside while a finger holds a thing, and comes back.
#include <algorithm>

#include "assets/template.h"
#include "game/audio_video/voiceovers/voiceover_manager.h"
#include "game/core/services/game_event_dispatcher.h"
#include "game/core/time/delay_call.h"
#include "game/scene/proxies/object_proxy.h"
#include "game/scene/registry/registry_service.h"
#include "game/scene/tags/tag_parts.h"
#include "game/visuals/outlines/outline_effect.h"
#include "game/visuals/outlines/outline_post_process.h"
#include "game/visuals/particles/passing_effect.h"
#include "object/type.h"
#include "render/camera.h"
#include "render/particles/particles.h"

class VoiceoverOutlines : public Component {
  DESCRIBED;

 public:
  struct OutlineData {
    Handle<::VoiceoverResource> VoiceoverResource;  // with a collection all its members are meant
    Tag OutlineTag;                                 // of a thing, or of a renderer by itself
    Handle<Template> VFX;
    float VFXDelay = 0.3f;
  };

 protected:
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void OnVoiceoverStarted(const ManagedVoiceover& voiceover);
  void OnOutlineUpdated(const OutlineGameEvent& event);
  void OnComponentTagged(const ComponentTagGameEvent& event);
  void ClearOutline();
  void Show();
  void Sparkle();

  Color _hintColor{1, 0.85f, 0.45f, 1};
  Ref<OutlineEffect> _voOutlineEffect;
  float _fallbackDuration = 3;
  std::vector<OutlineData> _outlineDatas;

  const OutlineData* _activeHint = nullptr;
  std::vector<Ref<OutlineEffect>> _activeOutlineEffects;  // of others
  int _clearing = 0, _sparkling = 0;                      // delayed calls
};

TYPE(VoiceoverOutlines::OutlineData, "Vantor.Audio.VoiceoverOutlines.OutlineData") {
  type.Field("VoiceoverResource", &VoiceoverOutlines::OutlineData::VoiceoverResource);
  type.Field("OutlineTag", &VoiceoverOutlines::OutlineData::OutlineTag);
  type.Field("VFX", &VoiceoverOutlines::OutlineData::VFX);
  type.Field("VFXDelay", &VoiceoverOutlines::OutlineData::VFXDelay).NonNegative();
}
TYPE(VoiceoverOutlines, "Vantor.Audio.VoiceoverOutlines") {
  type.Base<Component>();
  type.Field("HintColor", &VoiceoverOutlines::_hintColor);
  type.Field("VoOutlineEffect", &VoiceoverOutlines::_voOutlineEffect);
  type.Field("FallbackDuration", &VoiceoverOutlines::_fallbackDuration).NonNegative();
  type.Field("OutlineDatas", &VoiceoverOutlines::_outlineDatas);
}

namespace {
// All that the thing itself shows, not what lies on it or in it.
void AddShown(const SceneObject& part, std::vector<Ref<Renderer>>& found) {
  for (const Ref<Renderer>& renderer : part.GetComponents<Renderer>())
    if (!renderer.As<ParticleSystem>()) found.push_back(renderer);
  for (const Ref<SceneObject>& child : part.Children())
    if (!child->GetComponent<ObjectProxy>()) AddShown(*child, found);
}

std::vector<Ref<Renderer>> RenderersOf(const Tag& tag) {
  std::vector<Ref<Renderer>> found = tag.GetElements<Renderer>();
  tag.ForEach<SceneObject>([&](const Ref<SceneObject>& thing) { AddShown(*thing, found); });
  return found;
}
}  // namespace

void VoiceoverOutlines::OnEnabled() {
  VoiceoverManager::VoiceoverStarted.Add(this, &VoiceoverOutlines::OnVoiceoverStarted);
  GameEventDispatcher::AddEventHandler<OutlineGameEvent>(this, &VoiceoverOutlines::OnOutlineUpdated);
  GameEventDispatcher::AddEventHandler<ComponentTagGameEvent>(this, &VoiceoverOutlines::OnComponentTagged);
}

void VoiceoverOutlines::OnDisabled() {
  VoiceoverManager::VoiceoverStarted.Remove(this, &VoiceoverOutlines::OnVoiceoverStarted);
  GameEventDispatcher::RemoveEventHandler<OutlineGameEvent>(this, &VoiceoverOutlines::OnOutlineUpdated);
  GameEventDispatcher::RemoveEventHandler<ComponentTagGameEvent>(this, &VoiceoverOutlines::OnComponentTagged);
  ClearOutline();
  _activeOutlineEffects.clear();
}

void VoiceoverOutlines::OnVoiceoverStarted(const ManagedVoiceover& voiceover) {
  if (voiceover.IsIgnored()) return;
  const auto data = std::ranges::find_if(_outlineDatas, [&](const OutlineData& known) {
    return known.VoiceoverResource && known.VoiceoverResource->Means(*voiceover.Resource);
  });
  if (data == _outlineDatas.end()) return;
  ClearOutline();
  _activeHint = &*data;
  if (_voOutlineEffect) _voOutlineEffect->AddRenderers(RenderersOf(data->OutlineTag));
  Show();
  const auto timed = voiceover.Resource.As<TimedAddressedVoiceover>();
  const float duration = timed && timed->Duration > 0 ? timed->Duration : _fallbackDuration;
  _clearing = DelayCall::BySeconds(duration, this, &VoiceoverOutlines::ClearOutline);
  if (data->VFX) _sparkling = DelayCall::BySeconds(data->VFXDelay, this, &VoiceoverOutlines::Sparkle);
}

void VoiceoverOutlines::Show() {
  const Ref<Camera> camera = RoomCamera();
  const Ref<OutlinePostProcess> process = camera ? camera->GetComponent<OutlinePostProcess>() : nullptr;
  if (!_activeHint || !_activeOutlineEffects.empty() || !process || !_voOutlineEffect) return;
  process->SetOutlineColor(_hintColor, _hintColor);
  _voOutlineEffect->SetEnabled(true);
}

// A few sparks before each part, but not before each key of a piano.
void VoiceoverOutlines::Sparkle() {
  constexpr float Apart = 0.5f;
  _sparkling = 0;
  if (!_activeHint || !_voOutlineEffect) return;
  std::vector<Vec3> places;
  for (const Ref<Renderer>& renderer : _voOutlineEffect->Renderers()) {
    if (!renderer || !renderer->IsActiveAndEnabled()) continue;
    const Bounds bounds = renderer->WorldBounds();
    const Vec3 place = bounds.Center - Vec3(0, 0, bounds.Extents.z);
    if (std::ranges::all_of(places, [&](Vec3 other) { return glm::distance(place, other) > Apart; }))
      places.push_back(place);
  }
  for (const Vec3& place : places) ShowPassingEffect(_activeHint->VFX, place);
}

void VoiceoverOutlines::ClearOutline() {
  for (int* call : {&_clearing, &_sparkling})
    if (const int id = std::exchange(*call, 0)) DelayCall::CancelWithID(id);
  _activeHint = nullptr;
  if (!_voOutlineEffect) return;
  _voOutlineEffect->SetEnabled(false);
  _voOutlineEffect->RemoveRenderers(std::vector(_voOutlineEffect->Renderers()));
}

void VoiceoverOutlines::OnOutlineUpdated(const OutlineGameEvent& event) {
  if (event.Effect == _voOutlineEffect) return;
  std::erase(_activeOutlineEffects, event.Effect);
  if (event.Type == OutlineGameEvent::Added) _activeOutlineEffects.push_back(event.Effect);
  if (_activeOutlineEffects.empty()) return Show();
  if (_activeHint && _voOutlineEffect) _voOutlineEffect->SetEnabled(false);
}

void VoiceoverOutlines::OnComponentTagged(const ComponentTagGameEvent& event) {
  const Ref<Renderer> renderer = event.Component.As<Renderer>();
  if (!_activeHint || !_voOutlineEffect || !renderer || event.Tag != _activeHint->OutlineTag) return;
  event.Type == ComponentTagGameEvent::Added ? _voOutlineEffect->AddRenderer(renderer)
                                             : _voOutlineEffect->RemoveRenderer(renderer);
}
