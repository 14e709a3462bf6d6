#pragma once
// One frame: phases in a fixed order, each an ordered list of entries that code can find, extend and reduce.
//
//   auto& update = *FrameLoop::Find(typeid(Phases::Update));
//   update.Entries.push_back({typeid(CullingProbe), [] { CullingProbe::Run(); }});
//
// A phase reads its list when it begins, so a change counts from the next time it runs. Entries survive scene loads
// and end with the session.
#include <functional>
#include <typeindex>
#include <vector>

// In the order of a frame. Physics runs once for each step that fell due.
namespace Phases {
struct Events {};
struct Completions {};
struct Physics {};
struct Update {};
struct Routines {};
struct Animation {};
struct LateUpdate {};
struct PostLateUpdate {};
struct Destruction {};
struct Canvas {};
struct Render {};
struct EndOfFrame {};
}  // namespace Phases

struct LoopEntry {
  std::type_index Identity;
  std::function<void()> Run;
};

struct LoopPhase {
  std::type_index Identity;
  std::vector<LoopEntry> Entries;
  double Milliseconds = 0;  // what it took in the last frame
};

namespace FrameLoop {
constexpr float PhysicsStep = 1.0f / 60;

std::vector<LoopPhase>& Phases();
LoopPhase* Find(std::type_index phase);

void RunFrame(float seconds);  // one frame by hand: exactly that long
void RunMeasuredFrame();       // one frame as long as the clock says; at most 1/3 s of it counts as Delta
}  // namespace FrameLoop

// How an area of the engine takes its place in every session's loop:
//
//   static const EngineEntry s_tweens(typeid(Phases::Update), EngineOrder::Tweens, typeid(Tween), &RunTweens);
namespace EngineOrder {
constexpr int Arrivals = 50, NetworkStatus = 60, Requests = 100;                             // in Completions
constexpr int PointerEvents = 100, Components = 200, Tweens = 300;                           // in Update
constexpr int SoundClock = 100, DeviceEvents = 200, InputSnapshot = 300;                     // in Events
constexpr int ComponentSteps = 100, Simulation = 200, PhysicsCameras = 300;                  // in Physics
constexpr int Animators = 100, Rigs = 200, TransformConstraints = 300;                       // in Animation
constexpr int LateCameras = 100, LateComponents = 200, ScrollViews = 300;                    // in LateUpdate
constexpr int FrameRoutines = 100;                                                           // in Routines
constexpr int Newcomers = 50, DistanceBands = 100;                                           // in PostLateUpdate
constexpr int Layout = 100, Graphics = 200;                                                  // in Canvas
constexpr int FrameSounds = 100, Cameras = 200, Overlays = 300, Presenting = 400;            // in Render
constexpr int CloseScenes = 50, DestroyObjects = 100, FreeLater = 101, DropInstances = 150;  // in Destruction
constexpr int DropUnused = 170, FreeAssets = 200, ReleaseBundles = 250, ReturnMemory = 260;  // after these
constexpr int FinishedFrame = 100, EndRoutines = 200, CloseLastScenes = 250, LastDestruction = 300;  // in EndOfFrame
constexpr int LetGoOfDrawn = 398, AgeRenderTargets = 399, LastFreeAssets = 400;                      // after these
}  // namespace EngineOrder

class EngineEntry {
 public:
  EngineEntry(std::type_index phase, int order, std::type_index identity, void (*run)());
};
