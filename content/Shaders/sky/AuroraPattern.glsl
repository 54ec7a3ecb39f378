// Northern lights from above: bright bands that wander and fray.
#pragma colors painted
#pragma queue Overlay
#pragma depth off
#pragma cull off
#pragma covers view

float band(vec2 p, float width)
{
    float wander = noise(p * vec2(1.3, 0.9) + vec2(time * 0.03, 7.0)) + 0.4 * noise(p * vec2(4.0, 2.0) - time * 0.05);
    return smoothstep(width, 0.0, abs(p.y + wander * 1.3 - 1.6));
}

void main()
{
    vec2 p = uv.xy * vec2(4.0, 3.0);
    float fray = 0.55 + 0.45 * noise(vec2(p.x * 14.0 + time * 0.25, p.y * 0.5));
    float light = band(p, 0.17) * fray + 0.6 * band(p + vec2(3.0, -0.75), 0.12) * fray;
    light *= smoothstep(0.0, 0.2, uv.x) * smoothstep(1.0, 0.8, uv.x);
    result = vec4(vec3(light), 1);
}
