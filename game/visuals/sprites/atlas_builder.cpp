#include "game/visuals/sprites/atlas_builder.h"

#include <algorithm>
#include <charconv>
#include <cmath>

#include "assets/assets.h"
#include "data/text.h"
#include "game/serialization/json/json_serializer.h"
#include "object/type.h"
#include "render/material.h"
#include "render/shader.h"
#include "render/texture.h"

TYPE(VantorSpritePackingAlgorithm, "Vantor.Sprites.VantorSpritePackingAlgorithm") {
  type.Flags();
  type.Member("BestAreaFit", VantorSpritePackingAlgorithm::BestAreaFit);
  type.Member("BestLongSideFit", VantorSpritePackingAlgorithm::BestLongSideFit);
  type.Member("BestShortSideFit", VantorSpritePackingAlgorithm::BestShortSideFit);
  type.Member("BottomLeftRule", VantorSpritePackingAlgorithm::BottomLeftRule);
}
TYPE(VantorSpriteShaderType, "Vantor.Sprites.VantorSpriteShaderType") {
  type.Member("PreMultipliedAlpha", VantorSpriteShaderType::PreMultipliedAlpha);
  type.Member("BlendAlpha", VantorSpriteShaderType::BlendAlpha);
  type.Member("Custom", VantorSpriteShaderType::Custom);
}
TYPE(VantorSpriteTextureCompression, "Vantor.Sprites.VantorSpriteTextureCompression") {
  type.Member("Uncompressed", VantorSpriteTextureCompression::Uncompressed);
  type.Member("Reduced16Bit", VantorSpriteTextureCompression::Reduced16Bit);
  type.Member("Compressed", VantorSpriteTextureCompression::Compressed);
}
TYPE(AssetResolution, "Vantor.Sprites.AssetResolution") {
  type.Field("Scale", &AssetResolution::Scale, &AssetResolution::SetScale);
  type.Field("MaxAtlasSize", &AssetResolution::MaxAtlasSize);
  type.Field("DicingSize", &AssetResolution::DicingSize, &AssetResolution::SetDicingSize);
  type.Field("IsEnabled", &AssetResolution::IsEnabled);
}
TYPE(AtlasBuilderResolutionAtlas, "Vantor.Sprites.AtlasBuilder.AtlasBuilderResolutionAtlas") {
  type.Field("Wastage", &AtlasBuilderResolutionAtlas::Wastage);
  type.Field("Width", &AtlasBuilderResolutionAtlas::Width);
  type.Field("Height", &AtlasBuilderResolutionAtlas::Height);
}
TYPE(AtlasBuilderResolution, "Vantor.Sprites.AtlasBuilder.AtlasBuilderResolution") {
  type.Base<AssetResolution>();
  type.Field("Atlases", &AtlasBuilderResolution::Atlases);
  type.Field("Reuse", &AtlasBuilderResolution::Reuse, &AtlasBuilderResolution::SetReuse);
  type.Field("Textures", &AtlasBuilderResolution::Textures);
  type.Field("TextureGroups", &AtlasBuilderResolution::TextureGroups);
  type.Field("IsFoldout", &AtlasBuilderResolution::IsFoldout);
}
TYPE(VantorSpriteAtlasBuilderTextureInfo, "Vantor.Sprites.AtlasBuilder.VantorSpriteAtlasBuilderTextureInfo") {
  type.ShortForm("TexturePath", &VantorSpriteAtlasBuilderTextureInfo::TexturePath);
  type.Field("Anchor", &VantorSpriteAtlasBuilderTextureInfo::Anchor);
  type.Field("CustomAnchorX", &VantorSpriteAtlasBuilderTextureInfo::CustomAnchorX);
  type.Field("CustomAnchorY", &VantorSpriteAtlasBuilderTextureInfo::CustomAnchorY);
  type.Field("OverlapVertices", &VantorSpriteAtlasBuilderTextureInfo::OverlapVertices);
  type.Field("IsEmpty", &VantorSpriteAtlasBuilderTextureInfo::IsEmpty);
}
TYPE(VantorSpriteAtlasBuilderTextureListContainer,
     "Vantor.Sprites.AtlasBuilder.VantorSpriteAtlasBuilderTextureListContainer") {
  type.ShortForm("TextureInfos", &VantorSpriteAtlasBuilderTextureListContainer::TextureInfos);
}
TYPE(VantorSpriteAtlasBuildSettings, "Vantor.Sprites.VantorSpriteAtlasBuildSettings") {
  type.Field("ShaderType", &VantorSpriteAtlasBuildSettings::ShaderType);
  type.Field("CustomShader", &VantorSpriteAtlasBuildSettings::CustomShader);
  type.Field("FixBilinearFiltering", &VantorSpriteAtlasBuildSettings::FixBilinearFiltering);
  type.Field("BilinearFilteringPassCount", &VantorSpriteAtlasBuildSettings::BilinearFilteringPassCount);
  type.Field("ScaleFactor", &VantorSpriteAtlasBuildSettings::ScaleFactor);
  type.Field("PackAlgorithms", &VantorSpriteAtlasBuildSettings::PackAlgorithms);
  type.Field("DiscardPaddedTransparency", &VantorSpriteAtlasBuildSettings::DiscardPaddedTransparency);
  type.Field("UsePvrtcExtraPadding", &VantorSpriteAtlasBuildSettings::UsePvrtcExtraPadding);
  type.Field("PvrtcExtraPadding", &VantorSpriteAtlasBuildSettings::PvrtcExtraPadding);
  type.Field("UseDicing", &VantorSpriteAtlasBuildSettings::UseDicing);
  type.Field("NormalizeVertices", &VantorSpriteAtlasBuildSettings::NormalizeVertices);
  type.Field("MaxVerticesCount", &VantorSpriteAtlasBuildSettings::MaxVerticesCount);
  type.Field("DetectIdentical", &VantorSpriteAtlasBuildSettings::DetectIdentical);
  type.Field("ColorTolerance", &VantorSpriteAtlasBuildSettings::ColorTolerance);
  type.Field("AlphaTolerance", &VantorSpriteAtlasBuildSettings::AlphaTolerance);
  type.Field("CanCreateMultipleAtlases", &VantorSpriteAtlasBuildSettings::CanCreateMultipleAtlases);
  type.Field("AtlasCompression", &VantorSpriteAtlasBuildSettings::AtlasCompression);
  type.Field("UseDithering", &VantorSpriteAtlasBuildSettings::UseDithering);
  type.Field("DiscardColor", &VantorSpriteAtlasBuildSettings::DiscardColor);
  type.Field("DiscardColorTolerance", &VantorSpriteAtlasBuildSettings::DiscardColorTolerance);
  type.Field("AutoSyncFiles", &VantorSpriteAtlasBuildSettings::AutoSyncFiles);
  type.Field("UseDiscardColor", &VantorSpriteAtlasBuildSettings::UseDiscardColor);
  type.Field("UseResolutionInName", &VantorSpriteAtlasBuildSettings::UseResolutionInName);
  type.Field("OverlapVertices", &VantorSpriteAtlasBuildSettings::OverlapVertices);
  type.Field("DeleteSourceTextures", &VantorSpriteAtlasBuildSettings::DeleteSourceTextures);
  type.Field("UseSpriteGroups", &VantorSpriteAtlasBuildSettings::UseSpriteGroups);
  type.Field("IsInitialized", &VantorSpriteAtlasBuildSettings::IsInitialized);
}
TYPE(VantorSpriteAtlasBuilder, "Vantor.Sprites.AtlasBuilder.VantorSpriteAtlasBuilder") {
  type.Base<Component>();
  type.Field("TextureInfoContainer", &VantorSpriteAtlasBuilder::TextureInfoContainer);
  type.Field("TextureGroupInfoContainers", &VantorSpriteAtlasBuilder::TextureGroupInfoContainers);
  type.Field("Resolutions", &VantorSpriteAtlasBuilder::Resolutions);
  type.Field("Settings", &VantorSpriteAtlasBuilder::Settings);
  type.Field("FinalAtlasWidth", &VantorSpriteAtlasBuilder::FinalAtlasWidth);
  type.Field("FinalAtlasHeight", &VantorSpriteAtlasBuilder::FinalAtlasHeight);
  type.Field("FinalAtlasWastage", &VantorSpriteAtlasBuilder::FinalAtlasWastage);
}

