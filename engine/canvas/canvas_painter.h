#pragma once
// CanvasPainter: what one canvas shows, in order, and the few meshes that it is merged into.
//
// It walks over the tree only after something moved, was switched, faded, masked or put elsewhere. Neighbours with the
// same material, texture, layer and masks become one draw. A canvas at rest costs nothing.
#include <optional>
#include <vector>

#include "canvas/canvas.h"
#include "canvas/graphic.h"

class CanvasPainter {
 public:
  enum class Use : uint8_t { Show, BeginMask, EndMask };

  struct Piece {
    Ref<Graphic> Shown;
    Pose At;   // in the canvas's space
    Vec4 Box;  // around it there: left, bottom, right, top
    float Alpha = 1;
    int Clip = -1;  // the rectangle that cuts it, among Clips()
    int Mask = -1;  // the innermost shape that it must lie in, among Masks()
    Use For = Use::Show;
    uint8_t Depth = 0;  // of shapes around it
    uint8_t Layer = 0;
    bool StopsFingers = true;
    bool IsHidden = false;  // a mask's own shape, which is still touched
  };
  struct Mask {
    Ref<Graphic> Shape;
    Pose At;
    int Outer = -1;
  };

  explicit CanvasPainter(Canvas& canvas) : _canvas(canvas) {}

  void TreeChanged() { _isTreeOld = _isLookOld = true; }
  void LookChanged() { _isLookOld = true; }

  void WalkIfNeeded();  // finds the pieces
  void Update();        // and builds what is to be drawn, if anything has changed
  void Hand(DrawList& list, const Camera* camera, const DrawOrder& order);
  void Clear();

  const std::vector<Piece>& Pieces() const { return _pieces; }
  const std::vector<Vec4>& Clips() const { return _clips; }
  const std::vector<Mask>& Masks() const { return _masks; }

 private:
  struct State {
    Pose At;
    float Alpha = 1;
    bool StopsFingers = true;
    int Clip = -1, Mask = -1;
    uint8_t Depth = 0;
  };
  struct Batch {
    std::vector<StreamVertex> Corners;
    Handle<Mesh> Shape;
    bool IsUploaded = false;
    Handle<Material> Look;
    Handle<Texture> Picture;
    std::optional<Vec4> Clip;
    Use For = Use::Show;
    uint8_t Depth = 0, Layer = 0;
    size_t First = 0, End = 0;  // among _drawn
    uint64_t Content = 0;       // another one when any of its pieces changes
  };

  void LetGo();
  void Walk(SceneObject& object, State state);
  void StandInside(const State& state);
  void AddPiece(Graphic& graphic, const State& state, Use use);
  void AddClip(const CanvasRect& rect, State& state);
  void NoticeSilentChanges();
  void Renew(const Piece& piece) const;  // the graphic's own vertices
  void Watch(Handle<Asset> asset);
  bool IsInSight(const Piece& piece) const;
  void Merge();
  void Fill(Batch& batch, std::vector<Batch>& before, size_t index);
  static void Upload(Batch& batch);

  Canvas& _canvas;
  std::vector<Piece> _pieces;
  std::vector<Vec4> _clips;
  std::vector<Mask> _masks;
  std::vector<const Piece*> _drawn;
  std::vector<Batch> _batches;
  std::vector<Handle<Asset>> _watched;  // all that is shown; nobody tells when one of them is destroyed
  Lettering _lettering;
  State _outside;  // what the canvas above, if there is one, does to this one
  bool _isTreeOld = true, _isLookOld = true;
};
