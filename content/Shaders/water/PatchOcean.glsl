// Water: turquoise over sand, deep blue far out, with ripples, glitter, and foam where it meets land.
#pragma queue 3002
#pragma blend alpha
#pragma cull off

// Waves that lift the surface: its height, half the waves' height, and their number across the map space.
uniform vec4 _WaterParams;

#ifdef VERTEX
#ifdef PROJECTED

uniform sampler2D _HeightTex;

void main()
{
    vec2 last = vec2(textureSize(_HeightTex, 0) - 1);
    uv = vec4((corner.xy * last + 0.5) / (last + 1.0), 0, 0);
    showAt(textureLod(_HeightTex, uv.xy, 0.0).xyz);
}

#else

uniform mat4 _WorldToMapspace;
uniform vec4 _MSOceanWallOffset;        // in map space, from the viewer's zone
uniform float _UnderwaterWallDistance;  // 1 is half the map's width

void main()
{
    world = toWorld(corner);
    vec2 place = (_WorldToMapspace * vec4(world, 1)).xz;
    if (eye.y < _WaterParams.x && length(place + _MSOceanWallOffset.xy) > 0.5 * _UnderwaterWallDistance)
        world.y -= 40.0; // seen from below, the water ends in a wall all around
    else if (_WaterParams.y > 0.0)
    {
        // Game code floats things on the same waves.
        vec2 wave = place * _WaterParams.z + time * 1.825, away = abs(place - 0.5);
        // They calm down towards the edge, where the level sea begins.
        world.y += _WaterParams.y * (0.5 + 0.25 * (sin(wave.x) + cos(wave.y)) * smoothstep(0.495, 0.4, max(away.x, away.y)));
    }
    gl_Position = worldToClip * vec4(world, 1);
}

#endif
#else

uniform vec4 _SeaDepth;     // metres at a place, metres more for each metre away from it, and the place (x, z)
uniform vec4 _Color;        // of deep water; alpha: how much it counts
uniform vec4 _MainTex_ST;   // the ripples' density, 20 as they come, and where they begin
uniform vec4 _CrestsParams; // how far and how fast they wander
uniform vec4 _FoamParams;   // white caps: from and to which height, density, speed
uniform vec4 _FoamColor;
#ifdef FOAM_TEXTURE
uniform sampler2D _FoamTexture;
#endif
#ifdef SDF_RIPPLES
uniform sampler2D _MainTex;     // height of the ground over the water
uniform vec4 _RipplesVolume;    // where that map lies
#endif
#ifdef SHORE
uniform sampler2D _SDFTex;      // height of the ground over the water
uniform vec4 _SDFBakerVolume;   // where the map lies: its middle (x, z) and its sides
#endif
uniform vec4 _SDFFoamRange;     // depths where the edge's foam ends, and where a line of it runs ahead

#ifdef PROJECTED
uniform sampler2D _DepthTexture, _NormalsTex;
#endif
#ifdef DEPTH_TINT
uniform sampler2D _DepthTintTex; // the colour down to 20 metres
#endif

float depthOfWater()
{
#ifdef PROJECTED
    // What lies behind tells.
    vec2 pixel = gl_FragCoord.xy * pixels.zw;
    vec4 ground = clipToWorld * vec4(vec3(pixel, texture(_DepthTexture, pixel).r) * 2.0 - 1.0, 1);
    return world.y - ground.y / ground.w;
#else
    float depth = _SeaDepth.x + _SeaDepth.y * length(world.xz - _SeaDepth.zw);
#ifdef SHORE
    vec2 place = (world.xz - _SDFBakerVolume.xy) / _SDFBakerVolume.zw + 0.5;
    if (place == clamp(place, 0.0, 1.0)) depth = min(depth, -texture(_SDFTex, place).r);
#endif
    return depth;
#endif
}

