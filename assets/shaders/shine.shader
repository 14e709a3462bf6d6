// A band of light that passes over a picture: at 0 it has not come yet, at 1.5 it is gone.
property color   _Color = 1 1 1 1
property texture _MainTex = white
property float   _ShineLocation = 0
property float   _ShineWidth = 0.2
state unlit, cull none, zwrite off, blend alpha, queue transparent
void Surface(inout SurfaceData s) {
  vec4 color = Read_MainTex(s.Uv) * _Color;
  float way = abs((s.Uv.x + s.Uv.y) * 0.75 - _ShineLocation) / max(_ShineWidth, 0.001);
  s.Albedo = mix(s.Albedo * color.rgb, vec3(1.0), 0.7 * (1.0 - smoothstep(0.3, 1.0, way)) * step(0.001, _ShineLocation));
  s.Alpha *= color.a * InClip();
}
