// Wood under hoarfrost.

uniform float _LerpDiff; // 1 frozen, 0 thawed

vec4 frosted()
{
    vec2 place = world.xz * 9.0 + world.y * vec2(7.0, -5.0);
    float rime = _LerpDiff * smoothstep(0.1, 0.9, 0.45 + 0.5 * noise(place) + 0.25 * noise(place * 4.3) - 0.5 * (1.0 - _LerpDiff));
    return vec4(mix(paint.rgb, vec3(0.5, 0.72, 0.86), 0.72 * rime), paint.a);
}

#define paint frosted()
#include Lit
