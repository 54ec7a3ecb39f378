// Flakes that stay behind when their globe is shaken, but never leave its glass.

#ifdef VERTEX

in vec4 _Color;
in vec4 _Globe; // where it stands, and its scale

const vec3 Middle = vec3(0, 0.15, 0);
const float Radius = 0.066;

void main()
{
    vec3 flake = vec3(placeX.w, placeY.w, placeZ.w), way = flake - _Globe.xyz - Middle * _Globe.w;
    vec3 kept = way * min(1.0, Radius * _Globe.w / max(length(way), 1e-4));
    standAt(toWorld(corner) + kept - way, _Color);
}

#else
#include Lit
#endif
