// A picture tube: lines, dark corners, and the snow that bad aerials bring.
#pragma colors painted

uniform sampler2D _MainTex;
uniform float _BlackStaticIntensity, _WhiteStaticIntensity;

float speck(vec2 at) { return fract(sin(dot(at, vec2(12.9898, 78.233))) * 43758.5453); }

void main()
{
    // Lines slip sideways where much is lost.
    float lost = 0.5 * (_BlackStaticIntensity + _WhiteStaticIntensity), frame = floor(time * 24.0);
    float slip = (speck(vec2(floor(uv.y * 60.0), frame)) - 0.5) * 0.12 * lost * lost;
    vec3 color = texture(_MainTex, vec2(uv.x + slip, uv.y)).rgb;

    vec2 at = floor(uv.xy * vec2(220, 165));
    float dark = step(1.0 - 0.7 * _BlackStaticIntensity, speck(at + frame)), bright = step(1.0 - 0.7 * _WhiteStaticIntensity, speck(at - frame));
    color = mix(mix(color, vec3(0.03, 0.04, 0.07), 0.7 * dark), vec3(0.92, 0.95, 0.96), 0.8 * bright);

    vec2 away = abs(uv.xy - 0.5) * 2.0;
    color *= smoothstep(1.0, 0.97, max(away.x, away.y)) * mix(0.55, 1.0, smoothstep(2.0, 1.5, dot(away, away)));
    result = vec4(color * (0.97 + 0.03 * sin(uv.y * 60.0 * 6.2832)), 1);
}
