#pragma once
// The parts of a device, as IHardwareService gives them. All values are read live.
#include <cstdint>
#include <string>
#include <vector>

#include "assets/asset.h"
#include "device/device.h"
#include "loop/request.h"
#include "object/bytes.h"
#include "object/maths.h"

class Texture;

class BatteryDevice : public Object {
 public:
  float Level() const;  // 0 to 1
  BatteryState Status() const;
};

class CpuDevice : public Object {
 public:
  int Count() const;         // of its cores
  int Frequency() const;     // in MHz; 0 if the system does not say
  std::string Name() const;  // "" likewise
};

class GpuDevice : public Object {
 public:
  std::string Name() const;
  std::string Vendor() const;
  std::string Version() const;  // of what it understands: "OpenGL ES 3.2 ..."
  std::string Type() const;     // "OpenGL ES"
  int ShaderLevel() const;      // 320 for shaders of version 3.2
  // What the system says of the one card that there is; 0 if it does not, or if there are several.
  int ID() const;
  int VendorID() const;
  int MemorySize() const;  // its own, in megabytes
};

class NetworkAdapterDevice : public Object {
 public:
  bool IsInternetAvailable() const;
  int Reachability() const;  // 0: none, 1: through the carrier, 2: through a local network
};

class DisplayDevice : public Object {
 public:
  explicit DisplayDevice(size_t index) : _index(index) {}

  float AspectRatio() const { return Ratio(Resolution()); }  // width to height of what the game draws
  float NativeAspectRatio() const { return Ratio(NativeResolution()); }
  Int2 Resolution() const { return Now().Drawing; }  // pixels that the game draws
  void SetResolution(Int2 pixels);
  Int2 NativeResolution() const { return Now().System; }  // pixels that the display has
  float Brightness() const;
  void SetBrightness(float brightness);
  std::vector<Rect> Cutouts() const { return Now().Cutouts; }  // notches, in pixels from the bottom left
  Rect SafeArea() const { return Now().SafeArea; }             // what no notch covers
  float DensityDpi() const { return Now().Dpi; }
  float DensityScale() const { return DensityDpi() >= 400 ? 3 : DensityDpi() >= 326 ? 2 : 1; }
  float PhysicalSize() const;  // the diagonal in inches; 0 if the density is unknown
  ::Orientation Orientation() const { return Now().Turn; }
  bool IsLandscape() const;
  bool IsPortrait() const { return !IsLandscape() && AspectRatio() < 1; }
  bool IsMain() const { return Now().IsMain; }
  bool IsFullScreen() const;
  void SetFullScreen(bool isFull);
  void KeepAwake(bool keep);

 private:
  static float Ratio(Int2 size) { return float(size.x) / float(size.y); }
  Display Now() const;
  size_t _index;
};

enum class PhotoGalleryImageQuality { OneK, TwoK, ThreeK, FourK };

class PhotoLibrary : public Object {
 public:
  Event<Handle<Texture>> OnImageSelected;
  Event<> Closed;  // after that, and also when nothing was chosen

  void OpenDeviceLibrary();
  void SetPhotoGalleryImageMaxQuality(PhotoGalleryImageQuality quality) { _quality = quality; }  // for the next opening
  Handle<Texture> GetLastSelectedPhotoFromLibrary() const;  // empty before the first

 private:
  void OnPicked();
  void OnLoaded();
  PhotoGalleryImageQuality _quality = PhotoGalleryImageQuality::OneK;
  Request<Bytes> _picked;
  Request<Handle<Texture>> _loading;
  Handle<Texture> _photo;
};

class SpeakerDevice : public Object {
 public:
  float Volume() const;
  float VolumeRatio() const;        // 0 to 1
  std::string AudioSource() const;  // where it comes out: "Speaker", "Bluetooth headphones"
};

class StorageDevice : public Object {
 public:
  int64_t AvailableFreeSpace() const;  // bytes; -1 if unknown
  int64_t TotalSize() const;
};
