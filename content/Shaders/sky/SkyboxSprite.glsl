// Pictures on the sky: moons, islands, signs of stars. Everything else stands before them.
#pragma queue Transparent
#pragma blend premultiplied
#pragma cull off

#ifdef VERTEX

uniform mat4 _SkyViewMatrix; // a sphere around the viewer

void main()
{
    showAt((_SkyViewMatrix * vec4(corner, 1)).xyz);
    gl_Position.z = 0.99998 * gl_Position.w;
    uv = cornerUv;
}

#else

uniform sampler2D _MainTex;
#ifdef STARS
uniform float _Stars;
#endif

void main()
{
    vec4 color = texture(_MainTex, uv.xy);
#ifdef STARS
    color.a *= _Stars * (0.75 + 0.25 * sin(time * 1.7 + uv.x * 900.0));
#endif
    result = vec4(color.rgb * color.a, color.a);
}

#endif
