// Liquid in a vessel, and in the stream that leaves it: coloured, wet, seen through as far as its colour's alpha allows.
#pragma colors painted
#pragma queue 3003
#pragma blend premultiplied
#pragma depth on

#ifdef VERTEX

in vec4 _Color;

void main()
{
    showAt(toWorld(corner));
    normal = normalToWorld(cornerNormal);
    paint = cornerColor * _Color;
    uv = vec4(corner, 0);
    finish = normalToWorld(vec3(corner.x, 0, corner.z)); // out of the side
}

#else

uniform vec4 _SurfaceCenter;    // in the vessel, metres from the middle of its bottom
uniform vec4 _SurfaceNormal;    // the same way
uniform vec4 _FadeDistance;     // 0 for vessels that show the liquid's sides too
uniform vec4 _Ripples;          // where the last thing fell in (x, z), when, and how hard
uniform vec4 _Vessel;           // radius

// Rings that run outward from where something fell in, and calm down: broad ones in a bath, fine ones in a mug.
vec2 ripples(vec2 place)
{
    vec2 way = place - _Ripples.xy;
    float distance = length(way), strength = _Ripples.w * exp(-2.5 * max(time - _Ripples.z, 0.0)) / (1.0 + 25.0 * distance);
    return way / max(distance, 1e-4) * strength * sin(distance * min(380.0, 32.0 / _Vessel.x) - time * 24.0);
}

void main()
{
    vec3 toEye = normalize(eye - world), n = normalize(normal), color = linear(paint.rgb);
    float cover = paint.a, wall = 0.0;

#ifdef STREAM
    cover = max(cover, 0.45);
#else
    if (uv.y < 0.0) discard; // the surface has sunk below the bottom here: that part is dry

    vec3 up = normalize(_SurfaceNormal.xyz);
    bool isSurface = abs(dot(uv.xyz - _SurfaceCenter.xyz, up)) < 0.0006;
    if (isSurface)
    {
        vec2 slope = ripples(uv.xz);
        n = normalize(vec3(slope.x, 1, slope.y));
        // It creeps up the wall a little: lighter there, and the first to catch the light.
        wall = smoothstep(0.8, 0.97, length(uv.xz) / _Vessel.x);
        color *= 1.0 + 0.9 * wall + 1.2 * (slope.x + slope.y);
        cover = min(cover * 1.25 + 0.12, 1.0);
    }
    else
    {
        n = normalize(finish);
        // Thick in the middle, thin at the edges; light gathers below.
        float thick = max(dot(n, toEye), 0.0);
        color *= 0.85 + 0.5 * (1.0 - thick) + 0.35 * smoothstep(0.5, 0.0, uv.y / max(_SurfaceCenter.y, 0.01));
        cover = min(cover * (0.6 + 0.6 * thick), 1.0);
    }
#endif

    float sun = sunAt(world, n), sunward = dot(n, toSun);
    vec3 light = color * (sunColor * 1.95 * sun * smoothstep(-0.4, 1.05, sunward) + mix(groundLight, skyLight, n.y * 0.5 + 0.5));

    float rim = 1.0 - max(dot(n, toEye), 0.0), rim2 = rim * rim, shine = 0.02 + 0.35 * rim2 * rim2 * rim;
    vec3 mirrored = reflect(-toEye, n);
    vec3 gleam = sky(vec3(mirrored.x, abs(mirrored.y), mirrored.z)) * shine;
    gleam += sunColor * sun * 2.6 * pow(max(dot(n, normalize(toEye + toSun)), 0.0), 220.0);

    vec3 seen = film(light + gleam);
    float hides = clamp(cover + dot(gleam, vec3(0.33)), 0.0, 1.0);
    result = vec4(seen * hides, hides);
}

#endif
