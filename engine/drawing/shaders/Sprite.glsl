// Flat pictures, writing and particles: colours as painted, blended over what lies behind, also over the sea at 3002.
#pragma colors painted
#pragma queue 3005
#pragma blend premultiplied
#pragma cull off

// finish: 1 for letters, 0 for pictures; how much bolder a letter is, or whether a picture gets dark with the sky; how much light is added instead of covering.

#ifdef VERTEX

in vec4 _Color;
in vec4 _MainTex_ST;

void main()
{
    world = toWorld(corner);
    vec2 offset = cornerUv.zw;
    if (offset != vec2(0))
    {
        // The corner is given as the picture's middle and the way from there: turn it to the viewer.
        vec3 right = normalize(vec3(worldToClip[0].x, worldToClip[1].x, worldToClip[2].x));
        vec3 up = normalize(vec3(worldToClip[0].y, worldToClip[1].y, worldToClip[2].y));
        if (dot(cornerNormal, cornerNormal) > 0.2)
        {
            up = normalize(vec3(dot(placeX.xyz, cornerNormal), dot(placeY.xyz, cornerNormal), dot(placeZ.xyz, cornerNormal)));
            vec3 side = cross(up, world - eye);
            right = side / max(length(side), 1e-5);
        }
        world += right * offset.x + up * offset.y;
    }
    gl_Position = worldToClip * vec4(world, 1);
#ifdef ON_TOP
    gl_Position.z = -gl_Position.w; // as near as can be: nothing hides it
#endif
    paint = cornerColor * _Color;
    finish = cornerFinish.xyz;
    uv = vec4(cornerUv.xy, 0, 0);
    if (finish.x < 0.5)
    {
        uv.xy = uv.xy * _MainTex_ST.xy + _MainTex_ST.zw;
        paint.rgb *= mix(vec3(1), vec3(0.42, 0.55, 0.7), finish.y * smoothstep(0.5, 0.2, skyLight.g)); // by night all water is blue
    }
    // Writing shines by itself, which is good for pale words. Dark ones get darker with the board behind them, or they would melt into it.
    else paint.rgb *= 1.0 - 0.85 * smoothstep(0.5, 0.2, skyLight.g) * smoothstep(0.48, 0.4, dot(paint.rgb, vec3(0.3, 0.59, 0.11)));
}

#else

uniform sampler2D _MainTex;
uniform sampler2D _Letters;

// Texels from a letter's edge to where its field of distances ends, on either side.
const float REACH = 6.0;

void main()
{
    vec4 color = paint;
    vec2 texels = uv.xy * vec2(textureSize(_Letters, 0));
    float texelsPerPixel = sqrt(0.5 * (dot(dFdx(texels), dFdx(texels)) + dot(dFdy(texels), dFdy(texels))));
    if (finish.x > 0.5)
    {
        float inside = (texture(_Letters, uv.xy).r - 0.5) * 2.0 * REACH + finish.y * REACH;
        color.a *= clamp(inside / max(texelsPerPixel, 1e-4) + 0.5, 0.0, 1.0);
    }
#ifdef TEXTURED
    else color *= texture(_MainTex, uv.xy);
#endif
    result = vec4(color.rgb * color.a, color.a * (1.0 - finish.z));
}

#endif
