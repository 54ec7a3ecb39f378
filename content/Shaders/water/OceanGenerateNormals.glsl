// Which way the sea faces at each corner of a grid, from where its neighbours stand. Kept between 0 and 1.
#pragma colors painted
#pragma queue Overlay
#pragma depth off
#pragma cull off
#pragma covers view

uniform sampler2D _HeightTex;

void main()
{
    ivec2 here = ivec2(gl_FragCoord.xy), last = textureSize(_HeightTex, 0) - 1;
    vec3 across = texelFetch(_HeightTex, min(here + ivec2(1, 0), last), 0).xyz - texelFetch(_HeightTex, max(here - ivec2(1, 0), ivec2(0)), 0).xyz;
    vec3 up = texelFetch(_HeightTex, min(here + ivec2(0, 1), last), 0).xyz - texelFetch(_HeightTex, max(here - ivec2(0, 1), ivec2(0)), 0).xyz;
    vec3 n = normalize(cross(up, across));
    result = vec4((n.y < 0.0 ? -n : n) * 0.5 + 0.5, 1);
}
