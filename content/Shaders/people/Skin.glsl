// A hand through which one can still read what it is busy with.
// In the queue of the writing, so that the farther of both comes first.
#pragma queue 3005
#pragma blend alpha
#pragma depth on

#ifdef VERTEX
#include Avatar
#else

#define main wholeHand
#include Avatar
#undef main

uniform float _Thin; // 0 all of it is there, 1 a shadow of it

void main()
{
    wholeHand();
    result.a = 1.0 - 0.62 * _Thin;
}
#endif
