// Lays a picture over the whole target, more or less of it.
property texture _MainTex = white
property float   _Opacity = 1
state screen, cull none, ztest always, zwrite off, blend alpha
void Surface(inout SurfaceData s) {
  s.Albedo = Read_MainTex(s.Uv).rgb;
  s.Alpha = _Opacity;
}
