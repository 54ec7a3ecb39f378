// Fire: it licks upwards, thins out at its rim, and lets the day through.
#pragma queue 3001
#pragma blend alpha
#pragma colors painted

#ifdef VERTEX

in vec4 _Color;

void main()
{
    world = toWorld(corner);
    float height = max(corner.y, 0.0), beat = time * 6.0 + corner.x * 9.0 + world.z * 3.0;
    world.xz += height * (height * 0.16 * vec2(sin(beat - height * 6.0), cos(beat * 0.83 - height * 5.0)) + 0.05 * vec2(sin(beat * 2.7), cos(beat * 2.3)));
    world.y += 0.1 * height * sin(beat * 1.7);
    gl_Position = worldToClip * vec4(world, 1);
    normal = normalToWorld(cornerNormal);
    paint = cornerColor * _Color;
}

#else

float facing() { return abs(dot(normalize(normal), normalize(eye - world))); }

void main()
{
    result = vec4(paint.rgb * (0.9 + 0.2 * facing()), 0.92 * smoothstep(0.08, 0.55, facing()));
}

#endif
