// Felt, wood, paper, glaze and all else that is solid: one shader, so that a room needs few programs.
property color   _Color = 1 1 1 1
property texture _MainTex = white
property float   _Felt = 0          // 1: soft light around the edges
property float   _Gloss = 0         // wood 0.15, glaze 0.45, eyes 1.2
property color   _Glow = 0 0 0 1
property float   _Cull = 2
property float   _ZWrite = 1

fine    _WEAVE_ON                   // felted or woven: a tile of normals
property texture _WeaveTex = grey
property float   _Weave = 0.35

keyword _FACE_ON                    // smooth and glowing in places
property texture _RoughnessTex = white
property texture _GlowTex = white

keyword _CLIPPING_ON                // cut at a height of the world
property float   _ClipHeight = 0
property float   _ClipReverse = 0   // 1: what lies below goes
property float   _Clipping = 0

keyword _RETEXTURABLE_ON            // painted; under a brush also what is not, with alpha 0: each look takes a program
property color   _TilingColor = 1 1 1 0
property texture _TilingTex = white
keyword _PREVIEW_ON                 // with another paint over it
property color   _PreviewColor = 1 1 1 0
property texture _PreviewTex = white

// What paint covers: all, unless one of these is on.
keyword _BARE_ON                    // the picture, under the light that is baked into the vertices
keyword _COAT_ON                    // one colour with its lighter and darker shades, under picture and weave
property vector  _CoatPart = 0 0 0 0    // times a colour: how much of the coat is in it. Last: how bright the coat is
property vector  _CoatAcross = 0 0 0 0  // times a colour: how much else is in it

state cull _Cull, zwrite _ZWrite, tinted, coarse, detail 250  // plain: without the weave
#if defined(_COAT_ON)
// A colour is a part of the coat and a part of white, or none of ours. The paint takes the coat's part.
vec3 Painted(vec3 color, vec3 paint) {
  float part = dot(color, _CoatPart.xyz);
  if (part <= 0.5 || abs(dot(color, _CoatAcross.xyz)) > 0.035) return color;
  return max(part * (paint - _CoatPart.w) + dot(color, vec3(1.0 / 3.0)), 0.0);
}
#endif

void Surface(inout SurfaceData s) {
#ifdef _CLIPPING_ON
  float above = s.Position.y - _ClipHeight;
  if (_Clipping > 0.5 && (_ClipReverse > 0.5 ? above < 0.0 : above > 0.0)) discard;
#endif
#if defined(_COAT_ON)
  vec3 first = s.Albedo, applied = _TilingColor.rgb, shown = _PreviewColor.rgb;
#ifdef _WEAVE_ON  // nothing else takes patterns, and reading them takes time
  applied *= Read_TilingTex(s.Uv).rgb;
  shown *= Read_PreviewTex(s.Uv).rgb;
#endif
#if defined(_RETEXTURABLE_ON)
  if (_TilingColor.a > 0.0) s.Albedo = Painted(first, applied);
#endif
#if defined(_PREVIEW_ON)
  s.Albedo = mix(s.Albedo, Painted(first, shown), _PreviewColor.a);
#endif
#endif
#if defined(_BARE_ON)
#if defined(_PREVIEW_ON)
  vec3 paint = _TilingColor.a > 0.0 ? Read_TilingTex(s.Uv).rgb * _TilingColor.rgb : Read_MainTex().rgb;
#elif defined(_RETEXTURABLE_ON)
  vec3 paint = Read_TilingTex(s.Uv).rgb * _TilingColor.rgb;
#else
  vec3 paint = Read_MainTex().rgb;
#endif
#if defined(_PREVIEW_ON)
  paint = mix(paint, Read_PreviewTex(s.Uv).rgb * _PreviewColor.rgb, _PreviewColor.a);
#endif
  s.Albedo *= paint;
#else
  s.Albedo *= Read_MainTex().rgb;
#endif
#if defined(_WEAVE_ON) && !defined(PLAIN)
  vec2 fibre = Read_WeaveTex(s.Uv).rg - 0.5;
  s.Albedo *= 1.0 + (fibre.x + fibre.y) * _Weave;
#endif
#if !defined(_COAT_ON) && !defined(_BARE_ON)
#if defined(_RETEXTURABLE_ON)
  s.Albedo = mix(s.Albedo, Read_TilingTex(s.Uv).rgb * _TilingColor.rgb, _TilingColor.a);
#endif
#if defined(_PREVIEW_ON)
  s.Albedo = mix(s.Albedo, Read_PreviewTex(s.Uv).rgb * _PreviewColor.rgb, _PreviewColor.a);
#endif
#endif
  s.Felt = _Felt;
  s.Gloss = _Gloss;
  s.Glow = Decode(_Glow.rgb);
#ifdef _FACE_ON
  s.Gloss *= clamp(1.4 - 2.0 * Read_RoughnessTex(s.Uv).g, 0.0, 1.0);
  s.Glow *= Decode(Read_GlowTex(s.Uv).rgb);
#endif
}
