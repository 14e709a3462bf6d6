// Outlines, second step: marks the pixels that the outline must leave alone: the whole shape, or there would be a line
// across it where something covers its rest. The highest bit of the stencil is theirs.
state unlit, cull none, ztest always, zwrite off, colors 0, stencil test always reference 128 read 128 write 128 pass replace
void Surface(inout SurfaceData s) {}
