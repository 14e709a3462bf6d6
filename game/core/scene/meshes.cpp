/*
 * Mirrors texture coordinates on a copy of a mesh, paints all vertices of a mesh in one colour,
 * and collects the distinct colours of a texture. GetPalette converts what GetPalette32 finds, so
 * both share its checks and its order.
 */
#include "game/core/scene/meshes.h"

#include <unordered_set>

#include "object/error.h"

Handle<Mesh> MirrorU(const Mesh& mesh, int startChannel, int endChannel) {
  if (startChannel < 0 || startChannel > 7) throw RangeError("startChannel");
  if (endChannel < 0 || endChannel > 7) throw RangeError("endChannel");
  Handle<Mesh> mirrored = mesh.Copy();
  // Both ends are included. A start above the end changes no channel and gives a plain copy.
  for (int channel = startChannel; channel <= endChannel; ++channel) {
    std::vector<Vec2> uvs = mesh.Uvs(channel);
    // 0.25 becomes 0.75, and 0.5 stays.
    for (Vec2& uv : uvs) uv.x = 1 - uv.x;
    mirrored->SetUvs(channel, std::move(uvs));
  }
  return mirrored;
}

void SetVertexColors(Mesh& mesh, const Color& value) {
  mesh.SetColors(std::vector<Color>(size_t(mesh.VertexCount()), value));
}

std::vector<Color32> GetPalette32(const Texture& texture, int mipLevel) {
  if (!texture.IsReadable()) throw ArgumentError("self", "The texture is not readable");
  if (mipLevel < 0 || mipLevel >= texture.MipCount()) throw RangeError("mipLevel");
  const Picture picture = texture.Pixels(mipLevel);
  std::vector<Color32> colors;
  std::unordered_set<uint32_t> seen;
  for (size_t i = 0; i + size_t(picture.Channels) <= picture.Pixels.size(); i += size_t(picture.Channels)) {
    const uint8_t* p = &picture.Pixels[i];
    const Color32 color = picture.Channels == 4 ? Color32{p[0], p[1], p[2], p[3]} : Color32{p[0], p[0], p[0]};
    // The four bytes packed into one number are the key: 1, 2, 3, 4 gives 0x01020304. Red is
    // widened first because shifting it by 24 as an int could overflow. Colours keep the order in
    // which they first appear.
    if (seen.insert(uint32_t(color.R) << 24 | color.G << 16 | color.B << 8 | color.A).second) colors.push_back(color);
  }
  return colors;
}

std::vector<Color> GetPalette(const Texture& texture, int mipLevel) {
  std::vector<Color> colors;
  for (const Color32& color : GetPalette32(texture, mipLevel)) colors.push_back(ToColor(color));
  return colors;
}
