// A picture fills the whole target.
#pragma colors painted
#pragma queue Overlay
#pragma depth off
#pragma cull off
#pragma covers view

uniform sampler2D _MainTex;
uniform vec4 _Color;

void main()
{
    result = _Color;
#ifdef TEXTURED
    result *= texture(_MainTex, uv.xy);
#endif
}
