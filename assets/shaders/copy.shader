// Shows a picture as it is, over the whole target.
property texture _MainTex = white
state screen, cull none, ztest always, zwrite off
void Surface(inout SurfaceData s) {
  vec4 color = Read_MainTex(s.Uv);
  s.Albedo = color.rgb;
  s.Alpha = color.a;
}
