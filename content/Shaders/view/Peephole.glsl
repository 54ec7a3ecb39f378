// Changes nothing to be seen, but keeps what is drawn behind it later from covering the picture.
#pragma queue 3990
#pragma blend add
#pragma depth on

void main()
{
    result = vec4(0);
}
