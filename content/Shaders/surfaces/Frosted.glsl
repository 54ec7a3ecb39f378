// Wood under hoarfrost.

uniform float _LerpDiff; // 1 frozen, 0 thawed

vec4 frosted()
{
    // It settles from above, in a ragged line along each log.
    vec2 place = world.xz * 9.0 + world.y * vec2(7.0, -5.0);
    float open = normalize(normal).y + 0.45 * noise(place) + 0.25 * noise(place * 4.3);
    float rime = _LerpDiff * smoothstep(0.0, 0.7, open - 1.2 * (1.0 - _LerpDiff));
    return vec4(mix(mix(paint.rgb, vec3(0.55, 0.75, 1.0), 0.2 * _LerpDiff), vec3(1.0, 1.25, 1.45), 0.85 * rime), paint.a);
}

#define paint frosted()
#include Lit
