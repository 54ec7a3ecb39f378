// Runs from one colour into another, from the bottom up, with a pattern over it if wanted, and a shimmer.

#ifdef VERTEX

in vec4 _Color;
in vec4 _Color2;
in vec4 _GradientLow;     // heights in metres of the model
in vec4 _GradientHigh;

void main()
{
    showAt(toWorld(corner));
#ifndef SHADOW
    normal = normalToWorld(cornerNormal);
    float up = smoothstep(_GradientLow.x, _GradientHigh.x, corner.y);
    paint = cornerColor;
    paint.rgb = linear(paint.rgb) * mix(linear(_Color.rgb), linear(_Color2.rgb), up);
    finish = cornerFinish.xyz;
    uv = vec4(corner, 0);
#endif
}

#else

uniform float _PatternIndex; // 1 stripes, 2 dots
uniform vec4 _PatternColor;
uniform float _PatternDensity; // marks a metre, 14 unless told
uniform float _Iridescence;

vec4 patterned()
{
    vec3 color = paint.rgb;
    vec2 place = uv.xy * (_PatternDensity > 0.0 ? _PatternDensity : 14.0);
    float soft = fwidth(place.x) + fwidth(place.y), mark = 0.0;
    if (_PatternIndex > 1.5) mark = smoothstep(0.3 + soft, 0.3 - soft, length(fract(place + vec2(0.5 * floor(place.y), 0)) - 0.5));
    else if (_PatternIndex > 0.5) mark = smoothstep(0.5 - soft, 0.5 + soft, abs(fract(0.5 * (place.x + place.y)) * 2.0 - 1.0));
    color = mix(color, linear(_PatternColor.rgb), mark);

    float turn = dot(normalize(normal), normalize(eye - world));
    color *= mix(vec3(1), 1.0 + 0.55 * cos(vec3(0, 2.1, 4.2) + 9.0 * turn), _Iridescence);
    return vec4(color, paint.a);
}

#define paint patterned()
#include Lit
#endif
