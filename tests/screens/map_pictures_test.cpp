// The rooms that are seen in the house on the map: pictures of the real ones, as a new player finds them, at dusk and
// with their dolls. art/map_pictures takes them anew.
#include <gtest/gtest.h>

#include <cstdlib>

#include "data/files.h"
#include "data/picture.h"
#include "game/core/scene/images.h"
#include "game/scene/theatre/stage_loading_screen_transition.h"
#include "game/ui/buttons/vui_button.h"
#include "render/camera.h"
#include "render/light.h"
#include "scene/scenes.h"
#include "tests/screens/packed_game.h"

namespace {
// A room's front, from post to post, seen from a little above its middle.
constexpr float HalfWidth = 1.91f, Height = 2.39f, EyeHeight = 1.75f, EyeDistance = 9;
constexpr int Width = 640, Finer = 3;

void Dusk() {
  for (const Ref<Light>& light : Scenes::FindAll<Light>())
    if (light->Kind == LightKind::Directional) {
      light->Tint = Color{1, 0.84f, 0.66f};
      light->Intensity = 0.75f;
    }
  for (const Ref<AmbientLight>& light : Scenes::FindAll<AmbientLight>()) {
    light->Sky = Color{0.80f, 0.74f, 0.95f};
    light->Front = Color{0.95f, 0.86f, 0.86f};
    light->Ground = Color{0.95f, 0.76f, 0.70f};
  }
}

// What a child would tap on is no part of a room.
void HideButtons() {
  for (const Ref<VUIButton>& button : Scenes::FindAll<VUIButton>()) button->OwnObject().SetActive(false);
}

Picture Take(float room) {
  Dusk();
  HideButtons();
  PackedGame::Frames(1);
  for (const Ref<Camera>& camera : Camera::AllEnabled())
    if (camera->Target()) camera->Render();  // what mirrors see
  SceneObject& eye = SceneObject::Create("Eye");
  eye.SetPosition({room, EyeHeight, -EyeDistance});
  Camera& camera = eye.AddComponent<Camera>();
  camera.CopyFrom(*Camera::Main());
  camera.IsMain = false;
  camera.FollowsScale = false;
  camera.FieldOfView = glm::degrees(2 * std::atan(EyeHeight / EyeDistance));
  constexpr int Across = Width * Finer, Up = int(Across * EyeHeight / HalfWidth);
  camera.SetAspect(HalfWidth / EyeHeight);
  const Picture all = ImageManager::RenderToTexture(camera, Across, Up)->Pixels();
  DestroyNow(&eye);

  // What is below the ceiling, softly made smaller.
  Picture small{.Width = Width, .Height = int(Width * Height / HalfWidth / 2), .Pixels = {}};
  small.Pixels.resize(size_t(small.Width * small.Height) * 4, 255);
  for (int y = 0; y < small.Height; ++y)
    for (int x = 0; x < small.Width; ++x)
      for (int channel = 0; channel < 3; ++channel) {
        int sum = 0;
        for (int i = 0; i < Finer * Finer; ++i)
          sum +=
              int(all.Pixels[size_t((y * Finer + i / Finer) * Across + x * Finer + i % Finer) * 4 + size_t(channel)]);
        small.Pixels[size_t(y * small.Width + x) * 4 + size_t(channel)] = uint8_t(sum / (Finer * Finer));
      }
  return small;
}

// Of all colours, in steps of a byte. Dolls look about and blink; a wall or a cupboard that has changed differs by
// more.
double Difference(const Picture& a, const Picture& b) {
  if (a.Pixels.size() != b.Pixels.size()) return 255;
  double sum = 0;
  for (size_t i = 0; i < a.Pixels.size(); ++i) sum += std::abs(int(a.Pixels[i]) - int(b.Pixels[i]));
  return sum / double(a.Pixels.size());
}

}  // namespace

TEST(MapPictures, AreTheRoomsOfToday) {
  const struct {
    const char *Action, *Place, *Room;
    float Middle;
  } rooms[] = {
      {"GO_TO_MAIN_FLOOR", "MainFloor_Kitchen", "kitchen", -4}, {"GO_TO_MAIN_FLOOR", "", "hall", 0},
      {"GO_TO_MAIN_FLOOR", "MainFloor_Gloamery", "cafe", 4},    {"GO_TO_DORMROOM", "DormRoom_Howlina", "attic", -8},
      {"GO_TO_DORMROOM", "DormRoom_Velvetine", "velvet", -4},   {"GO_TO_DORMROOM", "", "hangout", 0},
      {"GO_TO_DORMROOM", "DormRoom_Boltessa", "workshop", 4}};
  PackedGame game({.StartScene = "MainMenu"});
  for (const auto& [action, place, room, middle] : rooms) {
    StageLoadingScreenTransitionOperation::Execute(action, {{"SPAWN_POINT", std::string(place)}});
    game.Settle();
    game.Frames(75);
    const Picture today = Take(middle);
    const std::string file = std::string("assets/rooms/house/") + room + ".png";
    if (std::getenv("TAKE_MAP_PICTURES")) Files::Write(file, EncodePicture(today, PictureFormat::Png));
    const std::optional<Bytes> kept = Files::Read(file);
    ASSERT_TRUE(kept) << file;
    EXPECT_LT(Difference(*DecodePicture(*kept), today), 4) << room << " has changed: run art/map_pictures";
  }
}
