// A colour over the whole view.
#pragma colors painted
#pragma queue Overlay
#pragma blend alpha
#pragma depth off
#pragma cull off

#ifdef VERTEX

void main()
{
    gl_Position = vec4(vec2((gl_VertexID << 1) & 2, gl_VertexID & 2) * 2.0 - 1.0, 0, 1);
}

#else

uniform vec4 _Color;

void main() { result = _Color; }

#endif
