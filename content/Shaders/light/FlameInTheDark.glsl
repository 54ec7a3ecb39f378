// Fire in the dark: it only adds light.

#ifndef VERTEX
#define main burnByDay
#endif
#include Flame
#pragma blend add

#ifndef VERTEX
#undef main

void main()
{
    result = vec4(paint.rgb, 0.5 * smoothstep(0.0, 0.7, facing()));
}

#endif
