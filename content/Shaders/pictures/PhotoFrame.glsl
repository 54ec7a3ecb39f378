// A frame around a photo: whatever its picture leaves open stays as it is.
#pragma colors painted
#pragma queue Overlay
#pragma blend alpha
#pragma depth off
#pragma cull off
#pragma covers view

uniform sampler2D _FrameTex;
uniform vec4 _FrameArea; // of the texture: its lower left corner and its size

void main() { result = texture(_FrameTex, _FrameArea.xy + _FrameArea.zw * uv.xy); }
