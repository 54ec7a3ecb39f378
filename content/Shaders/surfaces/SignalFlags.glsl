// One flag out of many: its row says how it is divided, its column in which colours.

#ifdef VERTEX

in vec4 _RowIndex;
in vec4 _ColumnIndex;

void main()
{
    showAt(toWorld(corner));
#ifndef SHADOW
    normal = normalToWorld(cornerNormal);
    paint = cornerColor;
    finish = cornerFinish.xyz;
    uv = vec4(corner.xy, _RowIndex.x, _ColumnIndex.x);
#endif
}

#else

vec4 signal()
{
    vec2 place = uv.xy * vec2(2.2, 5.0); // along the flag from 0 to 1, up from -.5 to .5
    float other = uv.z < 0.5 ? step(0.5, place.x) : uv.z < 1.5 ? step(0.5, fract(place.x * 2.5)) : step(length(uv.xy - vec2(0.15, 0)), 0.052);
    vec3 cloth = uv.w < 0.5 ? vec3(0.114, 0.412, 0.588) : uv.w < 1.5 ? vec3(1.0, 0.816, 0.31) : vec3(0.949, 0.412, 0.31);
    return vec4(linear(mix(cloth, vec3(1.0, 0.98, 0.94), other)), paint.a);
}

#define paint signal()
#include Lit
#endif
