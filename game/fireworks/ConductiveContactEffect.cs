/*
 * Draws a trembling three-point line between two contacts, on an instance borrowed from a pool.
 * ConductiveContactPointer fetches it and calls Setup, which listens to both contacts; OnFrame
 * then redraws it through Show. When the two part, or one of them is destroyed, End stops
 * listening and gives the instance back.
 */
using QuillfenVR;

/// <summary>Crackles between two contacts while they touch and one of them has power.</summary>
public class ConductiveContactEffect : Component
{
    private const float Jitter = 0.005f;

    // Degrees a second.
    private static readonly Vector3 Speeds = new(2200f, 2600f, 2400f);

    /// <summary>Three points in the world.</summary>
    [Authored] private Line line;
    [Authored] private SceneObject midpointEffect;

    private ConductiveContactPointer pointA, pointB;
    private ObjectPool<ConductiveContactEffect> home;
    /// <summary>
    /// Gives each use its own phase, so that several effects don't tremble in step.
    /// </summary>
    private Vector3 randomOffset;

    /// <param name="effects">Where it goes back to when they part.</param>
    public void Setup(ConductiveContactPointer from, ConductiveContactPointer to, ObjectPool<ConductiveContactEffect> effects)
    {
        // Has to run before the contacts are replaced, since the old ones couldn't be unsubscribed
        // from afterwards.
        DetachEvents();
        (pointA, pointB, home) = (from, to, effects);
        randomOffset = new(SharedRandom.Range(-1f, 1f), SharedRandom.Range(-1f, 1f), SharedRandom.Range(-1f, 1f));
        pointA.OnStoppedTouchingOtherContact += Contact_OnStoppedTouching;
        pointB.OnStoppedTouchingOtherContact += Contact_OnStoppedTouching;
        Show();
    }

    public void DetachEvents()
    {
        // Tests the reference and not whether the contact still lives, so a destroyed one is
        // unsubscribed from too.
        if (pointA is not null) pointA.OnStoppedTouchingOtherContact -= Contact_OnStoppedTouching;
        if (pointB is not null) pointB.OnStoppedTouchingOtherContact -= Contact_OnStoppedTouching;
        pointA = pointB = null;
    }

    private void Contact_OnStoppedTouching(ConductiveContactPointer contact, ConductiveContactPointer other)
    {
        // A contact can touch several others; only the parting of this very pair ends the effect.
        if (other == pointA || other == pointB) End();
    }

    private void End()
    {
        DetachEvents();
        home.Release(this);
    }

    protected override void OnDestroyed() => DetachEvents();

    protected override void OnFrame()
    {
        if (pointA is null) return;

        if (pointA && pointB) Show();
        else End(); // things that blow up together tell nobody
    }

    private void Show()
    {
        bool isLive = pointA.ParentObject.HasPower || pointB.ParentObject.HasPower;
        // The effect is fetched at the touch, with or without power. It only hides here and looks
        // again in the next frame, so it lights up when power arrives later.
        line.Enabled = isLive;
        midpointEffect.SetActive(isLive);
        if (!isLive) return;

        var (from, to) = (pointA.Transform.Position, pointB.Transform.Position);
        var middle = (from + to) * 0.5f;
        // 2200 degrees a second is about six turns a second. Adding the middle makes the phase
        // shift as the contacts move, too.
        var angles = (Speeds * (Time.Now * Maths.ToRadians)) + randomOffset + middle;
        // Sine and cosine stay between -1 and 1, so the middle strays at most 0.005 along each
        // axis.
        var bent = middle + (new Vector3(MathF.Sin(angles.x), MathF.Cos(angles.y), MathF.Sin(angles.z)) * Jitter);
        (line[0], line[1], line[2]) = (from, bent, to);
        midpointEffect.Transform.Position = bent;
    }
}
