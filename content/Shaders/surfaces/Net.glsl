// A bag of net that trails behind what it hangs on, the deeper the more.

#ifdef VERTEX

in vec4 _Color;
in vec4 _MoveVec; // metres a second

void main()
{
    float depth = min(abs(corner.z) * 4.0, 1.0);
    standAt(toWorld(corner) - _MoveVec.xyz / (1.0 + 0.25 * length(_MoveVec.xyz)) * (0.07 * depth * depth), _Color);
}

#else
#include Lit
#endif
