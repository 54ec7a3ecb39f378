// Whatever grows: tufts, blades and flowers in a meadow, clumps of leaves in trees and hedges; and ripples in the sand beside it. What isn't green or sand stays as it is.

uniform float _Clumps; // 0 level ground, 1 crowns and hedges

float green() { return smoothstep(0.02, 0.14, paint.g - paint.r); }

// The side from which a surface is seen best, as a plane to draw on.
bvec2 side() { vec3 n = abs(normal); return bvec2(n.y > max(n.x, n.z), n.x > n.z); }
vec2 flat2(vec3 p) { bvec2 s = side(); return s.x ? p.xz : s.y ? p.zy : p.xy; }

vec3 leafy()
{
#ifndef LEAN
    if (_Clumps > 0.0)
    {
        vec2 p = flat2(world * 5.0);
        float here = noise(p), a = here - noise(p + vec2(0.3, 0)), b = here - noise(p + vec2(0, 0.3));
        bvec2 s = side();
        return normalize(normal) + _Clumps * green() * 1.7 / (1.0 + 0.002 * dot(eye - world, eye - world)) * (s.x ? vec3(a, 0, b) : s.y ? vec3(0, b, a) : vec3(a, b, 0));
    }
#endif
    return normal;
}

vec4 planted()
{
    vec3 color = paint.rgb, way = eye - world;
    float far = dot(way, way), near = 1.0 / (1.0 + 0.006 * far), middle = 1.0 / (1.0 + 0.00008 * far), grown = green();
    // Leaves melt into their tree before they are smaller than a pixel.
    if (_Clumps > 0.0) return vec4(color * (1.0 + grown / (1.0 + 0.0015 * far) * ((noise(flat2(world * 5.0)) - 0.55) * 0.8 + near * (noise(flat2(world * 17.0)) - 0.5) * 0.5)), paint.a);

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
        return vec4(mix(color, grass, grown), paint.a);
    }
    float sandy = smoothstep(0.1, 0.25, color.r - color.b) * step(color.r * 0.6, color.g);
    return vec4(color * (1.0 + sandy * (0.06 * near * sin(p.y * 11.0 + p.x * 3.0 + 6.0 * patches) + 0.14 * middle * patches)), paint.a);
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

// Worked out once for each pixel, since the light asks for it several times.
vec4 plantedPaint;
vec3 leafyNormal;

#define paint plantedPaint
#define normal leafyNormal
#define main shine
#include Lit
#undef main
#undef paint
#undef normal

void main()
{
    plantedPaint = planted();
    leafyNormal = leafy();
    shine();
}
