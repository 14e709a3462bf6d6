// Letters in a scrolled window: only what lies between its lower and its upper edge is seen.
property color   _Color = 1 1 1 1
property texture _MainTex = white
property float   _PositionTop = 1000
property float   _PositionBottom = -1000
state unlit, cull none, zwrite off, blend alpha, queue transparent
void Surface(inout SurfaceData s) {
  if (s.Position.y < _PositionBottom || s.Position.y > _PositionTop) discard;
  vec4 color = Read_MainTex(s.Uv) * _Color;
  s.Albedo *= color.rgb;
  s.Alpha *= color.a;
}
