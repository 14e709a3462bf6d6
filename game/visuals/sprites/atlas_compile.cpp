// NAME.atlas.json: all pictures of a folder on as few textures as they fit on, at one or more resolutions.
//
//   { "Pictures": "screens/faces",            // sprites bear the files' names; "frame_9" comes before "frame_10"
//     "Also": ["screens/signs/star"],         // single ones from elsewhere
//     "Scales": [2, 1],                       // the pictures are drawn for the first; each further one is half of it
//     "MaxAtlasSize": 1024, "PixelsPerUnit": 100,                                        // the latter at scale 1
//     "Anchor": "MiddleCenter", "Anchors": { "flag": "BottomLeft" }, "Shader": "sprite" }
#include <algorithm>
#include <bit>
#include <cmath>

#include "game/visuals/sprites/sprite_atlas_data.h"
#include "object/type.h"
#include "render/mips.h"
#include "render/packed_assets.h"
#include "render/shader.h"
#include "tools/asset_compiler/checked_reader.h"

namespace {
struct AtlasSettings {
  std::string Pictures, Shader = "sprite";
  std::vector<std::string> Also;
  std::vector<float> Scales{1};
  int MaxAtlasSize = 1024;
  float PixelsPerUnit = 100;
  VantorSpriteAnchor Anchor = VantorSpriteAnchor::MiddleCenter;
  std::map<std::string, VantorSpriteAnchor> Anchors;
};
}  // namespace

TYPE(AtlasSettings, "Vantor.Sprites.AtlasBuilder.AtlasSettings") {
  type.Field("Pictures", &AtlasSettings::Pictures);
  type.Field("Also", &AtlasSettings::Also);
  type.Field("Shader", &AtlasSettings::Shader);
  type.Field("Scales", &AtlasSettings::Scales);
  type.Field("MaxAtlasSize", &AtlasSettings::MaxAtlasSize);
  type.Field("PixelsPerUnit", &AtlasSettings::PixelsPerUnit);
  type.Field("Anchor", &AtlasSettings::Anchor);
  type.Field("Anchors", &AtlasSettings::Anchors);
}

namespace {
constexpr const char *TemplateType = "Vantor.Engine.Template", *TextureType = "Vantor.Engine.Texture",
                     *MaterialType = "Vantor.Engine.Material";
constexpr int Border = 2;  // a picture's edge is repeated around it, so that filtering never reaches a neighbour

// Numbers get the same length, so that they sort by their value.
std::string NaturalKey(std::string_view name) {
  constexpr size_t Width = 20;
  std::string key;
  while (!name.empty()) {
    const size_t digits = std::min(name.find_first_not_of("0123456789"), name.size());
    if (digits > 0 && digits < Width) key.append(Width - digits, '0');
    key += name.substr(0, std::max<size_t>(digits, 1));
    name.remove_prefix(std::max<size_t>(digits, 1));
  }
  return key;
}

struct Tile {
  std::string Name;
  Guid Source;
  Picture Image;
  Vec2 Size;  // in metres, the same at each resolution
  VantorSpriteAnchor Anchor;

  size_t Page = 0;
  Int2 Corner;  // of the picture there, inside its border
  Int2 Room() const { return Int2(Image.Width, Image.Height) + 2 * Border; }
};

// In rows, the tallest first. Answers the sizes of the pages.
std::vector<Int2> Arrange(std::vector<Tile>& tiles, int largest) {
  std::vector<Tile*> order;
  double area = 0;
  int width = 1;
  for (Tile& tile : tiles) {
    order.push_back(&tile);
    area += double(tile.Room().x) * tile.Room().y;
    width = std::max(width, tile.Room().x);
  }
  width = std::min(largest, int(std::bit_ceil(unsigned(std::max(width, int(std::sqrt(area)))))));
  std::stable_sort(order.begin(), order.end(), [](Tile* a, Tile* b) { return a->Image.Height > b->Image.Height; });
  std::vector<Int2> pages(1);
  Int2 at;
  for (Tile* tile : order) {
    if (at.x + tile->Room().x > width) at = {0, pages.back().y};
    if (at.y + tile->Room().y > largest) at = pages.emplace_back();
    tile->Page = pages.size() - 1;
    tile->Corner = at + Border;
    pages.back() = glm::max(pages.back(), at + tile->Room());
    at.x += tile->Room().x;
  }
  return pages;
}

void Paste(const Tile& tile, Picture& page) {
  const Picture& image = tile.Image;
  for (int y = -Border; y < image.Height + Border; ++y)
    for (int x = -Border; x < image.Width + Border; ++x) {
      const int place = std::clamp(y, 0, image.Height - 1) * image.Width + std::clamp(x, 0, image.Width - 1);
      const uint8_t* from = &image.Pixels[size_t(place) * size_t(image.Channels)];
      uint8_t* to = &page.Pixels[(size_t(tile.Corner.y + y) * size_t(page.Width) + size_t(tile.Corner.x + x)) * 4];
      const uint8_t grey[] = {*from, *from, *from, 255};
      std::copy_n(image.Channels == 4 ? from : grey, 4, to);
    }
}

class AtlasBuilder : public CheckedReader {
 public:
  AtlasBuilder(SourceFile& file, Node text) : CheckedReader(file), _file(file), _text(std::move(text)) {}

