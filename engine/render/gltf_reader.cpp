#include "render/gltf_reader.h"

#include <tiny_gltf.h>

#include <algorithm>
#include <cmath>
#include <cstring>

#include "object/error.h"
#include "scene/object_tree.h"

namespace {
namespace gltf = tinygltf;

Vec3 Turned(Vec3 v) { return {-v.x, v.y, v.z}; }
Quat Turned(Quat q) { return Quat(q.w, q.x, -q.y, -q.z); }
Mat4 Turned(const Mat4& m) {
  Mat4 turned = m;
  for (int i = 0; i < 4; ++i) {
    turned[0][i] = -turned[0][i];
    turned[i][0] = -turned[i][0];
  }
  return turned;
}

float Encoded(double linear) {
  double value = std::clamp(linear, 0.0, 1.0);
  return float(value <= 0.0031308 ? value * 12.92 : 1.055 * std::pow(value, 1 / 2.4) - 0.055);
}

template <class C>
Color EncodedColor(const C& c, Color otherwise) {
  if (c.size() < 3) return otherwise;
  return {Encoded(c[0]), Encoded(c[1]), Encoded(c[2]), c.size() > 3 ? float(c[3]) : 1};
}

class Reader {
 public:
  explicit Reader(ByteView data) {
    gltf::TinyGLTF loader;
    loader.SetStoreOriginalJSONForExtrasAndExtensions(true);
    loader.SetImageLoader(
        [](gltf::Image* image, const int, std::string*, std::string*, int, int, const unsigned char* bytes, int size,
           void*) {
          image->image.assign(bytes, bytes + size);  // still encoded
          return true;
        },
        nullptr);
    gltf::FsCallbacks noFiles{};
    noFiles.FileExists = [](const std::string&, void*) { return false; };
    noFiles.ExpandFilePath = [](const std::string& path, void*) { return path; };
    noFiles.ReadWholeFile = [](std::vector<unsigned char>*, std::string*, const std::string&, void*) { return false; };
    noFiles.WriteWholeFile = [](std::string*, const std::string&, const std::vector<unsigned char>&, void*) {
      return false;
    };
    loader.SetFsCallbacks(noFiles);
    std::string error, warning;
    if (!loader.LoadBinaryFromMemory(&_from, &error, &warning, data.data(), unsigned(data.size())))
      throw FormatError("Not a readable model: " + error);
  }

  GltfModel Read() {
    GltfModel model;
    ReadNodes(model);
    for (const gltf::Mesh& mesh : _from.meshes) model.Meshes.push_back(ReadMesh(mesh));
    for (const gltf::Material& material : _from.materials) model.Materials.push_back(ReadMaterial(material));
    for (const gltf::Image& image : _from.images) model.Pictures.push_back({image.name, image.uri, image.image});
    for (const gltf::Skin& skin : _from.skins) model.Skins.push_back(ReadSkin(skin, model));
    for (const gltf::Animation& clip : _from.animations) model.Clips.push_back(ReadClip(clip));
    return model;
  }

 private:
  // All numbers of an accessor, `width` in a row; whole ones as fractions of their range if it says so.
  std::vector<float> Numbers(int index, int& width) const {
    const gltf::Accessor& accessor = At(_from.accessors, index, "accessor");
    width = gltf::GetNumComponentsInType(uint32_t(accessor.type));
    std::vector<float> numbers(accessor.count * size_t(width));
    if (accessor.bufferView >= 0) {
      const gltf::BufferView& view = At(_from.bufferViews, accessor.bufferView, "buffer view");
      const gltf::Buffer& buffer = At(_from.buffers, view.buffer, "buffer");
      int stride = accessor.ByteStride(view), size = gltf::GetComponentSizeInBytes(uint32_t(accessor.componentType));
      size_t start = view.byteOffset + accessor.byteOffset;
      if (accessor.count &&
          (stride <= 0 || start + (accessor.count - 1) * size_t(stride) + size_t(width * size) > buffer.data.size()))
        throw FormatError("The model's numbers end too early");
      for (size_t i = 0; i < accessor.count; ++i)
        for (int k = 0; k < width; ++k)
          numbers[i * size_t(width) + size_t(k)] =
              Number(&buffer.data[start + i * size_t(stride) + size_t(k * size)], accessor);
    }
    if (accessor.sparse.isSparse) ReadSparse(accessor, width, numbers);
    return numbers;
  }

