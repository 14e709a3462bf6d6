// Clear and coloured glass.
property color   _Color = 1 1 1 0.3
property texture _MainTex = white
property float   _Gloss = 0.8
state zwrite off, blend alpha, queue transparent
void Surface(inout SurfaceData s) {
  vec4 color = Read_MainTex(s.Uv) * _Color;
  // Towards its edge the eye looks through more of it: so a bottle has a shape before a pale wall.
  vec3 eye = normalize(mix(-Forward.xyz, Eye.xyz - s.Position, Eye.w));
  float edge = 1.0 - abs(dot(normalize(s.Normal), eye));
  edge = smoothstep(0.25, 0.9, edge);
  s.Albedo *= color.rgb * mix(vec3(1.0), vec3(0.66, 0.8, 0.86), edge);
  s.Alpha = mix(color.a, max(color.a, 0.8), edge);
  s.Gloss = _Gloss;
  s.Felt = 0.4;
}
