// For the tab "Advertising": a list that makes a place show a film, a picture or all games, whatever its kind is.
#include "canvas/drop_down.h"
#include "canvas/text_field.h"
#include "game/promotion/hub/hub_layouts.h"
#include "object/type.h"

class HubLayoutChoice : public Component {
  DESCRIBED;

 public:
  void OnChosen(int option);

 protected:
  void OnWake() override;

 private:
  void ShowChoice();

  static constexpr const char* ByKind = "As its kind";
  Ref<TextField> _place;
};

TYPE(HubLayoutChoice, "Vantor.Network.HubLayoutChoice") {
  type.Base<Component>();
  type.Field("Place", &HubLayoutChoice::_place);
  type.Method("OnChosen", &HubLayoutChoice::OnChosen);
}

void HubLayoutChoice::OnWake() {
  std::vector<std::string> options{ByKind};
  for (const TypeInfo::Member& member : Types::Of<HubLayout>().Members()) options.push_back(member.Name);
  GetComponent<DropDown>()->SetOptions(std::move(options));
  _place->ValueChanged.Add(this, &HubLayoutChoice::ShowChoice);
  ShowChoice();
}

void HubLayoutChoice::ShowChoice() {
  const auto target = VantorNetworkHubLayoutConfiguration::TargetAt(_place->Text());
  const bool isChosen = target && !target->SupportedLayouts.empty();
  GetComponent<DropDown>()->SetQuietly(isChosen ? 1 + int(target->SupportedLayouts[0]) : 0);
}

void HubLayoutChoice::OnChosen(int option) {
  using namespace VantorNetworkHubLayoutConfiguration;
  if (option == 0) return ClearTarget(_place->Text());
  const std::string& name = GetComponent<DropDown>()->Options()[size_t(option)];
  SetTarget(TargetedLocation::FromHashtable({{"Location", _place->Text()}, {"SupportedLayouts", ValueList{name}}}));
}
