// Shows a texture as it is: mirrors, frozen pictures, signs that glow.
property color   _Color = 1 1 1 1
property texture _MainTex = white
property float   _Cull = 2
property float   _ZWrite = 1
property float   _SrcBlend = 1
property float   _DstBlend = 0
state unlit, tinted, cull _Cull, zwrite _ZWrite, blend _SrcBlend _DstBlend
void Surface(inout SurfaceData s) {
  vec4 color = Read_MainTex();
  s.Albedo *= color.rgb;
  s.Alpha *= color.a;
}
