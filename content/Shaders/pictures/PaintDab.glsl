// A brush sets the mask inside an ellipse with a soft edge.
#pragma colors painted
#pragma queue Overlay
#pragma blend alpha
#pragma depth off
#pragma cull off

uniform float _SmoothWidth, _Opacity;

void main()
{
    float away = length(uv.xy * 2.0 - 1.0), pixel = fwidth(away);
    result = vec4(1, 1, 1, _Opacity * smoothstep(1.0, 1.0 - max(_SmoothWidth, 0.5) * pixel, away));
}
