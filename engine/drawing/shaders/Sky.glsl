// Behind everything: a gradient, the sun's glare and thin high clouds.
#pragma queue Background
#pragma cull off

#ifdef VERTEX

void main()
{
    // One triangle that covers the view, at the far end of the depth range.
    vec2 place = vec2((gl_VertexID << 1) & 2, gl_VertexID & 2) * 2.0 - 1.0;
    vec4 near = clipToWorld * vec4(place, -1, 1), far = clipToWorld * vec4(place, 1, 1);
    world = far.xyz / far.w - near.xyz / near.w;
    gl_Position = vec4(place, 0.99999, 1);
}

#else

void main()
{
    vec3 way = normalize(world);
    vec2 layer = way.xz / (way.y + 0.12);
    float cloud = noise(layer * vec2(1.1, 3.2)) * 0.6 + noise(layer * vec2(2.7, 7.0)) * 0.4;
    float cover = 0.3 * smoothstep(0.05, 0.3, way.y) * smoothstep(0.58, 0.95, cloud);
    // A trace of noise hides the steps between the few shades of a wide gradient.
    result = vec4(film(mix(sky(way), horizon * vec3(1.2, 1.02, 0.97), cover)) + (random(gl_FragCoord.xy) - 0.5) / 255.0, 1);
}

#endif