  void Run() {
    ReadFields(_text, Types::Of<AtlasSettings>(), &_settings, {"id"});
    if (!CheckSettings() || !ReadPictures()) return;
    Node::List resolutions, names;
    for (const float scale : _settings.Scales) {
      resolutions.push_back(BuildResolution(scale));
      for (Tile& tile : _tiles) tile.Image = HalfSize(tile.Image);
    }
    for (const Tile& tile : _tiles) names.emplace_back(tile.Name);
    const Node atlas = Node::Map{{"AtlasName", _file.Key().substr(_file.Key().rfind('/') + 1)},
                                 {"Resolutions", std::move(resolutions)},
                                 {"Sprites", std::move(names)}};
    _file.Uses(Types::Of(typeid(VantorSpriteAtlasData)));
    _file.Add(TemplateType, Node(Node::Map{{"components", Node::Map{{"VantorSpriteAtlasData", atlas}}}}).Pack());
  }

 private:
  bool Refuse(const char* field, const std::string& what) {
    const Node* written = _text.Find(field);
    Complain(written ? *written : _text, field + (": " + what));
    return false;
  }

  bool CheckSettings() {
    const std::vector<float>& scales = _settings.Scales;
    const auto isNoHalf = [](float before, float next) { return next * 2 != before; };
    if (scales.empty() || scales[0] <= 0 || std::adjacent_find(scales.begin(), scales.end(), isNoHalf) != scales.end())
      return Refuse("Scales", "expected scales above 0, each half of the one before");
    if (_settings.PixelsPerUnit <= 0) return Refuse("PixelsPerUnit", "expected a number above 0");
    const auto shader =
        _file.Find("shaders/" + _settings.Shader, [](const TypeInfo& type) { return type.Is<Shader>(); });
    if (!shader) return Refuse("Shader", "there is no shader \"" + _settings.Shader + '"');
    _shader = *shader;
    return true;
  }

  bool ReadPictures() {
    for (const std::string& path : _file.FilesIn(_settings.Pictures))
      if ((path.ends_with(".png") || path.ends_with(".jpg")) && !ReadPicture(path)) return false;
    for (const std::string& key : _settings.Also) {
      if (!_file.TextOf(key + ".png")) return Refuse("Also", "there is no picture \"" + key + '"');
      if (!ReadPicture(key + ".png")) return false;
    }
    if (_tiles.empty()) return Refuse("Pictures", "there are no pictures in \"" + _settings.Pictures + '"');
    std::stable_sort(_tiles.begin(), _tiles.end(),
                     [](const Tile& a, const Tile& b) { return NaturalKey(a.Name) < NaturalKey(b.Name); });
    for (const auto& [name, anchor] : _settings.Anchors)
      if (!_names.count(name)) return Refuse("Anchors", "there is no picture \"" + name + '"');
    return true;
  }

