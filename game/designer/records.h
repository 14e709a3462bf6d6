#pragma once
// What a child can choose from while it designs: cuts, dyes, prints and stickers. All of it is loaded with the screen,
// so a choice is on the doll in the next frame.
//
//   for (const ClothingDesignerPattern& pattern : data->Patterns) tray->Add(pattern);
//   ClothingDesignerPattern chosen = data->Patterns[2];      // a copy, to be coloured and enlarged
//   builder->SetPattern(0, chosen);
//
// An id with "Empty" in it stands for nothing: what takes a dye, a print or a sticker off again.
#include <string>
#include <string_view>
#include <vector>

#include "game/characters/character_customization.h"
#include "render/material.h"
#include "render/texture.h"

class AnimationClip;

bool IsEmptyChoice(std::string_view id);  // also an empty id

// Where a sticker lies on the garment's texture.
struct ClothingDesignerDecalSettings {
  Vec2 Position{0.5f, 0.5f};  // of its middle
  float Rotation = 0;         // degrees
  Vec2 TextureScale{1, 1};    // how often it would fit into the texture
};

// How prints lie on the garment's texture.
struct ClothingDesignerPatternSettings {
  Vec2 CenterPoint;  // stays in place while the print grows
  float Rotation = 0;
  Vec2 TextureOffset, TextureScale{1, 1};
};

// A cut: one garment, for all dolls that have a piece of it. One file each.
class ClothingDesignerTemplate : public Asset {
 public:
  std::string ID;
  Handle<Sprite> Picture;      // in the tray
  Outfit CustomizationAssets;  // of all dolls; a piece without a doll's id fits everybody

  // What its texture is made of: white cloth with its creases, which dye lies where, and what can be changed there.
  Handle<Texture> Cloth, SplatMap;
  std::vector<Color> Colors;  // of undyed cloth, up to four
  std::vector<ClothingDesignerDecalSettings> DecalSettings;
  std::vector<ClothingDesignerPatternSettings> PatternSettings;

  Outfit PiecesFor(std::string_view characterId) const;
  Handle<Material> ClothIn(const std::vector<Color>& colors) const;  // in as many dyes as there are
};

struct ClothingDesignerColorPalette {
  std::string ID;
  std::vector<Color> Colors;  // that of the empty one has no alpha
  Handle<Sprite> Picture;     // takes the colour
};

struct ClothingDesignerPattern {
  std::string ID;
  Handle<Sprite> Picture;
  Handle<::Texture> Texture;
  Vec2 Tiling{1, 1};
  // As the child wants it:
  std::vector<Color> Colors = std::vector<Color>(4);
  float Scale = 1;
};

struct ClothingDesignerDecal {
  std::string ID;
  Handle<Sprite> Picture;  // in the tray
  Handle<::Texture> Texture;
  Handle<::Material> Material;  // none: that of most stickers

  // What it looks like in that place of a garment's texture; null for one that shows nothing.
  Handle<::Material> MaterialAt(const ClothingDesignerDecalSettings& place) const;
};

// All that there is.
class ClothingDesignerViewAsset : public Asset {
 public:
  struct Character {
    std::string Name;
    Handle<AnimationClip> IdleBreak;  // what it does now and then while the child chooses
  };
  std::vector<Character> CharacterData;  // in the tray's order
  std::string DefaultCharacter;          // stands there at first, if nobody was brought along
  std::vector<Handle<ClothingDesignerTemplate>> Templates;
  std::vector<ClothingDesignerColorPalette> ColorPalettes;
  std::vector<ClothingDesignerPattern> Patterns;
  ClothingDesignerColorPalette PatternColorPalette;
  std::vector<ClothingDesignerDecal> Decals;  // the first one marks a place that is free
};
