#include "game/platform/hardware/hardware_service.h"

#include <algorithm>
#include <map>
#include <memory>

#include "device/host.h"
#include "game/core/services/core_services.h"
#include "object/type.h"

TYPE(HardwareInitializer, "Vantor.Hardware.HardwareInitializer") { type.Base<ModuleInitializer<>>(); }

namespace {
::Device& Facts() { return *Host::Current().Device; }

class HardwareService : public IHardwareService, public Object {
 public:
  HardwareService() {
    DetectDisplays();
    Facts().DisplaysChanged.Add(this, &HardwareService::DetectDisplays);
    if (_deviceType == DeviceKind::Handheld) Add(std::make_unique<BatteryDevice>());
    Add(std::make_unique<CpuDevice>());
    Add(std::make_unique<GpuDevice>());
    Add(std::make_unique<NetworkAdapterDevice>());
    Add(std::make_unique<PhotoLibrary>());
    Add(std::make_unique<SpeakerDevice>());
    Add(std::make_unique<StorageDevice>());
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
  void Add(std::unique_ptr<T> device) {
    _devices[typeid(T)].push_back(std::move(device));
  }
  void DetectDisplays() {  // those that are known stay: whoever holds one goes on
    const size_t count = Facts().Displays().size();
    auto& displays = _devices[typeid(DisplayDevice)];
    if (displays.size() > count) displays.resize(count);
    while (displays.size() < count) displays.push_back(std::make_unique<DisplayDevice>(displays.size()));
  }

  const DeviceKind _deviceType = Facts().Kind();
  int32_t _systemMemorySize = int32_t(Facts().Memory() >> 20);
  std::map<std::type_index, std::vector<std::unique_ptr<Object>>> _devices;
};
}  // namespace

int64_t AvailableFreeSpace() {
  const Ref<IHardwareService> hardware = CoreServices::Get<IHardwareService>();
  const Ref<StorageDevice> storage = hardware ? hardware->GetDevice<StorageDevice>() : nullptr;
  return storage ? storage->AvailableFreeSpace() : -1;
}

void HardwareInitializer::InitializeModule() {
  CoreServices::Own<IHardwareService>(std::make_unique<HardwareService>());
  OnSuccess();
}

bool HardwareInitializer::IsModuleInitialized() const { return bool(CoreServices::Get<IHardwareService>()); }
