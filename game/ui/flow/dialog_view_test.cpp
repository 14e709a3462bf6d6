/*
 * Opens a dialog from a hand-written scene with several sets of parameters and compares what its
 * five texts then show. The children A to E stand for title, message, single message, yes button
 * and no button, so the joined string has one column for each, closed by a bar.
 */
#include <gmock/gmock.h>

#include "assets/asset_fixture.h"
#include "assets/scene_source.h"
#include "game/core/game_run_fixture.h"
#include "game/ui/flow/dialog_view.h"
#include "scene/scenes.h"
#include "text/world_text.h"

TEST(DialogView, ShowsWhatItWasOpenedWith) {
  GameRun game;
  AssetFixture assets;
  assets.Add<SceneSource>("Question", R"({ "objects": [ { "name": "Question",
    "components": { "DialogView": { "Title": "A", "Message": "B", "SingleMessage": "C", "YesButton": "D", "NoButton": "E" } },
    "children": {
      "A": { "components": { "WorldText": { "Text": "old" } } }, "B": { "components": { "WorldText": {} } },
      "C": { "components": { "WorldText": {} } }, "D": { "components": { "WorldText": {} } },
      "E": { "components": { "WorldText": {} } } } } ] })");
  assets.Use({"Question"});
  const auto text = [](const char* value) { return std::any(std::string(value)); };
  const std::pair<FlowParameters, const char*> cases[] = {
      {{{"TITLE", text("Hello")}, {"MESSAGE", text("a\\nb")}, {"NO_BUTTON", text("No")}}, "Hello|a\nb|||No|"},
      {{{"TITLE", text("Hello")}}, "||Hello|||"},
      {{{"MESSAGE", text("Really?")}, {"YES_BUTTON", text("Yes")}, {"IS_LOCALIZED", text("true")}}, "||Really?|Yes||"},
      {{{"MESSAGE", 5}}, "|||||"},
  };
  for (const auto& [parameters, expected] : cases) {
    // Loaded anew for each case, so that no text of the case before is left.
    Scenes::LoadNow("Question", SceneMode::Replace);
    game.Frames(1);
    const Ref<DialogView> dialog = Scenes::FindAll<DialogView>().at(0);
    dialog->OnViewLoaded(parameters);
    std::string shown;
    for (const Ref<WorldText>& letters : dialog->GetAllBelow<WorldText>()) shown += letters->Text() + "|";
    EXPECT_EQ(shown, expected);
  }
}
