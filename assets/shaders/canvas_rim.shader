// What is dark in a picture, in one colour on a canvas: the rim round a doll, whose blurred edge becomes a clear one.
property texture _MainTex = white
state unlit, cull none, zwrite off, blend alpha, queue transparent
void Surface(inout SurfaceData s) { s.Alpha *= smoothstep(0.02, 0.3, 1.0 - Read_MainTex(s.Uv).r) * InClip(); }
