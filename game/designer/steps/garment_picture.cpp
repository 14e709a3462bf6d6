#include "game/designer/steps/garment_picture.h"

#include <algorithm>

#include "game/characters/character_instance.h"
#include "game/characters/designs/clothing_designer_clothing.h"
#include "game/characters/editor/appearance_editor.h"
#include "game/characters/icons/designer_icon_renderer.h"
#include "game/designer/context.h"
#include "game/designer/records.h"
#include "game/designer/rendering/garment_builder.h"
#include "game/scene/things.h"
#include "render/renderer.h"

// The hidden doll puts it on, and is itself left out of the picture.
CapturedIcon PictureOfGarment(const ClothingDesignerContext& context, IconParts parts) {
  const Ref<ICharacterInstance> doll = context.IconCharacterModel ? context.IconCharacterModel->Character() : nullptr;
  if (!doll || !context.IconClothing || !context.ClothingBuilder || !context.Template) return {};
  context.IconClothing->SetDiffuseMap(context.ClothingBuilder->GetRenderTexture());
  std::vector<Ref<Renderer>> garment = context.IconClothing->Renderers();
  std::erase_if(garment, [&](const auto& part) { return HasTag(part->OwnObject(), context.OmittedRendererTag); });
  std::vector<Ref<Renderer>> others = doll->Root()->GetAllBelow<Renderer>(Inactive::Include);
  std::erase_if(others, [&](const Ref<Renderer>& renderer) {
    return !renderer->IsEnabled() || std::ranges::find(garment, renderer) != garment.end();
  });
  for (const Ref<Renderer>& renderer : others) renderer->SetEnabled(false);
  doll->Root()->SetActive(true);
  const CapturedIcon icon =
      context.OutfitIconRenderer->CaptureIcon(context.Template->ID, *doll->Root(), garment, doll->Animators(), parts);
  doll->Root()->SetActive(false);
  for (const Ref<Renderer>& renderer : others) renderer->SetEnabled(true);
  return icon;
}

CapturedIcon PictureOfDoll(const ClothingDesignerContext& context, IconParts parts) {
  const Ref<ICharacterInstance> doll = context.CharacterModel;
  return doll ? context.TrayIconRenderer->CaptureDoll(*doll, parts) : CapturedIcon();
}
