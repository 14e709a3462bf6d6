// What shines on a dance floor: colours go from a provider to beams, tiles and sparks.
#include <algorithm>
#include <optional>

#include "animation/tween.h"
#include "game/props/dancing/color_provider.h"
#include "game/visuals/swaps/color_swap.h"
#include "loop/time.h"
#include "object/log.h"
#include "object/random.h"
#include "object/type.h"
#include "render/particles/particles.h"

TYPE(ColorProvider, "Vantor.VIX.Content.BoltessaDanceActivity.ColorProvider") {
  type.Base<Component>();
  type.Field("StateToggle", &ColorProvider::_stateToggle);
  type.Field("Entries", &ColorProvider::_entries);
  type.Event("ObjectSet", &ColorProvider::ObjectSet);
}

// New particles get the colour, and keep how clear they are.
class ParticleSystemColorer : public Component {
  DESCRIBED;

 public:
  void SetColor(Color color) {
    for (const Ref<ParticleSystem>& particles : _particleSystems)
      if (particles) particles->StartColor = ParticleColor::Of({color.R, color.G, color.B, particles->StartColor.A.A});
  }

 private:
  std::vector<Ref<ParticleSystem>> _particleSystems;
};
TYPE(ParticleSystemColorer, "Vantor.VIX.Content.BoltessaDanceActivity.ParticleSystemColorer") {
  type.Base<Component>();
  type.Field("ParticleSystems", &ParticleSystemColorer::_particleSystems);
  type.Method("SetColor", &ParticleSystemColorer::SetColor);
}

// Renderers glide into the colour, on a material of their own.
class RendererColorer : public Component {
  DESCRIBED;

 public:
  struct Entry {
    Handle<::Material> Material;  // that it colours a copy of
    std::string Property = "_Color";
    bool OverrideAlpha = false;
    float Alpha = 1;
    std::vector<Ref<Renderer>> Renderers;
    Handle<::Material> Instance;
  };

  void SetColor(Color color) {
    _color = color;
    for (const Entry& entry : _entries) {
      if (!entry.Instance) continue;  // it has not woken: it begins in that colour
      const Handle<Material> shown = entry.Instance;
      Tweens::StopAll(shown);
      const NameHash property = entry.Property;
      Tweens::Value(shown->Get<Color>(property), Wanted(entry), _transitionDuration,
                    {this, [shown, property](Color now) { shown->Set(property, now); }})
          .For(shown);
    }
  }

 protected:
  void OnWake() override {
    for (Entry& entry : _entries) {
      if (!entry.Material) continue;
      entry.Instance = entry.Material->Copy();
      if (_color) entry.Instance->Set(entry.Property, Wanted(entry));
      for (const Ref<Renderer>& renderer : entry.Renderers)
        if (renderer) renderer->SetMaterials({entry.Instance});
    }
  }
  void OnDestroyed() override {
    for (const Entry& entry : _entries)
      if (entry.Instance) Tweens::StopAll(entry.Instance);
  }

 private:
  Color Wanted(const Entry& entry) const {
    return {_color->R, _color->G, _color->B, entry.OverrideAlpha ? entry.Alpha : _color->A};
  }
  float _transitionDuration = 0.333f;
  std::vector<Entry> _entries;
  std::optional<Color> _color;
};
TYPE(RendererColorer::Entry, "Vantor.VIX.Content.BoltessaDanceActivity.RendererColorer.Entry") {
  type.Field("Material", &RendererColorer::Entry::Material);
  type.Field("Property", &RendererColorer::Entry::Property);
  type.Field("OverrideAlpha", &RendererColorer::Entry::OverrideAlpha);
  type.Field("Alpha", &RendererColorer::Entry::Alpha);
  type.Field("Renderers", &RendererColorer::Entry::Renderers);
}
TYPE(RendererColorer, "Vantor.VIX.Content.BoltessaDanceActivity.RendererColorer") {
  type.Base<Component>();
  type.Field("TransitionDuration", &RendererColorer::_transitionDuration).NonNegative();
  type.Field("Entries", &RendererColorer::_entries);
  type.Method("SetColor", &RendererColorer::SetColor);
}

// Follows one of two providers.
class SpotlightColorer : public RendererColorer {
  DESCRIBED;

 public:
  void SetPrimary() { Follow(_primaryColor, _secondaryColor); }
  void SetSecondary() { Follow(_secondaryColor, _primaryColor); }

