// Any thing as if it were carved from one trunk: rings run through it, wherever its surface cuts them.

#ifdef VERTEX

in vec4 _Color;
out vec3 place;

void main()
{
    place = corner;
    showAt(toWorld(corner));
#ifndef SHADOW
    normal = normalToWorld(cornerNormal);
    paint = vec4(linear(_Color.rgb), cornerColor.a);
    finish = vec3(0.2, 0, 0);
    uv = vec4(0);
#endif
}

#else

in vec3 place;

vec4 timber()
{
    vec3 p = place + vec3(0.031, 0, 0.022); // the trunk's heart lies beside the middle
    float wobble = noise(p.xz * 22.0 + p.y * 5.0) * 0.006 + noise(vec2(p.y * 14.0, atan(p.z, p.x))) * 0.004;
    float ring = fract((length(p.xz) + wobble) * 105.0);
    float fibre = noise(vec2(atan(p.z, p.x) * 60.0, p.y * 9.0));
    float dark = smoothstep(0.55, 0.95, ring) * smoothstep(1.0, 0.96, ring);
    return vec4(paint.rgb * mix(1.12, 0.55, dark) * (0.9 + 0.2 * fibre), paint.a);
}

#define paint timber()
#include Lit
#endif
