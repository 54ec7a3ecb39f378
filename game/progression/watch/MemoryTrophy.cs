using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;
using QuillfenVR.SceneManagement;
using QuillfenVR.Teleportation;

/// <summary>A memory to take: in the player's hand it bursts, and its pieces fly into the watch. With a mouse
/// it shows itself in the corner of the picture, and does so by itself.</summary>
/// <remarks>If it leaves the world before, the memory is logged all the same.</remarks>
public class MemoryTrophy : Component, IKeptClear, ILaidOutAnew
{
    private const float ArrivedAt = 0.96f, SecondsToShowSphere = 2.2f, Width = 0.15f, WidthWithName = 0.2f, SpeedAside = 8f;

    /// <summary>All of it, and its name.</summary>
    private const float HalfWidth = Width * 0.6f, HalfHeight = Width * 0.65f;

    // In the picture's upper left corner it covers no work.
    private const float SecondsToRead = 3.5f, SizeInCorner = 0.7f, AheadInCorner = 0.4f;

    /// <summary>Some memories are too light to be read.</summary>
    private const float InkInName = 0.35f;

    private static readonly PropertyName RimColor = "_RimColor", EmissionColor = "_EmissionColor";

    /// <summary>What the pieces play as they arrive, in semitones from their sound.</summary>
    private static readonly int[] Scale = [-12, -10, -8, -5, -3, 0, 4];

    // Set in the template.
    [Authored] private GrabbableItem grabbableItem;
    [Authored] private SoundClip grabSound, burstSound, gotBitSound;
    [Authored] private AudioSourceHelper grabSoundPreset;
    [Authored] private Transform rootTransform;
    [Authored] private ClipPlayer grabAnimation;
    [Authored] private float burstExplodeAmount = 2f;
    [Authored] private Transform[] animateToWatch = [];
    [Authored] private Curve bitVelocityCurve = Curve.Ease(0f, 0f, 1f, 1f);

    /// <summary>Each piece is so much faster than the one before.</summary>
    [Authored] private float bitSpreadFactor = 1.1f;

    // Looks, which follow from the memory.
    [Authored] private GoalData goalData;
    [Authored] private Renderer[] renderersToColor = [], renderersToUseLighterColor = [];
    [Authored] private float lighterColorAmount = 0.25f;
    [Authored] private Renderer shrinkingSphereRenderer;
    [Authored] private SpriteRenderer rendererForSprite;
    [Authored] private Transform lookAtCameraTransform;
    [Authored] private ParticleSystem[] particleSystems = [];
    [Authored] private Text nameLabel;

    /// <summary>Behind the name, and as wide as it needs.</summary>
    [Authored] private SpriteRenderer nameTag;

    private Vector2 halfSize = new(HalfWidth, HalfHeight);
    private float besides, fullScale, secondsShown;
    private bool hasStarted, hasLoggedCompletion, triedToDestroy;

    public GoalData GoalData => goalData;

    /// <summary>Plays where it appears, once it does.</summary>
    public OneShotEffect Arrival { get; set; }

    /// <summary>The next one may appear.</summary>
    public bool MakesRoom => hasStarted && !rootTransform.SceneObject.ActiveSelf;
    public bool HasAppeared { get; private set; }

    /// <summary>It is where it was brought, and not in the corner of the picture.</summary>
    public bool HangsInAir => HasAppeared && !IsOnDesktop;

    Vector3 IKeptClear.Middle => lookAtCameraTransform.Position;
    Vector2 IKeptClear.HalfSize => halfSize;
    bool IKeptClear.IsBeforeEyes => true;

    // ---- looks ----

    public void SetGoalData(GoalData goal)
    {
        goalData = goal;
        var color = goal.MemoryBackgroundColor;
        var lighter = Color.Lerp(color, Color.White, lighterColorAmount);
        nameLabel.Value = goal.FriendlyName;
        nameLabel.Color = Color.Lerp(color, Color.Black, InkInName);
        nameTag.Size = new Vector2(nameLabel.TextBounds.Size.x + nameTag.Size.y, nameTag.Size.y);
        foreach (var renderer in renderersToColor) SetRendererColor(renderer, color);
        foreach (var renderer in renderersToUseLighterColor) SetRendererColor(renderer, lighter);
        if (goal.MemorySprite != null) rendererForSprite.Sprite = goal.MemorySprite;
        foreach (var particles in particleSystems) particles.Color = color;
    }