  void ReadSparse(const gltf::Accessor& accessor, int width, std::vector<float>& numbers) const {
    auto bytes = [&](int viewIndex, int offset, size_t needed) {
      const gltf::BufferView& view = At(_from.bufferViews, viewIndex, "buffer view");
      const gltf::Buffer& buffer = At(_from.buffers, view.buffer, "buffer");
      size_t start = view.byteOffset + size_t(offset);
      if (start + needed > buffer.data.size()) throw FormatError("The model's numbers end too early");
      return &buffer.data[start];
    };
    size_t count = size_t(accessor.sparse.count);
    int indexSize = gltf::GetComponentSizeInBytes(uint32_t(accessor.sparse.indices.componentType));
    int size = gltf::GetComponentSizeInBytes(uint32_t(accessor.componentType));
    if (count == 0) return;
    const uint8_t* places =
        bytes(accessor.sparse.indices.bufferView, accessor.sparse.indices.byteOffset, count * size_t(indexSize));
    const uint8_t* values =
        bytes(accessor.sparse.values.bufferView, accessor.sparse.values.byteOffset, count * size_t(size * width));
    for (size_t i = 0; i < count; ++i) {
      uint32_t place = 0;
      std::memcpy(&place, places + i * size_t(indexSize), size_t(indexSize));
      if (place >= accessor.count) throw FormatError("The model names a vertex that it does not have");
      for (int k = 0; k < width; ++k)
        numbers[place * size_t(width) + size_t(k)] =
            Number(values + (i * size_t(width) + size_t(k)) * size_t(size), accessor);
    }
  }

  static float Number(const uint8_t* at, const gltf::Accessor& accessor) {
    auto as = [&](auto value, float largest) {
      std::memcpy(&value, at, sizeof value);
      return accessor.normalized ? std::max(float(value) / largest, -1.0f) : float(value);
    };
    switch (accessor.componentType) {
      case TINYGLTF_COMPONENT_TYPE_FLOAT: return as(0.0f, 1);
      case TINYGLTF_COMPONENT_TYPE_UNSIGNED_BYTE: return as(uint8_t(), 255);
      case TINYGLTF_COMPONENT_TYPE_BYTE: return as(int8_t(), 127);
      case TINYGLTF_COMPONENT_TYPE_UNSIGNED_SHORT: return as(uint16_t(), 65535);
      case TINYGLTF_COMPONENT_TYPE_SHORT: return as(int16_t(), 32767);
      case TINYGLTF_COMPONENT_TYPE_UNSIGNED_INT: return as(uint32_t(), 4294967295.0f);
      default: throw FormatError("The model holds numbers of an unknown kind");
    }
  }

  template <class T>
  static const T& At(const std::vector<T>& all, int index, const char* what) {
    if (index < 0 || size_t(index) >= all.size()) throw FormatError(std::string("The model lacks a ") + what);
    return all[size_t(index)];
  }

  void ReadNodes(GltfModel& model) {
    _place.assign(_from.nodes.size(), -1);
    std::vector<bool> isChild(_from.nodes.size());
    for (const gltf::Node& node : _from.nodes)
      for (int child : node.children) {
        At(_from.nodes, child, "node");
        isChild[size_t(child)] = true;
      }
    for (size_t i = 0; i < _from.nodes.size(); ++i)
      if (!isChild[i]) ReadNode(int(i), -1, model);
  }

  void ReadNode(int index, int parent, GltfModel& model) {
    if (_place[size_t(index)] >= 0) throw FormatError("A node of the model has two parents");
    const gltf::Node& from = _from.nodes[size_t(index)];
    GltfNode node{from.name, parent};
    Pose& pose = node.Local;
    if (from.matrix.size() == 16) {
      Mat4 matrix;
      for (int i = 0; i < 16; ++i) matrix[i / 4][i % 4] = float(from.matrix[size_t(i)]);
      matrix = Turned(matrix);
      pose.Position = Vec3(matrix[3]);
      for (int i = 0; i < 3; ++i) pose.Scale[i] = glm::length(Vec3(matrix[i]));
      if (glm::determinant(glm::mat3(matrix)) < 0) pose.Scale.x = -pose.Scale.x;
      glm::mat3 turn(Vec3(matrix[0]) / pose.Scale.x, Vec3(matrix[1]) / pose.Scale.y, Vec3(matrix[2]) / pose.Scale.z);
      pose.Rotation = glm::quat_cast(turn);
    } else {
      const auto &t = from.translation, &r = from.rotation, &s = from.scale;
      if (t.size() == 3) pose.Position = Turned(Vec3(t[0], t[1], t[2]));
      if (r.size() == 4) pose.Rotation = Turned(Quat(float(r[3]), float(r[0]), float(r[1]), float(r[2])));
      if (s.size() == 3) pose.Scale = Vec3(s[0], s[1], s[2]);
    }
    node.Mesh = from.mesh;
    node.Skin = from.skin;
    node.Extras = from.extras_json_string;
    _place[size_t(index)] = int(model.Nodes.size());
    model.Nodes.push_back(std::move(node));
    int own = _place[size_t(index)];
    for (int child : from.children) ReadNode(child, own, model);
  }

