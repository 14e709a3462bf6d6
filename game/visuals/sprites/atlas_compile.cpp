// NAME.atlas.json: pictures on as few textures as they fit on, at one or more resolutions.
//
//   { "TextureInfoContainer": [
//       "screens/faces",                                       // all pictures of a folder, or a single one
//       { "TexturePath": "screens/faces/flag", "Anchor": "Custom", "CustomAnchorX": 0, "CustomAnchorY": 0.25 }],
//     "Resolutions": [{ "Scale": 2, "MaxAtlasSize": 2048 }, { "Scale": 1 }],
//     "Settings": { "ScaleFactor": 0.01 } }                    // units for a pixel at scale 1
//
// Sprites bear the files' names; "frame_9" comes before "frame_10". The pictures are drawn for the highest scale, each
// further one is half of the one before. Of the settings also "DiscardPaddedTransparency" (clear edges take no room),
// "DetectIdentical" (equal pictures lie in one place) and "CustomShader" are heeded, and "UseSpriteGroups": then
// "TextureGroupInfoContainers": [["screens/faces"], ["screens/hats"]] lists the pictures, and each group has textures
// of its own. The others are kept for whoever builds an atlas by other means.
#include <algorithm>
#include <bit>
#include <cmath>
#include <numeric>

#include "game/visuals/sprites/atlas_builder.h"
#include "object/type.h"
#include "render/mips.h"
#include "render/packed_assets.h"
#include "render/shader.h"
#include "tools/asset_compiler/checked_reader.h"

namespace {
constexpr int Border = 2;  // a picture's edge is repeated around it, so that filtering never reaches a neighbour

struct Tile {
  VantorSpriteAtlasBuilderTextureInfo Info;
  size_t Group;
  Guid Source;
  Picture Image;
  Vec2 Size;  // in units, the same at each resolution
  Vec2 Anchor;

