#pragma once
// Solvers: what may become of a thing that is let go here: it lands, hangs, goes into the bin, is eaten. Each is a
// value in the InteractionHandler of its template; the first that is compatible decides.
//
//   IsCompatible -> ValidateInteraction -> StartPreview ... each frame: IsCompatible, ValidateInteraction ...
//   then EndPreview, when the finger moves on, or ConfirmInteraction, when it lifts; at last ClearInformation.
//
// The search for a place nearby asks for none of that, only FindRest of those that put a thing down.
#include <memory>
#include <optional>
#include <span>
#include <vector>

#include "game/core/services/generic_data.h"
#include "input/pointer_event.h"
#include "object/described.h"
#include "physics/physics.h"

class IAnchor;
class IPlacementSolver;
class PlacingRules;
class VisualHandler;
enum class Occasion;
struct PlacingNeeds;

struct SolverInput {
  RayHit Hit;                       // what the finger points at
  std::span<const RayHit> AllHits;  // under the finger, the nearest first
  PointerPtr Pointer;               // none without a finger
};

class ISolver {
 public:
  virtual ~ISolver() = default;
  virtual void Initialize(SceneObject& root, Ref<VisualHandler> visuals) = 0;  // of the thing that it belongs to
  virtual bool IsCompatible(const SolverInput& input) = 0;                     // may keep what it found
  virtual bool ValidateInteraction(const SolverInput& input) = 0;              // also keeps the preview up to date
  virtual void StartPreview() = 0;
  virtual void EndPreview() = 0;
  virtual bool ConfirmInteraction() = 0;  // false: it could not be done
  virtual void ClearInformation() = 0;    // of the drop that has just ended
  virtual void Dispose() {}
  virtual ISolver& Acting() { return *this; }  // another one, if this only finds out for it where the finger points
};

struct ToyHop;
using HopsAside = std::vector<ToyHop>;

// Where a thing would come to rest. It is found before anything moves; whoever found it can put the thing down there.
struct RestingPlace {
  Vec3 Position;                       // of its pivot
  IPlacementSolver* Solver = nullptr;  // none: it falls there by itself
  Ref<IAnchor> Holder;                 // a seat; none: it lies there
  HopsAside MakeWay;
};

struct ToyHop {
  Ref<SceneObject> Toy;
  RestingPlace Place;  // that was found for it
};

// Would it come to rest there?
struct PlaceToTry {
  Vec3 From;     // its pivot, while it is let go
  RayHit Below;  // what lies there
  Occasion When;
  const PlacingRules& Rules;  // made for what the solver needs
};

// May also put a thing down in the search for a place nearby. The questions move nothing.
class IPlacementSolver : public ISolver {
 public:
  virtual PlacingNeeds Needs() const = 0;
  virtual std::optional<RestingPlace> FindRest(const PlaceToTry& place) const = 0;
  virtual std::optional<RestingPlace> FindRest() const = 0;  // by ConfirmInteraction, now
  virtual bool PutDown(const RestingPlace& place) = 0;
};

// What is let go, and where.
struct LetGo {
  SceneObject& Thing;
  std::span<IPlacementSolver* const> Solvers;
  Vec3 From;                       // its pivot
  std::optional<Vec3> Before{};    // where it was taken from: it goes back there rather than nowhere
  int* Patience = nullptr;         // after so many looks the search gives up, with those of whatever is to make way
  std::optional<Occasion> Here{};  // it comes to rest right there, for that reason, or nowhere
  bool IsHop = false;              // nobody has held it: it stays near, and neither climbs up nor sits down
};

// Finds a place nearby for what nobody took.
class IPlacementHandler {
 public:
  virtual ~IPlacementHandler() = default;
  virtual std::optional<RestingPlace> FindRest(const LetGo& thing) const = 0;  // moves nothing
  virtual bool FindPlacement(SceneObject& root, std::span<IPlacementSolver* const> solvers) = 0;
};

// What a solver tells listeners of SolverGameEvent about itself.
class ISolverData {
 public:
  virtual ~ISolverData() = default;
  virtual std::shared_ptr<IGenericData> Data() const = 0;
};

// The camera must move in the phase that moves the held thing.
class ICameraBrainUpdater {
 public:
  virtual ~ICameraBrainUpdater() = default;
  virtual void SetCameraBrainUpdateMethod() = 0;
};

enum class SolverEventType { None = 0, StartPreview = 2, EndPreview = 4, ConfirmInteraction = 8, ManualTrigger = 16 };

struct SolverGameEvent {
  SolverEventType EventType = SolverEventType::None;
  ISolver* Solver = nullptr;  // none: nobody took it
  Ref<SceneObject> DraggedObject;
  RayHit RaycastHit;
  bool ConfirmSuccess = false;

  // The solver that really acts, if it is a T. Things come to their hooks and pans through a PointerConversionSolver,
  // so listeners ask this:
  //
  //   const auto* telling = event.Acting<ISolverData>();
  //   if (telling) anchor = telling->Data()->Get<Ref<IAnchor>>("CurrentAnchor");
  template <class T>
  T* Acting() const {
    return Solver ? dynamic_cast<T*>(&Solver->Acting()) : nullptr;
  }
};
