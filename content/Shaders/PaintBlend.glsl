// Lays paint onto a picture wherever the mask is set.
#pragma colors painted
#pragma queue Overlay
#pragma depth off
#pragma cull off

#ifdef VERTEX

void main()
{
    vec2 place = vec2((gl_VertexID << 1) & 2, gl_VertexID & 2);
    uv = vec4(place, 0, 0);
    gl_Position = vec4(place * 2.0 - 1.0, 0, 1);
}

#else

uniform sampler2D _MainTex;
uniform sampler2D _MaskTex;
uniform sampler2D _FillTex;
uniform vec4 _Color;

void main()
{
    vec3 fresh = texture(_FillTex, uv.xy).rgb * _Color.rgb;
    result = vec4(mix(texture(_MainTex, uv.xy).rgb, fresh, texture(_MaskTex, uv.xy).r * _Color.a), 1);
}

#endif
