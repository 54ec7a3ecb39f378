// Water out of a spout: white streaks run down it, and it ends where the water below takes it up.
#pragma queue 3002
#pragma blend alpha
#pragma cull off

uniform float _Speed, _ClipHeight; // metres a second, metres above the sea

void main()
{
    float above = world.y - _ClipHeight;
    if (above < 0.0) discard;

    float streaks = noise(vec2(dot(world.xz, vec2(70.0, 50.0)), (world.y + time * _Speed) * 6.0));
    float foam = clamp(smoothstep(0.5, 0.8, streaks) + smoothstep(0.09, 0.0, above), 0.0, 1.0);
    vec3 day = skyLight / vec3(0.57, 0.57, 0.79), sunny = sunAt(world, normalize(normal)) * sunColor / vec3(1, 0.79, 0.54);
    vec3 color = mix(vec3(0.4, 0.88, 0.86), vec3(1, 0.98, 0.94), foam) * (0.6 * day + 0.55 * sunny);
    result = vec4(film(throughAir(color)), mix(0.62, 0.95, foam));
}
