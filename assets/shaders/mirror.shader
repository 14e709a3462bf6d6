// A camera's picture on a thing in the room, the wrong way round as mirrors have it.
property color   _Color = 1 1 1 1
property texture _MainTex = white
state unlit
void Surface(inout SurfaceData s) { s.Albedo *= Read_MainTex(vec2(1.0 - s.Uv.x, s.Uv.y)).rgb * _Color.rgb; }
