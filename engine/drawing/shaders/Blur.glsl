// A picture blurred along one way, without what is darker than a threshold.
#pragma colors painted
#pragma queue Overlay
#pragma depth off
#pragma cull off
#pragma covers view

uniform sampler2D _MainTex;
uniform vec4 _Step;
uniform float _Threshold;

void main()
{
    vec3 sum = vec3(0);
    float weights = 0.0;
    for (int i = -4; i <= 4; i++)
    {
        float weight = exp(-0.16 * float(i * i));
        sum += weight * max(texture(_MainTex, uv.xy + float(i) * _Step.xy).rgb - _Threshold, 0.0);
        weights += weight;
    }
    result = vec4(sum / weights, 1);
}
