#include "render/models/shader_text.h"

const std::string_view ShaderText::Common = R"(
layout(std140) uniform Frame {
  mat4 ViewProjection;
  vec4 Eye;                // w: 1 in perspective, 0 when all rays are parallel
  vec4 Forward;
  vec4 Sun;                // towards it
  vec4 SunColor;           // w: size of the shadow map's pixels
  vec4 ShadowRows[3];      // from the world into the shadow map; all 0 without one, so that everything is lit
  float MoreOcclusion;     // 0: as baked
  vec4 LightPlace[8];      // w: 1 / range squared, 0 for directional ones
  vec4 LightColor[8];
  vec4 LightForward[8];    // w: cosine of half the cone, -2 for those without
};

// All colours are sRGB-encoded. Lit surfaces are decoded once, lit and encoded.
struct SurfaceData {
  vec2 Uv;
  vec2 Uv1;
  vec4 Tint;         // vertex colour, tinted; on lit surfaces its alpha is baked occlusion
  vec3 Position;     // in the world
  vec3 Normal;
  vec3 Albedo;       // begins as the tint
  float Alpha;
  float Occlusion;   // 1: none
  float Felt;        // soft light around the edges
  float Gloss;       // highlight: wood 0.15, glaze 0.45, eyes 1.2
  vec3 Glow;         // added light of its own
};

vec3 Decode(vec3 c) { return c * (c * (c * 0.3053 + 0.6822) + 0.0125); }
// True mid tones, a soft shoulder, encoded.
vec3 Tone(vec3 x) {
  vec3 q = sqrt(x);
  return q * (0.856 * q + 0.634) / (1.0 + q * (1.05 * q - 0.396));
}

#if defined(LIT)
uniform highp sampler2DShadow ShadowMap;

// What falls on a place, whatever it is made of.
struct Lighting {
  vec3 Light;
  vec3 Blush;       // warmth where light turns into shade
  float Rim;        // for felt
  float Highlight;  // for gloss
};
// By the cosines between the surface's normal, the way to the sun and the way to the eye.
Lighting LightAt(float normalSun, float normalEye, float sunEye, vec3 ambient, float shadow) {
  float wrap = clamp(normalSun * (1.0 / 1.35) + 0.35 / 1.35, 0.0, 1.0);
  float turned = clamp(normalSun * (1.0 / 0.35) + 0.1 / 0.35, 0.0, 1.0);
  wrap *= wrap;
  float lit = wrap * mix(1.0, shadow, turned * turned * (3.0 - 2.0 * turned));
  float blush = (1.0 - abs(2.0 * lit - 1.0)) * wrap * min(SunColor.r, 1.0);
  float rim = 1.0 - max(normalEye, 0.0);
  float h = max((normalSun + normalEye) * inversesqrt(max(2.0 + 2.0 * sunEye, 0.00001)), 0.0);
  h *= h; h *= h; h *= h; h *= h;
  return Lighting(ambient + SunColor.rgb * lit, vec3(0.10, 0.03, 0.015) * blush, rim * rim * rim, h * h * h * shadow);
}
#endif
)";

// The CPU reads a uniform anew for each pixel, and takes as long for four numbers as for the light of a lamp: so what
// can be worked out here is handed on.
//
// Stickers, fades and outline masks draw the same triangles again, with other programs, and must hit the same pixels:
// so all programs share this text, word by word, and the position is invariant.
const std::string_view ShaderText::Vertex = R"(
invariant gl_Position;
uniform vec4 Draw[12];     // rows of the pose, light from all around, place in the lightmap, 1 / scale squared
uniform int DrawLights;    // four bits for each of the lights above that reaches it: 8 and its number
#if defined(TINTED) && !defined(SHADED_AT_VERTICES)
uniform vec4 _Color;
#endif
#if defined(PICTURED)
uniform vec4 _MainTexTiling;
#endif

