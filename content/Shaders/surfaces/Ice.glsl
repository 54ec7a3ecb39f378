// Ice: cloudy towards its edges, with the sky in it.
#pragma colors painted
#pragma queue 3004
#pragma blend premultiplied

void main()
{
    vec3 n = normalize(normal), toEye = normalize(eye - world);
    float rim = 1.0 - abs(dot(n, toEye)), rim2 = rim * rim;
    vec3 mirrored = reflect(-toEye, n);
    // Fine bubbles, which stay where they are while the block turns.
    float cloud = 0.5 + 0.25 * sin(dot(world, vec3(71, 43, 59)) + 2.0 * sin(dot(world, vec3(-37, 61, 29)))) + 0.25 * sin(dot(world, vec3(23, -67, 47)));
    vec3 light = linear(paint.rgb) * skyLight * (0.85 + 0.3 * cloud) + sky(vec3(mirrored.x, abs(mirrored.y), mirrored.z)) * (0.1 + 0.5 * rim2);
    light += sunColor * 2.0 * pow(max(dot(n, normalize(toEye + toSun)), 0.0), 60.0);
    float hides = clamp(0.3 + 0.16 * cloud + 0.5 * rim2, 0.0, 1.0);
    result = vec4(film(light) * hides, hides);
}
