// Behind everything: a gradient, the sun's glare and thin high clouds.
#pragma queue Background
#pragma cull off
#pragma covers view

void main()
{
    vec3 way = normalize(world);
    vec2 layer = way.xz / (way.y + 0.12);
    float cloud = noise(layer * vec2(1.1, 3.2)) * 0.6 + noise(layer * vec2(2.7, 7.0)) * 0.4;
    float cover = 0.3 * smoothstep(0.05, 0.3, way.y) * smoothstep(0.58, 0.95, cloud);
    // A trace of noise hides the steps between the few shades of a wide gradient.
    result = vec4(film(mix(sky(way), horizon * vec3(1.2, 1.02, 0.97), cover)) + (random(gl_FragCoord.xy) - 0.5) / 255.0, 1);
}
