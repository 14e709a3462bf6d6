#include "game/designer/begun_design.h"

#include <algorithm>

#include "data/message_pack.h"
#include "game/designer/context.h"
#include "game/designer/rendering/garment_builder.h"
#include "game/persistence/records/record_store.h"
#include "object/guard.h"

namespace {
void Write(PackWriter& out, const std::vector<Color>& colors) {
  out.Array(uint32_t(4 * colors.size()));
  for (const Color& color : colors)
    for (const float part : {color.R, color.G, color.B, color.A}) out.Float(part);
}

std::vector<Color> ReadColors(PackReader& in) {
  std::vector<Color> colors;
  for (uint32_t left = in.Array() / 4; left > 0; --left) {
    Color& color = colors.emplace_back();
    for (float* part : {&color.R, &color.G, &color.B, &color.A}) *part = in.Float();
  }
  in.Leave();
  return colors;
}

// What is no longer to be had stays empty.
template <class T>
T Choice(const std::vector<T>& choices, std::string_view id) {
  const auto known = std::ranges::find(choices, id, &T::ID);
  return known == choices.end() ? T() : *known;
}
}  // namespace

BegunDesign::BegunDesign(const ClothingDesignerContext& context)
    : _character(context.Character),
      _cut(context.ClothingBuilder->GetTemplate()->ID),
      _dyes(context.ClothingBuilder->Colors()),
      _prints(context.ClothingBuilder->PatternsByIndex()),
      _stickers(context.ClothingBuilder->DecalsByIndex()) {}

void BegunDesign::Keep() const {
  PackWriter out;
  out.Text(_character);
  out.Text(_cut);
  Write(out, _dyes);
  out.Map(uint32_t(_prints.size()));
  for (const auto& [slot, print] : _prints) {
    out.Int(slot);
    out.Array(3);
    out.Text(print.ID);
    out.Float(print.Scale);
    Write(out, print.Colors);
  }
  out.Map(uint32_t(_stickers.size()));
  for (const auto& [slot, sticker] : _stickers) {
    out.Int(slot);
    out.Text(sticker.ID);
  }
  RecordStore::Put(File, out.Take());
}

BegunDesign::BegunDesign(PackReader& in, const ClothingDesignerViewAsset& choices)
    : _character(in.Text()), _cut(in.Text()), _dyes(ReadColors(in)) {
  for (uint32_t left = in.Map(); left > 0; --left) {
    ClothingDesignerPattern& print = _prints[in.Int()];
    in.Array();
    print = Choice(choices.Patterns, in.Text());
    print.Scale = in.Float();
    const std::vector<Color> inks = ReadColors(in);
    std::copy_n(inks.begin(), std::min(inks.size(), print.Colors.size()), print.Colors.begin());
    in.Leave();
  }
  in.Leave();
  for (uint32_t left = in.Map(); left > 0; --left) {
    ClothingDesignerDecal& sticker = _stickers[in.Int()];
    sticker = Choice(choices.Decals, in.Text());
  }
}

std::shared_ptr<const BegunDesign> BegunDesign::Find(const ClothingDesignerViewAsset& choices) {
  const std::optional<Bytes> bytes = RecordStore::Read(File);
  std::shared_ptr<const BegunDesign> found;
  if (bytes)
    Guarded(nullptr, [&] {
      PackReader in(*bytes);
      found.reset(new BegunDesign(in, choices));
    });
  return found;
}

void BegunDesign::Forget() { RecordStore::Remove(File); }

void BegunDesign::PutOnto(ClothingDesignerClothingBuilder& garment) const {
  const auto has = [](int slot, size_t count) { return slot >= 0 && slot < int(count); };
  const ClothingDesignerTemplate& cut = *garment.GetTemplate();
  for (size_t slot = 0; slot < std::min(_dyes.size(), garment.Colors().size()); ++slot)
    garment.SetColor(int(slot), _dyes[slot]);
  for (const auto& [slot, print] : _prints)
    if (!IsEmptyChoice(print.ID) && has(slot, cut.PatternSettings.size())) garment.SetPattern(slot, print);
  for (const auto& [slot, sticker] : _stickers)
    if (!IsEmptyChoice(sticker.ID) && has(slot, size_t(garment.DecalCapacity()))) garment.SetDecal(slot, sticker);
}
