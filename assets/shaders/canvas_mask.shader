// The shape of a mask: marks where its picture is solid, however faint it is drawn.
property texture _MainTex = white
state unlit, cull none, zwrite off, queue transparent
void Surface(inout SurfaceData s) {
  if (Read_MainTex(s.Uv).a * InClip() < 0.5) discard;
}
