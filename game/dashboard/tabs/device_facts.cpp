// What the device says of itself, above its scores in the tab "Performance".
#include <sstream>

#include "assets/template.h"
#include "canvas/label.h"
#include "device/host.h"
#include "game/core/services/core_services.h"
#include "game/core/services/format.h"
#include "game/grownups/device/permissions_service.h"
#include "game/platform/hardware/hardware_service.h"
#include "game/platform/system/legacy_authentication_service.h"
#include "object/type.h"

// Builds its list anew from nothing whenever the staff check reports an update, so no line is ever
// changed in place.
class DeviceFactsUI : public Component {
  DESCRIBED;

 protected:
  void OnWake() override;

 private:
  void Show();
  void AddLine(const std::string& text);

  LegacyAuthenticationService _staff;
  Ref<Label> _line;  // switched off: each fact gets a copy, which stands beside it
  std::vector<Ref<SceneObject>> _lines;
};

TYPE(DeviceFactsUI, "Vantor.Hardware.Debugging.DeviceFactsUI") {
  type.Base<Component>();
  type.Field("Line", &DeviceFactsUI::_line);
}

// The handler is added before Refresh, so that an update raised during that call is not missed.
// Show is then called directly, so the facts appear without waiting for an answer.
void DeviceFactsUI::OnWake() {
  _staff.Updated.Add(this, &DeviceFactsUI::Show);
  _staff.Refresh();
  Show();
}

void DeviceFactsUI::AddLine(const std::string& text) {
  // The copy goes under the template's own parent. It starts switched off like the template, hence
  // SetActive once the text is in.
  SceneObject& line = Copy(_line->OwnObject(), {.Parent = _line->OwnObject().Parent()});
  line.GetComponent<Label>()->SetText(text);
  line.SetActive(true);
  _lines.emplace_back(line);
}

void DeviceFactsUI::Show() {
  // The exchange empties _lines before the new lines are added, so the old objects are destroyed
  // once and never mix with the new ones.
  for (const Ref<SceneObject>& line : std::exchange(_lines, {})) DestroyLater(line);
  const auto hardware = CoreServices::Get<IHardwareService>();
  // Without the service the list stays empty, even of the staff and family lines below, which do
  // not depend on it.
  if (!hardware) return;
  if (const auto cpu = hardware->GetDevice<CpuDevice>())
    AddLine(Format("<b>Processor</b>: {0}, {1} cores, {2} MHz", cpu->Name(), cpu->Count(), cpu->Frequency()));
  if (const auto gpu = hardware->GetDevice<GpuDevice>()) {
    AddLine(Format("<b>Graphics</b>: {0}, {1}, {2}, shaders {3}", gpu->Name(), gpu->Vendor(), gpu->Version(),
                   gpu->ShaderLevel()));
    std::ostringstream card;
    // The two IDs are written in hexadecimal: 255 and 16 give "ff:10". The stream must go back to
    // decimal before the memory size, or 4096 MB would read as 1000.
    card << std::hex << gpu->VendorID() << ':' << gpu->ID() << std::dec << ", " << gpu->MemorySize() << " MB";
    // A vendor ID of 0 leaves the line out.
    if (gpu->VendorID()) AddLine("<b>Graphics card</b>: " + card.str());
  }
  if (const auto network = hardware->GetDevice<NetworkAdapterDevice>()) {
    constexpr const char* ways[] = {"none", "through the carrier", "local"};
    // Clamping keeps the index inside the three names: a value of 7 reads as "local", a negative
    // one as "none".
    AddLine(Format("<b>Network</b>: {0}", ways[std::clamp(network->Reachability(), 0, 2)]));
  }
  AddLine(Format("<b>Staff device, by the older signs</b>: {0}", _staff.IsAuthenticated() ? "True" : "False"));
  const auto answer = [](Permission permission) { return Types::NameOf(Permissions::GetVantorStatus(permission)); };
  AddLine(Format("<b>The family's answers</b>: camera {0}, microphone {1}", std::string(answer(Permission::Camera)),
                 std::string(answer(Permission::Microphone))));
}
