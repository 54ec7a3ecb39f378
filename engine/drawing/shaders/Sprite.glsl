// Flat pictures, text and particles: colours as painted, blended over what lies behind.
#pragma colors painted
#pragma queue Transparent
#pragma blend alpha
#pragma cull off

uniform sampler2D _MainTex;

void main()
{
    vec4 color = paint;
#ifdef TEXTURED
    color *= texture(_MainTex, uv.xy);
#endif
    result = color;
}
