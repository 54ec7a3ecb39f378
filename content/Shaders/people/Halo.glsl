// Light that a thing throws about itself: its own shape, a finger wider, and soft towards the edge.
#pragma colors painted
#pragma queue 3004
#pragma blend add

#ifdef VERTEX

in vec4 _Color;

void main()
{
    showAt(toWorld(corner + 0.01 * cornerNormal));
    normal = normalToWorld(cornerNormal);
    paint = _Color;
}

#else

void main()
{
    float middle = max(dot(normalize(normal), normalize(eye - world)), 0.0);
    result = vec4(paint.rgb, 0.28 * paint.a * middle * middle * middle);
}

#endif
