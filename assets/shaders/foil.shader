// A sticker of foil, for garments under design as "sticker": it shines in all colours from corner to corner.
property texture _MainTex = white
property float   _Rotation = 0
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
  vec3 foil = 0.62 + 0.38 * cos(6.2832 * ((way.x + way.y) * 0.8 + vec3(0.0, 0.33, 0.67)));
  s.Albedo = mix(foil, vec3(1.0), 0.25 * color.g);
  s.Alpha = color.a * inside.x * inside.y;
}