    public static void SetRendererColor(Renderer renderer, Color color)
    {
        if (renderer.SharedMaterial == null) renderer.SharedMaterial = Material.Plain;
        var material = renderer.Material;
        material.Color = color;
        if (material.Has(RimColor)) material.SetColor(RimColor, new Color(color.r, color.g, color.b, material.GetColor(RimColor).a));
        if (material.Has(EmissionColor)) material.SetColor(EmissionColor, color);
    }

    // ---- life ----

    protected override void OnCreated()
    {
        fullScale = lookAtCameraTransform.LocalScale.x;
        foreach (var bit in animateToWatch) bit.SceneObject.SetActive(false);
        if (goalData != null) SetGoalData(goalData);
    }

    protected override void OnEnabled()
    {
        grabbableItem.OnGrabbed += Grabbed;
        grabbableItem.OnReleasedWasNotSwappedBetweenHands += LetGo;
        TidewickWatchManager.Instance.RegisterMemoryTrophy(this);
        TeleportManager.Instance.OnTeleport += ComeAlong;
    }

    protected override void OnDisabled()
    {
        grabbableItem.OnGrabbed -= Grabbed;
        grabbableItem.OnReleasedWasNotSwappedBetweenHands -= LetGo;
        TidewickWatchManager.Instance?.UnregisterMemoryTrophy(this);
        CaptionManager.Instance?.KeptClear.Remove(this);
        TeleportManager.Instance?.OnTeleport -= ComeAlong;
        ForceCompletionIfNeeded();
    }

    /// <summary>In the corner of the picture it comes along, and so does what nobody has seen yet.</summary>
    private void ComeAlong(TeleportZone to, TeleportZone from)
    {
        if (hasStarted || (HasAppeared && !IsOnDesktop)) return;

        Transform.SetParent(to.GetTransientSceneRoot());
        Transform.Position = to.Position + Vector3.Up;
    }

    private static bool IsOnDesktop => Rig.TryGet(out DesktopPlayer player) && player.IsPlaying;

    protected override void OnLateFrame()
    {
        var view = Rig.HMDCamera;
        bool isInCorner = IsOnDesktop;
        if (!HasAppeared && !hasStarted)
        {
            bool isInTheWay = isInCorner && TeleportManager.Instance.IsPressingTeleportButton; // of the names among which the player chooses
            Appear(!isInTheWay && !TidewickWatchManager.Instance.IsWatchToCome && (!isInCorner || TidewickWatchManager.Instance.IsTurnOf(this)));
        }
        if (isInCorner) StayInCorner(view);
        else StayBesideOthers(view.Transform);
        lookAtCameraTransform.Rotation = view.Transform.Rotation;
        if (HasAppeared && Arrival != null)
        {
            OneShotEffectManager.Instance.PlayEffect(Arrival, lookAtCameraTransform.Position);
            Arrival = null;
        }
        if (hasStarted) return;

        var sphere = Get<SphereCollider>();
        sphere.Center = Transform.ToLocalPoint(lookAtCameraTransform.Position);
        sphere.Enabled = HasAppeared && !isInCorner; // who points through it means what is behind
        if (HasAppeared && isInCorner && (secondsShown += Time.Delta) > SecondsToRead) GiveReward();
    }

    private void StayInCorner(Camera view)
    {
        lookAtCameraTransform.LocalScale = Vector3.One * (fullScale * SizeInCorner);
        halfSize = new Vector2(MathF.Max(HalfWidth * SizeInCorner, nameTag.Size.x * nameTag.Transform.WorldScale.x * 0.55f), HalfHeight * SizeInCorner);
        lookAtCameraTransform.Position = view.KeepInView(view.Transform.ToWorldPoint(new(-1f, 1f, AheadInCorner)), halfSize, AheadInCorner);
    }

    /// <summary>Memories that wait in the same place are seen side by side.</summary>
    private void StayBesideOthers(Transform eyes)
    {
        besides = Maths.Lerp(besides, TidewickWatchManager.Instance.CountTrophiesBefore(this, Width) * WidthWithName, MathF.Min(Time.Delta * SpeedAside, 1f));
        lookAtCameraTransform.Position = rootTransform.Position + (eyes.Right * besides);
    }

    /// <summary>Shows it, or hides it from the eyes of somebody who is busy.</summary>
    private void Appear(bool isTime)
    {
        HasAppeared = isTime;
        rootTransform.SceneObject.SetActive(isTime);
        grabbableItem.Enabled = isTime;
        if (!isTime) return;

        CaptionManager.Instance.KeptClear.Add(this);
        TidewickWatchManager.Instance.ReportAppearanceOfTrophy();
    }

    private void Grabbed(GrabbableItem item, InteractionHandController hand)
    {
        GiveReward();
        TidewickWatchManager.Instance.ForceGrabAllUngrabbedMemories(onlySeen: true);
    }

