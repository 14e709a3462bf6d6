#include "game/visuals/particles/passing_effect.h"

#include "assets/template.h"
#include "render/particles/particles.h"

Ref<SceneObject> ShowPassingEffect(const Handle<Template>& effect, Vec3 place, Quat turn) {
  if (!effect) return {};
  const Ref<SceneObject> shown = Copy(effect->Root(), {.Position = place, .Rotation = turn});
  const auto particles = shown->GetBelow<ParticleSystem>();
  if (!particles) return shown;
  particles->Stopped.Add(particles.Get(), [shown] { DestroyLater(shown); });
  particles->Play();
  return shown;
}
