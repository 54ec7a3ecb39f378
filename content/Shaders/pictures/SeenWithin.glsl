// Pictures and writing that slide across a board: only what is between its sides is there.

#ifndef VERTEX
#define main showAll
#endif
#include Sprite
#ifndef VERTEX
#undef main

uniform vec4 _Across; // the way from the board's middle to its side, as one, and how far along that the middle lies

void main()
{
    if (abs(dot(world, _Across.xyz) - _Across.w) > 1.0) discard;
    showAll();
}

#endif
