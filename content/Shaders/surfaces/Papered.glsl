// Walls of a room: waves in their paper, and the patch of sunlight from a window that is only painted.
#pragma shadow plain

#ifdef VERTEX

in vec4 _Color;
out vec3 place;

void main()
{
    place = corner;
    standAt(toWorld(corner), _Color);
}

#else

in vec3 place; // in the room, which stands as it was built

uniform float _PaneX, _PaneY, _PaneZ; // the window's middle
uniform float _PaneWide, _PaneHigh;   // half its size; no width, no window
uniform float _IsRound, _IsInRoof;    // otherwise it has four panes, and is in a wall to the east or west

// How much of the sun comes through the window.
float paneAt(vec3 point, vec3 n)
{
    float sun = sunAt(point, n);
    if (_PaneWide <= 0.0) return sun;

    vec3 way = vec3(_PaneX, _PaneY, _PaneZ) - place;
    float far = _IsInRoof > 0.5 ? way.y / toSun.y : way.x / toSun.x;
    if (far < 0.0) return sun;

    vec3 beside = abs(toSun * far - way);
    vec2 at = (_IsInRoof > 0.5 ? beside.xz : beside.zy) / vec2(_PaneWide, _PaneHigh);
    float soft = 0.04 + 0.03 * far;
    float through = smoothstep(1.0 + soft, 1.0 - soft, _IsRound > 0.5 ? length(at) : max(at.x, at.y));
    if (_IsRound < 0.5) through *= smoothstep(0.07 - soft, 0.07 + soft, min(at.x, at.y));
    return max(sun, through);
}

// Waves that lie over each other like scales, each of three lines.
float waves(vec2 p)
{
    for (int i = 0; i < 2; i++)
    {
        float row = floor(p.y * 4.0) - 1.0 + float(i), side = fract(p.x + 0.5 * mod(row, 2.0)) - 0.5;
        float reach = length(vec2(side, p.y - row * 0.25));
        if (reach > 0.5) continue;

        float ring = abs(fract(reach * 6.0 + 0.5) - 0.5);
        return smoothstep(0.2, 0.08, ring) * smoothstep(0.1, 0.2, reach);
    }
    return 0.0;
}

vec4 paperPaint;

void hang()
{
    paperPaint = paint;
    vec2 at = vec2(abs(normal.x) > abs(normal.z) ? place.z : place.x, place.y) * 4.2;
    float fine = 1.0 - smoothstep(0.05, 0.16, fwidth(at.x) + fwidth(at.y));
    // Only walls are so dull; rails and doors shine.
    if (abs(finish.x - 0.08) > 0.025 || abs(normal.y) > 0.5) return;

    paperPaint.rgb *= 1.0 - 0.13 * fine * waves(at) - 0.03 * (1.0 - fine);
}

#define paint paperPaint
#define sunAt paneAt
#define main shine
#include Lit
#undef main
#undef paint

void main()
{
    hang();
    shine();
}
#endif
