// Light in the air: densest in the beam's middle, thinner along its way, which is z.
#pragma colors painted
#pragma queue 3006
#pragma blend alpha

#ifdef VERTEX

in vec4 _Color;

void main()
{
    showAt(toWorld(corner));
    normal = normalToWorld(cornerNormal);
    paint = _Color;
    uv = vec4(corner, 0);
}

#else

void main()
{
    float middle = dot(normalize(normal), normalize(eye - world));
    result = vec4(paint.rgb, paint.a * 2.0 * middle * middle * smoothstep(3.6, 0.2, uv.z));
}

#endif
