// A colour over all that one sees.
#pragma colors painted
#pragma queue Overlay
#pragma blend alpha
#pragma depth off
#pragma cull off

#ifdef VERTEX

in vec4 _Color;

void main()
{
    world = toWorld(corner);
    gl_Position = worldToClip * vec4(world, 1);
    paint = _Color;
}

#else

void main() { result = paint; }

#endif
