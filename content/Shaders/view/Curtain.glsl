// One colour over all that was drawn before, except where a peephole stands before it.
#pragma queue 3995
#pragma colors painted

void main()
{
    result = vec4(paint.rgb, 1);
}
