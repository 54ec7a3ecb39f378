// A picture out of focus, and a little rosy.
#pragma colors painted
#pragma queue Overlay
#pragma depth off
#pragma cull off
#pragma covers view

uniform sampler2D _MainTex;

void main()
{
    vec2 pixel = 2.0 / vec2(textureSize(_MainTex, 0));
    vec3 sum = vec3(0);
    float weights = 0.0;
    for (int y = -4; y <= 4; y++)
    {
        for (int x = -4; x <= 4; x++)
        {
            float weight = exp(-0.1 * float(x * x + y * y));
            sum += weight * texture(_MainTex, uv.xy + vec2(x, y) * pixel).rgb;
            weights += weight;
        }
    }
    result = vec4(mix(sum / weights, vec3(0.95, 0.55, 0.5), 0.3), 1);
}
