#pragma once
// Drawing by hand: recorded once, replayed at each render of a camera, or run at once.
//
//   CommandList mask;
//   mask.Temporary("Mask", {.Width = 512, .Height = 512, .Format = PixelFormat::R8});
//   mask.SetTarget("Mask");
//   mask.Clear(Color{0, 0, 0, 0});
//   for (Ref<Renderer> renderer : outlined) mask.Draw(renderer, white);
//   mask.Blit("Mask", {}, outline);                      // onto the camera's image
//   mask.Release("Mask");
//   camera->Attach(CameraMoment::AfterTransparent, std::make_shared<CommandList>(mask));
//
// Values of materials are read when it runs, those of blocks and globals when it is recorded. Renderers that died are
// skipped; masks and layers do not matter.
#include <functional>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "object/maths.h"
#include "render/material.h"
#include "render/mesh.h"
#include "render/texture.h"

class CommandRun;
class Fingerprint;
class Renderer;

// A texture, a temporary's name, or, when empty, the camera's own image.
struct DrawTarget {
  DrawTarget() = default;
  DrawTarget(NameHash temporary) : Temporary(temporary) {}
  DrawTarget(const char* temporary) : Temporary(temporary) {}
  DrawTarget(Handle<RenderTexture> texture) : Texture(std::move(texture)) {}
  NameHash Temporary;
  Handle<RenderTexture> Texture;
};

class CommandList {
 public:
  std::string Name;
  // On the screen: how many pixels around a change in the picture change by what this list does. None: anything may, so
  // everything is drawn anew while it is attached.
  std::optional<int> Reach;

  // Seen as a global texture of that name until it is released, or the list ends. A size of 0: the camera's.
  void Temporary(NameHash name, const TargetInfo& info);
  void Release(NameHash name);

  // A texture may borrow the depth of another target, whatever their sizes; it must be cleared afterwards.
  void SetTarget(DrawTarget color, std::optional<DrawTarget> depthOf = {});
  void Clear(std::optional<Color> color, std::optional<float> depth = {});
  void SetView(const Mat4& view, const Mat4& projection);  // view space looks down -z
  void SetGlobal(NameHash property, const ShaderValue& value);
  void SetKeyword(Handle<Material> material, std::string keyword, bool on);

  void Draw(Ref<Renderer> renderer, Handle<Material> material, int subMesh = 0);               // in its present pose
  void Draw(Handle<Mesh> mesh, const Mat4& pose, Handle<Material> material, int subMesh = 0);  // in its bind pose
  // Copies with scaling. The material reads the source as "_MainTex" and covers the whole destination.
  void Blit(DrawTarget from, DrawTarget to, Handle<Material> material = {}, const PropertyBlock& block = {});

  bool IsEmpty() const { return _commands.empty(); }
  void Run() const;  // now, on the active target

  // All that it reads besides the picture, its own temporaries and the things that it draws.
  void Describe(Fingerprint& into) const;
  const std::vector<Ref<Renderer>>& Drawn() const { return _drawn; }

 private:
  friend class CommandRun;
  void Record(std::function<void(CommandRun&)> command);

  std::vector<std::function<void(CommandRun&)>> _commands;
  uint64_t _number = 0;  // of the last command, among all that were ever recorded
  std::vector<Ref<Renderer>> _drawn;
  std::vector<Handle<Material>> _looks;
  std::vector<Handle<RenderTexture>> _read;
};

// Draws one mesh at many poses at once: this frame, on layer 0, in all cameras.
void DrawThisFrame(Handle<Mesh> mesh, Handle<Material> material, std::span<const Mat4> poses);
