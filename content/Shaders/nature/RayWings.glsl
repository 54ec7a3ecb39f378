// Wide wings that beat slowly, from the body out to their tips.

#ifdef VERTEX

in vec4 _Color;

void main()
{
    vec3 beat = corner;
    beat.y += 0.32 * corner.x * corner.x * sin(time * 1.9 - abs(corner.x) * 1.6 + corner.z * 0.8);
    standAt(toWorld(beat), _Color);
}

#else
#include Lit
#endif
