#include <gtest/gtest.h>

#include "data/files.h"
#include "data/picture.h"
#include "device/host.h"
#include "game/core/game_run_fixture.h"
#include "game/core/services/core_services.h"
#include "game/platform/hardware/hardware_service.h"
#include "render/texture.h"

TEST(Hardware, DevicesAnswerLive) {
  const GameRun game;
  MakeAsset<HardwareInitializer>()->Initialize();
  const Ref<IHardwareService> hardware = CoreServices::Get<IHardwareService>();
  EXPECT_FALSE(hardware->GetDevice<StorageDevice>(1));
  EXPECT_THROW(hardware->GetDevice<StorageDevice>(-1), RangeError);
  EXPECT_FALSE(hardware->GetDevice<BatteryDevice>()) << "a desktop has none of its own";
  hardware->SetSystemMemorySize(-5);
  EXPECT_EQ(hardware->SystemMemorySize(), 0);
  Host::Current().Device->FreeSpace.Fix(123);
  EXPECT_EQ(hardware->GetDevice<StorageDevice>()->AvailableFreeSpace(), 123);

  const Ref<DisplayDevice> display = hardware->GetDevice<DisplayDevice>();
  struct Case {
    Int2 Size;
    float Dpi;
    bool IsPortrait;
    float Inches, Scale;
  };
  for (const Case& one :
       {Case{{1080, 1920}, 400, true, 5.505f, 3}, {{1920, 1080}, 326, false, 6.755f, 2}, {{300, 400}, 0, true, 0, 1}}) {
    display->SetResolution(one.Size);
    Host::Current().Device->Dpi.Fix(one.Dpi);
    EXPECT_EQ(display->IsPortrait(), one.IsPortrait);
    EXPECT_EQ(display->IsLandscape(), !one.IsPortrait);
    EXPECT_NEAR(display->PhysicalSize(), one.Inches, 0.001);
    EXPECT_EQ(display->DensityScale(), one.Scale);
  }
}

TEST(Hardware, APickedPhotoBecomesATexture) {
  const GameRun game;
  MakeAsset<HardwareInitializer>()->Initialize();
  const Ref<PhotoLibrary> photos = CoreServices::Get<IHardwareService>()->GetDevice<PhotoLibrary>();
  std::vector<Int2> selected;
  Object listener;
  photos->OnImageSelected.Add(&listener,
                              [&](Handle<Texture> photo) { selected.emplace_back(photo->Width(), photo->Height()); });
  photos->OpenDeviceLibrary();  // and closed without a choice
  game.Frames(2);
  EXPECT_FALSE(photos->GetLastSelectedPhotoFromLibrary());

  const std::string path = Files::Path(Folder::Cache) + "/photo.png";
  Files::Write(path, EncodePicture({2048, 4, 4, Bytes(size_t(2048) * 4 * 4, 200)}, PictureFormat::Png));
  Host::Current().Device->Photo.Fix(path);
  photos->OpenDeviceLibrary();
  game.Frames(2);
  EXPECT_EQ(selected, std::vector{Int2(1024, 2)});
}
