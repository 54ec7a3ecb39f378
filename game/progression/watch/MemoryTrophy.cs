using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;
using QuillfenVR.SceneManagement;
using QuillfenVR.Teleportation;

/// <summary>A memory to take: in the player's hand it bursts, and its pieces fly into the watch.</summary>
/// <remarks>If it leaves the world before, the memory is logged all the same.</remarks>
public class MemoryTrophy : Component, IKeptClear, ILaidOutAnew
{
    private const float ArrivedAt = 0.96f, SecondsToShowSphere = 2.2f, Width = 0.15f, WidthWithName = 0.2f, SpeedAside = 8f, OverWatch = 0.15f;

    private const float NearestInView = 0.4f;

    /// <summary>Whoever looks a little aside still sees all of it, and its name.</summary>
    private const float HalfWidth = Width * 0.6f, HalfHeight = Width * 0.65f;

    /// <summary>It gives way so much faster than the player looks down.</summary>
    private const float WayAside = 4f;

    // With a mouse it waits in the upper corner of the picture for who has their hands full or doesn't take it at once; after a while small, and without a word.
    private const float SecondsToTakeIt = 5f, SecondsAside = 0.5f, SizeAside = 0.5f, EasyReach = 0.6f;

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

    private float besides, over, aside, shrunk, met, fullScale, fullRadius, secondsShown;
    private Vector2 room; // that it makes for those before it at the edge of the view
    private Vector3 inView; // before it makes room for others
    private Vector3 placeBefore;
    private float ahead;
    private bool hasStarted, hasLoggedCompletion, triedToDestroy;

    public GoalData GoalData => goalData;

    /// <summary>Plays where it appears, once it does.</summary>
    public OneShotEffect Arrival { get; set; }

    /// <summary>The next one may appear.</summary>
    public bool MakesRoom => hasStarted || shrunk == 1f;
    public bool HasAppeared { get; private set; }

