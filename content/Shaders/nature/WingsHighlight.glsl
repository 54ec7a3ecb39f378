// The warm rim of something that beats its wings.
#pragma colors painted
#pragma cull front

#ifdef VERTEX

in vec4 _Color;
in vec4 _FlapTime;
in vec4 _FlapAngleRange;

uniform float _Width; // pixels

vec3 beat(vec3 point, float side)
{
    float angle = radians(mix(_FlapAngleRange.x, _FlapAngleRange.y, 0.5 + 0.5 * sin(6.2832 * _FlapTime.x))) * -side;
    return vec3(point.x * cos(angle) - point.y * sin(angle), point.x * sin(angle) + point.y * cos(angle), point.z);
}

void main()
{
    bool isWing = cornerFinish.z > 0.1;
    showAt(toWorld(isWing ? beat(corner, sign(corner.x)) : corner));
    vec2 outwards = (worldToClip * vec4(normalize(normalToWorld(isWing ? beat(cornerNormal, sign(corner.x)) : cornerNormal)), 0)).xy;
    outwards /= max(length(outwards), 1e-5);
    gl_Position.xy += outwards * _Width * 2.0 * pixels.zw * gl_Position.w;
    paint = _Color;
}

#else

void main() { result = vec4(paint.rgb, 1); }

#endif
