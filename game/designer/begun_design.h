#pragma once
// BegunDesign: what a child was making when the game ended. Its next visit to the designer goes on with it.
//
//   BegunDesign(context).Keep();                         // in each commit while there is a garment
//   context.Begun = BegunDesign::Find(*context.Data);    // none: all was finished, or given up
//   context.Begun->PutOnto(*context.ClothingBuilder);    // once the doll wears that cut again
#include <map>
#include <memory>

#include "game/designer/records.h"

class ClothingDesignerClothingBuilder;
class PackReader;
struct ClothingDesignerContext;

class BegunDesign {
 public:
  static constexpr const char* File = "NextStart/design.bytes";  // in the RecordStore

  explicit BegunDesign(const ClothingDesignerContext& context);
  static std::shared_ptr<const BegunDesign> Find(const ClothingDesignerViewAsset& choices);

  const std::string& Character() const { return _character; }
  const std::string& Cut() const { return _cut; }
  void PutOnto(ClothingDesignerClothingBuilder& garment) const;

  void Keep() const;
  static void Forget();

 private:
  BegunDesign(PackReader& in, const ClothingDesignerViewAsset& choices);

  std::string _character, _cut;
  std::vector<Color> _dyes;
  std::map<int, ClothingDesignerPattern> _prints;  // by slot
  std::map<int, ClothingDesignerDecal> _stickers;
};
