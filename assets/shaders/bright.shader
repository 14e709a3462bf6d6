// What glows: the brightest parts of a picture.
property texture _MainTex = white
property float   _Threshold = 0.75
state screen, cull none, ztest always, zwrite off
void Surface(inout SurfaceData s) {
  vec3 color = Read_MainTex(s.Uv).rgb;
  s.Albedo = color * smoothstep(_Threshold, 1.0, max(color.r, max(color.g, color.b)));
}
