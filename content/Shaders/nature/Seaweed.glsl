// Weeds that sway with the swell, and bend aside for who wants to pass. Their object stands on the ground.

#ifdef VERTEX

in vec4 _Color;
in vec4 _WindStrength;   // metres that they give way, 1 m above the ground
in vec4 _WindDirection;
uniform float _BendDirection; // degrees about the vertical
uniform float _BendIntensity; // 0 to 1

const float STEEPEST = 0.42; // radians, for each metre of height

void main()
{
    vec3 still = toWorld(corner);
    float height = max(corner.y, 0.0), sway = 1.0 + 0.4 * sin(time * 1.7 + still.x * 2.0 + still.z), flutter = 0.25 * sin(time * 7.0 + dot(corner, vec3(31, 17, 23)));
    float turn = radians(_BendDirection), lean = min(STEEPEST * height, 1.25) * _BendIntensity;
    still += height * vec3(sin(turn) * sin(lean), cos(lean) - 1.0, cos(turn) * sin(lean));
    standAt(still + _WindDirection.xyz * (_WindStrength.x * corner.y * (sway + flutter)), _Color);
}

#else
#include Lit
#endif
