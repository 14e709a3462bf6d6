// Makes a large picture small with soft edges, for icons: nine reads, transparent pixels do not count.
property texture _MainTex = white
state screen, cull none, ztest always, zwrite off
void Surface(inout SurfaceData s) {
  vec2 step = fwidth(s.Uv) / 3.0;
  vec4 sum = vec4(0.0);
  for (float y = -1.0; y < 1.5; y += 1.0)
    for (float x = -1.0; x < 1.5; x += 1.0) {
      vec4 color = Read_MainTex(s.Uv + vec2(x, y) * step);
      sum += vec4(color.rgb * color.a, color.a);
    }
  s.Albedo = sum.a > 0.0 ? sum.rgb / sum.a : vec3(0.0);
  s.Alpha = sum.a / 9.0;
}
