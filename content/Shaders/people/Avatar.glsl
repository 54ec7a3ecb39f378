// People: one colour that runs into another towards the tips, with shades of its own in folds and at edges. A hat presses hair flat.

#ifdef VERTEX

in vec4 _Color;
in vec4 _Color2;     // of the tips; alpha: how much it counts
uniform float _FlattenHeight;
uniform float _FlattenTilt;
uniform float _PinchAmount;
uniform float _PinchDistance;
uniform float _Smoothness; // on top of what its model says

// The head's middle, as seen from the eyes.
const vec2 MIDDLE = vec2(0, -0.085);

void main()
{
    vec3 point = corner, side = cornerNormal;
    float flattened = 0.0;
#ifdef HAT_CLIPPING_DEFAULT
    float over = point.y - _FlattenHeight - _FlattenTilt * (point.z - MIDDLE.y);
    // What stood high is tucked in: a bun would lie beside the hat like a plate.
    float tucked = clamp(14.0 * over, 0.0, 0.7);
    point.xz = mix(point.xz, MIDDLE, max(_PinchAmount * smoothstep(-_PinchDistance - 0.0001, 0.0, over), tucked));
    // Under the hat it is flat, beside it rounded.
    vec2 away = point.xz - MIDDLE;
    float aside = max(length(away) - 0.085, 0.0), curved = min(aside, 0.03);
    float pressed = max(over + 16.0 * curved * (aside - 0.5 * curved), 0.0);
    point.y -= pressed;
    flattened = smoothstep(0.0, 0.003, pressed);
    side = mix(side, normalize(vec3(normalize(away + 0.0001) * 16.0 * curved, 1).xzy), flattened);
#endif
#ifdef HAT_CLIPPING_NEGZUP
    float behind = MIDDLE.y - point.z - _FlattenHeight - _FlattenTilt * point.y;
    point.z += max(behind, 0.0);
    point.x *= 1.0 - _PinchAmount * smoothstep(-_PinchDistance - 0.0001, 0.0, behind);
#endif
    showAt(toWorld(point));
#ifndef SHADOW
    normal = normalToWorld(side);
    paint = vec4(cornerColor.rgb, mix(cornerColor.a, 1.0, flattened)); // flat hair has no folds
    paint.rgb = linear(paint.rgb) * mix(linear(_Color.rgb), linear(_Color2.rgb), _Color2.a * smoothstep(0.06, -0.14, corner.y));
    finish = cornerFinish.xyz + vec3(_Smoothness, 0, 0);
    uv = vec4(corner, 0);
#endif
}

#else

uniform vec4 _RimColor;
uniform vec4 _Ambient;
uniform float _RimMin;
uniform float _RimMax;
uniform vec4 _SpecColor; // of the sun on it; alpha: how much that counts
uniform sampler2D _Ramp; // what it does to the sun's light, from the side in the shade, below, to the one in the sun
uniform sampler2D _Print;
uniform float _IsPrinted;

// Cloth is printed all around the body, with the same picture twelve times, and again every 68 mm.
vec4 printed()
{
    if (_IsPrinted < 0.5) return vec4(0);

    vec2 place = vec2(atan(uv.x, -uv.z - 0.085) * 1.90986, uv.y / 0.068);
    vec2 aside = dFdx(place), up = dFdy(place);
    // Where it begins anew, the picture goes on.
    return textureGrad(_Print, place, aside - vec2(round(aside.x), 0), up - vec2(round(up.x), 0));
}

vec4 dressed()
{
    float edge = 1.0 - max(dot(normalize(normal), normalize(eye - world)), 0.0);
    vec4 print = printed();
    vec3 cloth = mix(paint.rgb, linear(print.rgb), print.a);
    vec3 color = mix(cloth, linear(_Ambient.rgb), 0.5 * _Ambient.a * (1.0 - paint.a));
    return vec4(mix(color, linear(_RimColor.rgb), 0.25 * _RimColor.a * smoothstep(_RimMin, _RimMax + 0.001, edge)), paint.a);
}

#define paint dressed()
#define ROUNDING(lit) (lit * linear(texture(_Ramp, vec2(0.5, lit)).rgb))
#define SHEEN mix(vec3(1), linear(_SpecColor.rgb), _SpecColor.a)
#include Lit
#endif
