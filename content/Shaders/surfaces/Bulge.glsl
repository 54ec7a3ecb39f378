// Rubber that swells around something inside it.

#ifdef VERTEX

in vec4 _Color;
in vec4 _ThickPos; // where that something is

const float Swelling = 0.075, Width = 0.17; // metres

void main()
{
    vec3 slack = toWorld(corner), outwards = normalToWorld(cornerNormal), way = slack - _ThickPos.xyz;
    float swelling = Swelling * exp(-dot(way, way) / (Width * Width));
    standAt(slack + outwards * swelling, _Color);
#ifndef SHADOW
    normal = normalize(outwards + (way - outwards * dot(way, outwards)) * (2.0 * swelling / (Width * Width)));
#endif
}

#else
#include Lit
#endif
