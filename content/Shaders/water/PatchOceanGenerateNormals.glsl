// Which way the waves of a map of heights face. Kept between 0 and 1.
#pragma colors painted
#pragma queue Overlay
#pragma depth off
#pragma cull off
#pragma covers view

uniform sampler2D _HeightTex;
uniform float _MaxHeight;

void main()
{
    vec2 texel = 1.0 / vec2(textureSize(_HeightTex, 0));
    float across = texture(_HeightTex, uv.xy + vec2(texel.x, 0)).r - texture(_HeightTex, uv.xy - vec2(texel.x, 0)).r;
    float up = texture(_HeightTex, uv.xy + vec2(0, texel.y)).r - texture(_HeightTex, uv.xy - vec2(0, texel.y)).r;
    result = vec4(normalize(vec3(-across * _MaxHeight / texel.x, 2.0, -up * _MaxHeight / texel.y)) * 0.5 + 0.5, 1);
}
