// Wings that beat about the body's length. What is thin is wing, and takes the colour; the body keeps its own.

#ifdef VERTEX

in vec4 _Color;
in vec4 _FlapTime;       // beats
in vec4 _FlapAngleRange; // degrees: raised and lowered

// Turns a point of a wing about the body; the right one goes up while the left one does.
vec3 beat(vec3 point, float side)
{
    float angle = radians(mix(_FlapAngleRange.x, _FlapAngleRange.y, 0.5 + 0.5 * sin(6.2832 * _FlapTime.x))) * -side;
    return vec3(point.x * cos(angle) - point.y * sin(angle), point.x * sin(angle) + point.y * cos(angle), point.z);
}

void main()
{
    bool isWing = cornerFinish.z > 0.1;
    showAt(toWorld(isWing ? beat(corner, sign(corner.x)) : corner));
#ifndef SHADOW
    normal = normalToWorld(isWing ? beat(cornerNormal, sign(corner.x)) : cornerNormal);
    paint = isWing ? cornerColor * _Color : cornerColor;
    paint.rgb = linear(paint.rgb);
    finish = cornerFinish.xyz;
    uv = vec4(cornerUv.xy, 0, 0);
#endif
}

#else
#include Lit
#endif
