// A thing as it would be: see-through in the middle, clear at its edges, breathing a little.
#pragma colors painted
#pragma queue 3004
#pragma blend alpha

#ifdef VERTEX

in vec4 _Color;

void main()
{
    showAt(toWorld(corner));
    normal = normalToWorld(cornerNormal);
    paint = vec4(mix(_Color.rgb, cornerColor.rgb, 0.25), _Color.a);
}

#else

void main()
{
    float rim = 1.0 - abs(dot(normalize(normal), normalize(eye - world)));
    rim *= rim;
    float breath = 0.5 + 0.5 * sin(time * 5.0);
    result = vec4(mix(paint.rgb, vec3(1), 0.7 * rim), paint.a * (0.5 + 0.12 * breath + 0.5 * rim));
}

#endif
