#pragma once
// Model files (.glb), converted once into the engine's space: x negated, triangles turned round, pictures from the
// bottom. Order of triangles, sub-meshes and nodes is kept, and so are all names.
//
//   GltfModel model = ReadGltf(bytes);
//   std::vector<Handle<Material>> materials;
//   for (const GltfMaterial& one : model.Materials) materials.push_back(MakeMaterial(one, textures));
//   std::unique_ptr<SceneObject> root = BuildTree(model, materials, "Mug");
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "object/bytes.h"
#include "render/material.h"
#include "render/mesh.h"
#include "scene/pose.h"

class SceneObject;

struct GltfNode {
  std::string Name;
  int Parent = -1;
  Pose Local;
  int Mesh = -1, Skin = -1;
  std::string Extras;  // JSON; empty when there are none
};

struct GltfSkin {
  std::vector<int> Joints;  // nodes, as the mesh's bones
  int Root = -1;            // the topmost of them
};

struct GltfTextureUse {
  int Picture = -1;
  Vec4 Tiling{1, 1, 0, 0};
};

struct GltfMaterial {
  std::string Name;
  Color Tint, Glow{0, 0, 0, 1};  // encoded
  float Roughness = 1;
  bool IsTwoSided = false, IsTransparent = false;
  GltfTextureUse Texture, Normals, GlowTexture, RoughnessTexture;
};

struct GltfPicture {
  std::string Name, File;  // File: beside the model; empty when the bytes are inside
  Bytes Data;              // as stored: PNG or JPEG
};

struct GltfMesh {
  Handle<Mesh> Shape;
  std::vector<int> Materials;  // one for each sub-mesh
  std::string Extras;
};

// One property of one node over time. Times in seconds from the clip's first key.
struct GltfTrack {
  enum Kind { Position, Rotation, Scale, Morphs };
  int Node = -1;
  Kind What = Position;
  bool IsStepped = false;
  std::vector<float> Times;
  std::vector<Vec4> Values;    // rotations as x, y, z, w
  std::vector<float> Weights;  // of morphs: all of the first key, then all of the second
};

struct GltfClip {
  std::string Name, Extras;
  float Length = 0;
  std::vector<GltfTrack> Tracks;
};

struct GltfModel {
  std::vector<GltfNode> Nodes;  // parents before their children
  std::vector<GltfMesh> Meshes;
  std::vector<GltfSkin> Skins;
  std::vector<GltfMaterial> Materials;
  std::vector<GltfPicture> Pictures;
  std::vector<GltfClip> Clips;
};

// Throws a FormatError that says what is wrong with the file.
GltfModel ReadGltf(ByteView data);

// A material as the file describes it, for those that have no authored one. `textures`: by index among its pictures.
Handle<Material> MakeMaterial(const GltfMaterial& from, const std::function<Handle<Texture>(int picture)>& textures);

// The model as objects that stand nowhere yet. A single root node becomes the root; several get one named `name`.
// `materials`: one for each of the model's.
std::unique_ptr<SceneObject> BuildTree(const GltfModel& model, const std::vector<Handle<Material>>& materials,
                                       std::string name);
