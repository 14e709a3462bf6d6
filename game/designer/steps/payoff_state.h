#pragma once
// PayoffState: the garment is finished. It is pictured, and if the wardrobe has room, it is kept from then on, however
// the game ends. Hearts and stars stream up round the doll, and each tap bursts into confetti. When the child goes on,
// the picture hops onto a hanger: there it will be found.
#include <deque>

#include "game/core/time/timer.h"
#include "game/designer/designer.h"
#include "scene/component.h"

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
  PayoffState(ClothingDesignerContext& context, int maxItemCount);
  void Enter() override;
  void Exit() override;

 private:
  void FinishGarment();
  void Secure();
  void OnUpdate();
  void TakeNextPicture();
  void TakeAllPictures();
  void Rejoice();
  void OnCelebrated();
  void OnTapped(Vec2 screen);
  void HangUp();
  void OnHung();

  Ref<ClothingDesignerPayoff> _payoff;
  int _maxItemCount;  // designs that there is room for
  AutoTimer _celebration{this, 3};
  std::deque<std::function<void()>> _pictures;  // that are still to be taken
};