layout(location = 0) in vec3 a_Position;
layout(location = 1) in vec3 a_Normal;
layout(location = 2) in vec4 a_Tint;
layout(location = 3) in vec2 a_Uv;
layout(location = 4) in vec2 a_Uv1;
#if defined(SKINNED)
layout(location = 5) in vec4 a_Bones;
layout(location = 6) in vec4 a_Weights;
layout(std140) uniform Pose { vec4 Bones[768]; };
#elif defined(INSTANCED)
layout(location = 7) in vec4 a_Row0;
layout(location = 8) in vec4 a_Row1;
layout(location = 9) in vec4 a_Row2;
#endif

out vec2 v_Uv;
out vec2 v_Uv1;
out vec2 v_MainUv;
out vec4 v_Tint;
out vec3 v_Position;
out vec3 v_Normal;
out vec3 v_Ambient;
out vec3 v_Shadow;
out vec3 v_Eye;            // the way to it
out vec2 v_ToSun;          // how far the normal and the way to the eye lead there
out vec2 v_Local;
out vec2 v_Sheen;          // coarse: rim and highlight; then v_Ambient holds all the light
out vec3 v_Sunshine;       // plain: what is added to that where no shadow falls
// Shaded here, too, these two are no light, but the surface's colours in it.

void main() {
  vec4 row0, row1, row2;
#if defined(SKINNED)
  ivec4 at = ivec4(a_Bones + 0.5) * 3;
  row0 = Bones[at.x] * a_Weights.x + Bones[at.y] * a_Weights.y + Bones[at.z] * a_Weights.z + Bones[at.w] * a_Weights.w;
  row1 = Bones[at.x + 1] * a_Weights.x + Bones[at.y + 1] * a_Weights.y + Bones[at.z + 1] * a_Weights.z +
         Bones[at.w + 1] * a_Weights.w;
  row2 = Bones[at.x + 2] * a_Weights.x + Bones[at.y + 2] * a_Weights.y + Bones[at.z + 2] * a_Weights.z +
         Bones[at.w + 2] * a_Weights.w;
#elif defined(INSTANCED)
  row0 = a_Row0; row1 = a_Row1; row2 = a_Row2;
#else
  row0 = Draw[0]; row1 = Draw[1]; row2 = Draw[2];
#endif
  vec4 local = vec4(a_Position, 1.0);
  vec3 world = vec3(dot(row0, local), dot(row1, local), dot(row2, local));
  gl_Position = ViewProjection * vec4(world, 1.0);
#if defined(SCREEN)
  gl_Position = vec4(a_Position.xy, -1.0, 1.0);
#elif defined(_UNWRAP_ENABLED)
  gl_Position = vec4(a_Uv * 2.0 - 1.0, 0.0, 1.0);
#endif
#if !defined(DEPTH_ONLY)
  v_Uv = a_Uv;
  v_Uv1 = a_Uv1 * Draw[10].xy + Draw[10].zw;
#if defined(PICTURED)
  v_MainUv = a_Uv * _MainTexTiling.xy + _MainTexTiling.zw;
#endif
  v_Tint = a_Tint;
#if defined(TINTED) && defined(LIT)
  v_Tint.rgb *= _Color.rgb;
#elif defined(TINTED)
  v_Tint *= _Color;
#endif
  v_Position = world;
  v_Local = a_Position.xy;
  vec3 normal = a_Normal * Draw[11].xyz;
  normal = vec3(dot(row0.xyz, normal), dot(row1.xyz, normal), dot(row2.xyz, normal));
#if defined(LIT)
  v_Tint.a *= max(0.0, mix(1.0, a_Tint.a, MoreOcclusion));
  normal = normalize(normal);
  vec4 n = vec4(normal, 1.0);
  vec4 pairs = n.xyzz * n.yzzx;
  vec3 ambient = vec3(dot(Draw[3], n), dot(Draw[4], n), dot(Draw[5], n)) +
                 vec3(dot(Draw[6], pairs), dot(Draw[7], pairs), dot(Draw[8], pairs)) +
                 Draw[9].xyz * (n.x * n.x - n.y * n.y);
  for (int lights = DrawLights; lights != 0; lights = lights >> 4 & 0x0FFFFFFF) {
    int i = lights & 7;
    vec3 way = LightPlace[i].xyz - world * step(0.0000001, LightPlace[i].w);
    float squared = dot(way, way), part = squared * LightPlace[i].w;
    way *= inversesqrt(max(squared, 0.000001));
    float fade = LightPlace[i].w > 0.0 ? max(0.0, 1.0 - part * part) / (1.0 + 25.0 * part) : 1.0;
    fade *= LightForward[i].w < -1.5 ? 1.0 : smoothstep(LightForward[i].w, mix(LightForward[i].w, 1.0, 0.3),
                                                       -dot(way, LightForward[i].xyz));
    float facing = clamp((dot(way, normal) + 0.35) / 1.35, 0.0, 1.0);
    ambient += LightColor[i].rgb * (fade * facing * facing);
  }
  v_Ambient = max(ambient, vec3(0.0));
  vec4 place = vec4(world, 1.0);
  v_Shadow = vec3(dot(ShadowRows[0], place), dot(ShadowRows[1], place), dot(ShadowRows[2], place));
  v_Eye = mix(-Forward.xyz, Eye.xyz - world, Eye.w);
  v_ToSun = vec2(dot(normal, Sun.xyz), dot(v_Eye, Sun.xyz));
#if defined(LIT_AT_VERTICES)
  float perEye = inversesqrt(dot(v_Eye, v_Eye));
  float normalEye = dot(normal, v_Eye) * perEye, sunEye = v_ToSun.y * perEye;
  vec3 around = v_Ambient * v_Tint.a;
#if defined(COARSE)
  Lighting light = LightAt(v_ToSun.x, normalEye, sunEye, around, textureLod(ShadowMap, v_Shadow, 0.0));
  v_Ambient = light.Light + light.Blush;
#else
  Lighting light = LightAt(v_ToSun.x, normalEye, sunEye, around, 1.0);
  v_Ambient = LightAt(v_ToSun.x, normalEye, sunEye, around, 0.0).Light;
  v_Sunshine = light.Light + light.Blush - v_Ambient;
#endif
  v_Sheen = vec2(light.Rim, light.Highlight);
#if defined(SHADED_AT_VERTICES)
  SurfaceData s = SurfaceData(a_Uv, v_Uv1, v_Tint, world, normal, v_Tint.rgb, 1.0, v_Tint.a, 0.0, 0.0, vec3(0.0));
  Surface(s);
  vec3 albedo = Decode(s.Albedo), seen = albedo + (albedo * 0.6 + 0.12) * (light.Rim * s.Felt);
  vec3 highlight = vec3(light.Highlight * s.Gloss);
#if defined(COARSE)
  v_Ambient = Tone(v_Ambient * seen + highlight + s.Glow);
#else
  v_Ambient = v_Ambient * seen + s.Glow;
  v_Sunshine = v_Sunshine * seen + highlight;
#endif
#endif
#endif
#if !defined(PLAIN)
  v_Shadow.xy -= 0.5 * SunColor.w;  // between two pixels that are read
#endif
#endif
  v_Normal = normal;
#endif
}
)";

