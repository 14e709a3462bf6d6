// A picture with its glow; the brighter of both stays below white.
property texture _MainTex = white
property texture _GlowTex = black
property float   _Strength = 1
state screen, cull none, ztest always, zwrite off
void Surface(inout SurfaceData s) {
  vec4 color = Read_MainTex(s.Uv);
  vec3 glow = Read_GlowTex(s.Uv).rgb * _Strength;
  s.Albedo = 1.0 - (1.0 - color.rgb) * (1.0 - min(glow, vec3(1.0)));
  s.Alpha = color.a;
}
