#pragma once
// What the machine says about itself.
//
//   const float level = Host::Current().Device->BatteryLevel();
//
// Everything is read live. Tests, and runs with --device name=value, fix single facts:
//
//   device.BatteryLevel.Fix(0.1f);
//   device.Fix("battery_level", "0.1");
#include <cstdint>
#include <functional>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "object/date_time.h"
#include "object/event.h"
#include "object/maths.h"

class BuildSettings;

enum class DeviceKind { Unknown = 0, Handheld = 1, Console = 2, Desktop = 3 };
enum class BatteryState { Unknown = 0, Charging = 1, Discharging = 2, NotCharging = 3, Full = 4 };
enum class Orientation { Portrait = 1, PortraitUpsideDown = 2, LandscapeLeft = 3, LandscapeRight = 4 };

struct Display {
  Int2 Drawing;  // pixels that the game draws
  Int2 System;   // pixels that the display has
  float Dpi = 160;
  Orientation Turn = Orientation::LandscapeLeft;
  Rect SafeArea;              // pixels from the bottom left that no notch covers
  std::vector<Rect> Cutouts;  // the notches
  bool IsMain = true;
};

template <class T>
class Fact {
 public:
  T operator()() const { return _fixed ? *_fixed : _measure(); }
  void Fix(T value) { _fixed = std::move(value); }

 private:
  friend class Device;
  std::function<T()> _measure;
  std::optional<T> _fixed;
};

class Device : public Object {
 public:
  explicit Device(const BuildSettings& settings);
  ~Device() override;

  Fact<std::string> AppName, AppVersion, AppRevision, PackageId;  // build settings
  Fact<std::string> Model, Name, Architecture;
  Fact<DeviceKind> Kind;
  Fact<std::string> SystemFamily, SystemText, SystemRelease;  // "Linux", "6.1.0", "6.1.0"
  Fact<std::string> UniqueId;                        // at least 10 ASCII characters, always the same on this machine
  Fact<std::string> Locale;                          // "pt-BR"; "" if none is set
  Fact<int64_t> Memory, AvailableMemory, OwnMemory;  // bytes
  Fact<int64_t> FreeSpace, TotalSpace;               // bytes where the game keeps its files; -1 if unknown
  Fact<float> BatteryLevel;                          // 0 to 1; -1 without a battery
  Fact<BatteryState> Battery;
  Fact<float> SpeakerVolume, SpeakerVolumeRatio;
  Fact<std::string> SpeakerRoute;
  Fact<float> Dpi;             // 160 if the system knows none
  Fact<std::string> SafeArea;  // margins "left bottom right top" in pixels; a notch is what a margin leaves out
  Fact<std::string> Photo;     // a file that the child would pick; "" for none

  void Fix(std::string_view name, std::string_view value);  // names as in the table of device.cpp
  // For runs that must be the same on every machine: all facts get fixed values, and the clock starts at a fixed time
  // and follows the frames.
  void FixAll();
  void StartClock(DateTime time);  // "clock" among the names
  void MoveClock(double seconds);

  std::vector<Display> Displays() const;
  void SetDrawingSize(Int2 pixels);
  bool IsFullScreen() const;
  void SetFullScreen(bool isFull);
  float Brightness = 1;  // wished for; a PC's display does not follow
  void KeepAwake(bool keep);
  Event<> DisplaysChanged;

 private:
  template <class T>
  void Add(const char* name, Fact<T>& fact, std::function<T()> measure);
  std::map<std::string, std::function<void(std::string_view)>, std::less<>> _fixers;
  bool _hasOwnClock = false;
};
