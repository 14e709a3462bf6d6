#pragma once
// One piece of clothing: a top, shoes, a dress. It takes one region of the body or several, and a doll wears at most
// one piece on each.
//
//   // clothes/velvetine_pyjama/cloud_slippers.asset.json; those of the wardrobe are made by the build
//   { "type": "CharacterCustomizationAsset", "ID": "VelvetinePyjamaShoes", "CharacterID": "Velvetine",
//     "Category": ["Shoes"], "Region": ["Feet"], "ModelReference": "clothes/velvetine_pyjama/cloud_slippers",
//     "OmittedPolygons": "clothes/velvetine_pyjama/cloud_slippers.glb#hides_Body" }
//
// Which names there are for regions and categories stands in the two lists beside the clothes.
#include <string>
#include <vector>

#include "assets/asset_ref.h"
#include "game/serialization/text_map.h"
#include "loop/request.h"
#include "object/described.h"
#include "object/event.h"
#include "scene/component.h"

class PolygonIndexListAsset;
class Template;

struct CharacterCustomization {
  std::vector<std::string> Category;
  std::string CharacterID;  // whom it fits
  std::string ID;           // of the item that puts it on
  std::string SetID;        // of a pack of items; mostly empty
  TextMap<std::string> CustomData;
  Handle<PolygonIndexListAsset> OmittedPolygons;  // of the body, hidden while it is worn
  AssetRef<Template> ModelReference;
  std::vector<std::string> Region;

  bool SharesRegion(const CharacterCustomization& other) const;
};

class CharacterCustomizationAsset : public Asset, public CharacterCustomization {
  DESCRIBED;

 public:
  ~CharacterCustomizationAsset() override { Destroyed(AssetGuid()); }
  Event<const std::string&> Destroyed;  // its GUID

  Handle<CharacterCustomizationAsset> Parent;  // whose variant it is
  // One to be worn with an id and data of its own. It is saved under this one's GUID.
  Handle<CharacterCustomizationAsset> Copy() const;
  std::string AssetGuid() const;  // 32 digits; empty for a piece that no file has

 private:
  std::string _source;  // of a copy
};

using Outfit = std::vector<Handle<CharacterCustomizationAsset>>;

// An authored outfit: what a doll wears on its first day, or its pyjamas.
class CustomizationSetAsset : public Asset {
 public:
  Outfit Customizations;
};

// Stands on the root of each piece's model and tells, on a doll that wears it, which piece it is.
class CharacterCustomizationComponent : public Component, public CharacterCustomization {
 public:
  virtual void Copy(const CharacterCustomization& piece) { static_cast<CharacterCustomization&>(*this) = piece; }
  virtual Request<> Arrival() const { return {}; }  // what it lacks since then: the doll is shown once that has ended
};
