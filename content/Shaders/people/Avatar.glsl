// People: one colour that runs into another towards the tips, with shades of its own in folds and at edges. A hat presses hair flat.

#ifdef VERTEX

in vec4 _Color;
in vec4 _Color2;     // of the tips; alpha: how much it counts
uniform float _FlattenHeight;
uniform float _FlattenTilt;
uniform float _PinchAmount;
uniform float _PinchDistance;

// The head's middle, as seen from the eyes.
const vec2 MIDDLE = vec2(0, -0.085);

void main()
{
    vec3 point = corner;
#ifdef HAT_CLIPPING_DEFAULT
    float over = point.y - _FlattenHeight - _FlattenTilt * (point.z - MIDDLE.y);
    point.y -= max(over, 0.0);
    point.xz = mix(point.xz, MIDDLE, _PinchAmount * smoothstep(-_PinchDistance - 0.0001, 0.0, over));
#endif
#ifdef HAT_CLIPPING_NEGZUP
    float behind = MIDDLE.y - point.z - _FlattenHeight - _FlattenTilt * point.y;
    point.z += max(behind, 0.0);
    point.x *= 1.0 - _PinchAmount * smoothstep(-_PinchDistance - 0.0001, 0.0, behind);
#endif
    showAt(toWorld(point));
#ifndef SHADOW
    normal = normalToWorld(cornerNormal);
    paint = cornerColor;
    paint.rgb = linear(paint.rgb) * mix(linear(_Color.rgb), linear(_Color2.rgb), _Color2.a * smoothstep(0.06, -0.14, corner.y));
    finish = cornerFinish.xyz;
    uv = vec4(corner, 0);
#endif
}

#else

uniform vec4 _RimColor;
uniform vec4 _Ambient;
uniform float _RimMin;
uniform float _RimMax;
uniform float _Pattern;      // 0 plain, 1 stripes, 2 dots
uniform vec4 _PatternColor;

// Printed on cloth, all around the body.
float printed()
{
    if (_Pattern < 0.5) return 0.0;
    if (_Pattern < 1.5) return smoothstep(0.2, 0.23, abs(fract(uv.y / 0.036) - 0.5));

    vec2 cell = vec2(atan(uv.x, -uv.z - 0.085) * 3.8197, uv.y / 0.034); // 24 around
    cell.x += 0.5 * mod(floor(cell.y), 2.0);
    return smoothstep(0.27, 0.23, length(fract(cell) - 0.5));
}

vec4 dressed()
{
    float edge = 1.0 - max(dot(normalize(normal), normalize(eye - world)), 0.0);
    vec3 cloth = mix(paint.rgb, linear(_PatternColor.rgb), printed());
    vec3 color = mix(cloth, linear(_Ambient.rgb), 0.5 * _Ambient.a * (1.0 - paint.a));
    return vec4(mix(color, linear(_RimColor.rgb), 0.25 * _RimColor.a * smoothstep(_RimMin, _RimMax + 0.001, edge)), paint.a);
}

#define paint dressed()
#include Lit
#endif