const std::string_view ShaderText::Fragment = R"(
uniform vec4 Clip;    // of a canvas: left, bottom, right, top
uniform vec4 Origin;  // where the thing stands
uniform vec4 Up;      // and what is up for it

in vec2 v_Uv;
in vec2 v_Uv1;
in vec2 v_MainUv;
in vec4 v_Tint;
in vec3 v_Position;
in vec3 v_Normal;
in vec3 v_Ambient;
in vec3 v_Shadow;
in vec3 v_Eye;
in vec2 v_ToSun;
in vec2 v_Local;
in vec2 v_Sheen;
in vec3 v_Sunshine;
out vec4 o_Color;

vec4 ReadTiled(sampler2D picture, vec4 tiling, vec2 uv) {
  uv = uv * tiling.xy + tiling.zw;
#if defined(SCREEN)
  // At a lower render scale only a part of the picture is in use; what lies beside it is left from other frames.
  vec2 margin = 0.5 / vec2(textureSize(picture, 0)), end = tiling.zw + tiling.xy;
  uv = clamp(uv, min(tiling.zw, end) + margin, max(tiling.zw, end) - margin);
#endif
  return texture(picture, uv);
}
// 1 inside the canvas's clip rectangle.
float InClip() {
#if defined(CLIPPED)
  vec2 inside = step(Clip.xy, v_Local) * step(v_Local, Clip.zw);
  return inside.x * inside.y;
#else
  return 1.0;
#endif
}
)";

