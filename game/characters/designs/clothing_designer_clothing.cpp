#include "game/characters/designs/clothing_designer_clothing.h"

#include <map>
#include <set>

#include "game/characters/designs/clothing_designer_item.h"
#include "loop/session.h"
#include "object/everybody.h"
#include "object/log.h"
#include "object/type.h"
#include "render/renderer.h"

TYPE(ClothingDesignerClothing, "Vantor.VIX.ClothingDesigner.ClothingDesignerClothing") {
  type.Base<CharacterCustomizationComponent>();
}

namespace {
// Those that are worn somewhere, by the ids of their designs, and those on their way.
std::map<Guid, Ref<Texture>> s_worn;
std::map<Guid, Request<Handle<Texture>>> s_coming;
std::set<Guid> s_lost;  // their pictures cannot be read: that was told once
const SessionReset s_reset([] { s_worn.clear(), s_coming.clear(), s_lost.clear(); });

// Whoever asked for it may be gone when it comes.
Request<Handle<Texture>> LoadOnce(const Guid& design) {
  Request<Handle<Texture>>& coming = s_coming[design];
  if (coming.IsValid()) return coming;
  const Request<Handle<Texture>> load = coming = ClothingDesignerItem::LoadTexture(design);
  load.Completed().Add(&Everybody(), [design](const Request<>& loaded) {
    s_coming.erase(design);
    const Handle<Texture> texture = loaded.As<Handle<Texture>>().Result();
    texture ? void(s_worn[design] = texture) : void(s_lost.insert(design));
  });
  return load;
}
}  // namespace

void ClothingDesignerClothing::Copy(const CharacterCustomization& piece) {
  CharacterCustomizationComponent::Copy(piece);
  const std::string* id = CustomData.Find(ClothingDesignerItem::CustomDataKey);
  if (!id) return;
  const Guid design = Guid::Parse(*id).value_or(Guid());
  if (!design) return Log::Error("There is no design \"" + *id + '"', this);
  if (s_lost.contains(design)) return;
  if (const Handle<Texture> worn = s_worn[design]) return SetDiffuseMap(worn);
  _design = LoadOnce(design);
  _design.Completed().Add(this, [this] {
    if (_design.Result()) SetDiffuseMap(_design.Result());
  });
}

bool ClothingDesignerClothing::IsFinished() const { return CustomData.Find(ClothingDesignerItem::CustomDataKey); }

std::vector<Ref<Renderer>> ClothingDesignerClothing::Renderers() const {
  return GetAllBelow<Renderer>(Inactive::Include);
}

void ClothingDesignerClothing::SetDiffuseMap(const Handle<Texture>& texture) {
  for (const Ref<Renderer>& renderer : Renderers())
    for (const Handle<Material>& material : renderer->OwnMaterials()) material->Set("_MainTex", texture);
}
