// Things in a scrolled window: only what lies between its left and its right edge is seen.
property color   _Color = 1 1 1 1
property texture _MainTex = white
property float   _PositionTop = -1000
property float   _PositionBottom = 1000
state unlit, cull none, zwrite off, blend alpha, queue transparent
void Surface(inout SurfaceData s) {
  if (s.Position.x < _PositionTop || s.Position.x > _PositionBottom) discard;
  vec4 color = Read_MainTex(s.Uv) * _Color;
  s.Albedo *= color.rgb;
  s.Alpha *= color.a;
}
