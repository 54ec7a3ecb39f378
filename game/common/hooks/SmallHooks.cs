using QuillfenVR;

/// <summary>Brings another object here each time that it is enabled.</summary>
public class MoveTransformHereOnEnable : Component
{
    [Authored] private Transform target;

    protected override void OnEnabled() => target.Position = Transform.Position;
}

/// <summary>When something comes off one point, all that hangs on others comes off too.</summary>
public class DetachChildrenOnDetachFromParent : Component
{
    [Authored] private AttachPoint[] childAttachPoints = [];
    [Authored] private AttachPoint baseAttachPoint;

    protected override void OnEnabled() => baseAttachPoint.OnDetached += Detached;
    protected override void OnDisabled() => baseAttachPoint.OnDetached -= Detached;

    private void Detached(AttachPoint point, Attachment attachment)
    {
        foreach (var other in childAttachPoints) other.ForceDetachChildren(playEffects: true);
    }
}

/// <summary>Lets things happen only while a hand moves a hinge fast enough.</summary>
public class EnableScriptsBasedOnHingeVelocity : Component
{
    [Authored] private GrabbableHinge hinge;

    /// <summary>Along and about each axis; all of them have to be reached.</summary>
    [Authored] private Vector3 minPositionVelocity, minRotationVelocity;
    [Authored] private Component[] scriptsToEnable = [];

    private bool isFast;

    protected override void OnEnabled()
    {
        hinge.Grabbable.OnGrabbedUpdate += Review;
        hinge.Grabbable.OnReleased += Review;
        Apply(IsFast);
    }

    protected override void OnDisabled()
    {
        hinge.Grabbable.OnGrabbedUpdate -= Review;
        hinge.Grabbable.OnReleased -= Review;
    }

    private bool IsFast => hinge.IsHeld && Reaches(hinge.LatestVelocity, minPositionVelocity) && Reaches(hinge.LatestAngularVelocity, minRotationVelocity);

    private static bool Reaches(Vector3 velocity, Vector3 least) =>
        MathF.Abs(velocity.x) >= least.x && MathF.Abs(velocity.y) >= least.y && MathF.Abs(velocity.z) >= least.z;

    private void Review(GrabbableItem item, InteractionHandController hand)
    {
        if (IsFast != isFast) Apply(!isFast);
    }

    private void Apply(bool fast)
    {
        isFast = fast;
        foreach (var script in scriptsToEnable) script.Enabled = fast;
    }
}

/// <summary>Moves the zones in which a hand can take an item, for as long as the item hangs somewhere.</summary>
public class OffsetInteractableOnAttach : Component
{
    [Authored] private AttachItem attachItem;
    [Authored] private Vector3 localOffset;

    /// <summary>Ways of hanging that count; none means any.</summary>
    [Authored] private AttachRelationData[] attachRelations = [];

    private readonly List<(Transform Trigger, Vector3 Place)> triggers = [];

    protected override void OnStarted()
    {
        foreach (var collider in AllBelow<Collider>())
            if (collider.IsTrigger && collider.SceneObject.Layer == Layers.INTERACTABLE_INT) triggers.Add((collider.Transform, collider.Transform.LocalPosition));
        attachItem.OnAttached += Review;
        attachItem.OnDetached += Review;
        Place();
    }

    protected override void OnDestroyed()
    {
        if (attachItem is null) return;

        attachItem.OnAttached -= Review;
        attachItem.OnDetached -= Review;
    }

    private void Review(AttachItem item, Attachment attachment) => Place();

    private void Place()
    {
        bool counts = attachItem.HasParent && (attachRelations is not { Length: > 0 } || Array.IndexOf(attachRelations, attachItem.ParentAttachment.RelationData) >= 0);
        foreach (var (trigger, place) in triggers) trigger.LocalPosition = counts ? place + localOffset : place;
    }
}

/// <summary>Makes a new thing each time that a lever is pulled.</summary>
public class OnLeverPrefabSpawner : Component
{
    [Authored] private SceneObject prefabToSpawn;
    [Authored] private Transform spawnLocation;
    [Authored] private OneShotEffect spawnEffect;
    [Authored] private GrabbableHinge lever;

    protected override void OnEnabled() => lever.OnHingeActivated += Spawn;
    protected override void OnDisabled() => lever.OnHingeActivated -= Spawn;

    private void Spawn(GrabbableHinge hinge)
    {
        prefabToSpawn.Copy(spawnLocation.Position, spawnLocation.Rotation);
        if (spawnEffect && OneShotEffectManager.Instance) OneShotEffectManager.Instance.PlayEffect(spawnEffect, spawnLocation.Position, spawnLocation.Rotation);
    }
}
