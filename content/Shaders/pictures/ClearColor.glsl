// One colour over all that is there.
#pragma colors painted
#pragma queue Overlay
#pragma depth off
#pragma cull off

uniform vec4 _ClearColor;

void main()
{
    result = _ClearColor;
}
