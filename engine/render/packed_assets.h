#pragma once
// Meshes, textures, materials and shaders as the asset compiler packs them. Reading is registered with AssetFormat.
#include "assets/container.h"
#include "authored/node.h"
#include "data/picture.h"
#include "render/mesh.h"
#include "render/texture.h"

// How a picture becomes a texture: fields of NAME.png.import.json.
struct TextureImport {
  bool Mips = true, Readable = false, Mask = false;  // Mask: its grey is the alpha of something white
  Wrap WrapMode = Wrap::Repeat;
  Filter FilterMode = Filter::Trilinear;
  int Largest = 1024;  // pixels a side; halved until it fits
};

Bytes PackTexture(Picture picture, const TextureImport& import);  // any thread
Bytes PackMesh(const Mesh& mesh);

// { "shader": ..., "values": { "_Color": [...] }, "tiling": { "_MainTex": [...] }, "keywords": [...] }, with textures
// and shader as numbers of held assets. A shader is packed as its text.
struct MaterialKeys {
  static constexpr const char *Shader = "shader", *Values = "values", *Tiling = "tiling", *Keywords = "keywords";
};
