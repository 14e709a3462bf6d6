#include "game/platform/hardware/devices.h"

#include <cmath>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <thread>

#include "data/text.h"
#include "device/host.h"
#include "game/core/scene/pictures.h"
#include "game/platform/network/internet_reachability.h"
#include "render/graphics_device.h"
#include "render/texture.h"

static ::Device& Facts() { return *Host::Current().Device; }

float BatteryDevice::Level() const { return Facts().BatteryLevel(); }
BatteryState BatteryDevice::Status() const { return Facts().Battery(); }

namespace {
// The first processor's line of that name.
std::string ProcessorFact(std::string_view name) {
  std::ifstream facts("/proc/cpuinfo");
  for (std::string line; std::getline(facts, line);)
    if (const size_t colon = line.find(": "); line.starts_with(name) && colon != line.npos)
      return line.substr(colon + 2);
  return {};
}
}  // namespace

namespace {
std::string CardFact(const char* name) {
  std::vector<std::filesystem::path> cards;
  std::error_code none;  // a system without such a list
  for (const auto& entry : std::filesystem::directory_iterator("/sys/class/drm", none))
    if (std::filesystem::exists(entry.path() / "device/vendor", none) &&
        entry.path().filename().string().starts_with("card"))
      cards.push_back(entry.path());
  std::string fact;
  if (cards.size() == 1) std::ifstream(cards.front() / "device" / name) >> fact;
  return fact;
}
int64_t CardNumber(const char* name) { return std::strtoll(CardFact(name).c_str(), nullptr, 0); }  // also "0x10de"
}  // namespace

int CpuDevice::Count() const { return int(std::thread::hardware_concurrency()); }
int CpuDevice::Frequency() const { return int(ParseNumber(ProcessorFact("cpu MHz")).value_or(0)); }
std::string CpuDevice::Name() const { return ProcessorFact("model name"); }

std::string GpuDevice::Name() const { return GraphicsDevice::Name(); }
std::string GpuDevice::Vendor() const { return GraphicsDevice::Vendor(); }
std::string GpuDevice::Version() const { return GraphicsDevice::Version(); }
std::string GpuDevice::Type() const {
  const std::string version = Version();
  return version.substr(0, version.find_first_of("0123456789") - 1);
}
int GpuDevice::ShaderLevel() const {
  const std::string language = GraphicsDevice::Shaders();
  return int(std::lround(100 * ParseNumber(language.substr(language.rfind(' ') + 1)).value_or(0)));
}
int GpuDevice::ID() const { return int(CardNumber("device")); }
int GpuDevice::VendorID() const { return int(CardNumber("vendor")); }
int GpuDevice::MemorySize() const { return int(CardNumber("mem_info_vram_total") >> 20); }

bool NetworkAdapterDevice::IsInternetAvailable() const {
  return VantorInternetReachability::Instance().IsInternetReachable();
}
int NetworkAdapterDevice::Reachability() const { return VantorInternetReachability::Instance().NetworkReachability(); }

Display DisplayDevice::Now() const {
  const std::vector<Display> displays = Facts().Displays();
  return _index < displays.size() ? displays[_index] : Display{};
}
void DisplayDevice::SetResolution(Int2 pixels) { Facts().SetDrawingSize(pixels); }
float DisplayDevice::Brightness() const { return Facts().Brightness; }
void DisplayDevice::SetBrightness(float brightness) { Facts().Brightness = brightness; }
float DisplayDevice::PhysicalSize() const {
  const Display display = Now();
  const float diagonal = std::trunc(std::hypot(float(display.Drawing.x), float(display.Drawing.y)));
  return display.Dpi > 0 ? diagonal / display.Dpi : 0;
}
bool DisplayDevice::IsLandscape() const {
  return Orientation() == Orientation::LandscapeLeft || Orientation() == Orientation::LandscapeRight;
}
bool DisplayDevice::IsFullScreen() const { return Facts().IsFullScreen(); }
void DisplayDevice::SetFullScreen(bool isFull) { Facts().SetFullScreen(isFull); }
void DisplayDevice::KeepAwake(bool keep) { Facts().KeepAwake(keep); }

void PhotoLibrary::OpenDeviceLibrary() {
  _picked = Host::Current().Photos->Pick(1024 * (int(_quality) + 1));
  _picked.Completed().Add(this, &PhotoLibrary::OnPicked);
}
void PhotoLibrary::OnPicked() {
  if (_picked.Result().empty()) return OnLoaded();
  _loading = Pictures::Load(_picked.Result(), "Photo");
  _loading.Completed().Add(this, &PhotoLibrary::OnLoaded);
}
void PhotoLibrary::OnLoaded() {
  if (_loading.Result()) _photo = _loading.Result();
  if (_photo) OnImageSelected(_photo);
  Closed();
}
Handle<Texture> PhotoLibrary::GetLastSelectedPhotoFromLibrary() const { return _photo; }

float SpeakerDevice::Volume() const { return Facts().SpeakerVolume(); }
float SpeakerDevice::VolumeRatio() const { return Facts().SpeakerVolumeRatio(); }
std::string SpeakerDevice::AudioSource() const { return Facts().SpeakerRoute(); }

int64_t StorageDevice::AvailableFreeSpace() const { return Facts().FreeSpace(); }
int64_t StorageDevice::TotalSize() const { return Facts().TotalSpace(); }
