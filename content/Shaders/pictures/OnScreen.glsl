// Solid things in games on screens: lit from above by a lamp that never changes. Above is -z there.
#pragma colors painted

void main()
{
    float light = 0.64 + 0.42 * max(dot(normalize(normal), vec3(0.2, 0.55, -0.81)), 0.0);
    result = vec4(paint.rgb * mix(light * (0.7 + 0.3 * paint.a), 1.0, finish.y), 1);
}
