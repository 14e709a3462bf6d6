#pragma once
// --stats: what a run cost, as one JSON object.
//
//   { "start_seconds": 0.4, "frames": 600, "milliseconds": { "Update": { "median": 0.1, "p95": 0.2, "max": 1.3 }, ...
//   },
//     "drawing_milliseconds": { "Shadows": ... }, "device_milliseconds": { "Shadows": ... },
//     "drawn_share": { "median": 0.09, ... },   of the picture that was drawn anew, by frame
//     "draws": 41, "triangles": 43000, "memory_mb": 210, "peak_memory_mb": 260,
//     "requests": 1, "datagrams": 2, "look_ups": 1 }
#include <map>
#include <string>
#include <vector>

#include "net/network.h"

class Stats : public Object {
 public:
  explicit Stats(std::string file);  // empty: nothing is measured
  ~Stats() override;                 // writes it; the session must still run
  Stats(const Stats&) = delete;

  void FirstSceneStands();

 private:
  void TakeFrame();
  void TakePasses();

  std::string _file;
  double _startSeconds = 0;
  double _spent = 0;                                         // milliseconds of all threads until the last frame
  std::map<std::string, std::vector<double>> _milliseconds;  // by phase, a number each frame
  std::map<std::string, std::vector<double>> _passes, _devicePasses;  // of frames that were drawn
  std::vector<double> _drawnShares;                                   // of the picture, by each of these frames
  int _drawnFrames = 0;
  std::map<Traffic, int64_t> _sent;
};
