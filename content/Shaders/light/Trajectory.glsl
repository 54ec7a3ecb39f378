// Dashes along the way of a shot, up to where it lands: beyond u = 1 there is nothing.
#pragma colors painted
#pragma queue 3003
#pragma blend alpha
#pragma cull off

void main()
{
    float dash = smoothstep(0.3, 0.36, abs(fract(uv.x * 14.0 - time * 1.5) - 0.5)), edge = smoothstep(0.0, 0.15, uv.y) * smoothstep(1.0, 0.85, uv.y);
    result = vec4(paint.rgb, paint.a * dash * edge * step(uv.x, 1.0) * smoothstep(0.0, 0.08, uv.x));
}
