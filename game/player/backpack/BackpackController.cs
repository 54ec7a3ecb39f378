using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;
using QuillfenVR.Saving;
using QuillfenVR.Teleportation;

/// <summary>The player's backpack: out of the world until somebody wants it, then in a hand, or hanging in the air wherever there is room.</summary>
/// <remarks>Its z axis looks at the player. Here: how it comes and goes. Beside it: Carrying, Contents, Pages, and Queries for brains.</remarks>
public partial class BackpackController : PropertyItem, IKeptClear, IPacksThings
{
    /// <summary>It hangs by its handle: so far below the hand that takes it out.</summary>
    public const float DEPLOY_HEIGHT_VERTICAL_OFFSET = -0.1f;

    private const float UsualVolume = 0.2f;

    [Authored] private SceneObject contentsRoot;
    [Authored] private PersistentItem persistentItem;

    [Authored] private SceneObject workBadge;
    [Authored] private SoundClip acceptItemSound, releasedSound;

    public event Action<BackpackController> OnDeployed = delegate { };
    public event Action<BackpackController> OnStowed = delegate { };

    Vector3 IKeptClear.Middle => Transform.ToWorldPoint(new(0f, -0.185f, 0.08f));
    Vector2 IKeptClear.HalfSize => new(0.19f, 0.22f);

    public bool IsDeployed { get; private set; }
    public bool IsStowed => !IsDeployed;
    public bool IsDeployedAndNotHeld { get; private set; }

    /// <summary>Somebody has called for it, and stands before it; otherwise it hangs on its hook, or where a hand left it.</summary>
    public bool IsBeforeEyes { get; set; }

    /// <summary>Saves and loads go by it even while the backpack sleeps.</summary>
    public void RegisterPersistentItem() => persistentItem.Register();

    protected override void OnCreated()
    {
        base.OnCreated();
        TeleportManager.Instance.OnTeleport += Teleported;
        ListenToHands();
        ListenToPages();
        ListenToCameraPockets();
        GoalManager.Instance.OnGoalCompleted += GoalManager_OnGoalCompleted;
        workBadge.SetActive(VEROdiravManager.IsAtWork);
    }

    /// <summary>Each time it is taken out.</summary>
    protected override void OnEnabled()
    {
        base.OnEnabled();
        CaptionManager.Instance.KeptClear.Add(this);
        UnlockWhatIsEarned();
        ShowZipper();
        if (!ExistingCamera && !IsCameraWaiting) ReturnCameraToPreferredSlot();
    }

    protected override void OnDestroyed()
    {
        TeleportManager.Instance?.OnTeleport -= Teleported;
        GoalManager.Instance?.OnGoalCompleted -= GoalManager_OnGoalCompleted;
        base.OnDestroyed();
    }

    /// <summary>Takes it out at a pose. One that a hand is about to take may still be where it doesn't fit.</summary>
    public void Deploy(Vector3 position, Quaternion rotation, bool expectingToBeHeld)
    {
        if (IsDeployed) return;

        IsDeployed = true;
        IsBeforeEyes = false;
        IsDeployedAndNotHeld = !expectingToBeHeld;
        BecomePhysical();
        Body.SetPose(position, rotation);
        ResetSway();
        SceneObject.SetActive(true);
        LODManager.Instance?.RefreshAllLODs(continuous: true, teleportOnly: false); // it may have slept elsewhere
        if (expectingToBeHeld) Start(CheckOnceHeld());
        OnDeployed(this);
        AnalyticsManager.CustomEvent(AnalyticsEvents.EVENT_BACKPACK_TAKEN_OUT, AnalyticsEvents.DATA_BACKPACK, true);
        StateChanged();
    }

    private IEnumerator CheckOnceHeld()
    {
        yield return Wait.PhysicsStep;

        ShowWhetherItFits();
    }

    public void Stow() => Stow(force: false);

    /// <summary>Puts it away. What a hand holds stays there, unless forced.</summary>
    public void Stow(bool force)
    {
        if (!IsDeployed) return;
        if (GrabbableItem.IsCurrInHand)
        {
            if (!force) return;

            // Letting go over the shoulder may already put it away.
            GrabbableItem.CurrInteractableHand.TryRelease(applyReleaseForces: true, forced: true);
            if (!IsDeployed) return;
        }
        HandOver();
        ShowCamera();
        IsDeployed = IsDeployedAndNotHeld = false;
        BecomePhysical();
        OnStowed(this);
        if (PutAwayGoal != null) GoalManager.Instance.CompleteGoal(PutAwayGoal);
        SceneObject.SetActive(false);
        PlayQuietly(acceptItemSound, Transform);
        StateChanged();
    }

    /// <summary>Whoever has taken hold of something in it means to have it.</summary>
    private void HandOver()
    {
        foreach (var hand in Rig.Hands)
            if (hand.InteractionHandController.CurrGrabbedItem.Alive is { } held
                && held.WorldItem.GetPropertyItem<AttachItem>() is { HasParent: true } item
                && item.Transform.IsBelow(contentsRoot.Transform))
            {
                item.PullOff();
            }
    }

    private static void PlayQuietly(SoundClip sound, Transform at)
    {
        if (sound != null) AudioManager.Instance?.Play(sound, MiscAudioDataManager.Instance.Get2DAudioPreset, at, UsualVolume);
    }

    private void Teleported(TeleportZone to, TeleportZone from)
    {
        Stow(force: true);
        ItemRetrievalManager.TakeAlong(inventory, to, from);
    }
}
