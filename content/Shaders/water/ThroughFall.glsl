// The world for who stands in falling water: it takes on the colours of that, the more the farther it is, and comes apart where the water is thick.

uniform sampler2D _MainTex;
uniform sampler2D _InsideWaterfallDissolveTex;
uniform vec4 _InsideWaterfallColor, _InsideWaterfallColor2; // of the water, and of its foam

void main()
{
    vec3 n = normalize(normal), color = paint.rgb;
#ifdef TEXTURED
    color *= linear(texture(_MainTex, uv.xy).rgb);
#endif
    vec3 light = color * (mix(groundLight, skyLight, n.y * 0.5 + 0.5) + 1.6 * sunColor * smoothstep(-0.12, 1.05, dot(n, toSun)));

    vec2 place = gl_FragCoord.xy * pixels.zw;
    float thick = texture(_InsideWaterfallDissolveTex, vec2(place.x * 3.0, place.y * 0.8 + time * 0.9)).r;
    vec3 water = mix(_InsideWaterfallColor.rgb, _InsideWaterfallColor2.rgb, 0.6 * thick) * (skyLight + 0.35 * sunColor);
    float away = 1.0 - exp(-0.16 * distance(world, eye));
    result = vec4(film(mix(light, water, clamp(0.2 + 0.45 * away + 0.5 * (thick - 0.35), 0.0, 0.9))), 1);
}
