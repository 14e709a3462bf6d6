// Steam, sparks, smoke: soft pictures without light, tinted by each particle.
property color   _Color = 1 1 1 1
property texture _MainTex = white
property float   _SrcBlend = 5
property float   _DstBlend = 10
state unlit, cull none, zwrite off, blend _SrcBlend _DstBlend, queue transparent
void Surface(inout SurfaceData s) {
  vec4 color = Read_MainTex(s.Uv) * _Color;
  s.Albedo *= color.rgb;
  s.Alpha *= color.a;
}
