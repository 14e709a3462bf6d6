#include "device/device.h"

#include <SDL.h>
#include <sys/statvfs.h>
#include <sys/sysinfo.h>
#include <sys/utsname.h>
#include <unistd.h>

#include <algorithm>
#include <filesystem>
#include <sstream>

#include "data/crypto.h"
#include "data/files.h"
#include "data/text.h"
#include "device/build_settings.h"
#include "device/window.h"
#include "loop/time.h"
#include "render/screen.h"

namespace {
std::string FirstLine(const char* path) {
  const std::string text = Files::ReadText(path).value_or("");
  return text.substr(0, text.find('\n'));
}

// One value of a file of the form "MemAvailable:   123 kB".
int64_t KilobytesFrom(const char* path, std::string_view name) {
  const std::string text = Files::ReadText(path).value_or("");
  const size_t found = text.find(name);
  return found == text.npos ? 0 : std::atoll(text.c_str() + found + name.size()) * 1024;
}

utsname System() {
  utsname system{};
  uname(&system);
  return system;
}

// "6.1.0-18-amd64" -> "6.1.0"
std::string SystemVersion() {
  const std::string release = System().release;
  return release.substr(0, release.find_first_not_of("0123456789."));
}

int64_t Space(bool free) {
  std::error_code ignored;
  std::filesystem::path folder = Files::Profile();
  while (!std::filesystem::exists(folder, ignored) && folder.has_relative_path()) folder = folder.parent_path();
  struct statvfs space;
  if (statvfs(folder.c_str(), &space)) return -1;
  return int64_t(free ? space.f_bavail : space.f_blocks) * int64_t(space.f_frsize);
}

// "de_DE.UTF-8@euro" -> "de-DE". The variables are read here because libraries make something else of "C".
std::string LocaleTag() {
  for (const char* name : {"LC_ALL", "LC_MESSAGES", "LANG"}) {
    const char* value = std::getenv(name);
    if (!value || !*value) continue;
    std::string tag(value);
    tag = tag.substr(0, tag.find_first_of(".@"));
    std::replace(tag.begin(), tag.end(), '_', '-');
    return tag == "C" || tag == "POSIX" ? "" : tag;
  }
  return {};
}

float MeasureBattery(BatteryState* state) {
  int percent = -1;
  const SDL_PowerState power = SDL_GetPowerInfo(nullptr, &percent);
  *state = power == SDL_POWERSTATE_CHARGING     ? BatteryState::Charging
           : power == SDL_POWERSTATE_CHARGED    ? BatteryState::Full
           : power == SDL_POWERSTATE_ON_BATTERY ? BatteryState::Discharging
                                                : BatteryState::Unknown;
  return percent < 0 ? -1 : float(percent) / 100;
}

template <class T>
T FromText(std::string_view text) {
  if constexpr (std::is_same_v<T, std::string>) {
    return std::string(text);
  } else {
    const auto number = ParseNumber(text);
    if (!number) throw ArgumentError("value", "Expected a number, not " + std::string(text));
    return T(*number);
  }
}
}  // namespace

template <class T>
void Device::Add(const char* name, Fact<T>& fact, std::function<T()> measure) {
  fact._measure = std::move(measure);
  _fixers[name] = [&fact](std::string_view value) {
    if constexpr (std::is_enum_v<T>)
      fact.Fix(T(FromText<int>(value)));
    else
      fact.Fix(FromText<T>(value));
  };
}

