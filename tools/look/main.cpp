// look: draws model files as the game would see them.
//
//   look -o kitchen.png kitchen.glb doll.glb@-0.5,0,0.2,170:clips.glb/Wave/0.4+smile=1 mug.glb@0.3,0.9,0
//
// Each model may stand somewhere (@x,y,z,turn) or hang on a bone of the one before (>Prop_R_jnt), in a moment of a clip
// (:FILE/CLIP/SECONDS) and with morphs (+NAME=WEIGHT). --sheet draws the contact sheet of all shaders instead.
#include <malloc.h>

#include <chrono>
#include <cstdio>
#include <ctime>
#include <fstream>

#include "device/window.h"
#include "loop/frame_loop.h"
#include "loop/session.h"
#include "render/counters.h"
#include "render/screen.h"
#include "scene/scene_object.h"
#include "tools/look/sheet.h"
#include "tools/look/stage.h"

namespace {
int Run(int count, char** arguments) {
  std::optional<Window> window;  // its picture must be the same
  if (count > 1 && std::string(arguments[1]) == "--window") {
    window.emplace(WindowOptions{.Title = "Look"});
    --count, ++arguments;
  }
  Session session;
  std::string out = "look.png";
  int frames = 1;
  bool isSheet = false;
  Stage stage;
  auto& [camera, sun, ambient] = stage;

  for (int i = 1; i < count; ++i) {
    std::string argument = arguments[i];
    auto next = [&] {
      return i + 1 < count ? std::string(arguments[++i])
                           : throw ArgumentError(argument, "Something is missing after it");
    };
    if (argument == "-o") {
      out = next();
    } else if (argument == "--size") {
      std::vector<float> size = Numbers(next());
      Screen::SetSize({int(size.at(0)), int(size.at(1))});
    } else if (argument == "--camera") {  // x, y, z, down, turn, field of view
      std::vector<float> at = Numbers(next());
      at.resize(6, 0);
      camera.OwnObject().SetPosition({at[0], at[1], at[2]});
      camera.OwnObject().SetAngles({at[3], at[4], 0});
      if (at[5] > 0) camera.FieldOfView = at[5];
    } else if (argument == "--sun") {  // down, turn, strength, red, green, blue
      std::vector<float> at = Numbers(next());
      at.resize(6, 1);
      sun.OwnObject().SetAngles({at[0], at[1], 0});
      sun.Intensity = at[2];
      sun.Tint = {at[3], at[4], at[5], 1};
    } else if (argument == "--sky") {
      std::vector<float> at = Numbers(next());
      ambient.Intensity = at.at(0);
    } else if (argument == "--frames") {  // and tells how long one takes
      frames = std::stoi(next());
    } else if (argument == "--room") {
      PlaceRoom(next());
    } else if (argument == "--sheet") {
      isSheet = true;
    } else {
      Place(argument);
    }
  }
  FrameLoop::RunFrame(1 / 30.0f);
  if (frames > 1) {
    for (int i = 0; i < 15; ++i) FrameLoop::RunFrame(1 / 30.0f);
    Screen::Read();
    std::clock_t worked = std::clock();
    auto start = std::chrono::steady_clock::now();
    for (int i = 0; i < frames; ++i) {
      FrameLoop::RunFrame(1 / 30.0f);
      Screen::Read();
    }
    std::chrono::duration<double, std::milli> passed = std::chrono::steady_clock::now() - start;
    double cpu = 1000.0 * double(std::clock() - worked) / CLOCKS_PER_SEC / frames;
    std::printf("%.1f ms a frame, %.1f ms of all cores, %.0f draws, %.0f triangles\n", passed.count() / frames, cpu,
                *Counters::LastFrame("Draw Calls Count"), *Counters::LastFrame("Triangles Count"));
  }
  Bytes png = EncodePicture(isSheet ? ContactSheet(stage) : Screen::Read(), PictureFormat::Png);
  std::ofstream file(out, std::ios::binary);
  file.write(reinterpret_cast<const char*>(png.data()), std::streamsize(png.size()));
  if (!file.flush()) throw IoError(out + " cannot be written");
  return 0;
}
}  // namespace

int main(int count, char** arguments) {
  mallopt(M_TRIM_THRESHOLD, 256 << 20);  // or the CPU renderer gives its buffers back after each frame
  try {
    return Run(count, arguments);
  } catch (const std::exception& error) {
    std::fprintf(stderr, "look: %s\n", error.what());
    return 1;
  }
}
