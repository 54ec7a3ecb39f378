// Leaves that bend with the wind, the more the higher they grow. Their object stands on the ground.

#ifdef VERTEX

in vec4 _Color;
in vec4 _WindStrength;  // metres that a leaf gives way, 1 m above the ground
in vec4 _WindDirection;

void main()
{
    vec3 still = toWorld(corner);
    float sway = 1.0 + 0.4 * sin(time * 1.7 + still.x * 2.0 + still.z), flutter = 0.25 * sin(time * 7.0 + dot(corner, vec3(31, 17, 23)));
    standAt(still + _WindDirection.xyz * (_WindStrength.x * corner.y * (sway + flutter)), _Color);
}

#else
#include Planted
#endif
