// BoothTableVoiceover: tells when somebody sits down beside another one.
//
//   "BoothTableVoiceover": { "Anchors": ["LeftSeat/Anchor", "RightSeat/Anchor"] }
//   "wire": [{ "on": "BoothTableVoiceover.MultipleCharacterSeated", "call": "VoiceoverPlayer.Play" }]
#include <algorithm>

#include "game/scene/attachments/attachment_graph.h"
#include "object/type.h"
#include "scene/component.h"

class BoothTableVoiceover : public Component {
  DESCRIBED;

 protected:
  void OnEnabled() override {
    for (const Ref<IAnchor>& seat : _anchors)
      if (seat) seat->AttachmentAdded.Add(this, &BoothTableVoiceover::OnSeated);
  }
  void OnDisabled() override {
    for (const Ref<IAnchor>& seat : _anchors)
      if (seat) seat->AttachmentAdded.Remove(this, &BoothTableVoiceover::OnSeated);
  }

 private:
  void OnSeated(Ref<IAnchor>, Ref<IAttachment>) {
    const auto isTaken = [](const Ref<IAnchor>& seat) { return seat && !seat->Attachments().empty(); };
    if (std::ranges::count_if(_anchors, isTaken) >= 2) _multipleCharacterSeated();
  }
  std::vector<Ref<IAnchor>> _anchors;
  Event<> _multipleCharacterSeated;
};
TYPE(BoothTableVoiceover, "Vantor.VIX.Content.BoothTable.BoothTableVoiceover") {
  type.Base<Component>();
  type.Field("Anchors", &BoothTableVoiceover::_anchors);
  type.Event("MultipleCharacterSeated", &BoothTableVoiceover::_multipleCharacterSeated);
}
