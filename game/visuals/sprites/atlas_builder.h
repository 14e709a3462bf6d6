#pragma once
// VantorSpriteAtlasBuilder: what an atlas is made of, as its author has written it, and how well it fits. The asset
// compiler puts it beside the VantorSpriteAtlasData that it makes of it; atlas_compile.cpp shows such a file.
#include <string>
#include <vector>

#include "assets/asset_ref.h"
#include "game/visuals/sprites/sprite_atlas_data.h"

class Shader;
class Texture;

enum class VantorSpritePackingAlgorithm {
  BestAreaFit = 1,
  BestLongSideFit = 2,
  BestShortSideFit = 4,
  BottomLeftRule = 8
};
enum class VantorSpriteShaderType { PreMultipliedAlpha = 0, BlendAlpha = 1, Custom = 2 };
enum class VantorSpriteTextureCompression { Uncompressed = 0, Reduced16Bit = 1, Compressed = 2 };

class AssetResolution {
 public:
  static constexpr int DefaultTextureMaximumSize = 1024, DefaultDicingSize = 64;

  int MaxAtlasSize = DefaultTextureMaximumSize;
  bool IsEnabled = true;
  float Scale() const { return _scale; }
  void SetScale(float scale) {  // nothing unless it is above 0
    if (scale > 0) _scale = scale;
  }
  int DicingSize() const { return _dicingSize; }
  void SetDicingSize(int size) {  // nothing unless it is above 1
    if (size > 1) _dicingSize = size;
  }
  std::string ToString() const;  // "@1.5x"

 private:
  float _scale = 1;
  int _dicingSize = DefaultDicingSize;
};

// One texture as it was built.
struct AtlasBuilderResolutionAtlas {
  float Wastage = 0;  // percent of its area on which no picture lies
  int Width = 0, Height = 0;
  std::string ToString() const;  // "2048 x 1024, 12.50% of wastage"
};

class AtlasBuilderResolution : public AssetResolution {
 public:
  std::vector<AtlasBuilderResolutionAtlas> Atlases;
  std::vector<std::string> Textures;                    // paths
  std::vector<std::vector<std::string>> TextureGroups;  // the same for each group of sprites
  bool IsFoldout = false;                               // for whoever shows it
  float Reuse() const;                                  // which share of all pictures lies where another one does
  void SetReuse(float reuse) { _reuse = reuse; }

 private:
  float _reuse = 0;
};

// A picture, or all those in a folder.
struct VantorSpriteAtlasBuilderTextureInfo {
  std::string TexturePath;
  VantorSpriteAnchor Anchor = VantorSpriteAnchor::MiddleCenter;
  float CustomAnchorX = 0, CustomAnchorY = 0;  // 0 to 1, from the lower left
  bool OverlapVertices = false, IsEmpty = false;
  std::string Name() const;  // that of the file, without its ending
};

struct VantorSpriteAtlasBuilderTextureListContainer {
  std::vector<VantorSpriteAtlasBuilderTextureInfo> TextureInfos;

  void SortByName();
  // Below 0 if the first one comes first. Numbers count as such: "frame_9" comes before "frame_10".
  static int NaturalSort(const std::string& string1, const std::string& string2);
};

struct VantorSpriteAtlasBuildSettings {
  VantorSpriteShaderType ShaderType = VantorSpriteShaderType::BlendAlpha;
  AssetRef<Shader> CustomShader;
  bool FixBilinearFiltering = true;
  int BilinearFilteringPassCount = 1;
  float ScaleFactor = 1;
  VantorSpritePackingAlgorithm PackAlgorithms = VantorSpritePackingAlgorithm::BottomLeftRule;
  bool DiscardPaddedTransparency = true;
  bool UsePvrtcExtraPadding = false;
  int PvrtcExtraPadding = 9;
  bool UseDicing = false, NormalizeVertices = false;
  int MaxVerticesCount = 2;
  bool DetectIdentical = false;
  float ColorTolerance = 0.02f, AlphaTolerance = 0.05f;
  bool CanCreateMultipleAtlases = true;
  VantorSpriteTextureCompression AtlasCompression = VantorSpriteTextureCompression::Uncompressed;
  bool UseDithering = false;
  Color DiscardColor{1, 0, 1, 1}, DiscardColorTolerance{0, 0, 0, 0};
  bool AutoSyncFiles = true, UseDiscardColor = false, UseResolutionInName = true, OverlapVertices = true,
       DeleteSourceTextures = false, UseSpriteGroups = false, IsInitialized = false;

  // For whoever carries them to another atlas. What the text does not name stays as it is.
  static std::string SerializeToJson(const VantorSpriteAtlasBuildSettings& settings);
  static void DeserializeJson(const std::string& json, VantorSpriteAtlasBuildSettings& settingsToOverwrite);
};

class VantorSpriteAtlasBuilder : public Component {
 public:
  VantorSpriteAtlasBuilderTextureListContainer TextureInfoContainer;
  // In its place with Settings.UseSpriteGroups: what is needed together, and so lies on textures of its own.
  std::vector<VantorSpriteAtlasBuilderTextureListContainer> TextureGroupInfoContainers{{}};
  std::vector<AtlasBuilderResolution> Resolutions;
  VantorSpriteAtlasBuildSettings Settings;
  // Of the highest resolution that was built: its broadest and its highest texture, and how much of all is empty.
  int FinalAtlasWidth = 0, FinalAtlasHeight = 0;
  float FinalAtlasWastage = 0;

  void Initialize();  // one resolution, if it has none

  // What has been built of it: each texture of each resolution, and the material that shows it.
  Ref<VantorSpriteAtlasData> AtlasData() const { return GetComponent<VantorSpriteAtlasData>(); }
  std::vector<Handle<Material>> AtlasMaterials() const;
  std::vector<Handle<Texture>> AtlasTextures() const;
  size_t NumberOfAtlases() const { return AtlasTextures().size(); }
};
