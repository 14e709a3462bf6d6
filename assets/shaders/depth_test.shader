// White wherever the bound depth buffer lets the nearest of all things through: tells whether it can be borrowed.
state screen, cull none, ztest less, zwrite off
void Surface(inout SurfaceData s) { s.Albedo = vec3(1.0); }