  GltfMesh ReadMesh(const gltf::Mesh& from) const {
    std::vector<Vec3> vertices, normals;
    std::vector<Color> colors;
    std::vector<Vec2> uvs[2];
    std::vector<BoneWeights> weights;
    std::vector<Morph> morphs;
    std::vector<std::vector<int>> subMeshes;
    GltfMesh mesh;
    for (const gltf::Primitive& part : from.primitives) {
      if (part.mode != TINYGLTF_MODE_TRIANGLES && part.mode != -1)
        throw FormatError("Mesh \"" + from.name + "\" has no triangles");
      size_t first = vertices.size();
      int width = 0;
      auto read = [&](const char* name, int least) -> std::vector<float> {
        auto found = part.attributes.find(name);
        if (found == part.attributes.end()) return {};
        std::vector<float> numbers = Numbers(found->second, width);
        if (width < least) throw FormatError("Mesh \"" + from.name + "\" has a strange " + name);
        return numbers;
      };
      std::vector<float> numbers = read("POSITION", 3);
      for (size_t i = 0; i + 2 < numbers.size(); i += 3)
        vertices.push_back(Turned({numbers[i], numbers[i + 1], numbers[i + 2]}));
      numbers = read("NORMAL", 3);
      normals.resize(first);
      for (size_t i = 0; i + 2 < numbers.size(); i += 3)
        normals.push_back(Turned({numbers[i], numbers[i + 1], numbers[i + 2]}));
      numbers = read("COLOR_0", 3);
      colors.resize(first);
      for (size_t i = 0; i + size_t(width) <= numbers.size() && !numbers.empty(); i += size_t(width))
        colors.push_back(
            {Encoded(numbers[i]), Encoded(numbers[i + 1]), Encoded(numbers[i + 2]), width > 3 ? numbers[i + 3] : 1});
      for (int channel = 0; channel < 2; ++channel) {
        numbers = read(channel == 0 ? "TEXCOORD_0" : "TEXCOORD_1", 2);
        if (numbers.empty() && uvs[channel].empty()) continue;
        uvs[channel].resize(first);
        for (size_t i = 0; i + 1 < numbers.size(); i += 2) uvs[channel].push_back({numbers[i], 1 - numbers[i + 1]});
        uvs[channel].resize(vertices.size());
      }
      ReadWeights(read("JOINTS_0", 4), read("WEIGHTS_0", 4), first, vertices.size(), weights);
      ReadMorphs(from, part, first, morphs);
      normals.resize(vertices.size());
      colors.resize(vertices.size());

      std::vector<int> indices;
      if (part.indices >= 0) {
        indices = Indices(part.indices);
      } else {
        indices.resize(vertices.size() - first);
        for (size_t i = 0; i < indices.size(); ++i) indices[i] = int(i);
      }
      for (int& index : indices) {
        if (index < 0 || size_t(index) + first >= vertices.size())
          throw FormatError("Mesh \"" + from.name + "\" names a vertex that it does not have");
        index += int(first);
      }
      for (size_t i = 0; i + 2 < indices.size(); i += 3) std::swap(indices[i + 1], indices[i + 2]);
      subMeshes.push_back(std::move(indices));
      mesh.Materials.push_back(part.material);
    }

    mesh.Extras = from.extras_json_string;
    mesh.Shape = MakeAsset<Mesh>(from.name);
    Mesh& shape = *mesh.Shape;
    bool hasNormals = std::any_of(normals.begin(), normals.end(), [](Vec3 n) { return n != Vec3(0); });
    shape.SetVertices(std::move(vertices));
    if (hasNormals) shape.SetNormals(std::move(normals));
    if (std::any_of(colors.begin(), colors.end(), [](const Color& c) { return c != Color{}; }))
      shape.SetColors(std::move(colors));
    for (int channel = 0; channel < 2; ++channel)
      if (!uvs[channel].empty()) shape.SetUvs(channel, std::move(uvs[channel]));
    if (!weights.empty()) shape.SetSkin(std::move(weights), {});
    if (!morphs.empty()) shape.SetMorphs(std::move(morphs));
    for (size_t i = 0; i < subMeshes.size(); ++i)
      shape.SetIndices(int(i), std::move(subMeshes[i]), Topology::Triangles, 0, false);
    return mesh;
  }

