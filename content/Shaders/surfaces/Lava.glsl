// Molten rock: a crust that drifts apart, and the glow in its cracks. What is painted dark has cooled.

uniform float _Finer; // for small things: 0 a stream, 1 cracks half as wide

vec4 moltenPaint;
vec3 moltenFinish, moltenNormal;

void melt()
{
    vec2 p = (1.0 + _Finer) * (world.xz + world.y * vec2(1.0, -0.8));
    p += 0.35 * vec2(noise(p * 1.4 + 0.05 * time), noise(p * 1.4 - 0.04 * time + 9.0));
    float one = noise(p * 2.3 + 0.03 * time), other = noise(p * 3.1 - 0.05 * time + 5.0), crust = noise(p * 7.0 + 3.0 * one);
    float crack = smoothstep(0.15, 0.01, abs(one - other)), open = crack * smoothstep(0.05, 0.5, finish.y);
    moltenPaint = vec4(mix(paint.rgb * (0.14 + 0.7 * crust * crust), vec3(1, 0.16 + 0.36 * crack * crack, 0.02), 0.9 * open), paint.a);
    moltenFinish = vec3(finish.x, finish.y * mix(0.75, 1.0, open), finish.z);
    moltenNormal = normalize(normal) + 0.8 * (1.0 - open) * vec3(crust - noise(p * 7.0 + 3.0 * one + vec2(0.3, 0)), 0, crust - noise(p * 7.0 + 3.0 * one + vec2(0, 0.3)));
}

#define main shine
#define paint moltenPaint
#define finish moltenFinish
#define normal moltenNormal
#include Lit
#undef main
#undef paint
#undef finish
#undef normal

void main()
{
    melt();
    shine();
}
