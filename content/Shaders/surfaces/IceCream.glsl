// What is mixed into ice cream: its row says how (0 nothing, 1 specks, 2 chips, 3 a ripple), its column in which colour.

#ifdef VERTEX

in vec4 _Color;
in vec4 _RowIndex;
in vec4 _ColumnIndex;

void main()
{
    standAt(toWorld(corner), _Color);
#ifndef SHADOW
    uv = vec4(corner, _RowIndex.x * 4.0 + _ColumnIndex.x);
#endif
}

#else

// 1 inside of a bit, of which each cell of that size (in metres) holds one somewhere.
float bits(float cell, float radius)
{
    vec3 place = uv.xyz / cell, home = floor(place);
    float seed = home.x + home.z * 17.0;
    vec3 middle = 0.5 + 0.4 * (vec3(random(vec2(seed, home.y)), random(vec2(seed + 71.0, home.y)), random(vec2(seed, home.y + 53.0))) - 0.5);
    return 1.0 - smoothstep(radius * 0.8, radius, distance(place - home, middle));
}

vec4 mixed()
{
    const vec3 colors[4] = vec3[4](vec3(0.22, 0.11, 0.07), vec3(0.76, 0.12, 0.25), vec3(1.0, 0.93, 0.8), vec3(0.9, 0.62, 0.24));
    int tile = int(uv.w + 0.5), row = tile / 4;
    float much = row == 1 ? 0.75 * bits(0.0065, 0.16)
        : row == 2 ? bits(0.014, 0.3)
        : row == 3 ? 0.85 * smoothstep(0.55, 0.8, sin(uv.y * 290.0 + 1.6 * sin(uv.x * 75.0) + 1.6 * cos(uv.z * 68.0)))
        : 0.0;
    return vec4(mix(paint.rgb, linear(colors[tile % 4]), much), paint.a);
}

#define paint mixed()
#include Lit
#endif
