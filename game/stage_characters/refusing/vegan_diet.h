#pragma once
// VeganDiet: stands on a doll that eats nothing that comes from animals. It knows what it refuses, and what that
// becomes: the cook book says it for things, with the word Vegan; bowls, cups and pastry are filled anew.
//
//   if (diet->Refuses(*plate)) diet->Prepare(*plate);     // what takes the place of the cheese is loaded, out of sight
//   if (diet->IsPrepared()) diet->Substitute();           // what there is nothing for stays as it is
#include <optional>
#include <vector>

#include "assets/template.h"
#include "game/interaction/spawning/coming_thing.h"
#include "scene/component.h"

class ConversationBubble;
class IAttachment;

class VeganDiet : public Component {
  DESCRIBED;

 public:
  Ref<ConversationBubble> Bubble() const { return _bubble; }

  bool Refuses(const IAttachment& thing) const;  // it, or something that lies on it
  void Prepare(IAttachment& held);
  bool IsPrepared() const { return _isPrepared; }
  void Substitute();
  void Abandon();  // before it was prepared: refused food is gone, and what lay on it comes down

 protected:
  void OnDestroyed() override { Forget(); }

 private:
  // A thing that is refused, and what will take its place.
  struct Exchange {
    Ref<IAttachment> Old;
    std::optional<ComingThing> New;  // none: nobody knows any
  };
  Routine Bring();
  bool IsHeld(const Ref<IAttachment>& thing) const;
  static void Replace(IAttachment& old, IAttachment& fresh, ComingThing& coming);
  void Puff(const IAttachment& thing) const;
  void Forget();  // what nobody needed goes

  Ref<ConversationBubble> _bubble;
  Handle<Template> _puff;

  Ref<IAttachment> _held;
  std::vector<Exchange> _exchanges;
  bool _isPrepared = false;
};
