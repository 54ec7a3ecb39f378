// A ring that runs over water: a crest of foam around a flat disc, and a fainter one inside.
#pragma colors painted
#pragma queue 3003
#pragma blend premultiplied

#ifdef VERTEX

in vec4 _Color;

void main()
{
    showAt(toWorld(corner));
    paint = cornerColor * _Color;
    paint.rgb *= mix(vec3(1), vec3(0.42, 0.55, 0.7), smoothstep(0.5, 0.2, skyLight.g)); // as the drops
    uv = vec4(corner.xz * 2.0, 0, 0);
}

#else

void main()
{
    float radius = length(uv.xy), broken = noise(world.xz * 9.0 + time * 0.7);
    float crest = smoothstep(0.72, 0.88, radius) * smoothstep(1.0, 0.92, radius) + 0.45 * smoothstep(0.4, 0.5, radius) * smoothstep(0.62, 0.52, radius);
    float cover = paint.a * crest * (0.55 + 0.45 * broken);
    result = vec4(paint.rgb * cover, cover);
}

#endif
