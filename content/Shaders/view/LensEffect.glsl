// What an odd lens does to the picture: a round edge, faded colours, grain.
#pragma colors painted
#pragma queue Overlay
#pragma blend alpha
#pragma depth off
#pragma cull off
#pragma covers view

uniform float _Round, _Faded, _Grain, _Noise;

float speck(vec2 at) { return fract(sin(dot(at, vec2(12.9898, 78.233))) * 43758.5453); }

void main()
{
    vec2 fromMiddle = (uv.xy - 0.5) * vec2(1.5, 1.0);
    float away = length(fromMiddle);
    float dark = _Round * smoothstep(0.485, 0.5, away) + _Faded * 0.75 * smoothstep(0.35, 0.95, away);
    float grain = (speck(floor(uv.xy * 300.0) + floor(time * 12.0)) - 0.5) * _Grain;
    vec3 paint = mix(vec3(0.55, 0.36, 0.18) + grain, vec3(0.012, 0.01, 0.01), clamp(dark, 0.0, 1.0));
    result = vec4(mix(paint, vec3(0.5 + grain), _Noise), clamp(_Faded * 0.42 + dark + _Noise * 0.22, 0.0, 1.0));
}
