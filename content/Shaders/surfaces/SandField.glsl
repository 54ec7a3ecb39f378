// Sand on a table, with a field of squares drawn into it by a finger.

uniform float _Squares; // to each side of the field

#ifdef VERTEX

in vec4 _Color;
out vec3 place;

void main()
{
    place = corner;
    standAt(toWorld(corner), _Color);
}

#else

in vec3 place;

const float SQUARE = 0.08; // metres

vec4 drawn()
{
    vec2 to = abs(place.xz), edge = abs(fract(to / SQUARE) - 0.5) * SQUARE;
    float reach = 0.5 * _Squares * SQUARE + 0.004, soft = max(fwidth(place.x), fwidth(place.z));
    float wobble = 0.0012 * (noise(place.xz * 60.0) - 0.5);
    float line = 1.0 - smoothstep(0.002, 0.0035 + soft, min(edge.x, edge.y) + wobble);
    line *= step(max(to.x, to.y), reach) * step(0.5, normalize(normal).y);
    return vec4(paint.rgb * mix(1.0, 0.62, line), paint.a);
}

#define paint drawn()
#include Lit
#endif