  std::vector<int> Indices(int index) const {
    const gltf::Accessor& accessor = At(_from.accessors, index, "accessor");
    const gltf::BufferView& view = At(_from.bufferViews, accessor.bufferView, "buffer view");
    const gltf::Buffer& buffer = At(_from.buffers, view.buffer, "buffer");
    size_t size = size_t(gltf::GetComponentSizeInBytes(uint32_t(accessor.componentType)));
    size_t start = view.byteOffset + accessor.byteOffset;
    if (size > 4 || start + accessor.count * size > buffer.data.size())
      throw FormatError("The model's triangles end too early");
    std::vector<int> indices(accessor.count);
    for (size_t i = 0; i < accessor.count; ++i) std::memcpy(&indices[i], &buffer.data[start + i * size], size);
    return indices;
  }

  static void ReadWeights(const std::vector<float>& joints, const std::vector<float>& shares, size_t first,
                          size_t count, std::vector<BoneWeights>& weights) {
    if (joints.empty() || joints.size() != shares.size()) {
      if (!weights.empty()) weights.resize(count, {{}, {1}});
      return;
    }
    weights.resize(first, {{}, {1}});
    for (size_t i = 0; i + 3 < joints.size(); i += 4) {
      BoneWeights one;
      float sum = shares[i] + shares[i + 1] + shares[i + 2] + shares[i + 3];
      for (size_t k = 0; k < 4; ++k) {
        one.Bones[k] = uint8_t(joints[i + k]);
        one.Weights[k] = sum > 0 ? shares[i + k] / sum : float(k == 0);
      }
      weights.push_back(one);
    }
  }

  void ReadMorphs(const gltf::Mesh& mesh, const gltf::Primitive& part, size_t first, std::vector<Morph>& morphs) const {
    for (size_t i = 0; i < part.targets.size(); ++i) {
      if (i == morphs.size()) {
        Morph morph{"Morph" + std::to_string(i)};
        if (mesh.extras.Has("targetNames") && i < mesh.extras.Get("targetNames").ArrayLen())
          morph.Name = mesh.extras.Get("targetNames").Get(int(i)).Get<std::string>();
        morphs.push_back(std::move(morph));
      }
      auto found = part.targets[i].find("POSITION");
      if (found == part.targets[i].end()) continue;
      int width = 0;
      std::vector<float> numbers = Numbers(found->second, width);
      if (width != 3) throw FormatError("A morph of mesh \"" + mesh.name + "\" moves nothing");
      for (size_t v = 0; v + 2 < numbers.size(); v += 3) {
        Vec3 offset(numbers[v], numbers[v + 1], numbers[v + 2]);
        if (glm::dot(offset, offset) < 1e-12f) continue;
        morphs[i].Vertices.push_back(int(first + v / 3));
        morphs[i].Offsets.push_back(Turned(offset));
      }
    }
  }

  template <class T>
  static GltfTextureUse Use(const std::vector<gltf::Texture>& textures, const T& info) {
    GltfTextureUse use;
    if (info.index < 0) return use;
    use.Picture = At(textures, info.index, "texture").source;
    auto transform = info.extensions.find("KHR_texture_transform");
    if (transform == info.extensions.end()) return use;
    auto pair = [&](const char* name, Vec2 otherwise) {
      if (!transform->second.Has(name)) return otherwise;
      const gltf::Value& value = transform->second.Get(name);
      return Vec2(value.Get(0).GetNumberAsDouble(), value.Get(1).GetNumberAsDouble());
    };
    Vec2 scale = pair("scale", {1, 1}), offset = pair("offset", {0, 0});
    use.Tiling = {scale, offset.x, 1 - scale.y - offset.y};  // v counts from below
    return use;
  }

