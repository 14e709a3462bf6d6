// Undyed felt in the room, dyed by a ramp.
property texture _MainTex = white
property texture _RampTex = white
property float   _Felt = 1
void Surface(inout SurfaceData s) {
  s.Albedo *= Read_RampTex(vec2(Read_MainTex(s.Uv).g * 0.996 + 0.002, 0.5)).rgb;
  s.Felt = _Felt;
}
