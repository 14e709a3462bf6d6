#pragma once
// Graphics: what can be seen on a canvas. Their looks follow in the next canvas step.
//
//   Image& leaf = object.AddComponent<Image>();
//   leaf.SetPicture(sprite);
//   leaf.CrossFade({1, 1, 1, 0}, 0.3f);
#include <optional>
#include <vector>

#include "canvas/canvas_mesh.h"
#include "canvas/canvas_rect.h"
#include "canvas/layout.h"
#include "render/material.h"
#include "render/texture.h"

// All that letters depend on apart from their text. When it changes, they are asked for again.
struct Lettering {
  uint32_t Page = 0, Language = 0;  // their versions
  float PixelsPerUnit = 0;
  bool operator==(const Lettering&) const = default;
};

class Graphic : public Component {
  DESCRIBED;

 public:
  CanvasRect& Rectangle() const;

  // It shows its own colour times its tint. Fades move the tint alone.
  Color OwnColor() const { return _color; }
  void SetOwnColor(Color color);
  Color Tint() const { return _tint; }
  void SetTint(Color tint);
  void SetTintAlpha(float alpha) { SetTint({_tint.R, _tint.G, _tint.B, alpha}); }
  void CrossFade(Color to, float seconds, bool unscaled = false, bool withAlpha = true);  // 0 s: inside the call
  void CrossFadeAlpha(float alpha, float seconds, bool unscaled = false);

  // Never none: without one of its own it is the material that all canvases share.
  Handle<Material> GetMaterial() const;
  void SetMaterial(Handle<Material> material);
  static const Handle<Material>& SharedMaterial();
  virtual Handle<Texture> GetTexture() const { return {}; }  // seen as "_MainTex"; none: the material's own

  bool RaycastTarget = true;  // fingers meet it

  void MeshChanged();  // BuildMesh is asked for again

 protected:
  virtual void BuildMesh(CanvasMesh& mesh) {}
  // What its mesh is made from. Once that is destroyed, BuildMesh is asked for again.
  virtual Handle<Asset> MeshSource() const { return {}; }
  virtual bool ShowsLetters() const { return false; }
  float PixelsPerUnit() const { return _lettering.PixelsPerUnit; }  // for BuildMesh: how large its canvas shows it
  void LookChanged();                                               // material or texture
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  friend class CanvasPainter;
  friend class CanvasRect;
  friend struct CanvasStep;
  void PlaceChanged();
  bool StepFade();            // false: it has ended
  static void FollowMoves();  // of all graphics since the last canvas step

  struct Fade {
    Color From, To;
    float Seconds = 0, Passed = 0;
    bool Unscaled = false;
  };
  Color _color, _tint;
  std::optional<Fade> _fade;
  Handle<Material> _material;
  CanvasMesh _mesh;
  bool _isMeshOld = true;
  Lettering _lettering;  // when the mesh was built

  // As the canvas shows it: moved into the canvas's space, coloured.
  CanvasPainter* _painter = nullptr;
  std::vector<StreamVertex> _shown;
  Pose _shownAt;
  Color _shownTint;
  uint32_t _shownVersion = 0;
};

// A sprite whose borders do not stretch, or a plain rectangle.
class Image : public Graphic, public ILayoutSource {
  DESCRIBED;

 public:
  const Handle<Sprite>& Picture() const { return _picture; }
  virtual void SetPicture(Handle<Sprite> picture);
  void ShowInstead(Handle<Sprite> sprite);  // until none is given; for widgets that show their state
  bool PreserveAspect() const { return _preserveAspect; }
  void SetPreserveAspect(bool preserve);
  // Of its sprite, in units of the canvas: a hundred to the sprite's metre.
  Vec2 NaturalSize() const;
  void TakeNaturalSize();

  Handle<Texture> GetTexture() const override;
  LayoutSize Size(Axis axis) const override { return {0, NaturalSize()[int(axis)], -1}; }

 protected:
  void BuildMesh(CanvasMesh& mesh) override;
  Handle<Asset> MeshSource() const override { return Shown(); }

 private:
  const Handle<Sprite>& Shown() const { return _instead ? _instead : _picture; }
  Handle<Sprite> _picture, _instead;
  static constexpr float s_unitsPerMetre = 100;
  bool _preserveAspect = false;
};

// Any texture, for example one that a camera draws into.
class TextureImage : public Graphic {
  DESCRIBED;

 public:
  const Handle<Texture>& Picture() const { return _picture; }
  void SetPicture(Handle<Texture> picture);
  Rect Part() const { return _part; }  // of the texture, 0 to 1
  void SetPart(Rect part);

  Handle<Texture> GetTexture() const override { return _picture; }

 protected:
  void BuildMesh(CanvasMesh& mesh) override;

 private:
  Handle<Texture> _picture;
  Rect _part{0, 0, 1, 1};
};
