#pragma once
// SavedDesigns: what children have made to wear. A new design comes in one commit with all that changes by it, so
// whenever the game ends, either all of it is there or nothing. One that is on its way when the game is put away or
// closed is kept by then.
//
//   SavedDesigns::New design{.CharacterID = "Velvetine", .Thumbnail = icon};
//   design.Garment = Pictures::Encode(builder->ExportDiffuseMap());
//   for (const std::string& doll : dolls) design.Pieces.Set(doll, cut->PiecesFor(doll));
//   const Request<> kept = SavedDesigns::Keep(design);        // Velvetine wears it from now on
#include <memory>

#include "game/characters/character_customization.h"
#include "game/characters/icons/character_capture_in_game.h"
#include "object/date_time.h"

class ClothingDesignerItem;
class CustomizationSet;
class ItemCollection;

namespace SavedDesigns {
using Design = std::shared_ptr<ClothingDesignerItem>;
std::vector<Design> All();  // what was worn last comes first
DateTime NextTimestamp();   // now, and later than what was made or worn before: somebody may have set the clock back

struct New {
  std::string CharacterID;          // who wears it at once
  TextMap<Outfit> Pieces;           // what each doll puts on of it
  Request<Bytes> Garment;           // its cloth, as a file that may still be on its way
  CapturedIcon Thumbnail;           // of the garment alone; may be missing
  CapturedIcon Doll;                // in it, for its tray; may be missing
  Design Instead;                   // one that goes for it: who still wears that is in pyjamas
  TextMap<CapturedIcon> Undressed;  // pictures of those, for their tray
  std::string Sketch;               // a record of it while it was being made, which goes as soon as it is kept
};
ItemCollection& CollectionOf(const ClothingDesignerItem& design);  // in which it stands, whatever its record says
std::vector<std::string> WhoWears(ClothingDesignerItem& design);   // as saved
bool IsWorn(const CustomizationSet& outfit, const ClothingDesignerItem& design);

// Ends when it is safe on disk: only then comes the next one. An error: it is not, all is as it was before, and the
// child must not be told that it was kept.
Request<> Keep(New design);

// A finished design that is still to be celebrated, and hung up. If the game ends by then, however it ends, the next
// start finds it kept. Nobody sees anything of it until that, and Keep or Forget end it.
void Secure(const New& design);
void Forget();
}  // namespace SavedDesigns
