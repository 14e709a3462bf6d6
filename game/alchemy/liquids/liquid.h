#pragma once
// Liquids: what flows out of taps and jugs, and what holds it.
//
//   const Liquid juice = Liquid::CreateFromIngredientId("Strawberry", "Juice", "");
//   if (const auto vessel = mug->GetComponent<ILiquidVessel>()) vessel->Fill(juice, 0.2f, false);
//
// All are small values. Liquids are not compared: a vessel asks for their ingredient and colour key.
#include <string>
#include <vector>

#include "object/maths.h"
#include "object/object.h"

class IIngredient;
class SceneObject;

// An ingredient as a drink: in one of its colours, with what steams or sparkles above it.
struct Liquid {
  Ref<IIngredient> Ingredient;  // none: there is nothing to pour
  std::string ColorKey;         // of the ingredient's colours; empty: its plain one
  std::string VfxGuid;          // a template, shown at the opening of a vessel; empty: none

  bool HasIngredient() const { return bool(Ingredient); }
  ::Color Color() const;  // magenta without an ingredient

  static Liquid CreateFromIngredient(Ref<IIngredient> ingredient, std::string colorKey, std::string vfxGuid);
  // An unknown ID leaves the ingredient out. Without the service it is the empty liquid.
  static Liquid CreateFromIngredientId(const std::string& id, std::string colorKey, std::string vfxGuid);
};

struct LiquidLayer {
  ::Liquid Liquid;
  float FillAmount = 0;  // part of the vessel, 0 to 1
  float PouredAt = -1;   // in game time: when something last flowed into it
  void SetFillAmount(float amount);
};

// A cup, a glass, a bowl. It holds layers of different liquids, the newest on top.
class ILiquidVessel {
 public:
  virtual ~ILiquidVessel() = default;
  virtual int LiquidLayerCount() const = 0;                     // how many it is made for
  virtual const std::vector<LiquidLayer>& Liquids() const = 0;  // top layer first
  virtual Ref<SceneObject> OpeningMarker() const = 0;           // where pours aim
  virtual float FillAmount() const = 0;                         // 0 to 1

  // Rises in the next frames, or at once. False: it takes none now.
  virtual bool Fill(const Liquid& liquid, float amount, bool instant) = 0;
  virtual bool Fill(const Liquid& liquid, bool instant) = 0;  // one layer's share
  virtual bool Drain(float amount) = 0;  // after which it is empty. False: there is nothing to drink
  virtual void Empty() = 0;              // at once
};
