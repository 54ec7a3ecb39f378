// What one sees through coloured glasses: all of it sunnier, and the sky a little darker.
#pragma queue Overlay
#pragma blend premultiplied
#pragma depth off
#pragma cull off

#ifdef VERTEX

void main()
{
    showAt(toWorld(corner));
    uv = vec4(corner, 0);
}

#else

void main()
{
    float up = smoothstep(-0.05, 0.07, uv.y);
    result = vec4(mix(vec3(0.085, 0.048, 0.0), vec3(0.105, 0.05, 0.0), up), mix(0.06, 0.15, up));
}

#endif
