#pragma once
// Shaders: how a surface looks, as authored in a .shader file.
//
//   property color   _Tint = 1 1 1 1              // also float, vector, texture (white, black, grey, clear)
//   keyword  _CLIPPING_ON                         // a variant of the program, switched on by materials
//   state    cull _Cull, blend alpha, queue transparent
//   void Surface(inout SurfaceData s) { s.Albedo *= Read_MainTex(s.Uv).rgb * _Tint.rgb; }
//
// The engine adds position, skinning and light. What a file may say: assets/shaders/README.md.
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "assets/asset.h"
#include "object/maths.h"
#include "render/models/shader_value.h"

struct ShaderPrograms;  // what the device keeps

enum class ShaderPropertyKind { Float, Color, Vector, Texture };
struct ShaderProperty {
  std::string Name;
  NameHash Hash;
  ShaderPropertyKind Kind = ShaderPropertyKind::Float;
  Vec4 Default{0};  // for textures: the colour shown while there is none
};

enum class Queue { Opaque, Transparent, Overlay };

// One setting of the draw state: a number, or the name of a property that holds it.
struct StateValue {
  float Number = 0;
  NameHash Property;
};
enum class Compare { Never, Less, Equal, LessEqual, Greater, NotEqual, GreaterEqual, Always };
enum class BlendFactor {
  Zero,
  One,
  DstColor,
  SrcColor,
  OneMinusDstColor,
  SrcAlpha,
  OneMinusSrcColor,
  DstAlpha,
  OneMinusDstAlpha,
  SrcAlphaSaturate,
  OneMinusSrcAlpha
};
struct DrawState {
  StateValue Cull{2};  // which faces are left out: 0 none, 1 the front ones, 2 the back ones
  StateValue DepthWrite{1}, DepthTest{float(Compare::LessEqual)};
  StateValue SrcBlend{float(BlendFactor::One)}, DstBlend{float(BlendFactor::Zero)};
  StateValue ColorWrite{15};  // bits: red 1, green 2, blue 4, alpha 8
  StateValue DepthOffset{0};  // steps towards the eye, for what lies exactly on a surface
  bool UsesStencil = false;
  StateValue StencilTest{float(Compare::Always)}, StencilReference{0}, StencilReadMask{255}, StencilWriteMask{255};
  StateValue StencilPass{0}, StencilFail{0};  // 0 keep, 1 zero, 2 replace, 3 add one, 4 take one away
};

class Shader : public Asset {
 public:
  Shader();
  ~Shader() override;

  // `file` names it in messages. A mistake is a FormatError with file and line.
  void SetText(std::string_view text, std::string_view file);

  const std::vector<ShaderProperty>& Properties() const { return _properties; }
  const ShaderProperty* Find(NameHash property) const;
  const std::vector<std::string>& Keywords() const { return _keywords; }
  uint32_t FineKeywords() const { return _fineKeywords; }  // bits of those that alone change nothing in the plain form
  const DrawState& State() const { return _state; }
  Queue GetQueue() const { return _queue; }
  bool IsLit() const { return _isLit; }
  bool IsFullScreen() const { return _isFullScreen; }    // vertices are places on the target, from -1 to 1
  bool HasCoarseForm() const { return _hasCoarseForm; }  // small things may be lit at their vertices
  bool IsTinted() const { return _isTinted; }            // its colours begin as those of the vertices times "_Color"
  int Detail() const { return _detail; }                 // above Quality::MaxShaderDetail its plain form is drawn

  // The GLSL after the header, and the line of the file where it begins.
  const std::string& Body() const { return _body; }
  int BodyLine() const { return _bodyLine; }
  const std::string& File() const { return _file; }

  // With a bit for each keyword that is on; throws a FormatError with the compiler's words, file and line.
  void Compile(uint32_t keywords = 0);
  ShaderPrograms& Programs() const { return *_programs; }

 private:
  friend struct ShaderReader;
  std::vector<ShaderProperty> _properties;
  std::vector<std::string> _keywords;
  uint32_t _fineKeywords = 0;
  DrawState _state;
  Queue _queue = Queue::Opaque;
  bool _isLit = true, _isFullScreen = false, _hasCoarseForm = false, _isTinted = false;
  int _detail = 0;
  std::string _body, _file;
  int _bodyLine = 1;
  std::unique_ptr<ShaderPrograms> _programs;
};

namespace Shaders {
Handle<Shader> Find(std::string_view name);  // by the file's name, without its ending; empty when there is none
// Seen by every material that does not set the property itself.
void SetGlobal(NameHash property, const ShaderValue& value);
const ShaderValue* Global(NameHash property);  // null: not set
void RemoveGlobal(NameHash property);
uint32_t GlobalsVersion();
void DescribeGlobals(Fingerprint& into);  // all values, with the contents of textures
}  // namespace Shaders
