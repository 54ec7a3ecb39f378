// Sets a rectangle of the mask.
#pragma colors painted
#pragma queue Overlay
#pragma blend alpha
#pragma depth off
#pragma cull off
#pragma covers view

uniform vec4 _Rect;
uniform float _Opacity;

void main()
{
    vec2 inside = step(_Rect.xy, uv.xy) * step(uv.xy, _Rect.zw);
    result = vec4(1, 1, 1, _Opacity * inside.x * inside.y);
}
