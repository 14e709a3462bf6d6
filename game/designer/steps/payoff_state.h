#pragma once
// PayoffState: hearts and stars stream up round the doll, and each tap bursts into confetti. When the child goes on, a
// picture of the garment hops onto a hanger: there it will be found. A game that is put away or closed by then keeps it
// at once.
#include "game/core/time/timer.h"
#include "game/designer/designer.h"
#include "loop/request.h"

class AudioPlayer;
class ClothingDesignerTapHandler;
class Image;
class ParticleSystem;
class Template;
class TimelinePlayer;

// What the reward is made of. Each part may be missing.
class ClothingDesignerPayoff : public Component {
  DESCRIBED;

 public:
  Ref<ParticleSystem> IdleVFX;
  Handle<Template> TapVFX;
  Ref<Image> Outfit;
  Ref<::TimelinePlayer> Timeline;
  Ref<ClothingDesignerTapHandler> TapHandler;
  Ref<AudioPlayer> EmojiStream, EmojiBat;
};

class PayoffState : public ClothingDesignerState {
 public:
  explicit PayoffState(ClothingDesignerContext& context);
  void Enter() override;
  void Exit() override;

 private:
  void OnCelebrated();
  void OnTapped(Vec2 screen);
  void HangUp();
  void OnStudiosReady();
  void OnHung();
  void KeepAtOnce();

  Ref<ClothingDesignerPayoff> _payoff;
  AutoTimer _celebration{this, 3};
  Request<> _studios;  // for the picture; they are there long before
};
