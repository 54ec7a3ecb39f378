// Bits of coloured glass between three mirrors. The offset of the main texture shakes them.
#pragma colors painted

#ifdef VERTEX

in vec4 _Color;
in vec4 _MainTex_ST;

void main()
{
    showAt(toWorld(corner));
    normal = normalToWorld(cornerNormal);
    paint = _Color;
    uv = vec4(corner.xy * 34.0, _MainTex_ST.zw * 9.0); // the disc is 30 mm wide to each side
}

#else

const float WEDGE = 1.0471976;

vec3 glass(vec2 cell)
{
    float hue = random(cell + 40.0);
    vec3 warm = mix(vec3(0.95, 0.41, 0.31), vec3(1.0, 0.82, 0.31), step(0.25, hue)), cool = mix(vec3(0.13, 0.65, 0.65), vec3(0.11, 0.42, 0.59), step(0.75, hue));
    return mix(warm, cool, step(0.5, hue));
}

void main()
{
    float angle = atan(uv.y, uv.x), reach = length(uv.xy);
    angle = abs(mod(angle + 0.05 * time, WEDGE) - 0.5 * WEDGE);
    vec2 place = reach * vec2(cos(angle), sin(angle)) * 3.2 + uv.zw + 20.0;

    // Of the bits around, the nearest one's colour, with a dark seam where two meet.
    float nearest = 9.0, second = 9.0;
    vec2 owner = vec2(0);
    for (int y = -1; y <= 1; y++)
        for (int x = -1; x <= 1; x++)
        {
            vec2 cell = floor(place) + vec2(x, y);
            float away = length(cell + 0.2 + 0.6 * vec2(random(cell), random(cell + 9.0)) - place);
            if (away < nearest) { second = nearest; nearest = away; owner = cell; }
            else second = min(second, away);
        }
    vec3 color = glass(owner) * (0.75 + 0.5 * smoothstep(0.5, 0.0, nearest));
    color = mix(vec3(0.17, 0.2, 0.28), color, smoothstep(0.02, 0.09, second - nearest));
    result = vec4(mix(color, vec3(0.17, 0.2, 0.28), smoothstep(0.9, 1.0, reach)), 1);
}

#endif
