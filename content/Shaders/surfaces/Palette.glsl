// Things that are white as snow, and come in eight colours.

#ifdef VERTEX

in vec4 _Color;
in vec4 _PaletteIndex;

const vec3 PALETTE[8] = vec3[](
    vec3(0.95, 0.41, 0.31), vec3(0.55, 0.40, 0.72), vec3(0.96, 0.60, 0.66), vec3(0.95, 0.62, 0.26),
    vec3(0.38, 0.68, 0.29), vec3(1.00, 0.80, 0.28), vec3(0.13, 0.65, 0.65), vec3(0.16, 0.45, 0.74));

void main()
{
    standAt(toWorld(corner), vec4(PALETTE[clamp(int(_PaletteIndex.x), 0, 7)], 1) * _Color);
}

#else
#include Lit
#endif
