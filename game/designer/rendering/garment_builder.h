#pragma once
// What a child makes of a cut: its dyes, a print and stickers, drawn into a picture that the garment wears meanwhile.
//
//   auto& builder = doll.AddChild("Builder").AddComponent<ClothingDesignerClothingBuilder>();
//   builder.SetTemplate(cut);                                   // undyed cloth
//   builder.Follow(garment->GetBelow<SkinnedMeshRenderer>());   // fingers meet it where that is
//   clothing->SetDiffuseMap(builder.GetRenderTexture());        // which shows each change from now on
//   builder.SetColor(0, red);
//
// It is drawn once a frame, however often it changes. Who asks for the picture gets it up to date.
#include <map>
#include <optional>
#include <span>
#include <vector>

#include "data/picture.h"
#include "game/designer/records.h"
#include "physics/physics.h"
#include "scene/component.h"

class Mesh;
class MeshCollider;
class SkinnedMeshRenderer;

class ClothingDesignerClothingBuilder : public Component {
 public:
  static constexpr float StickerReach = 0.17f;  // metres of cloth between a finger and the place that takes its sticker
  static constexpr int ExportedSize = 1024;     // pixels a side

  // The builder and the slot, at the end of each change, also if it is the same as before.
  Event<Ref<ClothingDesignerClothingBuilder>, int> ColorChanged, DecalChanged, PatternChanged;

  // All that was chosen for the former cut is gone. None: there is nothing to draw, and no slots.
  void SetTemplate(Handle<ClothingDesignerTemplate> cut);
  const Handle<ClothingDesignerTemplate>& GetTemplate() const { return _template; }

  // To set or ask for a slot that the cut does not have is a RangeError "index".
  const std::vector<Color>& Colors() const { return _colors; }
  Color GetColor(int index) const;
  bool IsDefaultColor(int index) const;  // false for a slot that there is not
  bool HasNonDefaultColor() const;
  void SetColor(int index, Color color);
  void SetDefaultColor(int index);

  int DecalCapacity() const { return _decalCapacity; }
  const std::map<int, ClothingDesignerDecal>& DecalsByIndex() const { return _decals; }
  const ClothingDesignerDecal* TryGetDecal(int index) const;
  bool IsDefaultDecal(int index) const;  // none, or an empty one
  void SetDecal(int index, std::optional<ClothingDesignerDecal> decal);

  const std::map<int, ClothingDesignerPattern>& PatternsByIndex() const { return _patterns; }
  const ClothingDesignerPattern* TryGetPattern(int index) const;
  void SetPattern(int index, std::optional<ClothingDesignerPattern> pattern);  // none: "TextilePattern_Empty"

  Handle<RenderTexture> GetRenderTexture();  // the same one as long as the builder lives
  Picture ExportDiffuseMap();                // a copy to keep, of ExportedSize

  // From now on the builder's own object has a collider where this garment is worn.
  void Follow(Ref<SkinnedMeshRenderer> garment);
  // The places behind, the last ones of a cut, are none where a doll's tail or shell hides them, unless something is
  // sewn on there. After Follow.
  void LeaveOutBelow(const Mesh& tail);
  // Whatever lies in front of the garment. The hit's Uv is the place for the questions below.
  RayHit Touch(const Ray& finger) const;
  // Which slot a finger changes there; -1: none.
  int ColorSlotAt(Vec2 uv) const;
  int DecalSlotAt(Vec2 uv) const;
  // In the world, for sparkles and pointing hands: the middle of a dye's largest piece in front, and of a sticker.
  // None: the garment has no such place, or nobody wears it.
  std::optional<Vec3> WhereIsColor(int index) const;
  std::optional<Vec3> WhereIsDecal(int index, float before = 0) const;  // so many metres before the cloth

 private:
  void OnLateUpdate() override;
  void NeedSlot(int index, int count) const;
  void Draw();

  Handle<ClothingDesignerTemplate> _template;
  std::vector<Color> _colors;
  int _decalCapacity = 0;
  std::map<int, ClothingDesignerDecal> _decals;
  std::map<int, ClothingDesignerPattern> _patterns;

  Handle<RenderTexture> _texture;
  float _usedHeight = 1;   // of the texture: cuts lie in its lower part, and to draw takes long
  bool _isChanged = true;  // since it was drawn
  Ref<SkinnedMeshRenderer> _garment;
  Ref<MeshCollider> _collider;
};
