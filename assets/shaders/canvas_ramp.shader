// Undyed felt on a canvas, dyed by a ramp: its left end for black, its right end for white.
property texture _MainTex = white
property texture _ColorRampTex = white
state unlit, cull none, zwrite off, blend alpha, queue transparent
void Surface(inout SurfaceData s) {
  vec4 grey = Read_MainTex(s.Uv);
  s.Albedo *= Read_ColorRampTex(vec2(grey.g * 0.996 + 0.002, 0.5)).rgb;
  s.Alpha *= grey.a * InClip();
}
