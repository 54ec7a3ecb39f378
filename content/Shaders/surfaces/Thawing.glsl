// Snow and ice that go away in patches.

uniform float _Cutoff; // 0 all of it is there, 1 nothing

#define main wholeThing
#include Lit
#undef main

void main()
{
    vec2 place = world.xz * 6.0 + world.y * vec2(5.0, -4.0);
    if (0.05 + 0.9 * (0.7 * noise(place) + 0.3 * noise(place * 3.7)) < _Cutoff) discard;

    wholeThing();
}
