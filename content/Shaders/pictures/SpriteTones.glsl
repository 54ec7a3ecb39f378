// A flat picture that runs from one colour at its foot into another at its top.
#pragma colors painted
#pragma queue 3005
#pragma blend premultiplied
#pragma cull off

#ifdef VERTEX

void main()
{
    showAt(toWorld(corner));
    paint = cornerColor;
    uv = vec4(cornerUv.xy, corner.y, 0);
}

#else

uniform sampler2D _MainTex;
uniform vec4 _ColorA, _ColorB; // at the top and at the foot
uniform float _High;           // metres of the picture, which has its middle at 0

void main()
{
    vec4 color = paint * texture(_MainTex, uv.xy) * mix(_ColorB, _ColorA, clamp(uv.z / _High + 0.5, 0.0, 1.0));
    result = vec4(color.rgb * color.a, color.a);
}

#endif