std::string AssetResolution::ToString() const { return '@' + NumberText(_scale) + 'x'; }

std::string AtlasBuilderResolutionAtlas::ToString() const {
  return std::to_string(Width) + " x " + std::to_string(Height) + ", " + FixedText(Wastage, 2) + "% of wastage";
}

float AtlasBuilderResolution::Reuse() const { return std::isnan(_reuse) ? 0 : _reuse; }

std::string VantorSpriteAtlasBuilderTextureInfo::Name() const {
  std::string name = TexturePath.substr(TexturePath.rfind('/') + 1);
  const std::string ending = name.substr(std::min(name.rfind('.'), name.size()));
  for (size_t at; !ending.empty() && (at = name.find(ending)) != std::string::npos;) name.erase(at, ending.size());
  return name;
}

void VantorSpriteAtlasBuilderTextureListContainer::SortByName() {
  std::ranges::stable_sort(TextureInfos, [](const auto& a, const auto& b) {
    const std::string first = a.Name(), second = b.Name();
    return first.empty() || second.empty() ? first.empty() && !second.empty() : NaturalSort(first, second) < 0;
  });
}

namespace {
// Maximal runs of digits, and of anything else.
std::vector<std::string> Runs(const std::string& text) {
  std::vector<std::string> runs;
  const auto isDigit = [](char c) { return c >= '0' && c <= '9'; };
  for (const char c : text) {
    if (runs.empty() || isDigit(runs.back().back()) != isDigit(c)) runs.emplace_back();
    runs.back() += c;
  }
  return runs;
}
}  // namespace

