#pragma once
// One replay of a command list: its targets and temporaries.
#include <map>

#include "render/command_list.h"
#include "render/painter.h"

class CameraRender;

class CommandRun {
 public:
  // On a camera's image; without one, on the active target.
  explicit CommandRun(CameraRender* camera);
  ~CommandRun();
  void Replay(const CommandList& list);

  void Temporary(NameHash name, TargetInfo info);
  void Release(NameHash name);
  void SetTarget(const DrawTarget& color, const std::optional<DrawTarget>& depthOf);
  void Clear(const std::optional<Color>& color, const std::optional<float>& depth);
  void SetView(const Mat4& view, const Mat4& projection);
  void Draw(Renderer& renderer, const Material& material, int subMesh);
  void Draw(const Mesh& mesh, const Mat4& pose, const Material& material, int subMesh);
  void Blit(const DrawTarget& from, const DrawTarget& to, const Material* material, const PropertyBlock& block);

 private:
  Handle<RenderTexture> Find(const DrawTarget& target) const;
  Rect PixelsOf(const RenderTexture& target) const;  // the part of it that is in use
  bool IsOnImage() const { return _camera && _color == _own; }
  void Bind();
  void EndBorrowing();

  CameraRender* _camera;
  Handle<RenderTexture> _own;  // the camera's image, or the active target
  std::map<NameHash, Handle<RenderTexture>> _temporaries;
  Handle<RenderTexture> _color, _depthOf;
  Handle<RenderTexture> _standIn;  // for _color, while the depth that it borrows has another size or place
  ViewPoint _view;
  ViewLight _light;
};
