// Outlines, first step: the visible part of what is outlined, black in a white mask.
state unlit, cull none, zwrite off
void Surface(inout SurfaceData s) { s.Albedo = vec3(0.0); }
