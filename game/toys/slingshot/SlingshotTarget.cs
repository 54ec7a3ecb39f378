/*
 * Ties a breakable object to a goal and paints it. Setup, where it is used, belongs before
 * OnStarted, which paints the colours and asks the goal whether the target may stay. While
 * enabled, breaking completes the goal and plays an effect, and a timer repeats the bounce.
 * SlingshotTargetGroup fades targets through SetOpacity, which changes the same colour that
 * UpdatePropertyBlock sends to the renderer.
 */
using QuillfenVR;

/// <summary>Something to be shot at. Once broken, it is gone for good.</summary>
public class SlingshotTarget : PropertyItem
{
    private static readonly PropertyName MainColor = new("_Color"), SecondColor = new("_Color2"), Glow = new("_EmissionColor");

    [Authored] private bool destroyOnStartIfNoGoalSet = true;
    [Authored] private GoalData goalOnBreak;
    [Authored] private OneShotEffect effectOnBreak;
    [Authored] private BreakableItem breakableItem;
    [Authored] private Color color = Color.White, color2 = Color.Red, emissionColor = Color.Black;

    /// <summary>Whether a placeholder may paint it.</summary>
    [Authored] private bool acceptColorOverride;
    [Authored] private MeshRenderer meshRenderer;
    [Authored] private float scaleTimeInterval = 5f; // seconds
    [Authored] private ClipPlayer animation;
    [Authored] private bool animateBounce;

    private readonly PropertyBlock propertyBlock = new();

    public GoalData GoalOnBreak => goalOnBreak;
    public float Opacity => color.a;

    public void Setup(GoalData goal, UniqueObjectData follow, bool bounces, Color main, Color second, Color glow)
    {
        goalOnBreak = goal;
        if (acceptColorOverride) (color, color2, emissionColor) = (main, second, glow);
        if (follow != null) Follow(follow);
        animateBounce = bounces;
    }

    /// <summary>
    /// Pairs each collider of the target with each of the carrier's, inactive ones too, so that the
    /// two do not push each other as they move together: 2 and 3 colliders make 6 pairs. The
    /// carrier must already be known to the manager, because its Transform is read at once.
    /// </summary>
    private void Follow(UniqueObjectData carrier)
    {
        Add<MaintainRelativePosition>().SetUniqueObjectData(carrier);
        var others = UniqueObjectManager.Instance.GetObjectByUniqueObjectData(carrier).Transform.AllBelow<Collider>(includeInactive: true);
        foreach (var own in Transform.AllBelow<Collider>(includeInactive: true))
            foreach (var other in others) PhysicsSafe.IgnoreCollision(own, other);
    }

    protected override void OnStarted()
    {
        UpdatePropertyBlock();
        // Without a goal the flag decides; with one the flag does not count, and only a completed
        // goal removes the target.
        if (goalOnBreak == null ? destroyOnStartIfNoGoalSet : GoalManager.Instance.IsGoalCompleted(goalOnBreak)) Destroy(SceneObject);
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        breakableItem.OnBreak += BreakableItem_OnBreak;
        if (animateBounce) TimeManager.Invoke(PlayBounceAnim, scaleTimeInterval);
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        breakableItem.OnBreak -= BreakableItem_OnBreak;
        if (!animateBounce) return;

        TimeManager.CancelInvoke(PlayBounceAnim);
        // Sampled at the start before stopping, or a target disabled in mid-bounce would keep that
        // pose.
        animation.SetToNormalizedTimeAndSample(0f);
        animation.Stop();
    }

    public void PlayBounceAnim()
    {
        animation.Play();
        // Each run books the next, so the interval counts from start to start.
        TimeManager.Invoke(PlayBounceAnim, scaleTimeInterval);
    }

    private void BreakableItem_OnBreak(BreakableItem item)
    {
        if (goalOnBreak != null) GoalManager.Instance.CompleteGoal(goalOnBreak);
        OneShotEffectManager.Instance.PlayEffect(effectOnBreak, Transform.Position);
    }

    public void SetOpacity(float opacity)
    {
        // At zero nothing is drawn at all. Above it only the main colour's alpha changes; the
        // second colour and the glow keep theirs.
        meshRenderer.Enabled = opacity > 0f;
        color = MathUtils.SetA(color, opacity);
        UpdatePropertyBlock();
    }

    public void UpdatePropertyBlock()
    {
        propertyBlock.SetColor(MainColor, color);
        propertyBlock.SetColor(SecondColor, color2);
        propertyBlock.SetColor(Glow, emissionColor);
        meshRenderer.SetPropertyBlock(propertyBlock);
    }
}
