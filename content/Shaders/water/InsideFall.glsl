// Water that runs down over one's eyes: the world comes and goes behind it. Its object surrounds the head and turns with it.
#pragma queue Overlay
#pragma blend alpha
#pragma depth off
#pragma cull off

#ifdef VERTEX

void main()
{
    showAt(toWorld(corner));
    uv = vec4(corner, 0);
}

#else

uniform vec4 _InsideWaterfallColor;  // where the water is thick
uniform vec4 _InsideWaterfallColor2; // of its foam

void main()
{
    vec3 way = normalize(uv.xyz);
    vec2 p = vec2(way.x / (abs(way.z) + 0.35), way.y * 1.4);
    p.x += 0.14 * noise(vec2(p.x * 3.0, p.y * 1.5 + time * 1.1));
    float run = noise(vec2(p.x * 7.0, p.y * 1.1 + time * 2.4)), thread = noise(vec2(p.x * 23.0, p.y * 2.6 + time * 4.2));
    float foam = smoothstep(0.5, 0.95, 0.62 * run + 0.46 * thread), swirl = noise(p * 1.7 + vec2(0.3, 1) * time);
    vec3 day = skyLight / vec3(0.57, 0.57, 0.79);
    result = vec4(film(mix(_InsideWaterfallColor.rgb, _InsideWaterfallColor2.rgb, foam) * (0.2 + 0.8 * day)), min(0.36 + 0.2 * swirl + 0.5 * foam, 0.92));
}

#endif
