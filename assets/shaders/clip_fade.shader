// A band of light along the height at which a doll is cut, laid over it as one more material.
property color _Color = 1 0.9 0.6 1
property float _ClipHeight = 0
property float _ClipReverse = 0    // 1: what lies below goes
property float _Width = 0.12       // metres
state unlit, zwrite off, blend alpha, queue transparent
void Surface(inout SurfaceData s) {
  float inside = (_ClipHeight - s.Position.y) * (_ClipReverse > 0.5 ? -1.0 : 1.0);
  s.Albedo = _Color.rgb;
  s.Alpha = _Color.a * smoothstep(-0.15 * _Width, 0.0, inside) * (1.0 - smoothstep(0.0, _Width, inside));
}
