/*
 * Keeps a lump of clay as a stack of rings and reshapes it where hands reach in. OnFrame passes
 * each hand to Press, which narrows rings from the side or has Squish lower the tallest; the skin
 * is then rebuilt by ClayMesh. Colliders, one for each ring, follow more slowly through
 * FitSoftPart. Reset and a loaded Shape both go through Become, which replaces all rings at once.
 */
using QuillfenVR;
using QuillfenVR.Audio;
using QuillfenVR.Saving;

/// <summary>Clay that turns on its wheel. Hands press it thinner from the side, and flatter from above. It keeps its shape.</summary>
public class PotteryWheel : PropertyItem
{
    private const float Level = 0.4f, Bulge = 0.3f;

    /// <summary>The mouse presses into what is a little smaller than the clay, and follows no faster than a hand would.</summary>
    private const float Skin = 0.008f, Yield = 0.05f;

    [Authored] private float clayHeight = 0.5f, clayWidth = 0.3f;
    [Authored] private int numberOfSegments = 16, numberOfHeightSegments = 8;
    [Authored] private float minimumClayRadius = 0.01f;
    [Authored] private Transform clayBase;
    [Authored] private MeshRenderer mesh;

    /// <summary>Degrees a second.</summary>
    [Authored] private float wheelSpinSpeed = 1f;
    [Authored] private Body wheelRB;

    /// <summary>Brings a new lump.</summary>
    [Authored] private PushableButton freshClay;
    [Authored] private AudioSourceHelper pressing;

    // From the lowest ring up.
    private readonly List<float> potteryRadii = [], potteryRadiiHeight = [];
    private readonly List<BoxCollider> softParts = [];
    private readonly ClayMesh clay = new();
    private List<HandController> hands;
    private int tallestPotteryIndex;
    private float lastPressed = float.NegativeInfinity;

    public IReadOnlyList<float> Radii => potteryRadii;
    public IReadOnlyList<float> Heights => potteryRadiiHeight;

    /// <summary>How wide each ring is, and how high above the wheel.</summary>
    [SaveAndLoad]
    public Vector2[] Shape
    {
        get => [.. potteryRadii.Zip(potteryRadiiHeight, static (radius, height) => new Vector2(radius, height))];
        set
        {
            // A shape with another number of rings is passed over and the present one stays, since
            // there is one collider for each ring.
            if (value?.Length == numberOfHeightSegments) Become(value);
        }
    }

    protected override void FlexibleAwake()
    {
        hands = Rig.Hands;
        mesh.Transform.Position = clayBase.Position;
        mesh.Mesh = clay.Mesh;
        // Before Reset, which fits these colliders to the new lump.
        for (int i = 0; i < numberOfHeightSegments; i++) softParts.Add(clayBase.Add<BoxCollider>());
        Reset();
    }

    protected override void OnDestroyed()
    {
        Destroy(clay.Mesh);
        base.OnDestroyed();
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        if (freshClay != null) freshClay.OnButtonPushed += FreshClay_OnButtonPushed;
    }

    protected override void OnDisabled()
    {
        if (freshClay is not null) freshClay.OnButtonPushed -= FreshClay_OnButtonPushed;
        if (pressing != null) pressing.Stop();
        base.OnDisabled();
    }

    private void FreshClay_OnButtonPushed(PushableButton button) => Reset();

    private void Reset()
    {
        var lump = new Vector2[numberOfHeightSegments];
        for (int k = 0; k < lump.Length; k++)
        {
            float way = (float)k / lump.Length;
            // A dome: with the default sizes, ring 0 is 0.3 wide at height 0, ring 4 about 0.21 at
            // 0.25, and ring 7 closes the top with radius 0 at 0.4375.
            lump[k] = new(k == lump.Length - 1 ? 0f : clayWidth * MathF.Cos(way * MathF.PI / 2f), clayHeight * way);
        }
        Become(lump);
        StateChanged();
    }

    private void Become(Vector2[] rings)
    {
        potteryRadii.Clear();
        potteryRadiiHeight.Clear();
        foreach (var ring in rings)
        {
            potteryRadii.Add(ring.x);
            potteryRadiiHeight.Add(ring.y);
            // Without a speed limit, so that a new shape has its full colliders at once.
            FitSoftPart(potteryRadii.Count - 1, fastest: float.PositiveInfinity);
        }
        tallestPotteryIndex = rings.Length - 1;
        clay.Build(potteryRadii, potteryRadiiHeight, numberOfSegments);
    }

