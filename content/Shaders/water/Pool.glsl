// A pool's water: clear, with little waves, and with the colours that bath bombs spread over it.
#pragma colors painted
#pragma queue 3002
#pragma blend premultiplied

#define MOST_RIPPLES 10

uniform vec4 _BombHits[MOST_RIPPLES];   // where each began, and how many metres it has come
uniform vec4 _BombColors[MOST_RIPPLES];
uniform float _BombHitNum;
uniform float _FadeDistance;            // metres at which a colour is gone

void main()
{
    vec2 place = world.xz, drift = place + 0.12 * vec2(noise(place * 3.0 + time * 0.5), noise(place * 3.0 - time * 0.4 + 9.0));
    float height = noise(drift * 5.0 + time * 0.5);
    vec3 n = normalize(vec3(height - noise((drift + vec2(0.06, 0)) * 5.0 + time * 0.5), 2.2, height - noise((drift + vec2(0, 0.06)) * 5.0 + time * 0.5)));

    vec3 color = linear(paint.rgb);
#ifndef LOW_PERFORMANCE_MODE_ON
    // The sun draws a net on the bottom.
    float net = abs(noise(drift * 4.2 + time * 0.35) - noise(drift * 5.1 - time * 0.3 + 5.0));
    color *= 0.85 + 0.7 * smoothstep(0.1, 0.0, net);
#endif
    float cover = 0.6;
    for (int i = 0; i < int(_BombHitNum); i++)
    {
        float way = length(place - _BombHits[i].xz) + 0.3 * (noise(place * 3.5 + float(i) * 7.0 + time * 0.6) - 0.5), reach = _BombHits[i].w;
        float strength = smoothstep(reach, reach * 0.75 - 0.1, way) * smoothstep(_FadeDistance, 0.4 * _FadeDistance, reach);
        float front = smoothstep(0.14, 0.0, abs(way - reach * 0.9)) * strength;
        color = mix(color, linear(_BombColors[i].rgb) * (1.0 + 0.6 * front), 0.9 * strength);
        cover = mix(cover, 0.92, strength);
    }

    vec3 toEye = normalize(eye - world), mirrored = reflect(-toEye, n);
    float sun = sunAt(world, n), rim = 1.0 - max(dot(n, toEye), 0.0), rim2 = rim * rim;
    vec3 light = color * (sunColor * 1.5 * sun * (0.25 + 0.75 * max(dot(n, toSun), 0.0)) + skyLight);
    vec3 gleam = sky(vec3(mirrored.x, abs(mirrored.y), mirrored.z)) * (0.03 + 0.5 * rim2 * rim2 * rim);
    gleam += sunColor * sun * 2.2 * pow(max(dot(n, normalize(toEye + toSun)), 0.0), 160.0);
    float hides = clamp(cover + dot(gleam, vec3(0.33)), 0.0, 1.0);
    result = vec4(film(light + gleam) * hides, hides);
}
