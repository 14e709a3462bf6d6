// A picture drawn in grey, coloured by three tones: black becomes the outline's, white the highlight's.
property texture _MainTex = white
property texture _SrcTex = white          // cuts it out
property color   _GrayscaleBaseColor = 1 1 1 1
property color   _GrayscaleHighlightColor = 1 1 1 1
property color   _GrayscaleOutlineColor = 0 0 0 1
keyword USE_GRAYSCALE_COLORING USE_VERTEX_COLORS
state unlit, cull none, zwrite off, blend alpha, queue transparent
void Surface(inout SurfaceData s) {
  vec4 color = Read_MainTex(s.Uv);
#ifdef USE_GRAYSCALE_COLORING
  float grey = dot(color.rgb, vec3(0.3, 0.59, 0.11)) * 2.0;
  color.rgb = grey < 1.0 ? mix(_GrayscaleOutlineColor.rgb, _GrayscaleBaseColor.rgb, grey)
                         : mix(_GrayscaleBaseColor.rgb, _GrayscaleHighlightColor.rgb, grey - 1.0);
#else
  color.rgb *= _GrayscaleBaseColor.rgb;
#endif
  s.Albedo = color.rgb * s.Tint.rgb;
  s.Alpha *= color.a * Read_SrcTex(s.Uv).a * InClip();
}
