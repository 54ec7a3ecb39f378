// Adds a picture to the whole view.
#pragma colors painted
#pragma queue Overlay
#pragma blend add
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
uniform vec4 _Color;

void main() { result = vec4(texture(_MainTex, uv.xy).rgb * _Color.rgb, 1); }

#endif
