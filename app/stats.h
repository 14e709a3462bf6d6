#pragma once
// --stats: what a run cost, as one JSON object.
//
//   { "start_seconds": 0.4, "frames": 600,
//     "milliseconds": { "Update": { "median": 0.1, "p95": 0.2, "max": 1.3 }, ... },
//     "drawing_milliseconds": { "Shadows": ... }, "device_milliseconds": { "Shadows": ... },
//     "drawn_share": { "median": 0.09, ... },   of the picture that was drawn anew, by frame
//     "changes": [{ "seconds": 1.5, "closed_seconds": 0.7, "longest_frame": 60, "memory_mb": 250 }, ...],  of rooms:
//         from the curtain's first frame to its last; how long it stayed closed, with the new room's first picture, and
//         the milliseconds of the longest frame meanwhile
//     "play": { "median": 17, "p95": 19, "p99": 22, "max": 31 },   of whole frames, in milliseconds, from four seconds
//         after the start or a change of rooms on
//     "late": [{ "seconds": 12.5, "milliseconds": 31, "scale": 0.8, "fresh_pages": 12, "pushed_aside": 3,
//                "parts": { "Render": 24, "Shadows": 9 } }, ...], of these, the frames that took more than 30, with all
//         parts of at least 2, and what its threads waited for: memory new to the game, and other programs
//     "draws": 41, "triangles": 43000, "memory_mb": 210, "peak_memory_mb": 260,
//     "requests": 1, "datagrams": 2, "look_ups": 1 }
#include <chrono>
#include <map>
#include <string>
#include <vector>

#include "net/network.h"
#include "object/value.h"

class Stats : public Object {
 public:
  explicit Stats(std::string file);  // empty: nothing is measured
  ~Stats() override;                 // writes it; the session must still run
  Stats(const Stats&) = delete;

  void FirstSceneStands();

 private:
  void TakeFrame();
  void TakePasses();
  void TakeChange();
  void TakePlay(double milliseconds, bool isDrawn);

  std::string _file;
  double _startSeconds = 0;
  double _spent = 0;                                         // milliseconds of all threads until the last frame
  std::map<std::string, std::vector<double>> _milliseconds;  // by phase, a number each frame
  std::map<std::string, std::vector<double>> _passes, _devicePasses;  // of frames that were drawn
  std::vector<double> _drawnShares;                                   // of the picture, by each of these frames
  int _drawnFrames = 0;
  struct Change {
    double Seconds = 0, ClosedSeconds = 0, LongestFrame = 0, Memory = 0;
  };
  std::vector<Change> _changes;
  bool _isChanging = false, _wasCovered = false;
  double _seconds = 0, _quiet = 0;  // since the start, and since rooms changed last
  struct Waits {
    long FreshPages = 0, PushedAside = 0;
  };
  Waits _waits, _frameWaits;  // since the start, and in the last frame
  std::vector<double> _play;
  ValueList _late;
  std::chrono::steady_clock::time_point _lastFrame = std::chrono::steady_clock::now();
  std::map<Traffic, int64_t> _sent;
};
