// A beam that pulls: bands of light run home along it, on a long beam as on a short one.
#pragma colors painted
#pragma queue 3003
#pragma blend alpha

#ifdef VERTEX

in vec4 _Color;

void main()
{
    showAt(toWorld(corner));
    paint = _Color;
    uv = vec4(length(world - toWorld(vec3(0))), 0, 0, 0);
}

#else

void main()
{
    float band = smoothstep(0.18, 0.42, abs(fract(uv.x * 7.0 + time * 2.5) - 0.5));
    result = vec4(mix(paint.rgb, vec3(1), band), paint.a * (0.35 + 0.65 * band));
}

#endif
