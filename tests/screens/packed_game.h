#pragma once
// PackedGame: the whole game inside a test, without a window, from the assets that lie packed beside the program.
//
//   PackedGame game({.StartScene = "KitSample"});
//   game.Tap("Buttons/Play");
//   EXPECT_EQ(game.Settle(), "DIALOG_PROMPT");
#include <optional>
#include <string>
#include <vector>

#include "loop/session.h"
#include "scene/scene_object.h"

class CanvasRect;

struct PackedGameOptions {
  std::string StartScene, Locale = "en";
  Int2 Size{1280, 720};
  std::string SafeArea;                                       // margins: "left bottom right top"
  std::vector<std::pair<std::string, std::string>> Settings;  // of the build
  std::string Without;                                        // the path of an asset that is taken out of the data
  bool IsInLostPack = false;                                  // or that stays listed, in a pack that is not there
  void (*BeforeStart)() = nullptr;
};

// Screens with notches and bars: SafeArea as the options want it, and what it leaves.
struct NotchedScreen {
  Int2 Size;
  const char* Margins;
  Rect Safe;
};
inline constexpr NotchedScreen NotchedScreens[] = {{{1024, 768}, "0 20 0 24", {0, 20, 1024, 724}},
                                                   {{1280, 720}, "60 0 0 0", {60, 0, 1220, 720}},
                                                   {{1600, 720}, "90 30 90 0", {90, 30, 1420, 690}}};

class PackedGame {
 public:
  explicit PackedGame(const PackedGameOptions& options);  // its first screen stands afterwards
  ~PackedGame();

  static void Frames(int count, float seconds = 1 / 60.0f);
  // Until no change runs and no loading screen stands; the key of the screen on top. Empty if that never comes.
  static std::string Settle();
  static Ref<SceneObject> Find(std::string_view path);            // the end of an active object's path; the newest one
  static Rect PlaceOf(const CanvasRect& rect);                    // in pixels
  static SceneObject& Put(const std::string& thing, Vec3 place);  // a new one, which stays in the air there
  static void Tap(std::string_view path);                         // ends with the frame of the lift
  static void TapAt(Vec2 pixel);
  static void Close();  // as a player does: all that is to be found again is in the profile afterwards

  std::vector<std::string> Errors;  // of the log

 private:
  std::string _changedData;  // a folder
  std::optional<Session> _session;
  std::optional<Object> _listener;
};
