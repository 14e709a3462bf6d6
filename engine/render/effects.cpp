#include "render/effects.h"

#include <algorithm>

#include "object/type.h"
#include "render/command_list.h"
#include "render/material.h"

TYPE(Blur, "Vantor.Engine.Blur") {
  type.Base<Component>();
  type.Field("Shrink", &Blur::Shrink);
  type.Field("Passes", &Blur::Passes);
  type.Field("Radius", &Blur::Radius);
}
TYPE(PostProfile::Effect, "Vantor.Engine.PostEffect") {
  type.Field("Active", &PostProfile::Effect::Active);
  type.Field("Enabled", &PostProfile::Effect::Enabled);
  type.Field("Strength", &PostProfile::Effect::Strength);
}
TYPE(PostProfile, "Vantor.Engine.PostProfile") {
  type.Base<Asset>();
  type.Field("Bloom", &PostProfile::Bloom);
  type.Field("AmbientOcclusion", &PostProfile::AmbientOcclusion);
}
TYPE(PostProcess, "Vantor.Engine.PostProcess") {
  type.Base<Component>();
  type.Field("Profile", &PostProcess::Profile);
}

static TargetInfo Shrunk(const RenderTexture& source, int by) {
  return {.Width = std::max(1, source.Width() / by), .Height = std::max(1, source.Height() / by)};
}

// Blurs `first` back and forth with a second one of its size; `first` holds the result.
static void BlurPasses(CommandList& list, Handle<RenderTexture>& first, const Handle<Material>& material, int passes,
                       float radius) {
  Handle<RenderTexture> second = RenderTexture::Temporary(first->Info());
  for (int i = 0; i < passes; ++i) {
    PropertyBlock offset;
    offset.Set("_Offset", radius / float(passes) * (float(i) + 0.5f));
    list.Blit(first, second, material, offset);
    std::swap(first, second);
  }
}

void Blur::Apply(RenderTexture& source, const DrawTarget& destination) {
  if (!_material) _material = Material::Make("blur");
  Handle<RenderTexture> small = RenderTexture::Temporary(Shrunk(source, std::clamp(Shrink, 1, 16)));
  CommandList list;
  list.Blit(Handle<RenderTexture>(&source), small);
  BlurPasses(list, small, _material, std::clamp(Passes, 0, 16), Radius);
  list.Blit(small, destination);
  list.Run();
}

static float Strength(const std::optional<PostProfile::Effect>& effect) {
  return effect && effect->Active && effect->Enabled ? effect->Strength : 0;
}

float PostProcess::Occlusion() const {
  return Profile && IsActiveAndEnabled() ? Strength(Profile->AmbientOcclusion) : 0;
}

bool PostProcess::ChangesPicture() const { return Profile && Strength(Profile->Bloom) > 0; }

void PostProcess::Apply(RenderTexture& source, const DrawTarget& destination) {
  if (!_bright) {
    _bright = Material::Make("bright");
    _blur = Material::Make("blur");
    _add = Material::Make("add");
  }
  Handle<RenderTexture> glow = RenderTexture::Temporary(Shrunk(source, 4)), picture(&source);
  CommandList list;
  list.Blit(picture, glow, _bright);
  BlurPasses(list, glow, _blur, 4, 4);
  PropertyBlock values;
  values.Set("_GlowTex", glow);
  values.Set("_Strength", Strength(Profile->Bloom));
  list.Blit(picture, destination, _add, values);
  list.Run();
}
