// Lays paint onto a picture wherever the mask is set.
#pragma colors painted
#pragma queue Overlay
#pragma depth off
#pragma cull off
#pragma covers view

uniform sampler2D _MainTex;
uniform sampler2D _MaskTex;
uniform sampler2D _FillTex;
uniform vec4 _Color;

void main()
{
    vec3 fresh = texture(_FillTex, uv.xy).rgb * _Color.rgb;
    result = vec4(mix(texture(_MainTex, uv.xy).rgb, fresh, texture(_MaskTex, uv.xy).r * _Color.a), 1);
}
