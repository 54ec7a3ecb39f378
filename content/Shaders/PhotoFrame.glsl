// A frame around a photo: whatever its picture leaves open stays as it is.
#pragma colors painted
#pragma queue Overlay
#pragma blend alpha
#pragma depth off
#pragma cull off
#pragma covers view

uniform sampler2D _FrameTex;

void main() { result = texture(_FrameTex, uv.xy); }
