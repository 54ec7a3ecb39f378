// Whatever grows, and the ground it grows on: tufts, blades and flowers in a meadow, clumps of leaves in trees and hedges, layers in rock; and ripples in the sand beside it.

uniform float _Clumps; // 0 level ground, 1 crowns and hedges
uniform float _Layers; // 0 soil, 1 rock

float green() { return smoothstep(0.02, 0.14, paint.g - paint.r); }

// Drawn on each of the three planes from which a surface is seen, and blended where two of them meet. Most points need one alone.
// The first three are how far it tilts there, the last its height.
vec4 rough(vec3 p, float reach)
{
    vec3 way = normal * normal;
    way *= way;
    way *= way;
    way *= way;
    way /= way.x + way.y + way.z;
    vec4 sum = vec4(0);
    for (int i = 0; i < 3; i++)
    {
        if (way[i] < 0.04) continue;

        vec2 at = i == 0 ? p.zy : i == 1 ? p.xz : p.xy;
        float here = noise(at);
        vec2 tilt = vec2(0);
#ifndef LEAN
        if (reach > 0.0) tilt = here - vec2(noise(at + vec2(reach, 0)), noise(at + vec2(0, reach)));
#endif
        sum += way[i] * vec4(i == 0 ? vec3(0, tilt.y, tilt.x) : i == 1 ? vec3(tilt.x, 0, tilt.y) : vec3(tilt, 0), here);
    }
    return sum;
}

// Worked out once for each pixel, since the light asks for them several times.
vec4 plantedPaint;
vec3 plantedNormal;

void plant()
{
    vec3 color = paint.rgb, way = eye - world;
    float far = dot(way, way), near = 1.0 / (1.0 + 0.006 * far), middle = 1.0 / (1.0 + 0.00008 * far), grown = green();
    plantedPaint = paint;
    plantedNormal = normal;

    // Leaves melt into their tree before they are smaller than a pixel.
    if (_Clumps > 0.0 && grown > 0.0)
    {
        vec4 leaves = rough(world * 5.0, 0.3);
        plantedNormal = normalize(normal) + _Clumps * grown * 1.7 / (1.0 + 0.002 * far) * leaves.xyz;
        plantedPaint.rgb *= 1.0 + grown / (1.0 + 0.0015 * far) * ((leaves.w - 0.55) * 0.8 + near * (noise(world.xz * 17.0 + world.y * vec2(13.0, 7.0)) - 0.5) * 0.5);
        return;
    }
    if (_Layers > 0.0 && grown < 1.0)
    {
        // Snow lies smooth over it.
        float bare = _Layers * (1.0 - grown) * (1.0 - 0.85 * smoothstep(0.6, 0.85, color.b));
        vec4 stone = rough(world * vec3(1.1, 1.9, 1.1), 0.25);
        float layer = noise(vec2(world.y * 1.5 + 1.6 * noise(world.xz * 0.3), 3.0)) - 0.5, grain = near * (noise(world.xz * 9.0 + world.y * vec2(5.0, 11.0)) - 0.5);
        plantedNormal = normalize(normal) + bare * 1.5 * middle * stone.xyz;
        plantedPaint.rgb *= 1.0 + bare * (middle * (0.42 * layer + 0.5 * (stone.w - 0.5)) + 0.24 * grain);
        return;
    }
    if (_Clumps > 0.0) return;

    vec2 p = world.xz;
    float patches = 1.5 * (noise(p * 0.27 + 70.0) - 0.5);
    if (grown > 0.0)
    {
        float blades = noise(p * vec2(31.0, 23.0)) - 0.5, tufts = 0.0;
#ifndef LEAN
        tufts = smoothstep(0.35, 0.75, noise(p * 3.7 + 2.0 * patches)) - 0.4;
#endif
        vec3 grass = color * (1.0 + 0.55 * middle * patches + near * (0.26 * tufts + 0.28 * blades)) + vec3(0.11, 0.07, 0) * middle * max(patches, 0.0);

        // Here and there a daisy or a buttercup.
        vec2 cell = floor(p * 2.6), spot = fract(p * 2.6) - 0.5;
        float chance = random(cell + 77.0);
        if (chance > 0.9 && near > 0.1)
        {
            float flower = smoothstep(0.085, 0.06, length(spot - 0.6 * vec2(random(cell) - 0.5, random(cell + 31.0) - 0.5))) * smoothstep(0.1, 0.4, near);
            grass = mix(grass, chance > 0.94 ? vec3(1, 0.86, 0.68) : vec3(1, 0.6, 0.08), flower);
        }
        plantedPaint.rgb = mix(color, grass, grown);
        return;
    }
    float sandy = smoothstep(0.1, 0.25, color.r - color.b) * step(color.r * 0.6, color.g);
    plantedPaint.rgb *= 1.0 + sandy * (0.06 * near * sin(p.y * 11.0 + p.x * 3.0 + 6.0 * patches) + 0.14 * middle * patches);
}

#ifdef DAPPLED
// Under trees, flecks of sunlight dance in the shade.
float dappled(vec3 point, vec3 n)
{
    vec2 p = point.xz - toSun.xz / toSun.y * point.y;
    p += 0.12 * sin(0.8 * time + p.yx);
    return max(sunAt(point, n), 0.75 * smoothstep(0.55, 0.75, noise(p * 2.1)));
}
#define sunAt dappled
#endif

#define paint plantedPaint
#define normal plantedNormal
#define main shine
#include Lit
#undef main
#undef paint
#undef normal

void main()
{
    plant();
    shine();
}