    protected override void OnFrame()
    {
        bool isPressed = false; // by either hand: some guests have only the left one
        // The operator does not short-circuit, so the second hand presses even when the first
        // already did.
        foreach (var hand in hands) isPressed |= Press(hand.InteractionHandController.GetGrabPointPos());
        if (isPressed)
        {
            lastPressed = Time.Now;
            clay.Build(potteryRadii, potteryRadiiHeight, numberOfSegments);
            StateChanged();
        }
        for (int i = 0; i < softParts.Count; i++) FitSoftPart(i, Yield * Time.Delta);
        // Sounds on for 0.15 seconds after the last press, which bridges short gaps between
        // presses.
        Sound(Time.Now - lastPressed < 0.15f);

        var turned = Quaternion.AngleAxis(Time.Now * wheelSpinSpeed % 360f, Vector3.Up);
        mesh.Transform.Rotation = turned;
        wheelRB.Transform.Rotation = turned;
    }

    private void Sound(bool isOn)
    {
        if (pressing == null || isOn == pressing.IsPlaying) return;

        if (isOn) pressing.Play();
        else pressing.Stop();
    }

    /// <summary>False for a hand that is nowhere in the clay.</summary>
    public bool Press(Vector3 hand)
    {
        var foot = clayBase.Position;
        bool isPressed = false;
        for (int i = 0; i < potteryRadii.Count; i++)
        {
            // After a squish another ring may stand higher; it takes over here, on its turn in the
            // loop.
            if (potteryRadiiHeight[i] > potteryRadiiHeight[tallestPotteryIndex]) tallestPotteryIndex = i;
            var middle = foot + (Vector3.Up * potteryRadiiHeight[i]);
            var way = hand - middle;
            float distance = way.Length;
            // From the side only: the hand is within the radius and less than about 24 degrees
            // above or below the ring's middle. The last ring is left out and keeps the top
            // closed. A hand 0.2 away from a ring of 0.3 makes it 0.2.
            if (distance < potteryRadii[i] && i < potteryRadii.Count - 1 && MathF.Abs(way.Normalized.y) < Level)
            {
                potteryRadii[i] = MathF.Max(distance, minimumClayRadius);
                isPressed = true;
            }
            // From above, the hand must be within two minimum radii of the top's middle and less
            // than half of one below it. With 0.01, one press lowers the top by under 5
            // millimetres.
            if (i == tallestPotteryIndex
                && distance < 2f * minimumClayRadius
                && middle.y < hand.y + (0.5f * minimumClayRadius))
            {
                isPressed |= Squish(hand.y - foot.y, i);
            }
        }
        return isPressed;
    }

    /// <summary>What is pressed down goes aside, most of it right below.</summary>
    private bool Squish(float height, int ring)
    {
        float lost = potteryRadiiHeight[ring] - height;
        if (lost <= 0f) return false;

        // The share falls evenly on the way down, and ring 0 keeps its width. If ring 7 loses
        // 0.004, ring 6 grows by 6/7 * 0.004 * 0.3, about 0.001, and ring 1 by a sixth of that.
        for (int below = 1; below < ring; below++) potteryRadii[ring - below] += (1f - ((float)below / ring)) * lost * Bulge;
        potteryRadiiHeight[ring] = height;
        return true;
    }

    private void FitSoftPart(int ring, float fastest)
    {
        float thickness = clayHeight / numberOfHeightSegments, width = 2f * MathF.Max(potteryRadii[ring] - Skin, minimumClayRadius);
        var part = softParts[ring];
        // Width changes on both sides, so twice the speed of the radius.
        width = Maths.MoveTowards(part.Size.x, width, 2f * fastest);
        // The box hangs down from its ring's height, as thick as one ring of a fresh lump.
        var (size, center) = (new Vector3(width, thickness, width), new Vector3(0f, potteryRadiiHeight[ring] - (thickness / 2f), 0f));
        if (part.Size != size) part.Size = size;
        if (part.Center != center) part.Center = center;
    }
}
