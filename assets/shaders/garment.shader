// The cloth of a garment under design, laid out flat as its texture will be. Up to four dyes, told apart by the colours
// of the splat map (red, green, blue, and black for the first); one print over them.
property color   _Color = 1 1 1 1
property texture _MainTex = white
property texture _SplatMapTex = black
property color   _Color0 = 1 1 1 1
property color   _Color1 = 1 1 1 1
property color   _Color2 = 1 1 1 1
property color   _Color3 = 1 1 1 1
property float   _Cull = 2
property float   _ZWrite = 1

keyword _PATTERN_ENABLED
property float   _Pattern = 0
property float   _PatternRotation = 0
property texture _PatternTex = clear
property vector  _PatternCenter = 0 0 0 0
property color   _PatternColor0 = 1 1 1 1
property color   _PatternColor1 = 1 1 1 1
property color   _PatternColor2 = 1 1 1 1
property color   _PatternColor3 = 1 1 1 1

keyword _UNWRAP_ENABLED             // every vertex lies where its texture coordinates say

// It does not blend: drawn over the whole square with an alpha of 0, it leaves its dyes between the pieces, so that no
// dark seams show. Vertex colours are left to the garment that is worn.
state unlit, cull _Cull, zwrite _ZWrite
void Surface(inout SurfaceData s) {
  vec4 splat = Read_SplatMapTex(s.Uv);
  vec3 dye = mix(mix(mix(_Color0.rgb, _Color1.rgb, splat.r), _Color2.rgb, splat.g), _Color3.rgb, splat.b);
#ifdef _PATTERN_ENABLED
  float turn = radians(_PatternRotation);
  vec2 way = s.Uv - _PatternCenter.xy;
  way = vec2(way.x * cos(turn) + way.y * sin(turn), way.y * cos(turn) - way.x * sin(turn));
  // White ink takes the first colour, red, green and blue ink the others.
  vec4 ink = texture(_PatternTex, way * _PatternTexTiling.xy + _PatternCenter.xy + _PatternTexTiling.zw);
  float white = min(ink.r, min(ink.g, ink.b));
  vec4 color = _PatternColor0 * white + _PatternColor1 * (ink.r - white) + _PatternColor2 * (ink.g - white) +
               _PatternColor3 * (ink.b - white);
  dye = mix(dye, color.rgb, ink.a * color.a * _Pattern);
#endif
  vec4 cloth = Read_MainTex(s.Uv);
  s.Albedo = cloth.rgb * dye * _Color.rgb;
  s.Alpha = _Color.a;
}