int VantorSpriteAtlasBuilderTextureListContainer::NaturalSort(const std::string& string1, const std::string& string2) {
  const std::vector<std::string> runs[] = {Runs(string1), Runs(string2)};
  size_t width = 0;
  for (const auto& list : runs)
    for (const std::string& run : list) width = std::max(width, run.size());
  std::string keys[2];
  for (int i = 0; i < 2; ++i)
    for (const std::string& run : runs[i]) {
      int32_t number = 0;
      const auto [end, error] = std::from_chars(run.data(), run.data() + run.size(), number);
      const bool isNumber = error == std::errc() && end == run.data() + run.size();
      const std::string digits = isNumber ? std::to_string(number) : run;
      if (isNumber) keys[i].append(width - digits.size(), '0');
      keys[i] += digits;
    }
  return Compare(keys[0], keys[1], TextOrder::Root);
}

static const JsonSerializer s_plainJson({.HasTypeNames = false, .HasReferences = false});

std::string VantorSpriteAtlasBuildSettings::SerializeToJson(const VantorSpriteAtlasBuildSettings& settings) {
  return std::string(AsText(s_plainJson.ToBytes(settings)));
}
void VantorSpriteAtlasBuildSettings::DeserializeJson(const std::string& json,
                                                     VantorSpriteAtlasBuildSettings& settingsToOverwrite) {
  const ByteView text = AsBytes(json);
  ByteStream stream(Bytes(text.begin(), text.end()));
  VantorSpriteAtlasBuildSettings read = settingsToOverwrite;  // damaged text changes none of them
  s_plainJson.Read(stream, Types::Of<VantorSpriteAtlasBuildSettings>(), &read);
  settingsToOverwrite = std::move(read);
}

void VantorSpriteAtlasBuilder::Initialize() {
  if (Resolutions.empty()) Resolutions.emplace_back();
  Settings.IsInitialized = true;
}

std::vector<Handle<Material>> VantorSpriteAtlasBuilder::AtlasMaterials() const {
  std::vector<Handle<Material>> materials;
  if (const Ref<VantorSpriteAtlasData> data = AtlasData())
    for (const AtlasDataResolution& resolution : data->Resolutions)
      for (const AssetRef<Material>& material : resolution.MaterialAssetReferences)
        if (Handle<Material> found = Packaged::Find<Material>(*material.Text())) materials.push_back(std::move(found));
  return materials;
}

std::vector<Handle<Texture>> VantorSpriteAtlasBuilder::AtlasTextures() const {
  std::vector<Handle<Texture>> textures;
  for (const Handle<Material>& material : AtlasMaterials())
    textures.push_back(material->Get<Handle<Texture>>("_MainTex"));
  return textures;
}
