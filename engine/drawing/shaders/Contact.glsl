// The soft dark patch where a thing stands on something. Drawn as a box around its foot; the depth tells what lies in the box.
#pragma queue 2900
#pragma blend alpha
#pragma depth off
#pragma cull front

#ifdef VERTEX

in vec4 _Foot; // half its width and depth, the patch's margin, and its strength
flat out vec4 foot;
flat out vec4 footX, footY, footZ;

void main()
{
    foot = _Foot;
    footX = placeX;
    footY = placeY;
    footZ = placeZ;
    vec3 place = corner * 2.0 * vec3(_Foot.x + _Foot.z, _Foot.z, _Foot.y + _Foot.z);
    showAt(toWorld(vec3(place.x, min(place.y, 0.012), place.z)));
}

#else

uniform sampler2D _DepthTexture;

flat in vec4 foot;
flat in vec4 footX, footY, footZ;

vec3 solidAt(vec2 place)
{
    vec4 there = clipToWorld * vec4(vec3(place, texture(_DepthTexture, place).r) * 2.0 - 1.0, 1);
    return there.xyz / there.w;
}

vec3 shorter(vec3 a, vec3 b) { return dot(a, a) < dot(b, b) ? a : b; }

// 1 for the ground and 0 for a wall, also one that leans a little, as a tilted sign. Of two neighbours, the nearer one belongs to the same surface.
float isGround(vec2 place, vec3 here)
{
    vec2 right = vec2(pixels.z, 0), up = vec2(0, pixels.w);
    vec3 across = shorter(solidAt(place + right) - here, here - solidAt(place - right));
    vec3 along = shorter(solidAt(place + up) - here, here - solidAt(place - up));
    return smoothstep(0.25, 0.5, abs(normalize(cross(across, along)).y));
}

void main()
{
    vec2 place = gl_FragCoord.xy * pixels.zw;
    vec3 here = solidAt(place), way = here - vec3(footX.w, footY.w, footZ.w);
    vec3 local = footX.xyz * way.x + footY.xyz * way.y + footZ.xyz * way.z; // turned back

    // Distance to the rounded outline of the foot, and the gap below it.
    float corner = min(foot.x, foot.y) * 0.8;
    vec2 over = abs(local.xz) - foot.xy + corner;
    float outside = length(max(over, 0.0)) + min(max(over.x, over.y), 0.0) - corner;
    float dark = smoothstep(foot.z, -foot.z * 0.6, outside);
    float near = smoothstep(-foot.z, 0.0, local.y) * smoothstep(0.012, 0.002, local.y);
    dark *= dark * near * foot.w;
    // What sits on a board's edge leaves nothing on its front.
    if (dark > 0.0) dark *= isGround(place, here);
    result = vec4(0.13, 0.08, 0.12, dark);
}

#endif
