// What glows: the brightest parts of a picture.
property texture _MainTex = white
property float   _Threshold = 0.9          // pastel walls stay below it
state screen, cull none, ztest always, zwrite off
void Surface(inout SurfaceData s) {
  vec3 color = Read_MainTex(s.Uv).rgb;
  s.Albedo = color * smoothstep(_Threshold, 1.0, dot(color, vec3(0.4, 0.5, 0.1)));
}
