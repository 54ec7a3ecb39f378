// One layer of the northern lights: green below, violet above.
#pragma colors painted
#pragma queue Transparent
#pragma blend add
#pragma depth off

#ifdef VERTEX

void main()
{
    showAt(toWorld(corner));
    uv = vec4(corner.xy / vec2(2600, 1500) + 0.5, 0, 0); // the layer's sides
}

#else

uniform sampler2D _MainTex;
uniform vec4 _Heights; // metres where it is green, and where it has faded

void main()
{
    float height = clamp((world.y - _Heights.x) / (_Heights.y - _Heights.x), 0.0, 1.0);
    vec3 color = mix(vec3(0.16, 0.95, 0.55), vec3(0.5, 0.24, 0.85), smoothstep(0.1, 0.75, height));
    result = vec4(color * texture(_MainTex, uv.xy).r, 0.2 * (1.0 - height * height));
}

#endif
