// All shades of a colour, from pale to full and from dark to bright; or all hues side by side.

#ifdef VERTEX

in vec4 _Color;
uniform vec4 _FieldSize; // width and height in metres, around the middle

void main()
{
    showAt(toWorld(corner));
#ifndef SHADOW
    normal = normalToWorld(cornerNormal);
    paint = vec4(_Color.rgb, 1);
    finish = vec3(0.2, 0.25, 0);
    uv = vec4(corner.xy / _FieldSize.xy + 0.5, 0, 0);
#endif
}

#else

vec4 shade()
{
    vec2 at = clamp(uv.xy, 0.0, 1.0);
#ifdef ALL_HUES
    vec3 color = clamp(abs(fract(at.x + vec3(1, 0.6667, 0.3333)) * 6.0 - 3.0) - 1.0, 0.0, 1.0);
#else
    vec3 color = at.y * mix(vec3(1), paint.rgb, at.x);
#endif
    return vec4(linear(color), 1);
}

#define paint shade()
#include Lit
#endif
