// Smoke and steam as other particles are, with the light of a lamp in them that stands near.
#define main sprite
#include Sprite
#undef main

#ifdef VERTEX

void main() { sprite(); }

#else

uniform vec4 _PointLight0Position; // w is its reach in metres
uniform vec4 _PointLight0Color;

void main()
{
    sprite();
#ifdef USE_SINGLEPASS_POINTLIGHT
    float fall = max(1.0 - distance(world, _PointLight0Position.xyz) / _PointLight0Position.w, 0.0);
    result.rgb += 0.4 * sqrt(_PointLight0Color.rgb) * fall * fall * fall * result.a;
#endif
}

#endif
