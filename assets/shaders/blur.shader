// One pass of a soft blur: four bilinear reads at growing distance.
property texture _MainTex = white
property float   _Offset = 1
state screen, cull none, ztest always, zwrite off
void Surface(inout SurfaceData s) {
  vec2 step = _Offset / vec2(textureSize(_MainTex, 0));
  vec4 sum = Read_MainTex(s.Uv + vec2(step.x, step.y)) + Read_MainTex(s.Uv + vec2(-step.x, step.y)) +
             Read_MainTex(s.Uv + vec2(step.x, -step.y)) + Read_MainTex(s.Uv + vec2(-step.x, -step.y));
  s.Albedo = sum.rgb * 0.25;
  s.Alpha = sum.a * 0.25;
}
