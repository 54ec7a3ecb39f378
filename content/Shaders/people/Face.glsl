// A robot's face, drawn on the front of its head: a screen, the picture of its eyes, and a line for a mouth.
// The face is .36 m wide and .26 m high; its lower edge lies .07 m above the head's foot. Faces look along +z.
#pragma queue 2460
#pragma blend alpha

const vec2 SIZE = vec2(0.36, 0.26);

#ifdef VERTEX

void main()
{
    showAt(toWorld(corner));
    normal = normalToWorld(cornerNormal);
    uv = vec4(0.5 - corner.x / SIZE.x, (corner.y - 0.07) / SIZE.y, corner.z, 0);
}

#else

uniform vec4 _TopColor, _BottomColor;       // of the screen; without opacity the shell is the face
uniform vec4 _EyesDimensions;               // where the eyes lie in their picture: left, bottom, right, top
uniform vec2 _EyesScale, _EyesOffset, _MouthOffset;
uniform float _Scroll, _Volume, _Frequency, _SlideAutomatically, _Slid, _MouthAlpha, _Blink;
uniform sampler2D _FaceTex;
uniform sampler2D _FaceDetailTex;           // printed on the shell, below the eyes: white leaves it as it is
#ifdef TEXTURED
uniform sampler2D _MainTex;
#endif

const vec3 INK = vec3(0.024, 0.034, 0.063), TONGUE = vec3(0.27, 0.025, 0.06);
const float EYE_LEVEL = 0.52, MOUTH_LEVEL = 0.37, MOUTH_HALF = 0.036, LIP = 0.0029;

vec4 over(vec4 below, vec3 color, float opacity)
{
    float sum = opacity + below.a * (1.0 - opacity);
    return vec4(mix(below.rgb * below.a / max(sum, 1e-4), color, opacity / max(sum, 1e-4)), sum);
}

// The line in metres from its ends' height: a smile for a volume above zero, a frown below, waves for a high frequency.
float mouthLine(float x)
{
    float slide = step(2.0, _Frequency) * (time * _SlideAutomatically + _Slid) * 0.4;
    return -0.02 * clamp(_Volume, -1.0, 1.0) * cos(x * 1.0472 * _Frequency + slide);
}

vec4 mouth(vec4 below, vec2 face)
{
    vec2 at = (face - vec2(0.5, MOUTH_LEVEL)) * SIZE;
    float x = clamp(at.x / MOUTH_HALF, -1.0, 1.0), beside = at.x - x * MOUTH_HALF, upper = mouthLine(x);
    float open = 0.011 * max(abs(_Volume) - 1.0, 0.0) * sqrt(max(1.0 - x * x, 0.0)), lower = upper - open;
    float slope = (mouthLine(x + 0.05) - mouthLine(x - 0.05)) / (0.1 * MOUTH_HALF), steep = inversesqrt(1.0 + slope * slope);
    float soft = fwidth(at.y) + 1e-5;
    float inside = smoothstep(-soft, soft, min(upper - at.y, at.y - lower)) * step(abs(beside), 1e-5) * step(1e-4, open);
    float away = length(vec2(beside, min(abs(at.y - upper), abs(at.y - lower)) * steep));
    below = over(below, TONGUE, inside * _MouthAlpha);
    return over(below, INK, smoothstep(LIP + soft, LIP - soft, away) * _MouthAlpha);
}

void main()
{
    vec2 face = uv.xy, fromEdge = min(face, 1.0 - face);
    if (uv.z < 0.05 || min(fromEdge.x, fromEdge.y) < 0.0) discard;

    vec4 color = mix(_BottomColor, _TopColor, face.y);
    color.rgb = linear(color.rgb);
#ifdef TEXTURED
    color.rgb *= linear(texture(_MainTex, face + vec2(0, time * _Scroll * 0.02)).rgb);
#endif
    vec2 round = (face - 0.5) * 2.0;
    color.a *= smoothstep(1.0, 0.72, dot(round * round, round * round));
    float glow = color.a;

    vec4 print = texture(_FaceDetailTex, face);
    color = over(color, linear(print.rgb), print.a * (1.0 - min(print.r, min(print.g, print.b))));

    // Closed eyes are a line at half their height.
    vec2 eyesAt = vec2(face.x, EYE_LEVEL + (face.y - EYE_LEVEL) / (1.0 - 0.9 * _Blink * _MouthAlpha)) * _EyesScale + _EyesOffset;
    vec4 eyes = texture(_FaceTex, eyesAt);
    vec2 within = step(_EyesDimensions.xy, eyesAt) * step(eyesAt, _EyesDimensions.zw);
    color = over(color, linear(eyes.rgb), eyes.a * within.x * within.y);
    color = mouth(color, face + _MouthOffset / max(_EyesScale, vec2(1e-4)));
    if (color.a < 0.004) discard;

    vec3 n = normalize(normal), toEye = normalize(eye - world);
    float sun = sunAt(world, n), up = n.y * 0.5 + 0.5;
    vec3 light = color.rgb * (sunColor * 1.95 * sun * smoothstep(-0.12, 1.05, dot(n, toSun)) + mix(groundLight, skyLight, up));
    light += sunColor * sun * 0.9 * pow(max(dot(n, normalize(toEye + toSun)), 0.0), 180.0);
    light = mix(light, color.rgb * 1.6, 0.7 * glow);
    result = vec4(film(throughAir(light)), color.a);
}

#endif
