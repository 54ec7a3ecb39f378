/*
 * Turns an item into a floating balloon, ties it to a handle and lets a living thing inside
 * escape. InitializeBalloon, or DeserializationCompleted after loading, hands the item to Copy,
 * which takes over its shape, colour and name. TieTo and LetGo are a pair: between them handle,
 * tie, line and the handle's events belong together and must change together. Grabbing the balloon
 * or its handle, or detaching the balloon from a parent, starts the trembling that ends in
 * FreeLivingThing.
 */
using QuillfenVR;
using QuillfenVR.Audio;
using QuillfenVR.Saving;
using QuillfenVR.Teleportation;

/// <summary>A balloon that looks like the thing it was made of. It floats, on a string as long as it has a handle.</summary>
/// <remarks>A living thing is still in there. It gets out soon after somebody takes the balloon or its handle.</remarks>
public class BalloonItem : FliesOnString
{
    /// <summary>It pulls up as hard as so much of a kilogram weighs.</summary>
    private const float Lift = 0.5f;
    /// <summary>
    /// Stretched is how far beyond its full length the string may be when a loaded balloon looks
    /// for its handle.
    /// </summary>
    private const float Stiffness = 900f, Damping = 4f, Stretched = 1.2f;

    /// <summary>Metres, from a raised hand down to the table where its thing waits.</summary>
    private const float LaidDown = 1.5f;

    /// <summary>Metres above or below the player. From there nobody brings it back.</summary>
    private const float OutOfSight = 50f;

    /// <summary>
    /// One rubber copy for each source material, shared by the balloons of a world. A change to
    /// such a copy shows on all that use it.
    /// </summary>
    private static readonly PerWorld<Dictionary<Material, Material>> Rubber = new(static () => []);

    // Set in the template.
    [Authored] private PhysicsItem physicsItem;
    [Authored] private Replica replica;
    [Authored] private Material balloonMaterial;
    [Authored] private SurfaceMaterial bouncyPhysicsMaterial;

    /// <summary>The string, and how short and long it gets, in metres.</summary>
    [Authored] private Line line;
    [Authored] private FloatRange lineDistanceRange = new(0.05f, 0.75f);
    [Authored] private SoundClip balloonifyClip, lineBreakClip;

    // Seconds and metres.
    [Authored] private float timeToShake = 1.5f, shakeAmount = 0.01f;
    [Authored] private OneShotEffect poofEffectOnLivingThingEscape;

    /// <summary>
    /// The handle isn't marked for saving, so after loading FindHandle has to look for it.
    /// </summary>
    [SaveAndLoad] private WorldItemState balloonedItem;
    private BalloonHandle handle;
    private SpringJoint tie;
    /// <summary>
    /// Set only if something living is inside; otherwise the item is destroyed in Copy and this
    /// stays empty.
    /// </summary>
    private WorldItem balloonedLivingThingItem;
    private Routine livingThingEscapeRoutine;
    /// <summary>
    /// Asks OnFrame for a single search.
    /// </summary>
    private bool missesHandle;

    public WorldItemState BalloonedItemState => balloonedItem;
    public Replica Replica => replica;
    public BalloonHandle Handle => handle;

    private static Transform Head => Rig.Head.Transform;
    protected override PhysicsItem StringEnd => handle.Alive?.PhysicsItem;

    // ---- life ----
    protected override void OnEnabled()
    {
        base.OnEnabled();
        GrabbableItem.OnGrabbed += Grabbed;
        physicsItem.OnRigidbodyWillBeRemoved += BodyLeaves;
        if (WorldItem.GetPropertyItem<AttachItem>() is { } attachItem) attachItem.OnDetachedFromParent += DetachedFromParent;
        // On a parent the living thing stays quiet until the balloon is detached or grabbed.
        if (!AttachItem.IsItemAttachedToParent(WorldItem)) FreeLivingThingSoon();
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        GrabbableItem.OnGrabbed -= Grabbed;
        physicsItem.OnRigidbodyWillBeRemoved -= BodyLeaves;
        if (WorldItem.GetPropertyItem<AttachItem>() is { } attachItem) attachItem.OnDetachedFromParent -= DetachedFromParent;
        // Otherwise ??= would take the old routine for a running one, and the trembling couldn't
        // start again after enabling.
        livingThingEscapeRoutine = null;
    }

