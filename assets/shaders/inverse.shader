// Dark becomes light; its alpha stays.
property texture _MainTex = white
state screen, cull none, ztest always, zwrite off
void Surface(inout SurfaceData s) {
  vec4 color = Read_MainTex(s.Uv);
  s.Albedo = 1.0 - color.rgb;
  s.Alpha = color.a;
}
