// One flat colour, whatever the model is painted with: the shape of a doll for its icon's outline.
property color _Color = 1 1 1 1
property float _Cull = 2
state unlit, cull _Cull
void Surface(inout SurfaceData s) {
  s.Albedo = _Color.rgb;
  s.Alpha = _Color.a;
}