    protected override void OnDestroyed()
    {
        // Not Untether, as the string shouldn't be heard to break when the balloon is destroyed.
        LetGo();
        base.OnDestroyed();
    }

    public override void DeserializationCompleted()
    {
        base.DeserializationCompleted();
        // Without an item there is nothing to copy, and no handle is looked for either.
        if (balloonedItem?.InstantiateItemFromSerializedInfo(Transform.Position, Transform.Rotation) is not { } item) return;

        Copy(item);
        missesHandle = true;
        // OnEnabled can't have started the escape before Copy filled balloonedLivingThingItem, so
        // it is tried again here.
        if (IsActive && !AttachItem.IsItemAttachedToParent(WorldItem)) FreeLivingThingSoon();
    }

    // ---- making ----

    /// <summary>Takes the shape of an item, which is used up.</summary>
    /// <param name="to">Holds the balloon's string; may be none.</param>
    public void InitializeBalloon(WorldItem item, BalloonHandle to)
    {
        if (item.GetPropertyItem<AttachItem>() is { HasParent: true } attached)
            attached.ForceDetachFromParent(playEffects: false, mute: true, willBeDestroyed: true);
        // The state must be taken before Copy, which hides or destroys the item.
        balloonedItem = item.BuildWorldItemState(representsInstance: true);
        this.PlayHere(balloonifyClip);
        Copy(item);
        if (to) TieTo(to);
        StateChanged();
    }

    private void Copy(WorldItem item)
    {
        // The item is put right onto the balloon's own pose first, so the replica is copied
        // without an offset.
        item.Transform.SetParent(Transform, keepWorldPose: false);
        item.Transform.SetToDefaultPosRotScale();
        // Has to be set before CopyFrom for the copied meshes to go through it.
        replica.SetMeshProcessor(static mesh => MeshProcessManager.Instance.GetProcessedMesh(MeshProcessType.SmoothShade, mesh));
        replica.CopyFrom(item.Transform, item.Transform);
        foreach (var collider in replica.CorePivot.AllBelow<Collider>())
        {
            collider.Material = bouncyPhysicsMaterial;
            // Lets a touch on a copied collider count as a touch on the balloon.
            collider.Add<InteractableColliderPointer>().SetGrabbableItem(GrabbableItem);
        }
        foreach (var renderer in replica.CorePivot.AllBelow<Renderer>())
            renderer.SharedMaterials = renderer.SharedMaterials.Length == 0 ? [OfRubber(Material.Plain)] : Array.ConvertAll(renderer.SharedMaterials, OfRubber);

        // Removing first keeps a second Copy from piling up colours and names.
        WorldItem.RemoveOverrideColor(this);
        WorldItem.AddOverrideColor(item.OverallColor, this);
        WorldItem.RemoveNameAffixes(this, evaluate: false);
        WorldItem.AddNameAffixes(this, [new(item.ItemName, NameAffixes.Name), new("Balloon", NameAffixes.Contents)]);

        // Comes last, as the colour and the name above are still read from the item. A living
        // thing is kept, switched off, below the balloon; anything else is gone at once.
        if (LivingThingController.HasLivingThingInChildren(item.GetPropertyItem<PhysicsItem>()))
        {
            balloonedLivingThingItem = item;
            item.SceneObject.SetActive(false);
        }
        else DestroyNow(item.SceneObject);
    }

    private Material OfRubber(Material source)
    {
        source ??= Material.Plain;
        if (Rubber.Value.TryGetValue(source, out var known)) return known;

        // The copy keeps the properties of its source, such as its colour, and changes only the
        // shader.
        return Rubber.Value[source] = new Material(source) { Shader = balloonMaterial.Shader };
    }

    // ---- in the air ----
    protected override void OnPhysicsStep()
    {
        // The lift doesn't depend on the balloon's mass: below half a kilogram it rises, above it
        // sinks, only slower. In a hand it gets none.
        if (physicsItem.HasRigidbody && !GrabbableItem.IsCurrInHand) physicsItem.PrimaryRigidbody.AddForce(Physics.Gravity * -Lift);
    }

    protected override void OnFrame()
    {
        base.OnFrame();
        if (missesHandle) FindHandle();
        if (!line.Enabled) return;

        // The handle was destroyed while the string was still tied.
        if (!handle)
        {
            Untether();
            return;
        }
        line[0] = Transform.Position;
        line[1] = handle.Transform.Position;
    }