    Vector3 IKeptClear.Middle => lookAtCameraTransform.Position;
    Vector2 IKeptClear.HalfSize => new(HalfWidth, HalfHeight);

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
        (fullScale, fullRadius) = (lookAtCameraTransform.LocalScale.x, Get<SphereCollider>().Radius);
        foreach (var bit in animateToWatch) bit.SceneObject.SetActive(false);
        if (goalData != null) SetGoalData(goalData);
    }

    protected override void OnEnabled()
    {
        grabbableItem.OnGrabbed += Grabbed;
        grabbableItem.OnReleasedWasNotSwappedBetweenHands += LetGo;
        TidewickWatchManager.Instance.RegisterMemoryTrophy(this);
        TeleportManager.Instance.OnTeleport += CountOnTheWay;
    }

    protected override void OnDisabled()
    {
        grabbableItem.OnGrabbed -= Grabbed;
        grabbableItem.OnReleasedWasNotSwappedBetweenHands -= LetGo;
        TidewickWatchManager.Instance?.UnregisterMemoryTrophy(this);
        CaptionManager.Instance?.KeptClear.Remove(this);
        TeleportManager.Instance?.OnTeleport -= CountOnTheWay;
        ForceCompletionIfNeeded();
    }

    /// <summary>What hangs in a picture would come along from place to place. What nobody has seen yet does.</summary>
    private void CountOnTheWay(TeleportZone to, TeleportZone from)
    {
        if (!HasAppeared && !hasStarted)
        {
            Transform.SetParent(to.GetTransientSceneRoot());
            Transform.Position = to.Position + Vector3.Up;
            aside = 1f;
        }
        else if (Rig.TryGet(out DesktopPlayer player) && player.IsPlaying) ForceCompletionIfNeeded();
    }

    protected override void OnLateFrame()
    {
        var rig = Rig;
        rig.TryGet(out DesktopPlayer player);
        if (!HasAppeared && !hasStarted) Appear(player is not { IsPlaying: true } || (!player.HasBusyHands && TidewickWatchManager.Instance.IsTurnOf(this)));
        // Memories that wait in the same place are seen side by side.
        var view = rig.HMDCamera;
        var camera = view.Transform;
        float step = inView == default ? 1f : MathF.Min(Time.Delta * SpeedAside, 1f);
        float besidesBefore = besides;
        besides = Maths.Lerp(besides, TidewickWatchManager.Instance.CountTrophiesBefore(this, Width, static t => t.Transform.Position) * WidthWithName, step);
        var halfSize = new Vector2(MathF.Max(HalfWidth, nameTag.Size.x * nameTag.Transform.WorldScale.x * 0.55f), HalfHeight);
        // Where the player saw it, there it waits, also for who turns to it: only the edge of the view takes it along.
        bool waits = HasAppeared && player is { IsPlaying: true } && rootTransform.Position == placeBefore;
        placeBefore = rootTransform.Position;
        inView = KeepBesideWork(view, waits ? AsNearAsBefore(camera, inView) + (camera.Right * (besides - besidesBefore)) : placeBefore + (camera.Right * besides), halfSize);
        ahead = camera.ToLocalPoint(inView).z;
        int before = TidewickWatchManager.Instance.CountTrophiesBefore(this, Width, static t => t.inView);
        float inwards = camera.ToLocalPoint(inView).x > 0f ? -WidthWithName : WidthWithName;
        room = Vector2.Lerp(room, new Vector2(before / 2 * inwards, before % 2 * HalfHeight * -2f), step);
        lookAtCameraTransform.Position = inView + (camera.Right * room.x) + (camera.Up * room.y);
        if (TidewickWatchManager.Instance.ActiveWatch.Alive is { } watch) over = Maths.Lerp(over, watch.Hides(lookAtCameraTransform.Position) ? OverWatch : 0f, MathF.Min(Time.Delta * SpeedAside, 1f));
        lookAtCameraTransform.Position += camera.Up * over;
        if (player is { IsPlaying: true }) WaitAside(view, player);
        lookAtCameraTransform.Rotation = camera.Rotation;
        if (HasAppeared && Arrival != null)
        {
            OneShotEffectManager.Instance.PlayEffect(Arrival, lookAtCameraTransform.Position);
            Arrival = null;
        }
        if (hasStarted) return;

        var sphere = Get<SphereCollider>();
        sphere.Radius = fullRadius * lookAtCameraTransform.LocalScale.x / fullScale;
        sphere.Center = Transform.ToLocalPoint(lookAtCameraTransform.Position);
        sphere.Enabled = HasAppeared && player is not { HasFullHand: true }; // who points through it means what is behind
    }

    private void WaitAside(Camera view, DesktopPlayer player)
    {
        bool isReachedFor = Rig.Hands.Exists(h => h.InteractionHandController.CurrClosestGrabbableItem == grabbableItem);
        if (HasAppeared && !hasStarted) secondsShown = isReachedFor ? 0f : secondsShown + Time.Delta;
        bool isOld = secondsShown > SecondsToTakeIt;
        if (!hasStarted && (isOld || player.HasFullHand || aside > 0f)) aside = MathF.Min(aside + (Time.Delta / SecondsAside), 1f);
        met = Maths.MoveTowards(met, player.ReachesForCorner && !hasStarted ? 1f : 0f, Time.Delta / SecondsAside);
        shrunk = Maths.MoveTowards(shrunk, isOld && !hasStarted && met == 0f ? 1f : 0f, Time.Delta / SecondsAside);
        if (aside == 0f) return;

        float size = Maths.Lerp(1f, SizeAside, shrunk);
        nameLabel.SceneObject.SetActive(shrunk < 1f);
        nameTag.SceneObject.SetActive(shrunk < 1f);
        lookAtCameraTransform.LocalScale = Vector3.One * (fullScale * size);
        var camera = view.Transform;
        var corner = view.KeepInView(camera.ToWorldPoint(new(-NearestInView, NearestInView, NearestInView)), new Vector2(MathF.Max(HalfWidth, nameTag.Size.x * fullScale * 0.55f * (1f - shrunk)), HalfHeight) * size, NearestInView);
        corner += camera.Right * (TidewickWatchManager.Instance.CountTrophiesBefore(this, float.PositiveInfinity, static t => t.inView) * Width * SizeAside);
        corner = Vector3.Lerp(corner, player.LineOfSight.At(EasyReach), met); // no pointer gets as far as that
        lookAtCameraTransform.Position = Vector3.Lerp(lookAtCameraTransform.Position, corner, Maths.SmoothStep(0f, 1f, aside));
    }

    /// <summary>What was at the edge of the view is farther away than what is in its middle.</summary>
    private Vector3 AsNearAsBefore(Transform eyes, Vector3 place)
    {
        var seen = eyes.ToLocalPoint(place);
        return seen.z > 0f ? eyes.ToWorldPoint(seen * (ahead / seen.z)) : place;
    }

    /// <summary>Who looks down works there: then it waits at the edge of the view, and not over their hands.</summary>
    private static Vector3 KeepBesideWork(Camera view, Vector3 place, Vector2 halfSize)
    {
        var eyes = view.Transform;
        var near = view.KeepInView(place, halfSize, NearestInView);
        float down = eyes.ToLocalPoint(place).y - eyes.ToLocalPoint(near).y;
        return down <= 0f ? near : view.KeepInView(near + (eyes.Right * (down * WayAside * (eyes.ToLocalPoint(place).x > 0f ? 1f : -1f))), halfSize, NearestInView);
    }

    /// <summary>Not before the eyes of somebody who is busy.</summary>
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
        if (TidewickWatchManager.Instance is not { } manager || !manager || goalData == null) return;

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
        AudioManager.Instance.Play(grabSound, grabSoundPreset, Transform);
        grabAnimation.Play();
        if (shrinkingSphereRenderer != null) FadeIn(shrinkingSphereRenderer);
        yield return Wait.Seconds(grabAnimation.Clip.Length);

        rootTransform.SceneObject.SetActive(false);
        grabbableItem.Enabled = false;
        if (grabbableItem.Rigidbody.Alive is { } body) body.IsKinematic = true;
        AudioManager.Instance.Play(burstSound, Transform);
        var ways = Array.ConvertAll(animateToWatch, Scatter);

        if (TidewickWatchManager.Instance.ActiveWatch.Alive is { } watch)
        {
            watch.SetParticlesActive(true);
            yield return Fly(watch, ways);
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

    private IEnumerator Fly(TidewickWatchController watch, Vector3[] ways)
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
                animateToWatch[i].Position = Bezier(Transform.Position, Transform.Position + ways[i], target, progress);
                if (progress < ArrivedAt) continue;

                hasArrived[i] = true;
                underWay--;
                Destroy(animateToWatch[i].SceneObject);
                AudioManager.Instance.Play(gotBitSound, target, 1f, MathF.Pow(2f, Scale[Math.Min(arrived++, Scale.Length - 1)] / 12f));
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
