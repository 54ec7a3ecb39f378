// Painted by whoever puts it up: what is white as snow takes the first colour, all else the second. It fades in grain by grain.

#ifdef VERTEX

in vec4 _Color;
in vec4 _Color2;
in vec4 _EmissionColor;

void main()
{
    showAt(toWorld(corner));
#ifndef SHADOW
    normal = normalToWorld(cornerNormal);
    paint = vec4(linear(mix(_Color2.rgb, _Color.rgb, step(0.9, cornerColor.r)) + _EmissionColor.rgb), cornerColor.a);
    finish = cornerFinish.xyz;
    uv = vec4(corner, _Color.a);
#endif
}

#else

vec4 grained()
{
    if (fract(sin(dot(floor(gl_FragCoord.xy), vec2(12.9898, 78.233))) * 43758.5453) >= uv.w) discard;
    return paint;
}

#define paint grained()
#include Lit
#endif