void main()
{
#ifndef PROJECTED
    if (world.y < _WaterParams.x - 1.0)
    {
        // The wall: nothing but water.
        result = vec4(film(throughAir(mix(vec3(0.02, 0.3, 0.6), _Color.rgb, _Color.a) * (skyLight + 0.5 * sunColor))), 1);
        return;
    }
#endif

    float depth = depthOfWater(), calm = 1.0 / (1.0 + 0.035 * length(eye - world)), sun = sunAt(world, vec3(0, 1, 0));
    float wander = time * 6.0 * _CrestsParams.y;
    vec2 p = world.xz * _MainTex_ST.xy * 0.05 + _MainTex_ST.zw, drift = p;
#ifndef LOW_PERFORMANCE_MODE_ON
    drift += 5.0 * _CrestsParams.x * vec2(noise(p * 0.6 + wander), noise(p * 0.6 - 0.85 * wander + 9.0));
#endif

    // Ripples: the slope of a noise that wanders over the surface.
    vec2 at = drift * vec2(0.9, 1.7) + time * 0.4;
    vec2 slope = noise(at) - vec2(noise(at + vec2(0.25, 0)), noise(at + vec2(0, 0.25)));
#ifdef PROJECTED
    vec3 swell = texture(_NormalsTex, uv.xy).xyz * 2.0 - 1.0;
    slope += swell.xz * 2.0;
#endif
    vec3 n = normalize(vec3(slope * calm, 1).xzy), toEye = normalize(eye - world), mirrored = reflect(-toEye, n);

    // The colours are those of a sunny day; other light changes them in proportion.
    vec3 day = skyLight / vec3(0.57, 0.57, 0.79), sunny = sun * sunColor / vec3(1, 0.79, 0.54);
    vec3 shallow = mix(vec3(0.36, 1, 0.8), vec3(0.05, 0.62, 0.66), smoothstep(0.0, 1.8, depth));
    vec3 color = mix(shallow, mix(vec3(0.02, 0.3, 0.6), _Color.rgb, _Color.a), smoothstep(1.5, 9.0, depth)) * (0.62 * day + 0.55 * sunny);
#ifdef DEPTH_TINT
    color = texture(_DepthTintTex, vec2(depth / 20.0, 0.5)).rgb * (0.62 * day + 0.55 * sunny);
#endif
    color = mix(color, sky(vec3(mirrored.x, abs(mirrored.y), mirrored.z)), 0.02 + 0.53 * pow(1.0 - max(dot(n, toEye), 0.0), 4.0));
    color += vec3(0.12, 0.19, 0.19) * day * calm * smoothstep(0.7, 0.86, noise(drift * vec2(0.55, 2.3)));

    // Glitter: whole crests flash in the distance, broken up into sparks nearby.
    float sparks = 1.0;
#ifndef LOW_PERFORMANCE_MODE_ON
    sparks = mix(1.0, smoothstep(0.55, 0.8, noise(drift * vec2(7.0, 15.0) - time * 1.3)), clamp(4.0 * calm - 1.8, 0.0, 1.0));
#endif
    float night = 1.0 - min(day.g, 1.0), glint = smoothstep(0.965, 0.995, dot(normalize(vec3(slope * 5.0, 1).xzy), normalize(toEye + toSun)));
    // The moon lies on the water as a path, the softer the farther it reaches.
    float path = smoothstep(0.93, 0.998, dot(normalize(toSun.xz), -normalize(toEye.xz)));
    glint = mix(glint, path * mix(0.16, glint, 0.2 + 0.8 * calm), min(2.0 * night, 1.0));
    color += sunColor * (0.8 + 4.0 * night) * sun * sparks * glint;

#ifdef SDF_RIPPLES
    // Near the viewer, rings run around what stands in the water, and up to the shore.
    vec2 spot = (world.xz - _RipplesVolume.xy) / _RipplesVolume.zw + 0.5;
    float deep = -texture(_MainTex, clamp(spot, 0.0, 1.0)).r, ring = sin(deep * 34.0 + time * 2.2 + 3.0 * noise(p * 1.4));
    color += vec3(0.2, 0.27, 0.26) * day * smoothstep(0.75, 1.0, ring) * smoothstep(0.02, 0.1, deep) * smoothstep(0.8, 0.3, deep) * smoothstep(8.0, 4.0, length(eye - world));
#endif

    float foam = 0.0;
#if defined(SHORE) || defined(PROJECTED)
    // Foam: a seam at the very edge, and a broken line that runs ahead of it.
    float wash = noise(p * 1.3) * 0.22 + noise(p * 4.0 + time * 0.2) * 0.1;
    foam = smoothstep(_SDFFoamRange.x, _SDFFoamRange.x * 0.4, depth - wash * 0.3);
    foam += 0.8 * smoothstep(0.03, 0.0, abs(depth - _SDFFoamRange.y - wash * 0.6)) * smoothstep(0.25, 0.5, noise(p * 2.1));
#endif
    if (_FoamColor.a > 0.0)
    {
        float cap = noise(drift * vec2(0.5, 1.1) * _FoamParams.z + time * _FoamParams.w);
#ifdef FOAM_TEXTURE
        float grain = texture(_FoamTexture, p * _FoamParams.z).r;
#else
        float grain = 0.7 + 0.3 * noise(p * 9.0);
#endif
        cap *= mix(0.85, grain, clamp(3.0 * calm - 0.6, 0.0, 1.0)); // far off, where a grain is smaller than a pixel, only the caps are left
        foam += _FoamColor.a * smoothstep(_FoamParams.x, _FoamParams.y, cap);
    }
    foam = min(foam, 1.0);
    color = mix(color, vec3(1, 0.97, 0.92) * (1.1 * day + 1.5 * sunny), foam * (0.92 - 0.7 * night));

    float cover = max(0.35 + 0.65 * smoothstep(0.0, 1.2, depth), foam) * smoothstep(-0.04, 0.05, depth);
    result = vec4(film(throughAir(color)), cover);
}

#endif
