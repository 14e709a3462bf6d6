// A sticker on a garment under design. Its tiling's offset is its middle, in the garment's texture coordinates.
property texture _MainTex = clear
property float   _Rotation = 0
property texture _SplatMapTex = white
property float   _Cull = 2
property float   _ZWrite = 1
keyword _UNWRAP_ENABLED
state unlit, cull _Cull, zwrite _ZWrite, blend alpha, queue transparent
void Surface(inout SurfaceData s) {
  float turn = radians(_Rotation);
  vec2 way = s.Uv - _MainTexTiling.zw;
  way = vec2(way.x * cos(turn) + way.y * sin(turn), way.y * cos(turn) - way.x * sin(turn)) * _MainTexTiling.xy + 0.5;
  vec4 color = texture(_MainTex, way);
  vec2 inside = step(vec2(0.0), way) * step(way, vec2(1.0));
  s.Albedo = color.rgb;
  s.Alpha = color.a * inside.x * inside.y * Read_SplatMapTex(s.Uv).a;
}
