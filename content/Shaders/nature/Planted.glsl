// Whatever grows, and the ground it grows on: tufts, blades and flowers in a meadow, clumps of leaves in trees and hedges, layers in rock; ripples in the sand beside it, and drifts in snow.
#pragma shadow plain

uniform float _Clumps; // 0 level ground, 1 crowns and hedges
uniform float _Fine;   // 0 the leaves of a tree, 1.5 those of a little one
uniform float _Layers; // 0 soil, 1 rock, 2 a peak so far away that nothing throws a shadow on it
uniform float _Wild;   // 0 a lawn, 1 a hillside where flowers grow in drifts

// In crowns, autumn's gold is leaves, too; wood is darker.
// Snow in the shade is blue, and nothing grows on it.
float green() { return step(paint.b, paint.g) * max(smoothstep(0.02, 0.14, paint.g - paint.r), _Clumps * smoothstep(0.24, 0.36, paint.g - paint.b)); }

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

// Leaves that lie over each other, on the plane from which the surface is seen best. The first three are how far one tilts there,
// the last how light it is. Where one plane follows the other, both have leaves, which taper off: none is cut.
vec4 leafAt(vec3 p, vec3 n)
{
    vec3 away = abs(normalize(n));
    float best = max(away.x, max(away.y, away.z)), light = -0.55, top = -1.0;
    vec3 tilt = vec3(0);
    // In straight rows they would look knitted.
    p += 0.6 * sin(0.4 * p.zxy + 0.3 * p.yzx);
    for (int plane = 0; plane < 3; plane++)
    {
        float beyond = max(4.0 * (best - away[plane]) - 0.3, 0.0);
        if (beyond > 0.95) continue;

        vec2 at = plane == 0 ? p.zy : plane == 1 ? p.xz : p.xy, cell = floor(at - 0.5);
        for (int i = 0; i < 4; i++)
        {
            vec2 one = cell + vec2(i & 1, i >> 1);
            float order = random(one + 19.0 * float(plane)), other = random(one + 57.0);
            if (order < top) continue;

            vec2 way = normalize(vec2(order, other) - vec2(0.5, 0.501)), from = at - one - 0.5 - 0.6 * (vec2(other, order) - 0.5);
            from = vec2(dot(from, way), dot(from, vec2(-way.y, way.x)));
            float edge = 1.0 - 2.4 * abs(from.y) - 1.95 * from.x * from.x - beyond;
            if (edge < 0.0) continue;

            // Folded along its middle, and darker where the next one covers it.
            top = order;
            light = 0.75 * order - 0.3 + 0.25 * smoothstep(0.0, 0.3, edge) - 0.2 * smoothstep(0.93, 0.99, 1.0 - 2.5 * abs(from.y));
            vec2 lean = 0.6 * from.x * way + 0.3 * sign(from.y) * vec2(-way.y, way.x);
            tilt = plane == 0 ? vec3(0, lean.y, lean.x) : plane == 1 ? vec3(lean.x, 0, lean.y) : vec3(lean, 0);
        }
    }
    return vec4(tilt, light);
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
    // Asked for here, since neighbouring pixels may part ways below.
    vec3 face = vec3(0);
    float pixel = 0.0; // metres
    if (_Clumps > 0.0)
    {
        vec3 right = dFdx(world), up = dFdy(world);
        pixel = max(length(right), length(up));
        face = cross(right, up);
        face *= sign(dot(face, way)) / max(length(face), 1e-9);
    }

    // Of all that lies there, still water alone shines: the wind runs over it, and the bottom shows through here and there.
    if (finish.x > 0.8)
    {
        vec2 p = world.xz, q = vec2(p.x + 0.5 * noise(p * 0.6), p.y) * vec2(1.7, 4.3) + 0.4 * time;
        float wave = noise(q), tilt = wave - noise(q + vec2(0.2, 0.4)), gust = noise(p * 0.31 - 0.12 * time);
        plantedNormal = normalize(normal) + middle * gust * vec3(0.3 * tilt, 0, 0.9 * tilt);
        plantedPaint.rgb *= 0.72 + 0.4 * gust + middle * (0.4 * (wave - 0.5) + 0.3 * smoothstep(0.72, 0.9, wave));
        return;
    }

    // Wind has combed the snow: drifts with blue hollows, and here and there a crystal that glitters.
    float snowy = smoothstep(0.72, 0.88, color.b);
    if (snowy > 0.0 && grown < 0.5)
    {
        vec2 p = world.xz + world.y * vec2(0.7, -0.5), bent = p + 0.9 * vec2(noise(p * 0.4), noise(p * 0.4 + 9.0)), q = bent * vec2(0.9, 2.3);
        float drift = noise(q), lee = drift - noise(q + vec2(0.12, 0.3)), hollow = 0.6 * noise(bent * 0.35) + 0.4 * (1.0 - drift);
        plantedNormal = normalize(normal) + snowy * middle * vec3(0.5 * lee, 0, 1.1 * lee);
        plantedPaint.rgb *= mix(1.0, 0.86, snowy) * mix(vec3(1), vec3(0.74, 0.86, 0.98), snowy * (0.25 + 0.55 * middle * hollow));
        // On a bank that the sun stands straight before, no tilt shows: there the hollows are blue instead.
        float bank = min(_Layers, 2.0 - _Layers) * snowy * smoothstep(0.85, 0.5, normal.y) * middle;
        if (bank > 0.0) plantedPaint.rgb *= 1.0 - bank * smoothstep(0.3, 0.8, drift) * vec3(0.52, 0.38, 0.16);
        plantedPaint.rgb += snowy * near * 0.8 * step(0.992, random(floor(p * 55.0) + floor(way.xz * 7.0)));
        if (snowy > 0.98) return;
        color = plantedPaint.rgb;
    }

    // Leaves melt into their tree before they are smaller than a pixel.
    if (_Clumps > 0.0 && grown > 0.0)
    {
        vec4 clumps = rough(world * 3.1, 0.3);
        vec3 tilt = 1.3 / (1.0 + 0.002 * far) * clumps.xyz;
        float light = (clumps.w - 0.55) * 0.8 / (1.0 + 0.0015 * far), seen = smoothstep(260.0, 30.0, far) * smoothstep(0.055, 0.02, pixel + pixel * _Fine);
        seen *= 1.0 - smoothstep(0.93, 0.99, normal.y) * smoothstep(60.0, 120.0, far); // level from afar: the lawn below them
#ifdef LEAN
        seen *= smoothstep(90.0, 30.0, far);
#endif
        if (seen > 0.0)
        {
            // Firs are folded more sharply than they are shaded; round crowns aren't, and their corners would tear the leaves.
            vec3 smoothly = normalize(normal);
            vec4 leaf = leafAt(world * (6.4 + 6.4 * _Fine), smoothly + 1.3 * smoothstep(0.93, 0.8, dot(smoothly, face)) * face);
            tilt += seen * leaf.xyz;
            light += seen * 0.7 * leaf.w;
        }
        plantedNormal = normalize(normalize(normal) + _Clumps * grown * tilt);
        // No leaf that one sees looks away; its rim would shine.
        way = normalize(way);
        plantedNormal += way * max(0.35 - dot(plantedNormal, way), 0.0);
        plantedPaint.rgb *= 1.0 + grown * light;
        return;
    }
    // Bark runs up the trunks.
    if (_Clumps > 0.0)
    {
        float wood = smoothstep(1.5, 2.5, color.r / max(color.b, 0.001)) * smoothstep(0.5, 0.3, color.r) * smoothstep(0.9, 0.6, abs(normal.y));
        float along = dot(world.xz, normalize(vec2(-normal.z, normal.x) + 1e-4));
        plantedPaint.rgb *= 1.0 + near * wood * (0.9 * noise(vec2(along * 26.0, world.y * 2.7 + 3.0 * noise(world.xy * 4.0))) - 0.5);
        return;
    }
    if (_Layers > 0.0 && grown < 1.0)
    {
        // Snow lies smooth over it.
        float bare = min(_Layers, 1.0) * (1.0 - grown) * (1.0 - 0.85 * smoothstep(0.6, 0.85, color.b));
        vec4 stone = rough(world * vec3(1.1, 1.9, 1.1), 0.25);
        float layer = noise(vec2(world.y * 1.5 + 1.6 * noise(world.xz * 0.3), 3.0)) - 0.5, grain = near * (noise(9.0 * (abs(normal.y) > 0.7 ? world.xz : abs(normal.x) > abs(normal.z) ? world.zy : world.xy)) - 0.5);
        plantedNormal = normalize(normal) + bare * 1.5 * middle * stone.xyz;
        plantedPaint.rgb *= 1.0 + bare * (middle * (0.42 * layer + 0.5 * (stone.w - 0.5)) + 0.24 * grain);
        return;
    }
    vec2 p = world.xz + (1.0 - normal.y) * world.y * vec2(0.9, -0.7); // a steep bank isn't streaked
    float patches = 1.5 * (noise(p * 0.27 + 70.0) - 0.5);
    if (grown > 0.0)
    {
        float blades = noise(p * vec2(31.0, 23.0)) - 0.5, tufts = 0.0;
#ifndef LEAN
        tufts = smoothstep(0.35, 0.75, noise(p * 3.7 + 2.0 * patches)) - 0.4;
#endif
        vec3 grass = color * (1.0 + 0.55 * middle * patches + near * (0.26 * tufts + 0.28 * blades)) + vec3(0.11, 0.07, 0) * middle * max(patches, 0.0);

        // Here and there a daisy or a buttercup, but none on the bed of a river; in a drift one beside the other, and all of a colour.
        float drift = _Wild > 0.0 ? _Wild * smoothstep(0.52, 0.72, noise(p * 0.16 + 40.0)) : 0.0, kind = noise(p * 0.07);
        vec3 bloom = mix(mix(vec3(0.95, 0.32, 0.36), vec3(1, 0.66, 0.14), smoothstep(0.3, 0.4, kind)), vec3(0.66, 0.46, 0.85), smoothstep(0.58, 0.68, kind));
        if (drift > 0.0) grass = mix(grass, bloom, 0.2 * drift * (1.0 - near) * middle * smoothstep(0.35, 0.95, noise(p * 2.7)));
        vec2 cell = floor(p * 4.4), spot = fract(p * 4.4) - 0.5;
        float chance = random(cell + 77.0), tuft = smoothstep(0.6, 0.8, noise(p * 0.8 + 20.0));
        if (chance > 0.97 - 0.35 * tuft - 0.45 * drift && near > 0.1 && color.b < 0.7 * color.g && normal.y > 0.8)
        {
            spot -= 0.6 * vec2(random(cell) - 0.5, random(cell + 31.0) - 0.5);
            float petals = 1.0 + 0.3 * cos(5.0 * atan(spot.y, spot.x) + 9.0 * chance);
            float flower = smoothstep(0.115, 0.09, length(spot) * petals) * smoothstep(0.1, 0.4, near);
            grass = mix(grass, chance < 0.9 - 0.4 * tuft * (1.0 - drift) ? bloom : chance > 0.8 ? vec3(1, 0.86, 0.68) : vec3(1, 0.6, 0.08), flower);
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
    return max(sunAt(point, n), 0.9 * smoothstep(0.5, 0.7, noise(p * 2.1)));
}
#define sunAt dappled
#else
// A low moon would throw the shadow of a gate onto the next peak.
float sunOnPeaks(vec3 point, vec3 n) { return _Layers > 1.0 ? 1.0 : sunAt(point, n); }
#define sunAt sunOnPeaks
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
