// The waves of the sea's patches as a map: white is as high as they get.
#pragma colors painted
#pragma queue Overlay
#pragma depth off
#pragma cull off
#pragma covers view

uniform float _UVScale;
#ifdef TEST_HEIGHT
uniform sampler2D _TestHeight;
#endif

void main()
{
#ifdef TEST_HEIGHT
    float height = texture(_TestHeight, uv.xy * _UVScale).r;
#else
    float moved = time / 20.0 * 36.5;
    float height = 0.5 + 0.25 * (sin(uv.x * _UVScale + moved) + cos(uv.y * _UVScale + moved));
#endif
    result = vec4(vec3(height), 1);
}
