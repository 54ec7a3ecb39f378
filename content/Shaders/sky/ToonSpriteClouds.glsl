// Flat clouds that drift around the viewer, in the light of the sky.
#pragma queue Transparent
#pragma blend premultiplied
#pragma cull off

#ifdef VERTEX

uniform mat4 _SkyViewMatrix;   // a sphere around the viewer
uniform vec4 _RotationParams;  // z: radians a second

void main()
{
    float turn = time * _RotationParams.z, s = sin(turn), c = cos(turn);
    showAt((_SkyViewMatrix * vec4(corner.x * c - corner.z * s, corner.y, corner.x * s + corner.z * c, 1)).xyz);
    gl_Position.z = 0.99998 * gl_Position.w;
    uv = cornerUv;
}

#else

uniform sampler2D _MainTex;

void main()
{
    vec4 color = texture(_MainTex, uv.xy);
    result = vec4(film(linear(color.rgb) * (horizon + 0.4 * sunColor)) * color.a, color.a);
}

#endif
