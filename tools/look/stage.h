#pragma once
// What look puts before its camera.
#include <string>
#include <string_view>
#include <vector>

#include "render/camera.h"
#include "render/light.h"

// A camera in front of a room, in afternoon light.
struct Stage {
  Stage();
  Camera& Eye;
  Light& Sun;
  AmbientLight& Sky;
};

// FILE[>BONE][@x,y,z,turn,scale][:CLIPS/CLIP/SECONDS][+MORPH=WEIGHT]... With a BONE it hangs there, on the last model
// in a clip.
SceneObject& Place(std::string text);
SceneObject& PlaceRoom(std::string text);  // its light and shade are baked: it casts no shadow

std::vector<float> Numbers(std::string_view text);  // with commas between them
Bytes ReadFile(const std::string& path);
