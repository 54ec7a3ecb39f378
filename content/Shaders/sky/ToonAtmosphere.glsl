// The open sky, behind everything: its colours by height, sun or moon, stars, and thin clouds that drift.
#pragma queue Background
#pragma cull off
#pragma covers view

#ifdef SKY_GRADIENT
uniform sampler2D _SkyGradientTexture; // light, from the horizon up
#endif
uniform vec4 _SunColor;
uniform vec4 _GroundColor;
uniform float _ScatterPower;
uniform float _Exposure;
uniform vec4 _SunSmoothstep;          // cosines: the disc's edge, then that of its glow
#ifdef SKY_USE_DITHER
uniform sampler2D _NoiseTexture;
uniform float _DitherPower;
#endif

#ifdef STARS
uniform float _Stars;

vec3 stars(vec3 way)
{
    // Seen in a mirror below, the sky is a disc: one star to a cell, most of them faint.
    vec2 place = way.xz / (1.0 + max(way.y, 0.0)) * 34.0, cell = floor(place);
    float size = random(cell + 71.0);
    vec2 offset = place - cell - 0.25 - 0.5 * vec2(random(cell + 13.0), random(cell + 37.0));
    float bright = size * size * size * size;
    float star = smoothstep(0.035 + 0.07 * bright, 0.0, length(offset)) * (0.12 + 1.6 * bright);
    star *= 0.8 + 0.2 * sin(time * (1.0 + 3.0 * size) + size * 90.0);
    return mix(vec3(1.0, 0.82, 0.62), vec3(0.7, 0.85, 1.2), random(cell + 5.0)) * star * _Stars * smoothstep(0.02, 0.25, way.y);
}
#endif

void main()
{
    vec3 way = normalize(world);
    float height = max(way.y, 0.0);
#ifdef SKY_GRADIENT
    vec3 light = texture(_SkyGradientTexture, vec2(min(height, 0.996) + 0.002, 0.5)).rgb;
#else
    vec3 light = mix(mix(horizon, middleSky, 1.0 - exp(-height * 6.5)), zenith, smoothstep(0.12, 0.95, height));
#endif

    float sunward = max(dot(way, toSun), 0.0), wide = sunward * sunward * sunward, narrow; // powers 6 and 60, by multiplying
    wide *= wide;
    narrow = wide * wide;
    narrow *= narrow * wide;
    narrow *= narrow;
    light += sunColor * _ScatterPower * (0.8 * wide + 2.0 * narrow);
#ifdef STARS
    light += stars(way);
#endif
    float disc = smoothstep(_SunSmoothstep.x, _SunSmoothstep.y, sunward), glow = 0.15 * smoothstep(_SunSmoothstep.z, _SunSmoothstep.w, sunward);
#ifdef STARS
    disc *= 0.22 + 0.12 * smoothstep(0.35, 0.6, noise(way.xy * 40.0 + 3.0)); // the moon has seas
    glow *= 0.22;
#endif
    light += _SunColor.rgb * _SunColor.a * 3.0 * (disc + glow);

    vec2 layer = way.xz / (way.y + 0.12) + time * 0.004;
    float cloud = noise(layer * vec2(1.1, 3.2)) * 0.6 + noise(layer * vec2(2.7, 7.0)) * 0.4;
    light = mix(light, horizon * vec3(1.2, 1.02, 0.97), 0.3 * smoothstep(0.05, 0.3, way.y) * smoothstep(0.58, 0.95, cloud));
    light = mix(light, _GroundColor.rgb, _GroundColor.a * smoothstep(0.0, -0.02, way.y));
    light *= 1.0 - 3.0 * _Exposure;

    // Fog hides the sky near the horizon, and the thicker it is, the higher.
    light = mix(light, horizon * _WaterTint.rgb, fogOverSky(way));

    // A trace of noise hides the steps between the few shades of a wide gradient.
    vec3 color = film(light) + (random(gl_FragCoord.xy) - 0.5) / 255.0;
#ifdef SKY_USE_DITHER
    color += (texture(_NoiseTexture, gl_FragCoord.xy / vec2(textureSize(_NoiseTexture, 0))).rgb - 0.5) * _DitherPower;
#endif
    result = vec4(color, 1);
}
