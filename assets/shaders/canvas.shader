// Pictures, plain rectangles and letters on a canvas.
property color   _Color = 1 1 1 1
property texture _MainTex = white
state unlit, cull none, zwrite off, blend alpha, queue transparent
void Surface(inout SurfaceData s) {
  vec4 color = Read_MainTex(s.Uv) * _Color;
  s.Albedo *= color.rgb;
  s.Alpha *= color.a * InClip();
}
