// Cardboard in the lower left corner of a picture; the rest stays as it is.
#pragma colors painted
#pragma queue Overlay
#pragma blend alpha
#pragma depth off
#pragma cull off
#pragma covers view

uniform sampler2D _SideTex;
uniform vec4 _SideShare; // of the picture: how wide and how high

void main()
{
    vec2 there = uv.xy / _SideShare.xy;
    result = vec4(texture(_SideTex, there).rgb, step(max(there.x, there.y), 1.0));
}
