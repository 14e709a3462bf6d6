#pragma once
// Where the child plays now: the stage of the room that is open.
//
//   if (const auto theatre = CoreServices::Get<ITheatreService>()) stage = theatre->ActiveStage();
#include "object/event.h"

class IStage {
 public:
  virtual ~IStage() = default;
  Event<Ref<IStage>> Loaded, Saved, Unloaded;

  virtual void Load() = 0;
  virtual void Save(bool isRecursive) = 0;  // recursive: also the state of each thing, not only which there are
  virtual void Unload() = 0;
};

class ITheatreService {
 public:
  virtual ~ITheatreService() = default;
  virtual Ref<IStage> ActiveStage() const = 0;
  virtual void SetActiveStage(Ref<IStage> stage) = 0;
};
