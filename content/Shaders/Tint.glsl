// What one sees through coloured glasses: all of it sunnier, and the sky a little darker.
#pragma queue Overlay
#pragma blend premultiplied
#pragma depth off
#pragma cull off

#ifdef VERTEX

void main()
{
    world = toWorld(corner);
    gl_Position = worldToClip * vec4(world, 1);
    uv = vec4(corner, 0);
}

#else

void main()
{
    float up = smoothstep(-0.05, 0.07, uv.y);
    result = vec4(mix(vec3(0.1, 0.055, 0.012), vec3(0.12, 0.05, 0.02), up), mix(0.12, 0.27, up));
}

#endif
