// Clear glass: a breath of green in the middle, bright at its edges and where the sun strikes it.
#pragma colors painted
#pragma queue 3004
#pragma blend premultiplied

void main()
{
    vec3 n = normalize(normal), toEye = normalize(eye - world);
    float rim = 1.0 - abs(dot(n, toEye)), rim3 = rim * rim * rim;
    vec3 mirrored = reflect(-toEye, n);
    vec3 light = sky(vec3(mirrored.x, abs(mirrored.y), mirrored.z)) * (0.06 + 0.5 * rim3) + linear(paint.rgb) * skyLight * (0.1 + 0.4 * rim3);
    light += sunColor * 3.0 * pow(max(dot(n, normalize(toEye + toSun)), 0.0), 120.0);
    light += vec3(0.12, 0.3, 0.3) * skyLight * rim;
    float hides = clamp(0.05 + 0.5 * rim * rim + 0.4 * rim3 + 0.35 * dot(light, vec3(0.33)), 0.0, 1.0);
    result = vec4(film(light) * hides, hides);
}
