// Wood under hoarfrost.

uniform float _LerpDiff; // 1 frozen, 0 thawed

vec4 frosted()
{
    vec2 place = world.xz * 9.0 + world.y * vec2(7.0, -5.0);
    float rime = _LerpDiff * smoothstep(0.2, 0.9, 0.45 + 0.5 * noise(place) + 0.25 * noise(place * 4.3) - 0.5 * (1.0 - _LerpDiff));
    return vec4(mix(paint.rgb, vec3(0.85, 1.25, 1.55), 0.8 * rime), paint.a);
}

#define paint frosted()
#include Lit
