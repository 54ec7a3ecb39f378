// Two painted eyes on a sheet. A pupil moves by a share of its eye's width.
#pragma colors painted

#ifdef VERTEX

in vec4 _Color;

void main()
{
    showAt(toWorld(corner));
#ifndef SHADOW
    paint = _Color;
    uv = vec4(corner, 0);
#endif
}

#else

uniform float _PupilLeftPositionX;

const vec2 LEFT = vec2(-0.07, 0);
const float EYE = 0.05;

float disc(vec2 middle, float radius)
{
    float away = length(uv.xy - middle) - radius, soft = fwidth(away);
    return smoothstep(soft, -soft, away);
}

void main()
{
    vec3 seen = mix(paint.rgb, vec3(0.98, 0.96, 0.9), max(disc(LEFT, EYE), disc(-LEFT, EYE)));
    float pupils = max(disc(LEFT + vec2(_PupilLeftPositionX * 2.0 * EYE, 0), 0.4 * EYE), disc(-LEFT, 0.4 * EYE));
    result = vec4(seen * (1.0 - 0.9 * pupils), 1);
}

#endif
