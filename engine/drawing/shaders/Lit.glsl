// Solid things from the workshop: warm in the sun, mauve in the shade.

uniform sampler2D _MainTex;
uniform vec4 _EmissionColor;

// What the sun's reflection is tinted with.
#ifndef SHEEN
#define SHEEN vec3(1)
#endif

// How much of the sun's light comes back from a side that is lit so far: 0 to 1.
#ifndef ROUNDING
#define ROUNDING(lit) lit
#endif

#if defined(WATER_TINT) || defined(CAUSTICS)
uniform vec4 _WaterParams; // the first is the surface's height
#endif
#ifdef WATER_TINT
uniform sampler2D _TintTexture;
#ifdef OCEAN_REGION_LOCAL
uniform vec4 _LocalizedFogCenter;
uniform vec4 _LocalizedFogExtents;
#endif

// Things take on the water's colour, the deeper the more.
vec3 throughWater(vec3 light)
{
    float surface = _WaterParams.x;
#ifdef OCEAN_REGION_LOCAL
    vec3 outside = abs(world - _LocalizedFogCenter.xyz) - _LocalizedFogExtents.xyz;
    if (max(outside.x, max(outside.y, outside.z)) > 0.0) return light;

    surface = _LocalizedFogCenter.y + _LocalizedFogExtents.y;
#endif
    float depth = (surface - world.y) / _EnvironmentFogParams.w;
    if (depth <= 0.0) return light;

    vec4 tint = texture(_TintTexture, vec2(min(depth, 0.998), 0.5));
    return mix(light, tint.rgb * _WaterTint.rgb * (skyLight + 0.5 * sunColor), tint.a * _WaterGlobalAlpha);
}
#endif

void main()
{
    vec3 n = normalize(normal), toEye = normalize(eye - world), color = paint.rgb;
    float gloss = finish.x, glow = finish.y, open = paint.a;

#ifdef TEXTURED
#ifdef INLAID
    // The picture lies in the paint, and lets it through where it is clear. What is carved stays to be seen.
    vec4 picture = texture(_MainTex, uv.xy);
    color = mix(color, linear(picture.rgb) * (0.55 + 0.75 * dot(color, vec3(0.33))), 0.9 * picture.a);
#else
    color *= linear(texture(_MainTex, uv.xy).rgb);
#endif
#endif
    vec3 painted = color;

    // Large soft stains everywhere, and a fine grain on what has no gloss, as long as it is near.
    color *= 0.96 + 0.08 * noise(world.xz * 2.3 + world.y * 1.7);
    if (gloss < 0.06)
        color *= 1.0 + 0.13 * (noise(world.xz * 70.0 + world.y * 50.0) - 0.5) / (1.0 + 0.02 * dot(eye - world, eye - world));

    // The sun comes through thin things from behind: look for it on their other side.
    float sunward = dot(n, toSun), thin = step(sunward, 0.0) * finish.z;
    float sun = sunAt(world + toSun * 0.16 * thin, n);
    float lit = smoothstep(-0.12, 1.05, sunward);
#ifdef USE_HACKED_DISNEY_DIFFUSE
    // Rough things are brighter at their edges, smooth ones darker.
    float edge = 2.0 * (1.0 - gloss) * pow(max(dot(toSun, normalize(toEye + toSun)), 0.0), 2.0) - 0.5;
    lit *= (1.0 + edge * pow(1.0 - clamp(sunward, 0.0, 1.0), 5.0)) * (1.0 + edge * pow(1.0 - max(dot(n, toEye), 0.0), 5.0));
#endif
    vec3 direct = sunColor * 1.95 * sun * (ROUNDING(lit) + thin * (0.2 - 0.37 * sunward));
    direct *= mix(vec3(1), vec3(1.22, 0.94, 0.74), 4.0 * sun * (1.0 - sun)); // the shadow's edge glows warm
#ifdef LAMPS
    direct += lampsAt(world, n);
#endif
    vec3 light = color * direct;

    // Light from all around: in corners, bright colours light themselves.
    float up = n.y * 0.5 + 0.5;
    light += color * mix(groundLight, skyLight, up) * mix(vec3(open), vec3(1), color * (1.0 - open) * 0.55);

    float rim = 1.0 - max(dot(n, toEye), 0.0), rim3 = rim * rim * rim;
    vec3 mirrored = reflect(-toEye, n);
    light += SHEEN * sunColor * sun * gloss * (0.25 + 1.6 * gloss) * pow(max(dot(n, normalize(toEye + toSun)), 0.0), exp2(3.0 + 7.0 * gloss));
    light += sky(vec3(mirrored.x, abs(mirrored.y) * 0.8 + 0.15, mirrored.z)) * gloss * open * (0.04 + 0.96 * rim3 * rim * rim);
    light += skyLight * vec3(0.21, 0.28, 0.24) * (0.25 + 0.75 * painted) * rim3 * open * up;

#ifdef CAUSTICS
    // Ripples gather the sun into a net of light on the ground.
    float under = _WaterParams.x - world.y;
    if (under > 0.0)
    {
        float net = abs(noise(world.xz * 1.7 + time * 0.4) - noise(world.xz * 2.3 - time * 0.35 + 5.0));
        light += color * sunColor * 1.5 * sun * smoothstep(0.09, 0.0, net) * clamp(under * 5.0, 0.0, 1.0) / (1.0 + 0.04 * under + 0.002 * dot(eye - world, eye - world));
    }
#endif

#ifdef WATER_TINT
    light = throughWater(light);
#endif

#ifdef BY_DAY
    // Clouds and white walls glow with the day's light, not with one of their own.
    painted *= skyLight / vec3(0.57, 0.57, 0.79);
#endif
#ifdef BY_NIGHT
    // Windows of a house: a lamp is lit behind them as it gets dark outside.
    glow *= smoothstep(0.45, 0.15, skyLight.g);
    painted = vec3(1.0, 0.5, 0.14);
#endif
    light = mix(light, painted * 1.9, glow) + linear(_EmissionColor.rgb);
    // What glows is seen from afar, also through the mist of an evening, but not through fog that hides the sky.
    float thick = fogOver(distance(world, eye)) * (1.0 - _EnvironmentFogParams.z);
    thick *= thick;
    result = vec4(film(mix(throughAir(light), light, 0.8 * glow * (1.0 - thick * thick))), 1);
}