    private void LetGo(GrabbableItem item, InteractionHandController hand) => (item.Enabled, item.InteractableItem.Enabled) = (false, false);

    /// <summary>Logs the memory at once, if that hasn't happened, and clears the trophy away.</summary>
    public void ForceCompletionIfNeeded()
    {
        StopRoutines();
        hasStarted = true;
        if (!hasLoggedCompletion) LogMemory();
        DestroyTrophy();
    }

    private void LogMemory()
    {
        hasLoggedCompletion = true;
        if (TidewickWatchManager.Instance.Alive is not { } manager || goalData == null) return;

        manager.MemoryGoalComplete(goalData);
        if (!manager.ActiveWatch) return;

        manager.ActiveWatch.LogGoalCompletion(goalData);
        manager.ActiveWatch.SetParticlesActive(false);
    }

    private void DestroyTrophy()
    {
        if (triedToDestroy) return;

        triedToDestroy = true;
        foreach (var bit in animateToWatch)
            if (bit) Destroy(bit.SceneObject);
        Destroy(SceneObject);
    }

    // ---- the reward ----

    public void GiveReward()
    {
        if (hasStarted) return;

        hasStarted = true;
        Start(Reward());
    }

    private IEnumerator Reward()
    {
        AudioManager.Instance.Play(grabSound, grabSoundPreset, lookAtCameraTransform);
        grabAnimation.Play();
        if (shrinkingSphereRenderer != null) FadeIn(shrinkingSphereRenderer);
        yield return Wait.Seconds(grabAnimation.Clip.Length);

        var start = lookAtCameraTransform.Position;
        rootTransform.SceneObject.SetActive(false);
        grabbableItem.Enabled = false;
        if (grabbableItem.Rigidbody.Alive is { } body) body.IsKinematic = true;
        AudioManager.Instance.Play(burstSound, start);
        var ways = Array.ConvertAll(animateToWatch, Scatter);

        if (TidewickWatchManager.Instance.ActiveWatch.Alive is { } watch)
        {
            watch.SetParticlesActive(true);
            yield return Fly(watch, start, ways);
            if (watch) watch.PulseWatch(big: true);
            LogMemory();
        }
        else Log.Error("no active watch found!", this);
        yield return null;
        DestroyTrophy();
    }

    private static void FadeIn(Renderer sphere)
    {
        var material = sphere.Material;
        var color = material.Color;
        Tweens.Color(sphere, color with { a = 0f }, color, SecondsToShowSphere, c => material.Color = c);
    }

    /// <summary>The way that a piece is thrown.</summary>
    private Vector3 Scatter(Transform bit)
    {
        bit.SceneObject.SetActive(true);
        bit.SetParent(null);
        float x = SharedRandom.Range(-0.1f, 1f), y = SharedRandom.Range(1f, 2f), z = SharedRandom.Range(-0.1f, 1f);
        return new Vector3(x, y, z) * burstExplodeAmount;
    }

    private IEnumerator Fly(TidewickWatchController watch, Vector3 start, Vector3[] ways)
    {
        var hasArrived = new bool[ways.Length];
        int underWay = ways.Length, arrived = 0;
        for (float time = 0f; watch && (underWay > 0 || time <= bitVelocityCurve.TotalTime()); time += Time.Delta)
        {
            var target = watch.GetWorldPositionOfBitTarget();
            float speed = 1f;
            for (int i = 0; i < ways.Length; i++, speed *= bitSpreadFactor)
            {
                if (hasArrived[i]) continue;

                float progress = Math.Clamp(bitVelocityCurve.Evaluate(time * speed), 0f, 1f);
                animateToWatch[i].Position = Bezier(start, start + ways[i], target, progress);
                if (progress < ArrivedAt) continue;

                hasArrived[i] = true;
                underWay--;
                Destroy(animateToWatch[i].SceneObject);
                AudioManager.Instance.Play(gotBitSound, target, 1f, MusicNoteCalculator.GetPitch(Scale[Math.Min(arrived++, Scale.Length - 1)]));
                watch.QuickHaptic();
                watch.PulseWatch(big: false);
            }
            yield return null;
        }
    }

    /// <summary>Leaves the start towards the first point, and comes to rest at the target.</summary>
    private static Vector3 Bezier(Vector3 start, Vector3 towards, Vector3 target, float t)
    {
        float rest = 1f - t;
        return (start * (rest * rest * rest)) + (towards * (3f * rest * rest * t)) + (target * ((3f * rest * t * t) + (t * t * t)));
    }
}
