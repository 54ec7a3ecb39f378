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
    showAt(toWorld(corner));
    paint = _Color;
}

#else

void main() { result = paint; }

#endif
