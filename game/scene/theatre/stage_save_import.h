#pragma once
// StageSaveImport: brings into a room what newer versions of the game have packed for it. What the child has changed
// stays, and what it has thrown away does not come back.
//
//   _import.Begin(guid, files, layerGuids);
//   if (_import.IsDone()) ...                       // asked once a frame
//
// Each version goes in whole or not at all, the oldest first, however many archives it has. One that fails ends it,
// until the next visit.
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "data/version.h"
#include "game/scene/theatre/stage_save_file.h"
#include "loop/request.h"
#include "object/bytes.h"

class StageSaveImport : public Object {
 public:
  void Begin(const std::string& stageGuid, const std::vector<StageSaveFile>& files,
             std::vector<std::string> layerGuids);
  bool IsDone();

  // What the room came with, for a file that got damaged; none if no archive up to this version has it. A layer's list
  // has all that later versions have added.
  static std::optional<Bytes> FindOriginal(const std::vector<StageSaveFile>& files, const std::string& name);

 private:
  struct Archive {
    ::Version From;
    Request<Handle<DataAsset>> Load;
  };
  void ImportAll();
  void Import(std::span<const Archive> version) const;
  void SetLastVersion(const std::string& version) const;

  std::string _stageGuid;
  std::vector<std::string> _layerGuids;
  std::vector<Archive> _archives;  // the oldest first
  std::optional<std::string> _lastGood;
  Request<> _writing;
  enum { Resting, Loading, Writing } _step = Resting;
};
