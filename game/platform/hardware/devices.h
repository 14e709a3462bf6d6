#pragma once
// The parts of a device, as IHardwareService gives them. All values are read live.
#include <cstdint>
#include <string>
#include <vector>

#include "assets/asset.h"
#include "device/device.h"
#include "object/event.h"
#include "object/maths.h"

class Texture;

class IBattery {
 public:
  virtual ~IBattery() = default;
  virtual float Level() const = 0;  // 0 to 1
  virtual BatteryState Status() const = 0;
};

class IDisplay {
 public:
  virtual ~IDisplay() = default;
  virtual float AspectRatio() const = 0;  // width to height of what the game draws
  virtual float NativeAspectRatio() const = 0;
  virtual Int2 Resolution() const = 0;  // pixels that the game draws
  virtual void SetResolution(Int2 pixels) = 0;
  virtual Int2 NativeResolution() const = 0;  // pixels that the display has
  virtual float Brightness() const = 0;
  virtual void SetBrightness(float brightness) = 0;
  virtual std::vector<Rect> Cutouts() const = 0;  // notches, in pixels from the bottom left
  virtual Rect SafeArea() const = 0;              // what no notch covers
  virtual float DensityDpi() const = 0;
  virtual float DensityScale() const = 0;  // 3 from 400 dots an inch, 2 from 326, else 1
  virtual float PhysicalSize() const = 0;  // the diagonal in inches; 0 if the density is unknown
  virtual ::Orientation Orientation() const = 0;
  virtual bool IsLandscape() const = 0;
  virtual bool IsPortrait() const = 0;
  virtual bool IsMain() const = 0;
  virtual bool IsFullScreen() const = 0;
  virtual void SetFullScreen(bool isFull) = 0;
  virtual void KeepAwake(bool keep) = 0;
};

enum class PhotoGalleryImageQuality { OneK, TwoK, ThreeK, FourK };

class IPhotoLibrary {
 public:
  Event<Handle<Texture>> OnImageSelected;

  virtual ~IPhotoLibrary() = default;
  virtual void OpenDeviceLibrary() = 0;
  virtual void SetPhotoGalleryImageMaxQuality(PhotoGalleryImageQuality quality) = 0;  // for the next opening
  virtual Handle<Texture> GetLastSelectedPhotoFromLibrary() const = 0;                // empty before the first
};

class ISpeaker {
 public:
  virtual ~ISpeaker() = default;
  virtual float Volume() const = 0;
  virtual float VolumeRatio() const = 0;        // 0 to 1
  virtual std::string AudioSource() const = 0;  // where it comes out: "Speaker", "Bluetooth headphones"
};

class IStorage {
 public:
  virtual ~IStorage() = default;
  virtual int64_t AvailableFreeSpace() const = 0;  // bytes; -1 if unknown
  virtual int64_t TotalSize() const = 0;
};