 private:
  void Follow(const Ref<ColorProvider>& wanted, const Ref<ColorProvider>& other) {
    if (other) other->ObjectSet.Remove(this, &SpotlightColorer::OnObjectSet);
    if (!wanted) return;
    wanted->ObjectSet.Add(this, &SpotlightColorer::OnObjectSet);
    SetColor(wanted->Object());
  }
  void OnObjectSet(const Color& color) { SetColor(color); }
  Ref<ColorProvider> _primaryColor, _secondaryColor;
};
TYPE(SpotlightColorer, "Vantor.VIX.Content.BoltessaDanceActivity.SpotlightColorer") {
  type.Base<RendererColorer>();
  type.Field("PrimaryColor", &SpotlightColorer::_primaryColor);
  type.Field("SecondaryColor", &SpotlightColorer::_secondaryColor);
  type.Method("SetPrimary", &SpotlightColorer::SetPrimary);
  type.Method("SetSecondary", &SpotlightColorer::SetSecondary);
}

namespace {
Color Bright(int red, int green, int blue) { return {float(red) / 255, float(green) / 255, float(blue) / 255, 1}; }
}  // namespace

// One colour after the other, for ever. Switched off and on again it goes on where it was.
class ColorSequence : public Component {
  DESCRIBED;

 protected:
  void OnEnabled() override { _due = 0; }
  void OnUpdate() override {
    _due -= Time::Delta();
    if (_due > 0 || _colors.empty()) return;
    _due = _duration;
    if (_colorSwap) _colorSwap->SetColor(_colors[_next % _colors.size()]);
    _next = (_next + 1) % _colors.size();
  }

 private:
  float _duration = 1, _due = 0;  // seconds
  std::vector<Color> _colors{Bright(0, 180, 245), Bright(255, 239, 0), Bright(123, 66, 236), Bright(56, 229, 56),
                             Bright(255, 0, 219)};
  size_t _next = 0;
  Ref<ColorSwap> _colorSwap;
};
TYPE(ColorSequence, "Vantor.VIX.Content.BoltessaDanceActivity.ColorSequence") {
  type.Base<Component>();
  type.Field("Duration", &ColorSequence::_duration).NonNegative();
  type.Field("Colors", &ColorSequence::_colors);
  type.Field("ColorSwap", &ColorSequence::_colorSwap);
}

// All colours within a moment, then as authored.
class DanceCubeFlicker : public Component {
  DESCRIBED;

 public:
  void DoFlicker() {
    if (!std::exchange(_isFlickering, true)) StartRoutine(Flicker());
  }

 protected:
  void OnDisabled() override {  // its routine has ended
    _isFlickering = false;
    if (_colorSwap) _colorSwap->ResetColor();
  }

 private:
  Routine Flicker() {
    if (_colors.empty()) Log::Warning("No colors to flicker through.", this);
    for (int i = int(_colors.size()) - 1; _isRandom && i > 0; --i)
      std::swap(_colors[size_t(i)], _colors[size_t(Random::Range(0, i + 1))]);
    const float step = _flickerDuration / float(std::max(_loops, 1)) / float(std::max<size_t>(_colors.size(), 1));
    for (int loop = 0; loop < _loops; ++loop)
      for (size_t i = 0; i < _colors.size(); ++i) {
        if (_colorSwap) _colorSwap->SetColor(_colors[i]);
        co_await Seconds(step);
      }
    if (_colorSwap) _colorSwap->ResetColor();
    _isFlickering = false;
  }

  float _flickerDuration = 0.5f;  // seconds
  int32_t _loops = 2;
  bool _isRandom = true, _isFlickering = false;
  std::vector<Color> _colors{Bright(255, 239, 0), Bright(123, 66, 236), Bright(56, 229, 56), Bright(255, 0, 219),
                             Bright(0, 180, 245)};
  Ref<ColorSwap> _colorSwap;
};
TYPE(DanceCubeFlicker, "Vantor.VIX.Content.BoltessaDanceActivity.DanceCubeFlicker") {
  type.Base<Component>();
  type.Field("FlickerDuration", &DanceCubeFlicker::_flickerDuration).NonNegative();
  type.Field("Loops", &DanceCubeFlicker::_loops);
  type.Field("IsRandom", &DanceCubeFlicker::_isRandom);
  type.Field("Colors", &DanceCubeFlicker::_colors);
  type.Field("ColorSwap", &DanceCubeFlicker::_colorSwap);
  type.Method("DoFlicker", &DanceCubeFlicker::DoFlicker);
}
