// A soft dark spot that lies exactly in the floor.
property color   _Color = 0.25 0.12 0.1 0.35
property texture _MainTex = white
state unlit, zwrite off, blend alpha, offset 4, queue transparent
void Surface(inout SurfaceData s) {
  s.Albedo *= _Color.rgb;
  s.Alpha *= Read_MainTex(s.Uv).a * _Color.a;
}
