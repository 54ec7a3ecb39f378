// A ground of nothing but lines, which end in the distance.
#pragma colors painted

#ifdef VERTEX

in vec4 _Color;

void main()
{
    vec3 place = toWorld(corner);
    showAt(place);
#ifndef SHADOW
    paint = _Color;
    uv = vec4(place, 0);
#endif
}

#else

uniform vec4 _BackgroundColor;

void main()
{
    vec2 away = abs(fract(uv.xz - 0.5) - 0.5) / fwidth(uv.xz);
    float line = 1.0 - smoothstep(0.7, 1.7, min(away.x, away.y));
    result = vec4(mix(_BackgroundColor.rgb, paint.rgb, line * smoothstep(14.0, 3.0, length(uv.xz))), 1);
}

#endif