const std::string_view ShaderText::FragmentMain = R"(
#if defined(LIGHTMAPPED)
uniform sampler2D Lightmap;
#endif

void main() {
#if defined(SHADED_AT_VERTICES) && defined(COARSE)
  o_Color = vec4(v_Ambient, 1.0);
#elif defined(SHADED_AT_VERTICES)
  o_Color = vec4(Tone(v_Ambient + v_Sunshine * textureLod(ShadowMap, v_Shadow, 0.0)), 1.0);
#else
  SurfaceData s;
  s.Uv = v_Uv;
  s.Uv1 = v_Uv1;
  s.Tint = v_Tint;
  s.Position = v_Position;
  s.Normal = v_Normal;
  s.Albedo = v_Tint.rgb;
  s.Felt = 0.0;
  s.Gloss = 0.0;
  s.Glow = vec3(0.0);
#if defined(LIT)
  s.Alpha = 1.0;
  s.Occlusion = v_Tint.a;
  Surface(s);
#if defined(COARSE)
  Lighting light = Lighting(v_Ambient, vec3(0.0), v_Sheen.x, v_Sheen.y);
#elif defined(LIT_AT_VERTICES)
  float shadow = textureLod(ShadowMap, v_Shadow, 0.0);
  Lighting light = Lighting(v_Ambient + v_Sunshine * shadow, vec3(0.0), v_Sheen.x, v_Sheen.y * shadow);
#else
  vec3 ambient = v_Ambient * s.Occlusion;
#if defined(LIGHTMAPPED)
  ambient *= Decode(texture(Lightmap, v_Uv1).rgb) * 2.0;
#endif
#if defined(PLAIN)
  float shadow = textureLod(ShadowMap, v_Shadow, 0.0);
#else
  float shadow = 0.5 * (textureLod(ShadowMap, v_Shadow, 0.0) + textureLodOffset(ShadowMap, v_Shadow, 0.0, ivec2(1)));
#endif
#if defined(OWN_NORMAL)
  float toSun = dot(s.Normal, Sun.xyz);
#else
  float toSun = v_ToSun.x;
#endif
  float perNormal = inversesqrt(dot(s.Normal, s.Normal)), perEye = inversesqrt(dot(v_Eye, v_Eye));
  Lighting light = LightAt(toSun * perNormal, dot(s.Normal, v_Eye) * perNormal * perEye, v_ToSun.y * perEye, ambient,
                           shadow);
#endif
  vec3 albedo = Decode(s.Albedo);
  float highlight = light.Highlight * s.Gloss;
  vec3 color = albedo * (light.Light + light.Blush) + (albedo * 0.6 + 0.12) * light.Light * (light.Rim * s.Felt);
  o_Color = vec4(Tone(color + highlight + s.Glow), max(s.Alpha, min(highlight, 1.0)));  // highlights stand on clear glass
#else
  s.Alpha = v_Tint.a;
  s.Occlusion = 1.0;
  Surface(s);
  o_Color = vec4(s.Albedo, s.Alpha);
#endif
#endif
}
)";
