// An icon in its frame, which can flash up; on a canvas and in the room.
property color   _Color = 1 1 1 1
property texture _MainTex = white
property texture _MaskTex = white
property texture _OutlineTex = clear
property float   _FlashAmount = 0
state unlit, cull none, zwrite off, blend alpha, queue transparent
void Surface(inout SurfaceData s) {
  vec4 icon = Read_MainTex(s.Uv) * _Color, frame = Read_OutlineTex(s.Uv);
  icon.a *= Read_MaskTex(s.Uv).a;
  icon.rgb = mix(icon.rgb, vec3(1.0), _FlashAmount);
  s.Albedo *= mix(icon.rgb, frame.rgb, frame.a);
  s.Alpha *= max(icon.a, frame.a) * InClip();
}
