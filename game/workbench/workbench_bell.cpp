#include "game/core/services/core_services.h"
#include "game/platform/network/internet_reachability.h"
#include "game/platform/system/back_button.h"
#include "game/platform/system/platform_service.h"
#include "object/event.h"
#include "object/type.h"
#include "scene/component.h"

// For the workbench: shows by things in the room that the device answers. Ringing asks a question of the system's own,
// and the lights wired to its events follow the network and the back key.
class WorkbenchBell : public Component {
  DESCRIBED;

 public:
  Event<> NetworkCame, NetworkLeft, BackReleased, Answered;
  void Ring();

 protected:
  void OnStart() override;

 private:
  void OnReachabilityChanged(bool isReachable);
  int _answer = -1;  // the number of the button that was pressed last
};

TYPE(WorkbenchBell, "Vantor.Platforms.WorkbenchBell") {
  type.Base<Component>();
  type.Field("Answer", &WorkbenchBell::_answer);
  type.Event("NetworkCame", &WorkbenchBell::NetworkCame);
  type.Event("NetworkLeft", &WorkbenchBell::NetworkLeft);
  type.Event("BackReleased", &WorkbenchBell::BackReleased);
  type.Event("Answered", &WorkbenchBell::Answered);
  type.Method("Ring", &WorkbenchBell::Ring);
}

void WorkbenchBell::OnStart() {
  VantorInternetReachability& internet = VantorInternetReachability::Instance();
  internet.ReachabilityChanged.Add(this, &WorkbenchBell::OnReachabilityChanged);
  OnReachabilityChanged(internet.IsInternetReachable());
  BackButton::Create().Released.Add(this, [this] { BackReleased(); });
}

void WorkbenchBell::OnReachabilityChanged(bool isReachable) { isReachable ? NetworkCame() : NetworkLeft(); }

void WorkbenchBell::Ring() {
  const Ref<PlatformService> platform = CoreServices::Get<PlatformService>();
  if (!platform) return;
  const std::shared_ptr<NativeDialog> question = platform->CreateNativeDialog();
  question->SetTitle("You rang?");
  question->SetMessage("Which one shall it be?");
  const char* names[] = {"Tea", "Cocoa", "Juice"};
  for (const int index : {2, 0, 1})
    question->AddButton({index, names[index], [self = Ref<WorkbenchBell>(this), index] {
                           if (!self) return;
                           self->_answer = index;
                           self->Answered();
                         }});
  question->Show();
}
