// A strip of paper along z, rolled up from its end.

#ifdef VERTEX

in vec4 _Color;
in vec4 _Extend; // how much of it is out: 0 to 1

const float Whole = 0.34, Heart = 0.006; // metres: its length, and the radius inside the roll

void main()
{
    float straight = Whole * _Extend.x, left = max(Whole - straight, 1e-3), outside = mix(0.011, 0.024, left / Whole);
    float rolled = clamp(corner.z - straight, 0.0, left);
    float radius = mix(outside, Heart, rolled / left), turned = left / (outside - Heart) * log(outside / radius);
    float s = sin(turned), c = cos(turned), inwards = radius - corner.y;
    standAt(toWorld(vec3(corner.x, outside - inwards * c, min(corner.z, straight) + inwards * s)), _Color);
#ifndef SHADOW
    normal = normalToWorld(vec3(cornerNormal.x, cornerNormal.y * c + cornerNormal.z * s, cornerNormal.z * c - cornerNormal.y * s));
#endif
}

#else
#include Lit
#endif
