#include "game/platform/hardware/hardware_service.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <memory>

#include "data/picture.h"
#include "device/host.h"
#include "game/core/services/core_services.h"
#include "object/type.h"
#include "render/texture.h"

TYPE(HardwareInitializer, "Vantor.Hardware.HardwareInitializer") { type.Base<ModuleInitializer<>>(); }

namespace {
::Device& Facts() { return *Host::Current().Device; }

struct Battery : IBattery, Object {
  float Level() const override { return Facts().BatteryLevel(); }
  BatteryState Status() const override { return Facts().Battery(); }
};

class DisplayDevice : public IDisplay, public Object {
 public:
  explicit DisplayDevice(size_t index) : _index(index) {}

  float AspectRatio() const override { return Ratio(Resolution()); }
  float NativeAspectRatio() const override { return Ratio(NativeResolution()); }
  Int2 Resolution() const override { return Now().Drawing; }
  void SetResolution(Int2 pixels) override { Facts().SetDrawingSize(pixels); }
  Int2 NativeResolution() const override { return Now().System; }
  float Brightness() const override { return Facts().Brightness; }
  void SetBrightness(float brightness) override { Facts().Brightness = brightness; }
  std::vector<Rect> Cutouts() const override { return Now().Cutouts; }
  Rect SafeArea() const override { return Now().SafeArea; }
  float DensityDpi() const override { return Now().Dpi; }
  float DensityScale() const override { return DensityDpi() >= 400 ? 3 : DensityDpi() >= 326 ? 2 : 1; }
  float PhysicalSize() const override {
    const Display display = Now();
    const float diagonal = std::trunc(std::hypot(float(display.Drawing.x), float(display.Drawing.y)));
    return display.Dpi > 0 ? diagonal / display.Dpi : 0;
  }
  ::Orientation Orientation() const override { return Now().Turn; }
  bool IsLandscape() const override {
    return Orientation() == Orientation::LandscapeLeft || Orientation() == Orientation::LandscapeRight;
  }
  bool IsPortrait() const override { return !IsLandscape() && AspectRatio() < 1; }
  bool IsMain() const override { return Now().IsMain; }
  bool IsFullScreen() const override { return Facts().IsFullScreen(); }
  void SetFullScreen(bool isFull) override { Facts().SetFullScreen(isFull); }
  void KeepAwake(bool keep) override { Facts().KeepAwake(keep); }

 private:
  static float Ratio(Int2 size) { return float(size.x) / float(size.y); }
  Display Now() const {
    const std::vector<Display> displays = Facts().Displays();
    return _index < displays.size() ? displays[_index] : Display{};
  }
  size_t _index;
};

class PhotoLibrary : public IPhotoLibrary, public Object {
 public:
  void OpenDeviceLibrary() override {
    _picked = Host::Current().Photos->Pick(1024 * (int(_quality) + 1));
    _picked.Completed().Add(this, &PhotoLibrary::OnPicked);
  }
  void SetPhotoGalleryImageMaxQuality(PhotoGalleryImageQuality quality) override { _quality = quality; }
  Handle<Texture> GetLastSelectedPhotoFromLibrary() const override { return _photo; }

 private:
  void OnPicked() {
    if (const auto picture = DecodePicture(_picked.Result())) {
      _photo = MakeAsset<Texture>("Photo");
      _photo->SetPicture(*picture);
    }
    if (_photo) OnImageSelected(_photo);
  }

  PhotoGalleryImageQuality _quality = PhotoGalleryImageQuality::OneK;
  Request<Bytes> _picked;
  Handle<Texture> _photo;
};

struct Speaker : ISpeaker, Object {
  float Volume() const override { return Facts().SpeakerVolume(); }
  float VolumeRatio() const override { return Facts().SpeakerVolumeRatio(); }
  std::string AudioSource() const override { return Facts().SpeakerRoute(); }
};

struct Storage : IStorage, Object {
  int64_t AvailableFreeSpace() const override { return Facts().FreeSpace(); }
  int64_t TotalSize() const override { return Facts().TotalSpace(); }
};

class HardwareService : public IHardwareService, public Object {
 public:
  HardwareService() {
    DetectDisplays();
    Facts().DisplaysChanged.Add(this, &HardwareService::DetectDisplays);
    if (_deviceType == DeviceKind::Handheld) Add<IBattery>(std::make_unique<Battery>());
    Add<IPhotoLibrary>(std::make_unique<PhotoLibrary>());
    Add<ISpeaker>(std::make_unique<Speaker>());
    Add<IStorage>(std::make_unique<Storage>());
  }

  std::string DeviceModel() const override { return Facts().Model(); }
  std::string DeviceName() const override { return Facts().Name(); }
  DeviceKind DeviceType() const override { return _deviceType; }
  int32_t SystemMemorySize() const override { return _systemMemorySize; }
  void SetSystemMemorySize(int32_t megabytes) override { _systemMemorySize = std::max(megabytes, 0); }

 protected:
  std::vector<Ref<Object>> DevicesOf(std::type_index kind) const override {
    const auto found = _devices.find(kind);
    if (found == _devices.end()) return {};
    return {found->second.begin(), found->second.end()};
  }

 private:
  template <class T>
  void Add(std::unique_ptr<Object> device) {
    _devices[typeid(T)].push_back(std::move(device));
  }
  void DetectDisplays() {  // those that are known stay: whoever holds one goes on
    const size_t count = Facts().Displays().size();
    auto& displays = _devices[typeid(IDisplay)];
    if (displays.size() > count) displays.resize(count);
    while (displays.size() < count) displays.push_back(std::make_unique<DisplayDevice>(displays.size()));
  }

  const DeviceKind _deviceType = Facts().Kind();
  int32_t _systemMemorySize = int32_t(Facts().Memory() >> 20);
  std::map<std::type_index, std::vector<std::unique_ptr<Object>>> _devices;
};
}  // namespace

void HardwareInitializer::InitializeModule() {
  CoreServices::Own<IHardwareService>(std::make_unique<HardwareService>());
  OnSuccess();
}

bool HardwareInitializer::IsModuleInitialized() const { return bool(CoreServices::Get<IHardwareService>()); }
