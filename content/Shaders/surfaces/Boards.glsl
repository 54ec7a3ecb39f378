// Boards and logs, which lie or stand still: fibres and rings run along them, and now and then there is a knot. What is painted stays smooth.

uniform float _Sideways; // how floors are laid: 0 ahead, 1 from side to side

vec4 planed()
{
    vec3 color = paint.rgb, way = eye - world;
    if (color.r < 2.1 * color.b || color.r < 1.42 * color.g || color.r > 3.4 * color.g) return paint;

    bool isFloor = abs(normal.y) > 0.75 * length(normal);
    vec2 lain = mix(world.zx, world.xz, _Sideways), p = isFloor ? lain : vec2(world.x + world.z, world.y); // along, across
    float far = dot(way, way), near = 1.0 / (1.0 + 0.03 * far), middle = 1.0 / (1.0 + 0.002 * far);

    // Fibres part around a knot.
    vec2 cell = floor(p * vec2(1.1, 6.0)), to = (p * vec2(1.1, 6.0) - cell - 0.5) * vec2(2.6, 1.0);
    float knot = step(0.96, random(cell + 41.0)) * smoothstep(0.42, 0.1, length(to));
    p.y += 0.012 * noise(p * vec2(1.7, 6.0)) + 0.02 * knot * sign(to.y);
    float rings = noise(p * vec2(0.6, 34.0)) - 0.5, fibres = noise(p * vec2(4.0, 170.0)) - 0.5;
    return vec4(color * (1.0 + middle * (0.42 * rings - 0.45 * knot) + near * 0.3 * fibres), paint.a);
}

#define paint planed()
#include Lit
