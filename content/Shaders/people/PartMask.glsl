// For pictures that take their colours later: each thing wears red, green or blue, as light as it is there.
#pragma colors painted

void main()
{
    float light = 0.6 + 0.4 * dot(normalize(normal), normalize(vec3(-0.4, 0.7, -0.6)));
    result = vec4(paint.rgb * light, 1);
}
