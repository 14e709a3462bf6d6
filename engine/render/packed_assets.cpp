#include "render/packed_assets.h"

#include <sys/mman.h>
#include <unistd.h>

#include <cstring>

#include "assets/asset_format.h"
#include "assets/packed_reader.h"
#include "object/type.h"
#include "render/material.h"
#include "render/mips.h"
#include "render/shader.h"

TYPE(Texture, "Vantor.Engine.Texture") {}
TYPE(Mesh, "Vantor.Engine.Mesh") {}
TYPE(Material, "Vantor.Engine.Material") {}
TYPE(Shader, "Vantor.Engine.Shader") {}
TYPE(PixelFormat, "Vantor.Engine.PixelFormat") {
  type.Member("Rgba8", PixelFormat::Rgba8);
  type.Member("HalfRgba", PixelFormat::HalfRgba);
  type.Member("R8", PixelFormat::R8);
}
TYPE(Topology, "Vantor.Engine.Topology") {
  type.Member("Triangles", Topology::Triangles);
  type.Member("Lines", Topology::Lines);
}
TYPE(Wrap, "Vantor.Engine.Wrap") {
  type.Member("Repeat", Wrap::Repeat);
  type.Member("Clamp", Wrap::Clamp);
}
TYPE(Filter, "Vantor.Engine.Filter") {
  type.Member("Point", Filter::Point);
  type.Member("Bilinear", Filter::Bilinear);
  type.Member("Trilinear", Filter::Trilinear);
}
TYPE(TextureImport, "Vantor.Engine.TextureImport") {
  type.Field("Mips", &TextureImport::Mips);
  type.Field("Readable", &TextureImport::Readable);
  type.Field("Mask", &TextureImport::Mask);
  type.Field("Wrap", &TextureImport::WrapMode);
  type.Field("Filter", &TextureImport::FilterMode);
  type.Field("Largest", &TextureImport::Largest);
}

namespace {
// Plain values and lists of them, one after the other, as they lie in memory.
class PlainWriter {
 public:
  template <class T>
  void Put(const T& value) {
    static_assert(std::is_trivially_destructible_v<T>);
    const auto* bytes = reinterpret_cast<const uint8_t*>(&value);
    Data.insert(Data.end(), bytes, bytes + sizeof value);
  }
  template <class T>
  void PutAll(const std::vector<T>& values) {
    static_assert(std::is_trivially_destructible_v<T>);
    Put(uint32_t(values.size()));
    const auto* bytes = reinterpret_cast<const uint8_t*>(values.data());
    Data.insert(Data.end(), bytes, bytes + values.size() * sizeof(T));
  }
  Bytes Data;
};

class PlainReader {
 public:
  explicit PlainReader(const PackedData& data) : _path(data.Path), _rest(data.Content) {}
  template <class T>
  T Take() {
    T value;
    std::memcpy(&value, Next(sizeof value), sizeof value);
    return value;
  }
  template <class T>
  std::vector<T> TakeAll() {
    const size_t count = Take<uint32_t>();
    if (count > _rest.size() / sizeof(T)) Fail();
    std::vector<T> values(count);
    if (count > 0) std::memcpy(static_cast<void*>(values.data()), Next(count * sizeof(T)), count * sizeof(T));
    return values;
  }
  ByteView TakeBytes() {
    const size_t count = Take<uint32_t>();
    return {Next(count), count};
  }