  GltfMaterial ReadMaterial(const gltf::Material& from) const {
    const auto& base = from.pbrMetallicRoughness;
    GltfMaterial material{from.name};
    material.Tint = EncodedColor(base.baseColorFactor, {});
    material.Glow = EncodedColor(from.emissiveFactor, {0, 0, 0, 1});
    material.Roughness = float(base.roughnessFactor);
    material.IsTwoSided = from.doubleSided;
    material.IsTransparent = from.alphaMode == "BLEND";
    material.Texture = Use(_from.textures, base.baseColorTexture);
    material.Normals = Use(_from.textures, from.normalTexture);
    material.GlowTexture = Use(_from.textures, from.emissiveTexture);
    material.RoughnessTexture = Use(_from.textures, base.metallicRoughnessTexture);
    return material;
  }

  GltfSkin ReadSkin(const gltf::Skin& from, GltfModel& model) const {
    GltfSkin skin;
    for (int joint : from.joints) skin.Joints.push_back(At(_place, joint, "joint"));
    for (int joint : skin.Joints)  // parents stand before their children
      if (skin.Root < 0 || joint < skin.Root) skin.Root = joint;

    std::vector<Mat4> bindPoses(skin.Joints.size(), Mat4(1));
    if (from.inverseBindMatrices >= 0) {
      int width = 0;
      std::vector<float> numbers = Numbers(from.inverseBindMatrices, width);
      if (width != 16 || numbers.size() < 16 * bindPoses.size())
        throw FormatError("A skin of the model lacks bind poses");
      for (size_t i = 0; i < bindPoses.size(); ++i) {
        Mat4 pose;
        for (size_t k = 0; k < 16; ++k) pose[int(k / 4)][int(k % 4)] = numbers[16 * i + k];
        bindPoses[i] = Turned(pose);
      }
    }
    size_t index = size_t(&from - _from.skins.data());
    for (const GltfNode& node : model.Nodes)
      if (node.Skin == int(index) && node.Mesh >= 0) {
        Mesh& mesh = *model.Meshes[size_t(node.Mesh)].Shape;
        mesh.SetSkin(mesh.Weights(), bindPoses);
      }
    return skin;
  }

  GltfClip ReadClip(const gltf::Animation& from) const {
    GltfClip clip{from.name, from.extras_json_string};
    float start = Unlimited, end = 0;
    for (const gltf::AnimationChannel& channel : from.channels) {
      const gltf::AnimationSampler& sampler = At(from.samplers, channel.sampler, "sampler");
      GltfTrack track;
      track.Node = At(_place, channel.target_node, "node");
      track.IsStepped = sampler.interpolation == "STEP";
      bool isCubic = sampler.interpolation == "CUBICSPLINE";
      int width = 0;
      track.Times = Numbers(sampler.input, width);
      std::vector<float> values = Numbers(sampler.output, width);
      const std::string& path = channel.target_path;
      if (path == "weights") {
        track.What = GltfTrack::Morphs;
        track.Weights = std::move(values);
      } else {
        track.What = path == "rotation" ? GltfTrack::Rotation
                     : path == "scale"  ? GltfTrack::Scale
                                        : GltfTrack::Position;
        if (width != (track.What == GltfTrack::Rotation ? 4 : 3))
          throw FormatError("Clip \"" + from.name + "\" has values that are no " + path);
        for (size_t i = 0; i < track.Times.size(); ++i) {
          size_t at = (isCubic ? 3 * i + 1 : i) * size_t(width);  // between two tangents
          if (at + size_t(width) > values.size()) throw FormatError("Clip \"" + from.name + "\" ends too early");
          Vec4 value(values[at], values[at + 1], values[at + 2], width > 3 ? values[at + 3] : 0);
          if (track.What == GltfTrack::Position) value.x = -value.x;
          if (track.What == GltfTrack::Rotation) value.y = -value.y, value.z = -value.z;
          track.Values.push_back(value);
        }
      }
      if (!track.Times.empty()) start = std::min(start, track.Times.front()), end = std::max(end, track.Times.back());
      clip.Tracks.push_back(std::move(track));
    }
    if (start > end) return clip;
    clip.Length = end - start;
    for (GltfTrack& track : clip.Tracks)
      for (float& time : track.Times) time -= start;
    return clip;
  }

  gltf::Model _from;
  std::vector<int> _place;  // of the file's nodes among ours
};
}  // namespace

GltfModel ReadGltf(ByteView data) { return Reader(data).Read(); }
