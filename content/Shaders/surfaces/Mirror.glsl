// The glass of a mirror: a picture as large as the view, with left and right exchanged.
#pragma colors painted

uniform sampler2D _MainTex;

void main()
{
    vec2 at = gl_FragCoord.xy * pixels.zw;
    vec3 seen = vec3(0.75, 0.86, 0.88);
#ifdef TEXTURED
    seen = texture(_MainTex, vec2(1.0 - at.x, at.y)).rgb;
#endif
    float edge = pow(1.0 - abs(dot(normalize(normal), normalize(eye - world))), 4.0);
    result = vec4(mix(seen, vec3(0.86, 0.95, 0.95), 0.06 + 0.3 * edge), 1);
}
