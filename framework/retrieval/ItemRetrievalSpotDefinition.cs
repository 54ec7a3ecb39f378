namespace QuillfenVR;

/// <summary>A place within reach where a retrieved item is put down.</summary>
public class ItemRetrievalSpotDefinition : Component
{
    private static readonly Vector3 SizeOfAPoint = Vector3.One * 0.01f;

    /// <summary>Metres by which it seems nearer than it is, when spots compete.</summary>
    [Authored] private float extraInfluenceDistance;
    [Authored] private ClearAreaChecker clearAreaChecker;

    private ItemRetrievalPlayspace closestPlayspace;

    public float ExtraInfluenceDistance => extraInfluenceDistance;

    public ItemRetrievalPlayspace ClosestPlayspace
    {
        get
        {
            if (closestPlayspace != null) return closestPlayspace;

            RefreshClosestPlayspace();
            if (closestPlayspace == null) Log.Error($"Even after rechecking, was unable to find a closestPlayspace for {this}", this);
            return closestPlayspace;
        }
    }

    public void SetExtraInfluenceDistance(float metres) => extraInfluenceDistance = metres;
    public void SetClearAreaChecker(ClearAreaChecker checker) => clearAreaChecker = checker;
    public void CacheClearAreaChecker() => clearAreaChecker = Get<ClearAreaChecker>();

    public void RefreshClosestPlayspace()
    {
        if (ItemRetrievalManager.Instance) closestPlayspace = ItemRetrievalManager.Instance.GetClosestPlayspace(Transform.Position);
    }

    protected override void OnEnabled()
    {
        if (ReliesOnClearAreaChecker && clearAreaChecker == null)
            Log.Error($"{this} does not have a ClearAreaChecker, but is set up to rely on one to know when it can be used.", this);
        RefreshClosestPlayspace();
        ItemRetrievalManager.Instance.RegisterRetrievalSpot(this);
    }

    protected override void OnDisabled()
    {
        ItemRetrievalManager.Instance?.UnregisterRetrievalSpot(this);
    }

    /// <summary>Puts an item here. False when the spot can't take it.</summary>
    /// <param name="effect">Played where it arrives; null for none.</param>
    public virtual bool RetrieveExistingItem(PickupableItem item, OneShotEffect effect)
    {
        var body = item.Rigidbody;
        if (body != null) body.IsKinematic = true;
        item.Transform.SetPose(Transform.Position, Transform.Rotation);
        item.PhysicsItem?.GoBesideOthers();
        if (body != null)
        {
            body.IsKinematic = false;
            body.Halt();
            item.PhysicsItem?.RestOnSlope();
        }
        PlayEffect(effect, Quaternion.Identity);
        return true;
    }

    protected void PlayEffect(OneShotEffect effect, Quaternion rotation)
    {
        if (effect != null) OneShotEffectManager.Instance?.PlayEffect(effect, Transform.Position, rotation);
    }

    public virtual void Refill(bool immediate, OneShotEffect effect) => Log.Error($"{this} was told to Refill, but it is not capable of doing so", this);

    /// <summary>Whether it is free, for a kind of item or for any.</summary>
    public virtual bool IsAvailable(WorldItemData kind) => clearAreaChecker == null || clearAreaChecker.HasRoomBesideOthers;

    protected bool IsClear => clearAreaChecker == null || clearAreaChecker.IsClear;

    /// <summary>Whether it would make room for an item of this kind.</summary>
    public virtual bool CouldRemoveCurrentOccupant(WorldItemData kindInExchange) => false;
    public virtual Vector3 GetSize() => clearAreaChecker == null ? SizeOfAPoint : clearAreaChecker.Size;
    public virtual bool ReliesOnClearAreaChecker => true;
}
