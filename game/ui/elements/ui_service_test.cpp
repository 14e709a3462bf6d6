#include "game/ui/elements/ui_service.h"

#include <gtest/gtest.h>

#include "game/core/game_run_fixture.h"

namespace {
struct Shelf : Object, IUIElement {
  explicit Shelf(std::string id) : Id(std::move(id)) {}
  const std::string& ID() const override { return Id; }
  std::string Told, Id;
  void Show() override { Told += 'S'; }
  void Hide() override { Told += 'H'; }
};
struct Band : Object, IScreenSpaceReservation {
  explicit Band(std::string id) : Id(std::move(id)) {}
  Rect Area() const override { return {}; }
  std::string ID() const override { return Id; }
  std::string Id;
};
}  // namespace

TEST(UIService, FindsElementsInAnyLetterCaseAndHidesEachOnce) {
  GameRun game;
  UIService service;
  Shelf tray("Tray"), panel("Panel");
  for (Shelf* added : {&tray, &panel, &tray}) service.Add(Ref<IUIElement>(added));
  EXPECT_EQ(service.Get("tRAY"), Ref<IUIElement>(tray));
  EXPECT_FALSE(service.Get("Shelf"));
  service.HideAllExcept({Ref<IUIElement>(panel)});
  service.ShowAll();
  // The tray is listed twice: HideAllExcept tells it once, hence one H, while ShowAll walks both
  // entries, hence two S.
  EXPECT_EQ(tray.Told, "HSS");
  EXPECT_EQ(panel.Told, "S");
}

TEST(UIService, KeepsReservedAreasInTheOrderOfAdding) {
  GameRun game;
  UIService service;
  Band tray("Tray"), notch("Notch"), other("TRAY"), menu("Menu");
  // Nothing is listed yet, so refreshing fails and must not add the tray; otherwise the Add below
  // would throw.
  EXPECT_FALSE(service.RefreshOccupiedSpace(&tray));
  for (Band* added : {&tray, &notch, &menu}) service.Add(Ref<IScreenSpaceReservation>(added));
  EXPECT_THROW(service.Add(Ref<IScreenSpaceReservation>(other)), ArgumentError);
  EXPECT_TRUE(service.RefreshOccupiedSpace(&other));
  service.Remove(Ref<IScreenSpaceReservation>(notch));
  // "TRAY" has taken over the first place from "Tray", and the notch between it and the menu is
  // gone.
  EXPECT_EQ(service.GetScreenSpaceReservations(), (ScreenSpaceReservations{&other, &menu}));
}