  // At the resolution that is being built
  Int2 Cut, CutSize;  // what of the picture is kept
  size_t Page = 0;
  Int2 Corner;  // of that on its page, inside the border
  Int2 Room() const { return CutSize + 2 * Border; }
};

// Without clear edges, but for one pixel, towards which the others fade.
void CutOut(Tile& tile, bool discardsTransparency) {
  const Picture& image = tile.Image;
  tile.Cut = {};
  tile.CutSize = {image.Width, image.Height};
  if (!discardsTransparency || image.Channels != 4) return;
  Int2 low = tile.CutSize, high(-1);
  for (int y = 0; y < image.Height; ++y)
    for (int x = 0; x < image.Width; ++x)
      if (image.Pixels[(size_t(y) * size_t(image.Width) + size_t(x)) * 4 + 3] != 0)
        low = glm::min(low, Int2(x, y)), high = glm::max(high, Int2(x, y));
  if (high.x < 0) low = high = {};
  tile.Cut = glm::max(low - 1, Int2(0));
  tile.CutSize = glm::min(high + 2, tile.CutSize) - tile.Cut;
}

// In rows, the tallest first. Answers the sizes of the pages.
std::vector<Int2> Arrange(std::vector<Tile*> tiles, int largest) {
  double area = 0;
  int width = 1;
  for (const Tile* tile : tiles) {
    area += double(tile->Room().x) * tile->Room().y;
    width = std::max(width, tile->Room().x);
  }
  width = std::min(largest, int(std::bit_ceil(unsigned(std::max(width, int(std::sqrt(area)))))));
  std::ranges::stable_sort(tiles, [](Tile* a, Tile* b) { return a->CutSize.y > b->CutSize.y; });
  std::vector<Int2> pages(1);
  Int2 at;
  for (Tile* tile : tiles) {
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
  for (int y = -Border; y < tile.CutSize.y + Border; ++y)
    for (int x = -Border; x < tile.CutSize.x + Border; ++x) {
      const Int2 place = tile.Cut + glm::clamp(Int2(x, y), Int2(0), tile.CutSize - 1);
      const uint8_t* from = &image.Pixels[size_t(place.y * image.Width + place.x) * size_t(image.Channels)];
      uint8_t* to = &page.Pixels[(size_t(tile.Corner.y + y) * size_t(page.Width) + size_t(tile.Corner.x + x)) * 4];
      const uint8_t grey[] = {*from, *from, *from, 255};
      std::copy_n(image.Channels == 4 ? from : grey, 4, to);
    }
}

// Those of a group follow each other.
std::vector<Int2> ArrangeGroups(const std::vector<Tile*>& tiles, int largest) {
  std::vector<Int2> pages;
  for (auto first = tiles.begin(); first != tiles.end();) {
    const auto end = std::find_if(first, tiles.end(), [&](const Tile* tile) { return tile->Group != (*first)->Group; });
    const std::vector<Int2> own = Arrange({first, end}, largest);
    for (; first != end; ++first) (*first)->Page += pages.size();
    pages.insert(pages.end(), own.begin(), own.end());
  }
  return pages;
}

class AtlasCompiler : public CheckedReader {
 public:
  AtlasCompiler(SourceFile& file, Node text) : CheckedReader(file), _file(file), _text(std::move(text)) {}

  void Run() {
    std::erase_if(*_text.As<Node::Map>(), [](const Node::Entry& entry) { return entry.Key == "id"; });
    Node authored = Node::Map{{"components", Node::Map{{BuilderName, _text}}}};
    const std::unique_ptr<SceneObject> made = BuildAuthored(authored, Name());
    _builder = made->GetComponent<VantorSpriteAtlasBuilder>().Get();
    if (!_builder) return;
    _builder->Initialize();
    if (!CheckSettings() || !ReadPictures()) return;
    Node::List resolutions, told, names;
    for (const AtlasBuilderResolution& resolution : _builder->Resolutions) {
      Node::Map results{{"Scale", double(resolution.Scale())},
                        {"MaxAtlasSize", int64_t(resolution.MaxAtlasSize)},
                        {"DicingSize", int64_t(resolution.DicingSize())},
                        {"IsEnabled", resolution.IsEnabled}};
      if (resolution.IsEnabled) resolutions.push_back(BuildResolution(resolution, results));
      told.emplace_back(std::move(results));
      for (Tile& tile : _tiles) tile.Image = HalfSize(tile.Image);
    }
    for (const Tile& tile : _tiles) names.emplace_back(tile.Info.Name());
    Node builder = *authored.Find("components")->Find(BuilderName);
    _final.push_back({"Resolutions", std::move(told)});
    for (Node::Entry& result : _final) {
      std::erase_if(*builder.As<Node::Map>(), [&](const Node::Entry& entry) { return entry.Key == result.Key; });
      builder.As<Node::Map>()->push_back(std::move(result));
    }
    const Node atlas =
        Node::Map{{"AtlasName", Name()}, {"Resolutions", std::move(resolutions)}, {"Sprites", std::move(names)}};
    _file.Uses(Types::Of(typeid(VantorSpriteAtlasData)));
    _file.Add(
        TemplateType,
        Node(Node::Map{{"components", Node::Map{{"VantorSpriteAtlasData", atlas}, {BuilderName, builder}}}}).Pack(),
        Held);
  }

 private:
  static constexpr const char* BuilderName = "VantorSpriteAtlasBuilder";
  std::string Name() const { return _file.Key().substr(_file.Key().rfind('/') + 1); }

  bool Refuse(const char* field, const std::string& what) {
    const Node* written = _text.Find(field);
    Complain(written ? *written : _text, field + (": " + what));
    return false;
  }

  bool CheckSettings() {
    std::vector<AtlasBuilderResolution>& all = _builder->Resolutions;
    std::ranges::stable_sort(all, std::ranges::greater(), &AssetResolution::Scale);
    const auto isNoHalf = [](const auto& before, const auto& next) { return next.Scale() * 2 != before.Scale(); };
    if (std::ranges::adjacent_find(all, isNoHalf) != all.end())
      return Refuse("Resolutions", "expected scales of which each is half of the one before");
    if (std::ranges::none_of(all, &AssetResolution::IsEnabled)) return Refuse("Resolutions", "none is enabled");
    const VantorSpriteAtlasBuildSettings& settings = _builder->Settings;
    if (settings.ScaleFactor <= 0) return Refuse("Settings", "ScaleFactor: expected a number above 0");
    const bool isCustom = settings.ShaderType == VantorSpriteShaderType::Custom && settings.CustomShader;
    const std::string name = isCustom ? settings.CustomShader.Text().value_or("") : "shaders/sprite";
    const auto shader = _file.Find(name, [](const TypeInfo& type) { return type.Is<Shader>(); });
    if (!shader) return Refuse("Settings", "there is no shader \"" + name + '"');
    _shader = *shader;
    return true;
  }

  bool ReadPictures() {
    if (!_builder->Settings.UseSpriteGroups)
      return ReadPictures(_builder->TextureInfoContainer, "TextureInfoContainer", 0);
    const auto& groups = _builder->TextureGroupInfoContainers;
    for (size_t i = 0; i < groups.size(); ++i)
      if (!ReadPictures(groups[i], "TextureGroupInfoContainers", i)) return false;
    return !groups.empty() || Refuse("TextureGroupInfoContainers", "there are no pictures");
  }

  // What is named for itself counts, also beside its folder.
  bool ReadPictures(const VantorSpriteAtlasBuilderTextureListContainer& list, const char* field, size_t group) {
    std::map<std::string, VantorSpriteAtlasBuilderTextureInfo> pictures;  // by path
    for (const VantorSpriteAtlasBuilderTextureInfo& info : list.TextureInfos) {
      std::vector<std::string> found = _file.FilesIn(info.TexturePath);
      std::erase_if(found, [](const std::string& path) { return !path.ends_with(".png") && !path.ends_with(".jpg"); });
      for (const std::string& path : found) pictures.insert({path, info}).first->second.TexturePath = path;
      if (!found.empty()) continue;
      const std::string path = info.TexturePath + ".png";
      if (!_file.TextOf(path)) return Refuse(field, "there are no pictures in \"" + info.TexturePath + '"');
      pictures.insert_or_assign(path, info).first->second.TexturePath = path;
    }
    if (pictures.empty()) return Refuse(field, "there are no pictures");
    VantorSpriteAtlasBuilderTextureListContainer sorted;
    for (const auto& [path, info] : pictures) sorted.TextureInfos.push_back(info);
    sorted.SortByName();
    return std::ranges::all_of(sorted.TextureInfos, [&](const auto& info) { return ReadPicture(info, field, group); });
  }

  bool ReadPicture(const VantorSpriteAtlasBuilderTextureInfo& info, const char* field, size_t group) {
    const std::string &path = info.TexturePath, key = path.substr(0, path.rfind('.'));
    if (!_names.insert(info.Name()).second) return Refuse(field, "two are called \"" + info.Name() + '"');
    std::optional<Picture> image = DecodePicture(AsBytes(*_file.TextOf(path)));
    if (!image) return Refuse(field, path + " cannot be read");
    const float unit = _builder->Settings.ScaleFactor / _builder->Resolutions[0].Scale();
    const Vec2 size = Vec2(image->Width, image->Height) * unit;
    const int anchor = int(info.Anchor);
    const Guid source = _file.Find(key, [](const TypeInfo& type) { return type.Is<Texture>(); }).value().Id;
    _tiles.push_back({.Info = info,
                      .Group = group,
                      .Source = source,
                      .Image = std::move(*image),
                      .Size = size,
                      .Anchor = info.Anchor == VantorSpriteAnchor::Custom ? Vec2(info.CustomAnchorX, info.CustomAnchorY)
                                                                          : Vec2(anchor % 3, 2 - anchor / 3) / 2.0f});
    return true;
  }

  // Without a point, which would pass for the ending of a file's name: "50_0" is the first page at half the scale.
  static std::string PartOf(float scale, size_t page) {
    return std::to_string(std::lround(scale * 100)) + '_' + std::to_string(page);
  }

  // Those that need a place of their own; the others share one.
  std::vector<Tile*> Different(std::map<const Tile*, const Tile*>& same) {
    std::vector<Tile*> all;
    for (Tile& tile : _tiles) {
      CutOut(tile, _builder->Settings.DiscardPaddedTransparency);
      const auto isEqual = [&](const Tile* other) {
        return other->Group == tile.Group && other->Image.Width == tile.Image.Width &&
               other->Image.Height == tile.Image.Height && other->Image.Pixels == tile.Image.Pixels;
      };
      const auto found = _builder->Settings.DetectIdentical ? std::ranges::find_if(all, isEqual) : all.end();
      found == all.end() ? all.push_back(&tile) : void(same[&tile] = *found);
    }
    return all;
  }

  Node BuildResolution(const AtlasBuilderResolution& resolution, Node::Map& results) {
    std::map<const Tile*, const Tile*> same;
    const std::vector<Tile*> tiles = Different(same);
    const float scale = resolution.Scale();
    for (const Tile* tile : tiles)
      if (std::max(tile->Room().x, tile->Room().y) > resolution.MaxAtlasSize) {
        Refuse("Resolutions", tile->Info.TexturePath + " does not fit");
        return {};
      }
    const std::vector<Int2> pages = ArrangeGroups(tiles, resolution.MaxAtlasSize);
    std::vector<double> covered(pages.size());
    double whole = 0, reused = 0, all = 0;
    Int2 largest;
    for (const Tile* tile : tiles) covered[tile->Page] += double(tile->CutSize.x) * tile->CutSize.y;
    for (const Tile& tile : _tiles) {
      const double area = double(tile.CutSize.x) * tile.CutSize.y;
      whole += area, reused += same.count(&tile) ? area : 0;
    }
    Node::List materials, atlases, textures, groups(_tiles.back().Group + 1, Node::List());
    for (size_t i = 0; i < pages.size(); ++i) {
      AddPage(tiles, i, pages[i], resolution);
      materials.emplace_back(_file.Own(MaterialType, PartOf(scale, i)).Id.Digits());
      const double area = double(pages[i].x) * pages[i].y;
      all += area;
      largest = glm::max(largest, pages[i]);
      atlases.emplace_back(Node::Map{
          {"Wastage", 100 * (1 - covered[i] / area)}, {"Width", int64_t(pages[i].x)}, {"Height", int64_t(pages[i].y)}});
    }
    Node::Map sprites;
    for (const Tile& tile : _tiles) {
      const auto other = same.find(&tile);
      const Tile& place = other == same.end() ? tile : *other->second;
      sprites.push_back({tile.Info.Name(), SpriteOf(tile, place, pages[place.Page], PartOf(scale, place.Page))});
      textures.emplace_back(tile.Info.TexturePath);
      groups[tile.Group].As<Node::List>()->emplace_back(tile.Info.TexturePath);
    }
    if (_final.empty())
      _final = {{"FinalAtlasWidth", int64_t(largest.x)},
                {"FinalAtlasHeight", int64_t(largest.y)},
                {"FinalAtlasWastage", 100 * (1 - std::accumulate(covered.begin(), covered.end(), 0.0) / all)}};
    results.push_back({"Atlases", std::move(atlases)});
    results.push_back({"Reuse", reused / whole});
    results.push_back({"Textures", std::move(textures)});
    results.push_back({"TextureGroups", std::move(groups)});
    return Node::Map{{"Scale", double(scale)}, {"SpriteDataList", sprites}, {"MaterialAssetReferences", materials}};
  }

  void AddPage(const std::vector<Tile*>& tiles, size_t number, Int2 size, const AtlasBuilderResolution& resolution) {
    const std::string part = PartOf(resolution.Scale(), number);
    Picture page{size.x, size.y, 4, Bytes(size_t(size.x) * size_t(size.y) * 4)};
    for (const Tile* tile : tiles)
      if (tile->Page == number) Paste(*tile, page);
    // Smaller resolutions stand in for mips, in which neighbours would run into each other.
    const TextureImport import{
        .Mips = false, .WrapMode = Wrap::Clamp, .FilterMode = Filter::Bilinear, .Largest = resolution.MaxAtlasSize};
    _file.Add(TextureType, PackTexture(std::move(page), import), {}, part);
    const Node material =
        Node::Map{{MaterialKeys::Shader, "#0"}, {MaterialKeys::Values, Node::Map{{"_MainTex", "#1"}}}};
    _file.Add(MaterialType, material.Pack(), {_shader, _file.Own(TextureType, part)}, part);
  }

  // `place`: the tile that lies on the page for it.
  Node SpriteOf(const Tile& tile, const Tile& place, Int2 pageSize, const std::string& part) const {
    const Vec2 picture(tile.Image.Width, tile.Image.Height);
    Node::List vertices, uvs;
    for (const Vec2& corner : {Vec2(0, 0), Vec2(1, 0), Vec2(0, 1), Vec2(1, 1)}) {
      const Vec2 inside = corner * Vec2(tile.CutSize);
      const Vec2 vertex = ((Vec2(tile.Cut) + inside) / picture - tile.Anchor) * tile.Size;
      const Vec2 uv = (Vec2(place.Corner) + inside) / Vec2(pageSize);
      vertices.emplace_back(Node::List{double(vertex.x), double(vertex.y), 0.0});
      uvs.emplace_back(Node::List{double(uv.x), double(uv.y)});
    }
    return Node::Map{{"Name", tile.Info.Name()},
                     {"Vertices", vertices},
                     {"Uvs", uvs},
                     {"Material", _file.Key() + '#' + part},
                     {"MaterialAssetReferenceGuid", _file.Own(MaterialType, part).Id.Digits()},
                     {"SourceTextureGuid", tile.Source.Digits()},
                     {"Anchor", std::string(Types::Of<VantorSpriteAnchor>().MemberName(int64_t(tile.Info.Anchor)))}};
  }

  SourceFile& _file;
  Node _text;
  VantorSpriteAtlasBuilder* _builder = nullptr;
  AssetIdentity _shader;
  std::vector<Tile> _tiles;
  std::set<std::string> _names;
  Node::Map _final;  // what the builder tells of the whole
};

void CompileAtlas(SourceFile& file) {
  if (std::optional<Node> text = file.Authored()) AtlasCompiler(file, std::move(*text)).Run();
}

const SourceKind s_atlases(
    {.Suffix = ".atlas.json", .Types = {TemplateType}, .Compile = &CompileAtlas, .StatesId = true});
}  // namespace
