#include "game/audio_video/service/audio_service.h"
#include "game/content/localization/localization_service.h"
#include "game/core/services/core_services.h"
#include "game/scene/theatre/stage_loading_screen_transition.h"
#include "game/ui/flow/flow_manager.h"
#include "tests/screens/leftovers.h"

namespace {
void Change(const char* action, std::string_view view) {
  FlowManager::Instance().TriggerAction(action);
  if (PackedGame::Settle() != view) throw InvalidOperationError(std::string(action) + " has led nowhere");
  PackedGame::Frames(1);
}
}  // namespace

BENCH("from the lift until a dialog stands") {
  const PackedGame game({.StartScene = "KitSample"});
  game.Frames(2);
  game.Tap("Buttons/Play");
  const FlowManager& flow = FlowManager::Instance();
  int frames = 1;
  for (; (flow.IsBusy() || flow.CurrentView()->Key != "DIALOG_PROMPT") && frames < 100; ++frames) game.Frames(1);
  bench.Amount(6, "frames", frames);
}

BENCH("what 100 dialogs leave behind") {
  const PackedGame game({.StartScene = "KitSample"});
  game.Frames(2);
  MeasureLeftovers(bench, 100, [&] {
    game.Tap("Buttons/Play");
    if (game.Settle() != "DIALOG_PROMPT") throw InvalidOperationError("No dialog has opened");
    Change("CLOSE", "KIT_SAMPLE");
  });
}

BENCH("what 100 changes of screens leave behind") {
  const PackedGame game({.StartScene = "KitSample"});
  FlowDefinitions definitions = FlowManager::Instance().Definitions();
  definitions.Add(R"(<flow><action key="GO_TO_KIT_SAMPLE" view="KIT_SAMPLE"/></flow>)");
  FlowManager::Instance().SetDefinitions(std::move(definitions));
  MeasureLeftovers(bench, 50, [] {
    Change("GO_TO_MAIN_MENU", "MAIN_MENU");
    CoreServices::Get<IAudioService>()->FadeOut("BackgroundMusic", 0, false);  // as the curtain does before a room
    Change("GO_TO_KIT_SAMPLE", "KIT_SAMPLE");
  });
}

BENCH("what 100 openings of the theatre leave behind") {
  const PackedGame game({.Size = {320, 180}});
  FlowDefinitions definitions = FlowManager::Instance().Definitions();
  definitions.Add(R"(<flow><action key="GO_TO_THEATRE" view="WIDGET_SAMPLE"/></flow>)");
  FlowManager::Instance().SetDefinitions(std::move(definitions));
  const auto open = [] {
    CoreServices::Get<IAudioService>()->FadeOut("BackgroundMusic", 0, false);  // as the curtain does before a room
    Change("GO_TO_THEATRE", "WIDGET_SAMPLE");
    Change("GO_TO_MAIN_MENU", "MAIN_MENU");
  };
  for (int i = 0; i < (bench.IsOnce() ? 0 : 10); ++i) open();  // by then all is there that is kept
  MeasureLeftovers(bench, 100, open);
}

BENCH("a frame of the idle theatre") {
  const PackedGame game({.StartScene = "WidgetSample"});
  game.Frames(120);
  bench.Microseconds(50, [&] { game.Frames(1); });
}

BENCH("a frame of the idle sample screen") {
  const PackedGame game({.StartScene = "KitSample"});
  game.Frames(120);
  bench.Microseconds(50, [&] { game.Frames(1); });
}

BENCH("what 100 changes of floors leave behind") {
  const PackedGame game({.StartScene = "MainFloor"});
  const auto leadTo = [](const char* action, std::string_view view) {
    StageLoadingScreenTransitionOperation::Execute(action);
    if (PackedGame::Settle() != view) throw InvalidOperationError(std::string(action) + " has led nowhere");
    PackedGame::Frames(60);  // what is let go little by little
  };
  MeasureLeftovers(bench, 50, [&] {
    leadTo("GO_TO_DORMROOM", "DORMROOM");
    leadTo("GO_TO_MAIN_FLOOR", "MAIN_FLOOR");
  });
}

BENCH("a frame of a floor where nothing moves") {
  const PackedGame game({.StartScene = "MainFloor"});
  game.Frames(240);
  bench.Microseconds(1000, [&] { game.Frames(1); });
}

BENCH("what 100 rounds of gate and grown-ups' page leave behind") {
  const PackedGame game({});
  MeasureLeftovers(bench, 100, [] {
    Change("GO_TO_AGE_GATE", "AGE_GATE");
    Change("CLOSE", "MAIN_MENU");
    Change("GO_TO_SETTINGS", "SETTINGS");
    Change("CLOSE", "MAIN_MENU");
  });
}

BENCH("the way to the title past the notice, none being due") {
  const auto frames = [](const char* action) {
    const PackedGame game({.StartScene = "KitSample"});
    game.Frames(30);
    FlowManager::Instance().TriggerAction(action);
    int count = 0;
    for (; !FlowManager::IsSettled() || FlowManager::Instance().CurrentView()->Key != "MAIN_MENU"; ++count)
      game.Frames(1);
    return count;
  };
  bench.Amount(3, "frames more", frames("GO_TO_LEGAL") - frames("GO_TO_MAIN_MENU"));
}

BENCH("a frame of the idle grown-ups' page") {
  const PackedGame game({});
  Change("GO_TO_SETTINGS", "SETTINGS");
  game.Frames(120);
  bench.Microseconds(50, [&] { game.Frames(1); });
}

BENCH("another language on the open grown-ups' page") {
  const PackedGame game({});
  Change("GO_TO_SETTINGS", "SETTINGS");
  const auto localization = CoreServices::Get<ILocalizationService>();
  int turn = 0;
  bench.Microseconds(30000, [&] {
    localization->SetLocale(localization->SupportedLocales()[size_t(++turn % 4)]);
    game.Frames(1);
  });
}
