// look: draws model files as the game would see them.
//
//   look -o kitchen.png kitchen.glb doll.glb@-0.5,0,0.2,170:clips.glb/Wave/0.4+smile=1 mug.glb@0.3,0.9,0
//
// Each model may stand somewhere (@x,y,z,turn), in a moment of a clip (:FILE/CLIP/SECONDS) and with morphs
// (+NAME=WEIGHT).
#include <malloc.h>

#include <chrono>
#include <cstdio>
#include <ctime>
#include <filesystem>
#include <fstream>
#include <map>

#include "animation/model_clips.h"
#include "animation/puppet.h"
#include "data/picture.h"
#include "device/window.h"
#include "loop/frame_loop.h"
#include "loop/session.h"
#include "object/error.h"
#include "render/camera.h"
#include "render/counters.h"
#include "render/gltf_reader.h"
#include "render/light.h"
#include "render/loose_model.h"
#include "render/quality.h"
#include "render/renderer.h"
#include "render/screen.h"
#include "scene/scene_object.h"

namespace fs = std::filesystem;

namespace {
Bytes ReadFile(const fs::path& path) {
  std::ifstream file(path, std::ios::binary);
  if (!file) throw FileNotFoundError("There is no file " + path.string());
  return Bytes(std::istreambuf_iterator<char>(file), {});
}

std::vector<float> Numbers(std::string_view text) {
  std::vector<float> numbers;
  for (size_t at = 0; at <= text.size();) {
    size_t end = std::min(text.find(',', at), text.size());
    numbers.push_back(std::stof(std::string(text.substr(at, end - at))));
    at = end + 1;
  }
  return numbers;
}

// Puts everything that a clip drives where it is at one moment.
void ApplyClip(SceneObject& root, const fs::path& file, const std::string& name, float time) {
  static std::map<std::string, std::vector<Handle<AnimationClip>>> s_clips;
  auto known = s_clips.find(file.string());
  if (known == s_clips.end()) known = s_clips.emplace(file.string(), MakeModelClips(ReadGltf(ReadFile(file)))).first;
  for (const Handle<AnimationClip>& clip : known->second)
    if (clip->Name() == name)
      return Puppet(root, std::make_shared<ClipSet>(std::vector{clip})).WriteClip(clip->PlaceOf(time));
  throw ArgumentError(name, "There is no such clip in " + file.string());
}

SceneObject& Place(std::string text) {
  auto cut = [&](char mark) {
    size_t at = text.find(mark);
    std::string rest = at == std::string::npos ? std::string() : text.substr(at + 1);
    text = text.substr(0, at);
    return rest;
  };
  std::string morphs = cut('+'), clip = cut(':'), place = cut('@');
  SceneObject& object = LoadLooseModel(text);
  if (!place.empty()) {
    std::vector<float> at = Numbers(place);
    at.resize(5, 0);
    object.SetPosition({at[0], at[1], at[2]});
    object.SetAngles({0, at[3], 0});
    if (at[4] > 0) object.SetLocalScale(Vec3(at[4]));
  }
  if (!clip.empty()) {
    size_t last = clip.rfind('/'), middle = clip.rfind('/', last - 1);
    ApplyClip(object, clip.substr(0, middle), clip.substr(middle + 1, last - middle - 1),
              std::stof(clip.substr(last + 1)));
  }
  while (!morphs.empty()) {
    size_t end = std::min(morphs.find('+'), morphs.size()), equals = morphs.find('=');
    for (const Ref<SkinnedMeshRenderer>& renderer : object.GetAllBelow<SkinnedMeshRenderer>())
      renderer->SetMorph(morphs.substr(0, equals), std::stof(morphs.substr(equals + 1, end - equals - 1)));
    morphs = morphs.substr(std::min(end + 1, morphs.size()));
  }
  return object;
}

int Run(int count, char** arguments) {
  std::optional<Window> window;  // its picture must be the same
  if (count > 1 && std::string(arguments[1]) == "--window") {
    window.emplace(WindowOptions{.Title = "Look"});
    --count, ++arguments;
  }
  Session session;
  std::string out = "look.png";
  int frames = 1;
  Camera& camera = SceneObject::Create("Camera").AddComponent<Camera>();
  camera.FieldOfView = 30;
  camera.Near = 0.1f;
  camera.Far = 60;
  camera.Background = {0.88f, 0.82f, 0.75f, 1};
  camera.OwnObject().SetPosition({0, 1.25f, -6.2f});
  Light& sun = SceneObject::Create("Sun").AddComponent<Light>();
  sun.Kind = LightKind::Directional;
  sun.Shadow = ShadowKind::Soft;
  sun.Tint = {1, 0.94f, 0.85f, 1};
  sun.Intensity = 0.85f;
  sun.OwnObject().SetAngles({38, 32, 0});
  AmbientLight& ambient = SceneObject::Create("Sky").AddComponent<AmbientLight>();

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
    } else if (argument == "--room") {  // a model whose light and shade are baked: it casts no shadow
      for (const Ref<Renderer>& renderer : Place(next()).GetAllBelow<Renderer>()) renderer->CastsShadows = false;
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
  Bytes png = EncodePicture(Screen::Read(), PictureFormat::Png);
  std::ofstream(out, std::ios::binary).write(reinterpret_cast<const char*>(png.data()), std::streamsize(png.size()));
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
