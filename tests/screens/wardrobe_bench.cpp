#include "game/characters/dress_up/appearance_item.h"
#include "game/characters/dress_up/dress_up_carousel.h"
#include "game/characters/editor/character_editor_service.h"
#include "game/core/services/core_services.h"
#include "game/ui/panels/panel.h"
#include "tests/screens/leftovers.h"

namespace {
constexpr float Long = 1 / 20.0f;  // a frame in which nothing is measured

Ref<DressUpCarousel> OpenWardrobe(const PackedGame& game) {
  CoreServices::Get<ICharacterEditorService>()->OpenEditor("Stonar", PackedGame::Find("Stonar/character"));
  if (game.Settle() != "DRESS_UP") throw InvalidOperationError("The wardrobe has not opened");
  game.Frames(20, Long);
  return Scenes::FindAll<DressUpCarousel>().at(0);
}

void PutOn(DressUpCarousel& tray, size_t tile) {
  tray.DisplayedItems().at(tile).As<AppearanceItem>()->Apply();
  PackedGame::Frames(40, Long);
}

void CloseWardrobe(const PackedGame& game) {
  CoreServices::Get<ICharacterEditorService>()->CloseEditor();
  if (game.Settle() != "MAIN_FLOOR") throw InvalidOperationError("The wardrobe has not closed");
  game.Frames(80, Long);
}
}  // namespace

BENCH("from a doll's button to the first choice, and back") {
  const PackedGame game({.StartScene = "MainFloor"});
  game.Frames(240);
  OpenWardrobe(game);  // everything is loaded once
  CloseWardrobe(game);
  const auto framesUntil = [&](auto isSo) {
    int frames = 0;
    for (; !isSo() && frames < 600; ++frames) game.Frames(1);
    return frames;
  };
  const Ref<ICharacterEditorService> editor = CoreServices::Get<ICharacterEditorService>();
  editor->OpenEditor("Stonar", PackedGame::Find("Stonar/character"));
  bench.Amount(60, "frames", framesUntil([] {
                 const auto trays = Scenes::FindAll<DressUpCarousel>();
                 return !trays.empty() && !trays[0]->DisplayedItems().empty() &&
                        trays[0]->GetComponent<Panel>()->PanelStatus() == Panel::Status::Shown;
               }));
  game.Frames(60);
  editor->CloseEditor();
  bench.Amount(72, "frames",
               framesUntil([&] { return editor->State() == ICharacterEditorService::EditorState::Closed; }));
}

BENCH("what 50 visits to the wardrobe leave behind") {
  const PackedGame game({.StartScene = "MainFloor"});
  game.Frames(240);
  size_t visits = 0;
  const auto visit = [&] {
    const Ref<DressUpCarousel> tray = OpenWardrobe(game);
    PutOn(*tray, visits++ % 2);
    CloseWardrobe(game);
  };
  // Not memory: it draws, and drawing without a graphics card takes some 30 MB more by and by.
  CountLeftovers(bench, 50, visit, SoundSources);
}
