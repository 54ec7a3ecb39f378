// What is worn on a sleeve, and thins out with it.
#pragma queue 3005
#pragma blend alpha
#pragma depth on

uniform float _Thin; // 0 all of it is there, 1 nothing

#define main wholeThing
#include Lit
#undef main

void main()
{
    wholeThing();
    result.a = 1.0 - _Thin;
    if (result.a < 0.02) discard;
}