    /// <summary>In a saved game it lies below, or hangs at the machine. One that was in a hand has been laid down since, and takes the balloon along.</summary>
    private void FindHandle()
    {
        // Cleared before anything can return, so there is one try and no search in every frame.
        missesHandle = false;
        var nearest = World.Current.Scenes.FindAll<BalloonHandle>().Where(static h => !h.Balloon).MinBy(Away);
        // With the default range this is 0.75 * 1.2 + 1.5 = 2.4 metres. A balloon further off than
        // that stays without a string.
        if (!physicsItem.HasRigidbody || nearest is null || Away(nearest) > (lineDistanceRange.max * Stretched) + LaidDown) return;

        // Up to 0.9 metres the balloon is tied where it is. A handle 2 metres away has it go
        // through RiseAbove first, or the spring would start far overstretched.
        if (Away(nearest) > lineDistanceRange.max * Stretched)
            RiseAbove(nearest.PhysicsItem, lineDistanceRange.max);
        TieTo(nearest);

        float Away(BalloonHandle other) => Vector3.Distance(Transform.Position, other.Transform.Position);
    }

    private void TieTo(BalloonHandle to)
    {
        (handle, to.Balloon) = (to, this);
        // Call TieTo only without a handle: it overwrites handle and tie and doesn't release the
        // old ones. Both events are taken off again in LetGo.
        handle.PhysicsItem.OnRigidbodyWillBeRemoved += BodyLeaves;
        handle.PhysicsItem.GrabbableItem.OnGrabbed += Grabbed;
        tie = new()
        {
            ConnectedBody = handle.PhysicsItem.PrimaryRigidbody, AutoConnectedAnchor = false, LetsCollide = true,
            MinDistance = lineDistanceRange.min, MaxDistance = lineDistanceRange.max, Spring = Stiffness, Damper = Damping,
        };
        SceneObject.Add(tie);
        line.Enabled = true;
    }

    /// <summary>
    /// Serves the balloon and the handle alike, since the joint needs the bodies of both.
    /// </summary>
    private void BodyLeaves(PhysicsItem item) => Untether();

    private void Untether()
    {
        // Asks for null and not for a living object, so that a destroyed handle still gets through
        // and is cleaned up.
        if (handle is null) return;

        LetGo();
        // The line keeps its last two points after LetGo, so the sound comes from the middle of
        // the string though the handle is forgotten.
        AudioManager.Instance.Play(lineBreakClip, (line[0] + line[1]) * 0.5f);
    }

    private void LetGo()
    {
        if (handle is null) return;

        // The events must go before the handle is cleared, as they are reached through it.
        handle.PhysicsItem.OnRigidbodyWillBeRemoved -= BodyLeaves;
        handle.PhysicsItem.GrabbableItem.OnGrabbed -= Grabbed;
        (handle.Balloon, handle) = (null, null);
        Destroy(tie);
        line.Enabled = false;
    }

    // ---- travelling ----
    protected override void WillTeleport(TeleportZone to, TeleportZone from)
    {
        if (MathF.Abs(Transform.Position.y - Head.Position.y) > OutOfSight)
        {
            // Nobody could reach the handle there either, so it goes along with the balloon.
            if (handle) Destroy(handle.SceneObject);
            Destroy(SceneObject);
        }
        else if (handle && GrabbableItem.IsCurrInHand) Untether();
        else base.WillTeleport(to, from);
    }

    // ---- who is in there ----
    private void Grabbed(GrabbableItem item, InteractionHandController hand)
    {
        // Hears a grab of either end. The handle hangs fixed until then and now becomes subject to
        // physics.
        if (handle) handle.ComeLoose();
        FreeLivingThingSoon();
    }

    private void DetachedFromParent(AttachItem item, Attachment attachment) => FreeLivingThingSoon();

    private void FreeLivingThingSoon()
    {
        // Further grabs while it trembles change nothing, and letting go doesn't stop it. After
        // timeToShake, 1.5 seconds by default, FreeLivingThing is called.
        if (balloonedLivingThingItem) livingThingEscapeRoutine ??= Start(Escape.Tremble(this, timeToShake, shakeAmount, FreeLivingThing));
    }

    private void FreeLivingThing()
    {
        // The string breaks first, with its sound, so the handle is free before the balloon is
        // handed to Escape.
        Untether();
        Escape.Free(WorldItem, [balloonedLivingThingItem], poofEffectOnLivingThingEscape);
    }
}
