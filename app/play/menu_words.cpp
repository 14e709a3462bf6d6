// menu "Pizza"                     the menu of the day goes on with this recipe
// expect step "Pizza/Oven"         that it shows, and waits for
#include "app/play/player.h"
#include "game/core/services/core_services.h"
#include "game/dollhouse/hints/step_series.h"

namespace {
Ref<IStepSeriesHandler> FindMenu() {
  const auto service = CoreServices::Get<IStepByStepService>();
  const auto menu = service ? service->GetStepSeriesHandler("MenuOfTheDayScreen") : nullptr;
  if (!menu || !menu->StepSeries()) throw PlayFailure("there is no menu");
  return menu;
}

const PlayCommand s_menu("menu", [](Words& words) -> Action {
  const std::string recipe = words.Next("a recipe's id").Text;
  return [recipe](Player&) {
    const Ref<IStepSeriesHandler> menu = FindMenu();
    for (int draws = 0; draws < 50; ++draws) {
      menu->StartNewSeries({});
      if (menu->StepSeries()->ID() == recipe) return;
    }
    throw PlayFailure("there is no recipe called " + recipe);
  };
});

const PlayCondition s_step("step", [](Words& words) -> Check {
  const std::string wanted = words.Next("a recipe and its step").Text;
  return [wanted](Player&) {
    const Ref<IStepSeries> recipe = FindMenu()->StepSeries();
    const Ref<IStep> step = recipe->CurrentStep();
    const std::string shown = recipe->ID() + "/" + (step ? step->Name() : "");
    return Finding{shown == wanted, "it is " + shown};
  };
});
}  // namespace
