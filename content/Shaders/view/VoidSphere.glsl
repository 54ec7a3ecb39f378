// One colour all around, seen from inside.
#pragma colors painted
#pragma cull off

void main()
{
    result = vec4(paint.rgb, 1);
}