Device::Device(const BuildSettings& settings) {
  const auto text = [](std::string value) { return std::function([value] { return value; }); };
  const std::string package = settings.Get("package_id", "org.dollhouse.game");
  Add("app_name", AppName, text(settings.Get("app_name", "Doll House")));
  Add("app_version", AppVersion, text(settings.Get("app_version", "1.4.0")));
  Add("app_revision", AppRevision, text(settings.Get("app_revision", "0")));
  Add("package_id", PackageId, text(package));
  Add<std::string>("model", Model, [] { return FirstLine("/sys/devices/virtual/dmi/id/product_name"); });
  Add<std::string>("name", Name, [] { return std::string(System().nodename); });
  Add<std::string>("architecture", Architecture, [] { return std::string(System().machine); });
  Add<DeviceKind>("kind", Kind, [] { return DeviceKind::Desktop; });
  Add<std::string>("system_family", SystemFamily, [] { return std::string(System().sysname); });
  Add<std::string>("system_text", SystemText, SystemVersion);
  Add<std::string>("system_release", SystemRelease, SystemVersion);
  Add<std::string>("unique_id", UniqueId, [package] {
    return ToHex(Hash(Digest::Sha256, AsBytes(FirstLine("/etc/machine-id") + package))).substr(0, 32);
  });
  Add<std::string>("locale", Locale, LocaleTag);
  Add<int64_t>("memory", Memory, [] { return KilobytesFrom("/proc/meminfo", "MemTotal:"); });
  Add<int64_t>("available_memory", AvailableMemory, [] { return KilobytesFrom("/proc/meminfo", "MemAvailable:"); });
  Add<int64_t>("own_memory", OwnMemory, [] { return KilobytesFrom("/proc/self/status", "VmRSS:"); });
  Add<int64_t>("free_space", FreeSpace, [] { return Space(true); });
  Add<int64_t>("total_space", TotalSpace, [] { return Space(false); });
  Add<float>("battery_level", BatteryLevel, [] {
    BatteryState ignored;
    return MeasureBattery(&ignored);
  });
  Add<BatteryState>("battery", Battery, [] {
    BatteryState state;
    MeasureBattery(&state);
    return state;
  });
  Add<float>("speaker_volume", SpeakerVolume, [] { return 1.0f; });
  Add<float>("speaker_volume_ratio", SpeakerVolumeRatio, [] { return 1.0f; });
  Add<std::string>("speaker_route", SpeakerRoute, text("Speaker"));
  Add<float>("dpi", Dpi, [] { return Window::Current() ? Window::Current()->Dpi() : 160.0f; });
  Add<std::string>("safe_area", SafeArea, text(""));
  Add<std::string>("photo", Photo, text(""));
  _fixers["clock"] = [this](std::string_view value) {
    const auto time = DateTime::Parse(value);
    if (!time) throw ArgumentError("value", "Expected a date and time");
    StartClock(*time);
  };
  _fixers["safe_area"] = [this](std::string_view margins) {  // a tablet that is turned over has its notch elsewhere
    if (margins.find_first_not_of("0123456789. ") != margins.npos)
      throw ArgumentError("value", "Expected pixels at the left, bottom, right and top, not " + std::string(margins));
    SafeArea.Fix(std::string(margins));
    DisplaysChanged();
  };
  Screen::Resized.Add(this, [this] { DisplaysChanged(); });
}

Device::~Device() {
  if (_hasOwnClock) DateTime::SetClock({});
}

void Device::StartClock(DateTime time) {
  _hasOwnClock = true;
  DateTime::SetClock([start = time - Time::RealTime()] { return start + Time::RealTime(); });
}

void Device::MoveClock(double seconds) { StartClock(DateTime::Now() + seconds); }

void Device::Fix(std::string_view name, std::string_view value) {
  const auto fixer = _fixers.find(name);
  if (fixer == _fixers.end()) throw ArgumentError("name", "The device knows no " + std::string(name));
  fixer->second(value);
}

void Device::FixAll() {
  constexpr int64_t Gigabyte = 1 << 30;
  for (const auto& [name, value] : {std::pair{"model", "Test Tablet"},
                                    {"name", "test"},
                                    {"architecture", "x86_64"},
                                    {"system_text", "6.1.0"},
                                    {"system_release", "6.1.0"},
                                    {"unique_id", "0123456789abcdef"},
                                    {"locale", "en-US"},
                                    {"battery_level", "1"},
                                    {"battery", "4"},
                                    {"dpi", "160"},
                                    {"clock", "2026-06-06 10:00:00"}})
    Fix(name, value);
  setenv("TZ", "UTC", true);  // days begin at the same hour everywhere
  tzset();
  Memory.Fix(8 * Gigabyte);
  AvailableMemory.Fix(4 * Gigabyte);
  FreeSpace.Fix(32 * Gigabyte);
  TotalSpace.Fix(64 * Gigabyte);
}

std::vector<Display> Device::Displays() const {
  Display display{.Drawing = Screen::Size(), .System = Screen::Size(), .Dpi = Dpi()};
  if (const Window* window = Window::Current()) display.System = window->SystemSize();
  const bool isUpright = display.Drawing.y > display.Drawing.x;
  display.Turn = isUpright ? Orientation::Portrait : Orientation::LandscapeLeft;

  const Vec2 size = display.Drawing;
  float left = 0, bottom = 0, right = 0, top = 0;
  std::istringstream(SafeArea()) >> left >> bottom >> right >> top;
  display.SafeArea = {left, bottom, size.x - left - right, size.y - bottom - top};
  if (left > 0) display.Cutouts.push_back({0, 0, left, size.y});
  if (right > 0) display.Cutouts.push_back({size.x - right, 0, right, size.y});
  if (bottom > 0) display.Cutouts.push_back({0, 0, size.x, bottom});
  if (top > 0) display.Cutouts.push_back({0, size.y - top, size.x, top});
  return {display};
}

void Device::SetDrawingSize(Int2 pixels) { Screen::SetSize(pixels); }

bool Device::IsFullScreen() const { return !Window::Current() || Window::Current()->IsFullScreen(); }
void Device::SetFullScreen(bool isFull) {
  if (Window* window = Window::Current()) window->SetFullScreen(isFull);
}

void Device::KeepAwake(bool keep) {
  if (keep)
    SDL_DisableScreenSaver();
  else
    SDL_EnableScreenSaver();
}
