// A river: clear over its bed, with ripples and foam that run along it, and white where it falls.
#pragma queue 3002
#pragma blend alpha
#pragma cull off


uniform float _Speed;   // metres a second

void main()
{
    float side = abs(uv.x), deep = 1.0 - side * side * side, fall = paint.a, sun = sunAt(world, vec3(0, 1, 0));
    // Each pattern runs at one speed from bank to bank, or it would be sheared ever finer. In a fall, uv makes it faster.
    vec2 p = vec2(uv.x * 1.7, uv.y - time * _Speed), slow = vec2(p.x, uv.y - time * _Speed * 0.6);
    p.x += 0.35 * noise(vec2(uv.x * 1.5 + 7.0, uv.y * 0.5 - time * 0.3));

    // Ripples are longer than wide, and lie along the current.
    vec2 at = p * vec2(2.6, 1.1);
    vec2 slope = noise(at) - vec2(noise(at + vec2(0.3, 0)), noise(at + vec2(0, 0.3)));
    vec3 n = normalize(normal * 1.2 + vec3(slope.x, 0, slope.y)), toEye = normalize(eye - world), mirrored = reflect(-toEye, n);
    vec3 day = skyLight / vec3(0.57, 0.57, 0.79), sunny = sun * sunColor / vec3(1, 0.79, 0.54);

    vec3 color = mix(vec3(0.36, 0.95, 0.78), vec3(0.02, 0.5, 0.6), deep) * (0.5 * day + 0.5 * sunny);
    float rim = pow(1.0 - max(dot(n, toEye), 0.0), 4.0);
    color = mix(color, sky(vec3(mirrored.x, abs(mirrored.y), mirrored.z)), 0.04 + 0.5 * rim);
    color += sunColor * sun * 1.1 * smoothstep(0.96, 0.995, dot(normalize(vec3(slope.x * 5.0, 1, slope.y * 5.0)), normalize(toEye + toSun)));

    float streaks = noise(p * vec2(4.5, 0.8)) * 0.75 + noise(slow * vec2(11.0, 3.0)) * 0.25;
    float foam = 0.55 * smoothstep(0.74, 0.86, streaks) * (0.35 + 0.65 * side) + smoothstep(0.9, 0.98, side + 0.07 * noise(slow * 3.0)) * 0.8;
    foam = clamp(mix(foam, 0.55 + 0.6 * streaks, min(1.0, 1.6 * fall)), 0.0, 1.0);
    color = mix(color, vec3(1, 0.97, 0.92) * (0.95 * day + 1.2 * sunny), foam * 0.9);

    float cover = mix(0.1 + 0.13 * deep + 0.5 * rim, 1.0, foam) * smoothstep(1.0, 0.93, side);
    result = vec4(film(throughAir(color)), cover);
}
