// Colours as painted, whatever the light.
#pragma colors painted

uniform sampler2D _MainTex;

void main()
{
    vec4 color = vec4(paint.rgb, 1);
#ifdef TEXTURED
    color.rgb *= texture(_MainTex, uv.xy).rgb;
#endif
    result = color;
}