 private:
  [[noreturn]] void Fail() const { throw FormatError(_path + " is damaged: it ends too early"); }
  const uint8_t* Next(size_t size) {
    if (size > _rest.size()) Fail();
    const uint8_t* next = _rest.data();
    _rest = _rest.subspan(size);
    return next;
  }
  std::string _path;
  ByteView _rest;
};

// Of the room behind the last byte, whole pages go back to the system. Copying what is kept would cost more.
void ReturnSpare(Bytes& bytes) {
  const auto page = size_t(sysconf(_SC_PAGESIZE));
  uint8_t* const end = bytes.data() + bytes.size();
  const size_t spare = bytes.capacity() - bytes.size(),
               toPage = (page - reinterpret_cast<uintptr_t>(end) % page) % page;
  if (spare >= toPage + page) madvise(end + toPage, (spare - toPage) / page * page, MADV_DONTNEED);
}

struct PackedTexture {
  Wrap WrapMode;
  Filter FilterMode;
  bool IsMask, IsReadable;
  std::vector<Picture> Mips;
};

const AssetFormat s_textures = AssetFormat::For<Texture>([](PackedData& data) {
  PlainReader reader(data);
  auto packed = std::make_shared<PackedTexture>();
  packed->WrapMode = reader.Take<Wrap>();
  packed->FilterMode = reader.Take<Filter>();
  packed->IsMask = reader.Take<uint8_t>() != 0;
  packed->IsReadable = reader.Take<uint8_t>() != 0;
  packed->Mips.resize(reader.Take<uint8_t>());
  ByteView largest;
  for (Picture& mip : packed->Mips) {
    mip.Width = reader.Take<int32_t>();
    mip.Height = reader.Take<int32_t>();
    mip.Channels = reader.Take<int32_t>();
    const ByteView pixels = reader.TakeBytes();
    const bool isPicture = mip.Width > 0 && mip.Height > 0 && (mip.Channels == 1 || mip.Channels == 4);
    if (!isPicture || uint64_t(mip.Width) * uint64_t(mip.Height) * uint64_t(mip.Channels) != pixels.size())
      throw FormatError(data.Path + " is damaged: it has not as many pixels as it says");
    if (largest.empty()) {
      largest = pixels;
    } else {
      mip.Pixels.assign(pixels.begin(), pixels.end());
    }
  }
  if (largest.empty()) throw FormatError(data.Path + " is damaged: it has no pixels");
  // Three quarters of it all stay in the memory that they were read into.
  std::memmove(data.Content.data(), largest.data(), largest.size());
  data.Content.resize(largest.size());
  ReturnSpare(data.Content);
  packed->Mips[0].Pixels = std::move(data.Content);
  return [packed](Texture& texture, const HeldAssets&) {
    texture.WrapMode = packed->WrapMode;
    texture.FilterMode = packed->FilterMode;
    texture.SetMask(packed->IsMask);
    texture.SetPictures(std::move(packed->Mips), packed->IsReadable);
  };
});

struct PackedMesh {
  std::vector<Vec3> Vertices, Normals;
  std::vector<Color> Colors;
  std::array<std::vector<Vec2>, 8> Uvs;
  std::vector<BoneWeights> Weights;
  std::vector<Mat4> BindPoses;
  std::vector<Morph> Morphs;
  std::vector<std::vector<int>> SubMeshes;
  std::vector<CoarseForm> Forms;
};

const AssetFormat s_meshes = AssetFormat::For<Mesh>([](PackedData& data) {
  PlainReader reader(data);
  auto packed = std::make_shared<PackedMesh>();
  packed->Vertices = reader.TakeAll<Vec3>();
  packed->Normals = reader.TakeAll<Vec3>();
  packed->Colors = reader.TakeAll<Color>();
  for (auto& uvs : packed->Uvs) uvs = reader.TakeAll<Vec2>();
  packed->Weights = reader.TakeAll<BoneWeights>();
  packed->BindPoses = reader.TakeAll<Mat4>();
  for (uint32_t left = reader.Take<uint32_t>(); left > 0; --left) {
    const std::vector<char> name = reader.TakeAll<char>();
    packed->Morphs.push_back({{name.begin(), name.end()}, reader.TakeAll<int>(), reader.TakeAll<Vec3>()});
  }
  for (uint32_t left = reader.Take<uint32_t>(); left > 0; --left) {
    const std::vector<int>& indices = packed->SubMeshes.emplace_back(reader.TakeAll<int>());
    for (const int index : indices)
      if (size_t(index) >= packed->Vertices.size()) throw FormatError(data.Path + " is damaged: a corner is missing");
  }
  for (uint32_t left = reader.Take<uint32_t>(); left > 0; --left) {
    CoarseForm& form = packed->Forms.emplace_back(CoarseForm{reader.Take<float>()});
    for (size_t i = 0; i < packed->SubMeshes.size(); ++i)
      for (const int index : form.SubMeshes.emplace_back(reader.TakeAll<int>()))
        if (size_t(index) >= packed->Vertices.size()) throw FormatError(data.Path + " is damaged: a corner is missing");
  }
  return [packed](Mesh& mesh, const HeldAssets&) {
    mesh.SetVertices(std::move(packed->Vertices));
    mesh.SetNormals(std::move(packed->Normals));
    mesh.SetColors(std::move(packed->Colors));
    for (int i = 0; i < 8; ++i) mesh.SetUvs(i, std::move(packed->Uvs[size_t(i)]));
    mesh.SetSkin(std::move(packed->Weights), std::move(packed->BindPoses));
    mesh.SetMorphs(std::move(packed->Morphs));
    for (size_t i = 0; i < packed->SubMeshes.size(); ++i)
      mesh.SetIndices(int(i), std::move(packed->SubMeshes[i]), Topology::Triangles, 0, false);
    mesh.SetForms(std::move(packed->Forms));
  };
});

const AssetFormat s_shaders = AssetFormat::For<Shader>([](PackedData& data) {
  return [text = std::string(AsText(data.Content)), path = data.Path](Shader& shader, const HeldAssets&) {
    shader.SetText(text, "assets/" + path + ".shader");
  };
});

std::vector<float> Numbers(const Node& list) {
  std::vector<float> numbers;
  for (const Node& item : list.Items()) numbers.push_back(float(item.Number().value_or(0)));
  numbers.resize(4);
  return numbers;
}

void FillMaterial(Material& material, const Node& data, const HeldAssets& held) {
  const auto asset = [&](const Node& number) {
    const size_t place = size_t(std::atoi(std::string(number.Text()).c_str() + 1));
    return place < held.size() && !number.Text().empty() ? held[place] : Handle<Asset>();
  };
  const auto entries = [&](const char* key) -> const Node::Map& {
    static const Node s_none;
    const Node* found = data.Find(key);
    return (found ? *found : s_none).Entries();
  };
  if (const Node* shader = data.Find(MaterialKeys::Shader)) material.SetShader(asset(*shader).As<Shader>());
  for (const Node::Entry& entry : entries(MaterialKeys::Values)) {
    const NameHash property(entry.Key);
    if (entry.Value.As<Node::List>()) {
      const std::vector<float> parts = Numbers(entry.Value);
      material.Set(property, Vec4(parts[0], parts[1], parts[2], parts[3]));
    } else if (const std::optional<double> number = entry.Value.Number()) {
      material.Set(property, float(*number));
    } else {
      material.Set(property, asset(entry.Value).As<Texture>());
    }
  }
  for (const Node::Entry& entry : entries(MaterialKeys::Tiling)) {
    const std::vector<float> parts = Numbers(entry.Value);
    material.SetTiling(NameHash(entry.Key), {parts[0], parts[1]}, {parts[2], parts[3]});
  }
  if (const Node* keywords = data.Find(MaterialKeys::Keywords))
    for (const Node& keyword : keywords->Items()) material.SetKeyword(keyword.Text(), true);
}

const AssetFormat s_materials = AssetFormat::For<Material>([](PackedData& data) {
  return [node = std::make_shared<Node>(Node::Unpack(data.Content))](Material& material, const HeldAssets& held) {
    FillMaterial(material, *node, held);
  };
});
}  // namespace