  bool ReadPicture(const std::string& path) {
    const std::string key = path.substr(0, path.rfind('.')), name = key.substr(key.rfind('/') + 1);
    if (!_names.insert(name).second) return Refuse("Pictures", "two are called \"" + name + '"');
    std::optional<Picture> image = DecodePicture(AsBytes(*_file.TextOf(path)));
    if (!image) return Refuse("Pictures", path + " cannot be read");
    if (std::max(image->Width, image->Height) + 2 * Border > _settings.MaxAtlasSize)
      return Refuse("MaxAtlasSize", path + " does not fit");
    const auto own = _settings.Anchors.find(name);
    const VantorSpriteAnchor anchor = own == _settings.Anchors.end() ? _settings.Anchor : own->second;
    if (anchor == VantorSpriteAnchor::Custom) return Refuse("Anchors", "expected one of the nine places");
    const Vec2 size = Vec2(image->Width, image->Height) / (_settings.PixelsPerUnit * _settings.Scales[0]);
    const Guid source = _file.Find(key, [](const TypeInfo& type) { return type.Is<Texture>(); }).value().Id;
    _tiles.push_back({name, source, std::move(*image), size, anchor});
    return true;
  }

  // Without a point, which would pass for the ending of a file's name: "50_0" is the first page at half the scale.
  static std::string PartOf(float scale, size_t page) {
    return std::to_string(std::lround(scale * 100)) + '_' + std::to_string(page);
  }

  Node BuildResolution(float scale) {
    const std::vector<Int2> pages = Arrange(_tiles, _settings.MaxAtlasSize);
    Node::List materials;
    for (size_t i = 0; i < pages.size(); ++i) {
      AddPage(i, pages[i], PartOf(scale, i));
      materials.emplace_back(_file.Own(MaterialType, PartOf(scale, i)).Id.Digits());
    }
    Node::Map sprites;
    for (const Tile& tile : _tiles)
      sprites.push_back({tile.Name, SpriteOf(tile, pages[tile.Page], PartOf(scale, tile.Page))});
    return Node::Map{{"Scale", double(scale)}, {"SpriteDataList", sprites}, {"MaterialAssetReferences", materials}};
  }

  void AddPage(size_t number, Int2 size, const std::string& part) {
    Picture page{size.x, size.y, 4, Bytes(size_t(size.x) * size_t(size.y) * 4)};
    for (const Tile& tile : _tiles)
      if (tile.Page == number) Paste(tile, page);
    // Smaller resolutions stand in for mips, in which neighbours would run into each other.
    const TextureImport import{
        .Mips = false, .WrapMode = Wrap::Clamp, .FilterMode = Filter::Bilinear, .Largest = _settings.MaxAtlasSize};
    _file.Add(TextureType, PackTexture(std::move(page), import), {}, part);
    const Node material =
        Node::Map{{MaterialKeys::Shader, "#0"}, {MaterialKeys::Values, Node::Map{{"_MainTex", "#1"}}}};
    _file.Add(MaterialType, material.Pack(), {_shader, _file.Own(TextureType, part)}, part);
  }

  Node SpriteOf(const Tile& tile, Int2 pageSize, const std::string& part) const {
    const Vec2 anchor = Vec2(int(tile.Anchor) % 3, 2 - int(tile.Anchor) / 3) / 2.0f;
    Node::List vertices, uvs;
    for (const Vec2& corner : {Vec2(0, 0), Vec2(1, 0), Vec2(0, 1), Vec2(1, 1)}) {
      const Vec2 place = (corner - anchor) * tile.Size;
      const Vec2 uv = (Vec2(tile.Corner) + corner * Vec2(tile.Image.Width, tile.Image.Height)) / Vec2(pageSize);
      vertices.emplace_back(Node::List{double(place.x), double(place.y), 0.0});
      uvs.emplace_back(Node::List{double(uv.x), double(uv.y)});
    }
    return Node::Map{{"Name", tile.Name},
                     {"Vertices", vertices},
                     {"Uvs", uvs},
                     {"Material", _file.Key() + '#' + part},
                     {"MaterialAssetReferenceGuid", _file.Own(MaterialType, part).Id.Digits()},
                     {"SourceTextureGuid", tile.Source.Digits()},
                     {"Anchor", std::string(Types::Of<VantorSpriteAnchor>().MemberName(int64_t(tile.Anchor)))}};
  }

  SourceFile& _file;
  const Node _text;
  AtlasSettings _settings;
  AssetIdentity _shader;
  std::vector<Tile> _tiles;
  std::set<std::string> _names;
};

void CompileAtlas(SourceFile& file) {
  if (std::optional<Node> text = file.Authored()) AtlasBuilder(file, std::move(*text)).Run();
}

const SourceKind s_atlases(
    {.Suffix = ".atlas.json", .Types = {TemplateType}, .Compile = &CompileAtlas, .StatesId = true});
}  // namespace
