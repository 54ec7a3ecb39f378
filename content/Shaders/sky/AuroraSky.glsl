// Adds a small picture to the sky, softly. Everything solid stands before it.
#pragma colors painted
#pragma queue Transparent
#pragma blend add
#pragma cull off

#ifdef VERTEX

void main()
{
    vec2 place = vec2((gl_VertexID << 1) & 2, gl_VertexID & 2);
    uv = vec4(place, 0, 0);
    gl_Position = vec4(place * 2.0 - 1.0, 0.99998, 1);
}

#else

uniform sampler2D _MainTex;

void main()
{
    // They come out as the last daylight goes.
    result = vec4(texture(_MainTex, uv.xy).rgb, smoothstep(0.17, 0.08, skyLight.r));
}

#endif
