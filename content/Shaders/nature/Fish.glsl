// A fish that wags its tail. Its head looks along z.

#ifdef VERTEX

in vec4 _Color;
in vec4 _Wag;   // metres at the tail, beats as an angle per second, and where in the beat it is

void main()
{
    float behind = max(0.08 - corner.z, 0.0) * 4.0, beat = time * _Wag.y + _Wag.z + corner.z * 8.0;
    vec3 bent = corner;
    bent.x += _Wag.x * behind * sqrt(behind) * sin(beat);
    standAt(toWorld(bent), _Color);
}

#else
#include Lit
#endif
