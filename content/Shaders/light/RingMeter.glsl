// A ring that fills like a clock. What is painted counts; what is lacking isn't there.

#ifdef VERTEX

in float _Cutoff; // the share that lacks

void main()
{
    showAt(toWorld(corner));
#ifndef SHADOW
    normal = normalToWorld(cornerNormal);
    paint = vec4(linear(cornerColor.rgb), cornerColor.a);
    finish = cornerFinish.xyz;
    uv = vec4(corner, _Cutoff);
#endif
}

#else

vec4 filled()
{
    if (fract(atan(uv.x, uv.y) / 6.2831853 + 1.0) > 1.0 - uv.w) discard;
    return paint;
}

#define paint filled()
#include Lit
#endif
