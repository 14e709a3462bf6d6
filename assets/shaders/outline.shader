// Outlines, last step: lays the blurred mask around what is marked, and clears the marks.
property texture _MainTex = white
property color   _Color1 = 1 1 1 1     // near
property color   _Color2 = 1 1 1 1     // far
state screen, cull none, ztest always, zwrite off, blend alpha
state stencil test notequal reference 128 read 128 write 128 pass zero fail zero
void Surface(inout SurfaceData s) {
  float near = 1.0 - Read_MainTex(s.Uv).r;
  vec4 color = mix(_Color2, _Color1, smoothstep(0.2, 0.5, near));
  s.Albedo = color.rgb;
  s.Alpha = color.a * smoothstep(0.04, 0.3, near);
}
