// Any thing as if it were a balloon: its edges are full of air, and it shines.

#ifdef VERTEX

in vec4 _Color;

const float Air = 0.006; // metres

void main()
{
    vec3 outwards = normalToWorld(cornerNormal);
    float size = length(outwards);
    standAt(toWorld(corner) + outwards * (Air / max(size, 1e-4)) * min(length(cornerNormal), 1.0), _Color);
#ifndef SHADOW
    paint.a = mix(0.7, 1.0, paint.a);
    finish = vec3(0.95, max(finish.y, 0.18), max(finish.z, 0.5));
#endif
}

#else
#include Lit
#endif
