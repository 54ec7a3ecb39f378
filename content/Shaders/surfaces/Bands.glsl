// Light bands around a rail. The offset of the main texture runs them along it.

#ifdef VERTEX

in vec4 _Color;
in vec4 _MainTex_ST;

void main()
{
    standAt(toWorld(corner), _Color);
#ifndef SHADOW
    uv = vec4(corner.z, _MainTex_ST.w, 0, 0);
#endif
}

#else

const float Bands = 9.0; // in a metre

vec4 banded()
{
    float place = uv.x * Bands - uv.y, soft = fwidth(place), band = abs(fract(place) * 2.0 - 1.0);
    return vec4(mix(paint.rgb, vec3(1), 0.75 * smoothstep(0.5 - soft, 0.5 + soft, band)), paint.a);
}

#define paint banded()
#include Lit
#endif
