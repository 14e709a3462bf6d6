#pragma once
// What the game runs on.
//
//   const Ref<IHardwareService> hardware = CoreServices::Get<IHardwareService>();
//   const Ref<GpuDevice> gpu = hardware ? hardware->GetDevice<GpuDevice>() : Ref<GpuDevice>();
#include <string>
#include <typeindex>
#include <vector>

#include "game/core/startup/module_initializer.h"
#include "game/platform/hardware/devices.h"

class IHardwareService {
 public:
  virtual ~IHardwareService() = default;
  virtual std::string DeviceModel() const = 0;
  virtual std::string DeviceName() const = 0;
  virtual DeviceKind DeviceType() const = 0;
  virtual int32_t SystemMemorySize() const = 0;  // megabytes
  virtual void SetSystemMemorySize(int32_t megabytes) = 0;

  // One of several of a kind, such as DisplayDevice. Empty if there are not so many.
  template <class T>
  Ref<T> GetDevice(int index = 0) const {
    if (index < 0) throw RangeError("index");
    const std::vector<Ref<Object>> devices = DevicesOf(typeid(T));
    return size_t(index) < devices.size() ? devices[size_t(index)].template As<T>() : Ref<T>();
  }
  template <class T>
  std::vector<Ref<T>> GetDevices() const {
    std::vector<Ref<T>> devices;
    for (const Ref<Object>& device : DevicesOf(typeid(T))) devices.push_back(device.template As<T>());
    return devices;
  }

 protected:
  virtual std::vector<Ref<Object>> DevicesOf(std::type_index kind) const = 0;
};

int64_t AvailableFreeSpace();  // bytes, where the game writes; -1 if nobody knows

class HardwareInitializer : public ModuleInitializer<> {
 protected:
  void InitializeModule() override;
  bool IsModuleInitialized() const override;
};
