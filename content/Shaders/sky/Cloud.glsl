// Clouds: white in the sun, with a blue belly; towards the sun their edges shine, where they are thin.

void main()
{
    vec3 n = normalize(normal), way = normalize(world - eye);
    float sunward = dot(n, toSun), up = n.y * 0.5 + 0.5;
    float against = max(dot(way, toSun), 0.0), rim = 1.0 - max(dot(n, -way), 0.0);

    vec3 pale = mix(skyLight, vec3(dot(skyLight, vec3(0.33))), 0.5);
    vec3 light = paint.rgb * pale * mix(1.0, 1.8, up * up) * mix(0.8, 1.0, paint.a);
    light += paint.rgb * sunColor * (1.5 * smoothstep(-0.7, 0.8, sunward) + 0.1);
    light += sunColor * against * against * (0.25 + 1.6 * rim * rim * rim);
    result = vec4(film(mix(throughAir(light), light, 0.55 * (1.0 - fogOverSky(way)))), 1); // from below the sea, one sees none
}
