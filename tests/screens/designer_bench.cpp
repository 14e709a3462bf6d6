/*
 * Measures the clothing designer inside the whole game: redrawing a print while its size changes,
 * the longest frame before the loading screen, and what repeated visits leave behind.
 * DesignerRounds starts the game on the main floor and walks through the screens by tapping paths;
 * Open must come before MakeDress, and Leave or the way through the reward brings the game back.
 * The timings use processor time and keep the best round, so other load on the machine disturbs
 * them little.
 */
#include <algorithm>
#include <ctime>

#include "game/characters/designs/open_clothing_designer.h"
#include "game/designer/stage.h"
#include "game/designer/widgets/slider.h"
#include "game/ui/flow/loading_screens_service.h"
#include "render/camera.h"
#include "render/gl.h"
#include "render/screen.h"
#include "tests/screens/leftovers.h"

namespace {
double Seconds(clockid_t clock) {  // of work, whoever else is at work
  timespec now;
  clock_gettime(clock, &now);
  return double(now.tv_sec) + double(now.tv_nsec) * 1e-9;
}

// Game is a member with an initializer, so it has started before the constructor's body runs its
// frames.
struct DesignerRounds {
  DesignerRounds() { Game.Frames(60); }
  void Open() const {
    // Settle returns the stage reached; a failed opening throws at once, since tapping on in the
    // wrong place would measure something else.
    OpenClothingDesigner("Howlina", "GO_TO_MAIN_FLOOR");
    if (Game.Settle() != "CLOTHING_DESIGNER") throw InvalidOperationError("The designer has not opened");
    Game.Frames(60);
  }
  void Tap(const char* path) const {
    Game.Tap(path);
    Game.Frames(120);
  }
  // A dress with a dye and a print.
  void MakeDress() const {
    for (const char* path : {"Cells/Dress", "GoOn", "Cells/E98B6FFF", "GoOn", "Cells/TextilePattern_Hearts"}) Tap(path);
  }
  void Leave() const {
    Tap("SafeArea/Back");
    if (Game.Settle() != "MAIN_FLOOR") throw InvalidOperationError("The designer has not closed");
    Game.Frames(60);
  }

  PackedGame Game{{.StartScene = "MainFloor"}};
};
}  // namespace

BENCH("a picture while a print is pulled larger") {
  const DesignerRounds designer;
  designer.Open();
  designer.MakeDress();
  const auto slider = PackedGame::Find("Prints/Size")->GetComponent<ClothingDesignerSlider>();
  const auto eye = Scenes::FindAll<ClothingDesignerCameraHandler>().at(0)->GetBelow<Camera>();
  double fastest = 1e9;
  for (int i = 0; i < (bench.IsOnce() ? 2 : 20); ++i) {
    // The clock of the whole process also counts work on other threads. The sum is divided by
    // eight below, so 40 ms stand for 320 ms of processor time.
    const double begin = Seconds(CLOCK_PROCESS_CPUTIME_ID);
    // Each round sets a new value, 0.5, 0.55, 0.6 and so on, so the print has changed every time.
    slider->SetValue(0.5f + 0.05f * float(i), true);
    designer.Game.Frames(1);
    eye->Render();
    Screen::Image()->DeviceSource();
    // Waits until the drawing commands are done, so their cost falls inside the measured stretch.
    glFinish();
    fastest = std::min(fastest, Seconds(CLOCK_PROCESS_CPUTIME_ID) - begin);
  }
  bench.Amount(40, "ms of eight cores", fastest * 1000 / 8);
}

BENCH("from the reward until the curtain falls") {
  const DesignerRounds designer;
  double best = 1e9;
  for (int round = 0; round < (bench.IsOnce() ? 1 : 4); ++round) {
    designer.Open();
    designer.MakeDress();
    for (const char* path : {"GoOn", "Cells/TextileDecal_Heart", "GoOn"}) designer.Tap(path);
    designer.Game.Frames(240);
    designer.Game.Tap("GoOn");
    std::vector<double> frames;
    // The frame limit ends the wait if the loading screen never comes.
    while (!IsLoadingScreenActive() && frames.size() < 600) {
      const double begin = Seconds(CLOCK_THREAD_CPUTIME_ID);
      designer.Game.Frames(1);
      frames.push_back(Seconds(CLOCK_THREAD_CPUTIME_ID) - begin);
    }
    // Each round counts with its longest frame, and the best round wins: longest frames of 9, 7
    // and 12 ms give 7.
    best = std::min(best, std::ranges::max(frames));
    designer.Game.Settle();
    designer.Game.Frames(60);
  }
  bench.Amount(10, "ms, the longest frame", best * 1000);
}

BENCH("what 20 visits to the designer leave behind") {
  const DesignerRounds designer;
  // Every visit opens the designer, chooses a cut and leaves again, so it ends on the main floor
  // where the next begins.
  MeasureLeftovers(bench, 20, [&] {
    designer.Open();
    designer.Tap("Cells/Dress");
    designer.Leave();
  });
}
