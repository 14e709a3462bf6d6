#pragma once
// Surface: a thin trigger on a table top, a shelf or a tray, on which things may be put.
//
//   if (surface->CanBePlaced(*cup, ValidationMode::Center)) ...
//
// It tells what has come to rest on it, and what was taken away.
#include <optional>

#include "object/event.h"
#include "object/maths.h"
#include "physics/listeners.h"
#include "scene/component.h"

class Collider;

enum class ValidationMode {
  Center,  // its middle stands on it: small things may overhang the edge
  AxisX,   // nor do its sides overhang
  Corners  // all four corners stand on it
};

class ISurface {
 public:
  virtual ~ISurface() = default;
  Event<Ref<ISurface>, Ref<Collider>> ColliderEntered, ColliderExited;
  virtual bool IsEnabled() const = 0;
  virtual void SetEnabled(bool isEnabled) = 0;
  // The stricter of the caller's mode and its own counts. `way`: from where it is to where it would stand.
  virtual bool CanBePlaced(const Collider& toBePlaced, ValidationMode mode, Vec3 way = {}) const = 0;
};

class Surface : public Component, public ISurface, public IContactListener {
  DESCRIBED;

 public:
  bool IsEnabled() const override;
  void SetEnabled(bool isEnabled) override;
  bool CanBePlaced(const Collider& toBePlaced, ValidationMode mode, Vec3 way = {}) const override;

  // How tall a thing may be that stands at this height on the place: less on a block in a drawer than in the drawer.
  static float HeadroomOn(const SceneObject& place, float height);
  // Over which edges nothing may reach that stands on the place, or the door would shut on it; none: it is open.
  static std::optional<Bounds> WallsAround(const SceneObject& place);
  bool HasRoomFor(const SceneObject& thing) const;  // if it were empty, and a door shut on it
  bool IsShutIn() const { return _isShutIn; }       // itself, not what carries it

  void OnContactBegan(Collider& other) override;
  void OnContactEnded(Collider& other) override;

 private:
  Ref<Collider> Shape() const;
  bool Holds(float x, float z) const;
  bool HoldsCorners(const Collider& other, Vec3 way, bool onlyAcross) const;

  Ref<Collider> _collider;  // the one beside it, unless data names another
  ValidationMode _validationMode = ValidationMode::Center;
  float _headroom = Unlimited;  // taller things find no room, as in a drawer that shall shut again
  float _longest = Unlimited;   // nor do longer ones, as a knife on a cake
  bool _isShutIn = false;       // by a door, or as a drawer
  bool _isRound = false;        // the corners of its box lie in the air
};
