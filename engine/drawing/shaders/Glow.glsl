// Adds a picture to the whole view.
#pragma colors painted
#pragma queue Overlay
#pragma blend add
#pragma depth off
#pragma cull off
#pragma covers view

uniform sampler2D _MainTex;
uniform vec4 _Color;

void main() { result = vec4(texture(_MainTex, uv.xy).rgb * _Color.rgb, 1); }
