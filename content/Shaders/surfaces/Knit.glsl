// Any thing as if it were knitted: rows of stitches all around it, whatever its shape.

uniform float _RampThreshold;
uniform float _RampSmooth;
uniform float _Bump;

#ifdef GROWS
uniform float _HeightClip; // in the world: below it there is no wool yet
uniform vec4 _HologramColor;
uniform float _Fade; // how narrow the glow is at its edge, a metre
#endif

#ifdef VERTEX

in vec4 _Color;
in vec4 _KnitColor;
out vec3 place, facing;

void main()
{
    place = corner;
    facing = cornerNormal;
#ifdef GROWS
    standAt(toWorld(corner + cornerNormal * 0.002), vec4(_Color.rgb * _KnitColor.rgb, _Color.a)); // around the thing itself
#else
    standAt(toWorld(corner), vec4(_Color.rgb * _KnitColor.rgb, _Color.a));
#endif
#ifndef SHADOW
    finish = vec3(0, 0, 0.15);
#endif
}

#else

in vec3 place, facing;

const float STITCHES = 82.0; // a metre

// Two strands lean towards each other in each column. Returns how high the yarn lies.
float stitch(vec2 at)
{
    at *= vec2(STITCHES, STITCHES * 1.5);
    float side = abs(fract(at.x) - 0.5) * 2.0, along = fract(at.y - side * 0.9) - 0.5;
    vec2 strand = vec2(side * 2.0 - 1.0, along * 1.9);
    return sqrt(max(0.0, 1.0 - 0.9 * dot(strand, strand)));
}

// The side that it faces says which way the rows run.
float wool()
{
    vec3 to = abs(facing);
    return to.y > max(to.x, to.z) ? stitch(place.xz) : to.x > to.z ? stitch(place.zy) : stitch(place.xy);
}

vec4 woolPaint;
vec3 woolNormal;

#define main litWool
#define paint woolPaint
#define normal woolNormal
#include Lit
#undef main
#undef paint
#undef normal

void main()
{
#ifdef GROWS
    if (world.y < _HeightClip) discard;
#endif
    float near = smoothstep(0.7, 0.2, length(fwidth(place)) * STITCHES), height = mix(0.7, wool(), near);
    woolPaint = vec4(paint.rgb * mix(0.45, 1.12, smoothstep(_RampThreshold - _RampSmooth, _RampThreshold, height)), paint.a);
    vec3 right = dFdx(world), up = dFdy(world), n = normalize(normal);
    vec3 slope = (cross(up, n) * dFdx(height) + cross(n, right) * dFdy(height)) / max(abs(dot(right, cross(up, n))), 1e-9);
    woolNormal = normalize(n - near * _Bump * 0.004 * slope);
    litWool();
#ifdef GROWS
    result.rgb = mix(result.rgb, _HologramColor.rgb, exp(_Fade * (_HeightClip - world.y)));
#endif
}

#endif
