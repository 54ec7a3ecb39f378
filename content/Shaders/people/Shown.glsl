// What a curved screen shows: it never sinks into the glass, wherever on that it moves.
#ifdef VERTEX

in vec4 _Color;

void main()
{
    vec3 place = toWorld(corner);
    standAt(place + 0.005 * normalize(eye - place), _Color);
}

#else
#include Lit
#endif
