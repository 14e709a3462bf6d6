// Clear and coloured glass.
property color   _Color = 1 1 1 0.3
property texture _MainTex = white
property float   _Gloss = 0.8
state zwrite off, blend alpha, queue transparent
void Surface(inout SurfaceData s) {
  vec4 color = Read_MainTex(s.Uv) * _Color;
  s.Albedo *= color.rgb;
  s.Alpha = color.a;
  s.Gloss = _Gloss;
  s.Felt = 0.4;
}
