// LoadingScreenSample: covers everything with a loading screen for a while, without any change behind it.
//
//   "LoadingScreenSample": { "Screen": "UI/KitSample/Balloons", "Seconds": 1 }
#include "game/core/services/core_services.h"
#include "game/ui/loading/loading_screen_service.h"
#include "object/type.h"

class LoadingScreenSample : public Component {
  DESCRIBED;

 public:
  Event<> Gone;
  void Show() { StartRoutine(ShowForAWhile()); }

 private:
  Routine ShowForAWhile();
  Handle<LoadingScreenDescriptorAsset> _screen;
  float _seconds = 1;
};

TYPE(LoadingScreenSample, "Vantor.Workbench.LoadingScreenSample") {
  type.Base<Component>();
  type.Field("Screen", &LoadingScreenSample::_screen);
  type.Field("Seconds", &LoadingScreenSample::_seconds).NonNegative();
  type.Event("Gone", &LoadingScreenSample::Gone);
  type.Method("Show", &LoadingScreenSample::Show);
}

Routine LoadingScreenSample::ShowForAWhile() {
  const Ref<ILoadingScreensService> screens = CoreServices::Get<ILoadingScreensService>();
  if (!screens || !_screen || screens->IsLoadingScreenActive()) co_return;
  screens->AddScreen(_screen);
  screens->ShowScreen(_screen->ID(), false);
  co_await Seconds(_seconds);
  screens->HideScreen();
  while (screens->IsLoadingScreenActive()) co_await NextFrame();
  screens->RemoveScreen(_screen->ID());
  Gone();
}
