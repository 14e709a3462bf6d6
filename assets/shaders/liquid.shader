// A drink in its glass: layers from the bottom, and a level surface that sloshes. The overfill layer lies lowest: it is the
// oldest, and runs out.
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
  float depth = -above / max(_Height, 0.001), full = max(1.0 - _FillAmount, 0.05);
  float part = clamp(1.0 - depth / full, 0.0, 1.0);        // 0 at the bottom, 1 at the surface
  // Where one layer ends they mix a little.
  vec3 ends = vec3(_OverfillLayerRatio);
  ends.yz += _BottomLayerRatio;
  ends.z += _MiddleLayerRatio;
  vec3 over = clamp((part - ends) / 0.09 + 0.5, 0.0, 1.0);
  over = mix(over * over * (3.0 - 2.0 * over), vec3(1.0), vec3(lessThan(ends, vec3(0.001))));
  vec3 color = mix(_OverfillLayerColor.rgb, _BottomLayerColor.rgb, over.x);
  color = mix(color, _MiddleLayerColor.rgb, over.y);
  color = mix(color, _TopLayerColor.rgb, over.z);
  s.Gloss = 0.5;
  if (gl_FrontFacing) {
    color = mix(color, vec3(1.0), 0.35 * smoothstep(-0.005, -0.001, above));   // the light caught at its edge
  } else {                                                 // what is seen from above is the surface
    s.Normal = vec3(0.0, 1.0, 0.0);
    color = mix(color, vec3(1.0), 0.22);
  }
  s.Albedo = color;
}
