// A warm rim around a thing: its own shape, a few pixels larger, drawn behind it.
#pragma colors painted
#pragma cull front

#ifdef VERTEX

in vec4 _Color;

uniform float _Width; // pixels

void main()
{
    showAt(toWorld(corner));
    vec2 outwards = (worldToClip * vec4(normalize(normalToWorld(cornerNormal)), 0)).xy;
    outwards /= max(length(outwards), 1e-5);
    gl_Position.xy += outwards * _Width * 2.0 * pixels.zw * gl_Position.w;
    paint = _Color;
    normal = normalToWorld(cornerNormal);
}

#else

void main()
{
#ifdef CLEAR
    if (abs(dot(normalize(normal), normalize(eye - world))) > 0.5) discard; // or it would look full
#endif
    result = vec4(paint.rgb, 1);
}

#endif
