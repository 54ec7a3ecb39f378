// Sets a rectangle of the mask.
#pragma colors painted
#pragma queue Overlay
#pragma blend alpha
#pragma depth off
#pragma cull off

#ifdef VERTEX

void main()
{
    vec2 place = vec2((gl_VertexID << 1) & 2, gl_VertexID & 2);
    uv = vec4(place, 0, 0);
    gl_Position = vec4(place * 2.0 - 1.0, 0, 1);
}

#else

uniform vec4 _Rect;
uniform float _Opacity;

void main()
{
    vec2 inside = step(_Rect.xy, uv.xy) * step(uv.xy, _Rect.zw);
    result = vec4(1, 1, 1, _Opacity * inside.x * inside.y);
}

#endif
