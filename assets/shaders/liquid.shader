// A drink in its glass: layers from the bottom, a level surface that sloshes, and foam at its edge.
property float   _FillAmount = 0.5
property vector  _FillWorldPosition = 0 0 0 0   // a point of the surface, from the object's position
property float   _MiddleLayerRatio = 0.25
property float   _BottomLayerRatio = 0.25
property float   _OverfillLayerRatio = 0
property color   _TopLayerColor = 1 0 0 1
property color   _MiddleLayerColor = 0 1 0 1
property color   _BottomLayerColor = 0 0 1 1
property color   _OverfillLayerColor = 0 0 0 1
property float   _WobbleX = 0
property float   _WobbleZ = 0
property float   _LocalGravity = 0              // 1: the surface tilts with the glass
property float   _Height = 0.12                 // of a full glass
state cull none
void Surface(inout SurfaceData s) {
  vec3 way = s.Position - Origin.xyz - _FillWorldPosition.xyz;
  float above = _LocalGravity > 0.5 ? dot(way, Up.xyz) : way.y;
  above += way.x * _WobbleX + way.z * _WobbleZ;
  if (above > 0.0) discard;
  float depth = -above / _Height, full = max(1.0 - _FillAmount, 0.05);
  float part = clamp(1.0 - depth / full, 0.0, 1.0);        // 0 at the bottom, 1 at the surface
  vec3 color = _TopLayerColor.rgb;
  float middle = _BottomLayerRatio + _MiddleLayerRatio;
  color = mix(_MiddleLayerColor.rgb, color, smoothstep(middle - 0.04, middle + 0.04, part));
  color = mix(_BottomLayerColor.rgb, color, smoothstep(_BottomLayerRatio - 0.04, _BottomLayerRatio + 0.04, part));
  color = mix(color, _OverfillLayerColor.rgb, step(1.0 - _OverfillLayerRatio, part) * step(0.001, _OverfillLayerRatio));
  s.Albedo = color;
  s.Gloss = 0.5;
  if (!gl_FrontFacing) {                                   // what is seen from above is the surface
    s.Normal = vec3(0.0, 1.0, 0.0);
    s.Albedo = mix(color, vec3(1.0), 0.25);
  }
}
