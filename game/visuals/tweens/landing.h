#pragma once
// Landing: shows by the way a thing comes down what it is made of. A ball bounces, a pot rocks from edge to edge, a
// cushion sinks in, a book's cover slaps. It moves the model alone: where the thing lies is settled, and a finger that
// takes it meets it there.
//
//   "Landing": { "Transform": "Model", "Manner": "props/landings/ball" }
//   "wire": [
//     { "on": "DollhouseDragAndDroppable.DropStarted", "call": "Landing.Fall" },
//     { "on": "DollhouseDragAndDroppable.DropEnded", "call": "Landing.Land" },
//     { "on": "PointerTrigger.Pressed", "call": "Landing.Finish" }
//   ]
#include <optional>

#include "assets/asset.h"
#include "game/visuals/tweens/tween_animation.h"
#include "object/maths.h"

// For a fall out of a child's hand; higher ones make more of it. Each hop and each rocking is lower and shorter than
// the one before.
struct LandingManner : Asset {
  float Hop = 0, HopSeconds = 0.25f;   // metres; up and down again
  float Tilt = 0, TiltSeconds = 0.2f;  // degrees, over its edge and back
  bool IsRocking = true;               // over both edges in turn; else one edge arrives first, and the other slaps down
  bool IsFloating = false;             // it leans about the point on which it stands, like a balloon on its string
  float Liveliness = 0.5f;             // how long the next one takes, against the one before
  float Roll = 0, RollSeconds = 1;     // metres to the side and back, on wheels
  bool IsRound = false;                // ... or turning over and over, if its shape lets it
  float Flutter = 0;                   // metres to both sides while it falls, like a leaf; then it slides to rest
  float Sink = 0,
        SinkSeconds = 0.3f;  // share of its height, for a moment; with hops it is each time it meets the ground
  int Quivers = 0;           // how often it swells and sinks again until it is still
};

class Landing : public BaseTweenAnimation {
  DESCRIBED;

 public:
  void Fall();                               // it is let go here
  void Land();                               // and has arrived: nothing if it did not fall
  void Settle();                             // the end of a hop on the spot
  void PartFrom(Vec3 place);                 // it was one with others there
  void HopFrom(Vec3 place);                  // out of a tray, in an arc
  void Yield(int32_t blows, float seconds);  // to a knife that comes down so often
  const Handle<LandingManner>& Manner() const { return _manner; }

 protected:
  Tween DoAnimation(SceneObject& target) override;

 private:
  struct Air {
    double Since;
    float Height;
  };
  struct Hop {
    Vec3 From;
    float Rise, Size, Seconds;  // metres above the straight way; its size at the start
    float Lean = 0;             // degrees, away from there
    double Since = 0;
  };
  struct Blows {
    int32_t Count;
    float Seconds;
  };
  bool IsHopping() const;
  void Begin(Hop hop);
  void ShowHop(SceneObject& model, const Pose& rest, const Hop& hop, float part) const;
  Tween ShowBlows(SceneObject& target, const Pose& rest, Blows blows) const;
  Tween ShowFall(SceneObject& target, const Pose& rest, float halfWidth) const;
  Pose InTheAir(const SceneObject& model, const Pose& rest, float halfWidth, float seconds, float much) const;
  Pose Lean(const SceneObject& model, const Pose& rest, float halfWidth, float degrees, float side) const;
  void ShowLanding(SceneObject& model, const Pose& rest, float halfWidth, float force, float seconds) const;

  Handle<LandingManner> _manner;
  std::optional<Air> _falls;
  std::optional<Hop> _hop;
  std::optional<Blows> _blows;  // that are about to begin
  float _force = 1;
  float _fell = 0;  // seconds
  float _side = 1;  // to which it leans first
  bool _rolls = false;
};
