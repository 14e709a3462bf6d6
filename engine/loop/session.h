#pragma once
// One run of the engine. Tests make one each; its end frees everything that the run made, without callbacks.
//
//   Session session;                       // stepped: frames last what RunFrame is told
//   SceneObject& room = SceneObject::Create("Room");
//   FrameLoop::RunFrame(1 / 60.0f);
#include <cstdint>
#include <optional>

struct SessionOptions {
  // Stepped runs repeat exactly: the real-time clock follows the frames, and each frame waits for the background work
  // that earlier frames began.
  bool Stepped = true;
  std::optional<uint32_t> Seed = 1;  // none: a fresh one
};

class Session {
 public:
  explicit Session(const SessionOptions& options = {});
  ~Session();
  Session(const Session&) = delete;

  static bool IsRunning();
  static bool IsStepped();

  // Static state of the game registers its reset here, once a process; called at the end of every session, the latest
  // first, while objects can still be asked.
  static void AtEnd(void (*reset)());
};

// The same, beside the state that it resets:  const SessionReset s_reset(&Forget);
struct SessionReset {
  explicit SessionReset(void (*reset)()) { Session::AtEnd(reset); }
};

// An area of the engine that has to set up or free something with each session.
//
//   const EnginePart s_part(PartOrder::Physics, nullptr, [] { s_world.reset(); });
class EnginePart {
 public:
  EnginePart(int order, void (*begin)(), void (*end)());
};

// Parts begin in this order and end in reverse: whoever holds something comes after it.
namespace PartOrder {
constexpr int Files = 10, Preferences = 20;
constexpr int Input = 50, EventSystems = 60, Screen = 60, Physics = 65;
constexpr int RenderWorld = 70, Lights = 75, Looks = 80;  // shaders, materials and meshes that the engine makes itself
constexpr int Graphics = 81, Canvases = 90, RenderTargets = 90;
constexpr int Catalogue = 90, Assets = 100;  // assets that are let go after this one has ended go at once
constexpr int Animation = 100, App = 100, Sounds = 110, Packs = 110;
constexpr int ProvidedBundles = 145, Loads = 150, OpenBundles = 155, Instances = 160, SceneLoads = 160, Arrivals = 165;
constexpr int HttpRequests = 150, Network = 160;
constexpr int Host = 200, Scenes = 200, Objects = 250;
}  // namespace PartOrder

// Work around the first scene, sorted by name within its moment:
//
//   static const StartHook s_hook("Update runner", StartHook::BeforeFirstScene, &UpdateRunner::Create);
struct StartHook {
  enum When { BeforeFirstScene, AfterFirstScene };
  StartHook(const char* name, When when, void (*run)());
  static void Run(When when);
};
