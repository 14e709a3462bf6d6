// A picture with its glow, which only shows on what is darker than itself: pale walls do not bleach.
property texture _MainTex = white
property texture _GlowTex = black
property float   _Strength = 1
state screen, cull none, ztest always, zwrite off
void Surface(inout SurfaceData s) {
  vec4 color = Read_MainTex(s.Uv);
  vec3 more = max(Read_GlowTex(s.Uv).rgb - color.rgb * color.rgb, 0.0);
  s.Albedo = color.rgb + (1.0 - color.rgb) * min(more * 0.6 * _Strength, 1.0);
  s.Alpha = color.a;
}
