// A small monitor: green-blue lines, dark corners, and the picture before shines through the newest.
#pragma colors painted

uniform sampler2D _MainTex, _PreviousTex;
uniform float _PreviousBlend;
uniform vec4 _Vignette;  // where it begins and ends, as distance from the middle
uniform vec4 _ScanLines; // darkest, brightest, lift, and how much all of it counts

void main()
{
    vec3 color = mix(texture(_MainTex, uv.xy).rgb, texture(_PreviousTex, uv.xy).rgb, _PreviousBlend);
    float wave = 0.5 + 0.5 * sin(uv.y * 70.0 * 6.2832 + time * 3.0);
    color *= mix(1.0, mix(_ScanLines.x, _ScanLines.y, wave) + _ScanLines.z * 0.45, _ScanLines.w);
    float away = length((uv.xy - 0.5) * 2.0);
    result = vec4(color * smoothstep(_Vignette.y, _Vignette.x, away), 1);
}
