// Makes a picture up to three times smaller, with soft edges, for icons. What was drawn over transparent black is
// darkened by its alpha; the result is not.
property texture _MainTex = white
state screen, cull none, ztest always, zwrite off
void Surface(inout SurfaceData s) {
  vec2 step = fwidth(s.Uv) / 4.0;
  vec4 sum = Read_MainTex(s.Uv + step) + Read_MainTex(s.Uv - step) + Read_MainTex(s.Uv + vec2(step.x, -step.y)) +
             Read_MainTex(s.Uv + vec2(-step.x, step.y));
  s.Albedo = sum.rgb / max(sum.a, 0.001);
  s.Alpha = sum.a / 4.0;
}
