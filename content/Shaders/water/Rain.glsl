// Drops that end on what lies under them.

#ifndef VERTEX
#define main showDrop
#endif
#include Sprite
#ifndef VERTEX
#undef main

uniform sampler2D _CoverTex;    // how high everything stands, seen from above
uniform vec4 _CoverArea;        // the middle of what it shows (x, z), and its sides

void main()
{
    vec2 place = (world.xz - _CoverArea.xy) / _CoverArea.zw + 0.5;
    if (place == clamp(place, 0.0, 1.0) && texture(_CoverTex, place).r > world.y) discard;
    showDrop();
}

#endif
