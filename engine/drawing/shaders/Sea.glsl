// Water: turquoise over sand, deep blue far out, with ripples, glitter, and foam where it meets land.
#pragma queue 3002
#pragma blend alpha
#pragma cull off

#ifdef VERTEX

// Waves that lift the surface: its height, half the waves' height, and their number across the map space.
uniform vec4 _WaterParams;
uniform mat4 _WorldToMapspace;

void main()
{
    world = toWorld(corner);
    if (_WaterParams.y > 0.0)
    {
        // Game code floats things on the same waves.
        vec2 place = (_WorldToMapspace * vec4(world, 1)).xz * _WaterParams.z + time * 1.825;
        world.y += _WaterParams.y * (0.5 + 0.25 * (sin(place.x) + cos(place.y)));
    }
    gl_Position = worldToClip * vec4(world, 1);
}

#else

uniform vec4 _SeaDepth;     // metres at a place, metres more for each metre away from it, and the place (x, z)
#ifdef SHORE
uniform sampler2D _ShoreMap; // height of the ground over the water
uniform vec4 _ShoreArea;    // where the map lies: x, z, and one by its sides
#endif

float depthOfWater()
{
    float depth = _SeaDepth.x + _SeaDepth.y * length(world.xz - _SeaDepth.zw);
#ifdef SHORE
    vec2 place = (world.xz - _ShoreArea.xy) * _ShoreArea.zw;
    if (place == clamp(place, 0.0, 1.0)) depth = min(depth, -texture(_ShoreMap, place).r);
#endif
    return depth;
}

void main()
{
    float depth = depthOfWater(), calm = 1.0 / (1.0 + 0.035 * length(eye - world)), sun = sunAt(world, vec3(0, 1, 0));
    vec2 p = world.xz, drift = p + 1.4 * vec2(noise(p * 0.6 + time * 0.3), noise(p * 0.6 - time * 0.25 + 9.0));

    // Ripples: the slope of a noise that wanders over the surface.
    vec2 at = drift * vec2(0.9, 1.7) + time * 0.4;
    vec2 slope = noise(at) - vec2(noise(at + vec2(0.25, 0)), noise(at + vec2(0, 0.25)));
    vec3 n = normalize(vec3(slope * calm, 1).xzy), toEye = normalize(eye - world), mirrored = reflect(-toEye, n);

    // The colours are those of a sunny day; other light changes them in proportion.
    vec3 day = skyLight / vec3(0.57, 0.57, 0.79), sunny = sun * sunColor / vec3(1, 0.79, 0.54);
    vec3 shallow = mix(vec3(0.36, 1, 0.8), vec3(0.05, 0.62, 0.66), smoothstep(0.0, 1.8, depth));
    vec3 color = mix(shallow, vec3(0.02, 0.3, 0.6), smoothstep(1.5, 9.0, depth)) * (0.62 * day + 0.55 * sunny);
    color = mix(color, sky(vec3(mirrored.x, abs(mirrored.y), mirrored.z)), 0.02 + 0.53 * pow(1.0 - max(dot(n, toEye), 0.0), 4.0));
    color += vec3(0.12, 0.19, 0.19) * day * calm * smoothstep(0.7, 0.86, noise(drift * vec2(0.55, 2.3)));

    // Glitter: whole crests flash in the distance, broken up into sparks nearby.
    float sparks = mix(1.0, smoothstep(0.55, 0.8, noise(drift * vec2(7.0, 15.0) - time * 1.3)), clamp(4.0 * calm - 1.8, 0.0, 1.0));
    color += sunColor * 0.8 * sun * sparks * smoothstep(0.965, 0.995, dot(normalize(vec3(slope * 5.0, 1).xzy), normalize(toEye + toSun)));

    // Foam: a seam at the very edge, and a broken line that runs ahead of it.
    float wash = noise(p * 1.3) * 0.22 + noise(p * 4.0 + time * 0.2) * 0.1;
    float foam = smoothstep(0.05, 0.02, depth - wash * 0.3);
    foam += 0.8 * smoothstep(0.03, 0.0, abs(depth - 0.17 - wash * 0.6)) * smoothstep(0.25, 0.5, noise(p * 2.1));
    foam = min(foam, 1.0);
    color = mix(color, vec3(1, 0.97, 0.92) * (1.1 * day + 1.5 * sunny), foam * 0.92);

    float cover = max(0.35 + 0.65 * smoothstep(0.0, 1.2, depth), foam) * smoothstep(-0.04, 0.05, depth);
    result = vec4(film(throughAir(color)), cover);
}

#endif