Bytes PackTexture(Picture picture, const TextureImport& import) {
  while (std::max(picture.Width, picture.Height) > import.Largest) picture = HalfSize(picture);
  std::vector<Picture> mips;
  if (import.Mips) {
    mips = MipChain(std::move(picture));
  } else {
    mips.push_back(std::move(picture));
  }
  for (Picture& mip : mips) SpreadColours(mip);
  PlainWriter writer;
  writer.Put(import.WrapMode);
  writer.Put(import.FilterMode);
  writer.Put(import.Mask);
  writer.Put(import.Readable);
  writer.Put(uint8_t(mips.size()));
  for (const Picture& mip : mips) {
    writer.Put(int32_t(mip.Width));
    writer.Put(int32_t(mip.Height));
    writer.Put(int32_t(mip.Channels));
    writer.PutAll(mip.Pixels);
  }
  return std::move(writer.Data);
}

Bytes PackMesh(const Mesh& mesh) {
  PlainWriter writer;
  writer.PutAll(mesh.Vertices());
  writer.PutAll(mesh.Normals());
  writer.PutAll(mesh.Colors());
  for (int i = 0; i < 8; ++i) writer.PutAll(mesh.Uvs(i));
  writer.PutAll(mesh.Weights());
  writer.PutAll(mesh.BindPoses());
  writer.Put(uint32_t(mesh.Morphs().size()));
  for (const Morph& morph : mesh.Morphs()) {
    writer.PutAll(std::vector<char>(morph.Name.begin(), morph.Name.end()));
    writer.PutAll(morph.Vertices);
    writer.PutAll(morph.Offsets);
  }
  writer.Put(uint32_t(mesh.SubMeshCount()));
  for (int i = 0; i < mesh.SubMeshCount(); ++i) writer.PutAll(mesh.Indices(i));
  writer.Put(uint32_t(mesh.Forms().size()));
  for (const CoarseForm& form : mesh.Forms()) {
    writer.Put(form.Error);
    for (const std::vector<int>& part : form.SubMeshes) writer.PutAll(part);
  }
  return std::move(writer.Data);
}
