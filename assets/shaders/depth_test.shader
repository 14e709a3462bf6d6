// White where the depth buffer still holds what was drawn.
state screen, cull none, ztest less, zwrite off
void Surface(inout SurfaceData s) { s.Albedo = vec3(1.0); }
