// Cloth that thins out from the cuff on, so that one sees what the hand does behind it.
// In the queue of the writing, so that the farther of both comes first.
#pragma queue 3005
#pragma blend alpha
#pragma depth on

#ifdef VERTEX
#include Avatar
#else

#define main wholeCloth
#include Avatar
#undef main

uniform float _Thin;  // 0 all of it is there, 1 hardly anything
uniform float _Sheer; // the same, of the hand

void main()
{
    wholeCloth();
    result.a = 1.0 - _Thin * max(0.92 * smoothstep(-0.13, -0.27, uv.z), 0.75 * _Sheer);
    if (result.a < 0.1) discard;
}
#endif
