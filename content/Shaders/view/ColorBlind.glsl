// The picture as somebody sees it who lacks one of the three kinds of colour receptors.
#pragma colors painted
#pragma queue Overlay
#pragma depth off
#pragma cull off
#pragma covers view

uniform sampler2D _MainTex;
uniform float _Strength, _Blindness;

// Rows that mix red, green and blue light.
const mat3 DEUTERANOPIA = mat3(0.367, 0.861, -0.228, 0.280, 0.673, 0.047, -0.012, 0.043, 0.969);
const mat3 PROTANOPIA = mat3(0.152, 1.053, -0.205, 0.115, 0.786, 0.099, -0.004, -0.048, 1.052);
const mat3 TRITANOPIA = mat3(1.256, -0.077, -0.179, -0.078, 0.931, 0.147, 0.005, 0.691, 0.304);

void main()
{
    vec3 light = pow(texture(_MainTex, uv.xy).rgb, vec3(2.2));
    vec3 seen = light * (_Blindness < 1.5 ? DEUTERANOPIA : _Blindness < 2.5 ? PROTANOPIA : TRITANOPIA);
    result = vec4(pow(max(mix(light, seen, _Strength), 0.0), vec3(1.0 / 2.2)), 1);
}
