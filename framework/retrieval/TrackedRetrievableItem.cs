namespace QuillfenVR;

/// <summary>An item that has left every playspace, or that lies in a zone which decides over its state.</summary>
public class TrackedRetrievableItem(PickupableItem item)
{
    public enum PositionStates
    {
        InReach,

        /// <summary>Near enough to come back by itself.</summary>
        Dropped,
        Lost,
    }

    public enum RetrievalStates
    {
        Idle,

        /// <summary>The player looks at it: a little longer, and it comes back.</summary>
        Gazing,
        Retrieved,
    }

    private readonly List<ItemRetrievalStateOverrideZone> currentOverrideZones = [];

    public PickupableItem Item { get; } = item;

    /// <summary>Where the player let go of it, or else the last place within reach where it was.</summary>
    internal ItemRetrievalPlayspace LeftFrom { get; set; }

    /// <summary>Where it is.</summary>
    internal PositionStates ActualPositionState { get; private set; }

    /// <summary>What the first override zone says, for as long as the item is in any; otherwise where it is.</summary>
    public PositionStates PositionState { get; private set; }
    public RetrievalStates RetrievalState { get; private set; }
    public bool IsUsingOverrideZone => currentOverrideZones.Count > 0;

    /// <summary>It counts as lying still.</summary>
    public bool IsBelowVelocityThreshold { get; internal set; }
    public bool HasDoneFirstVelocityCheck { get; internal set; }
    public bool LastVisibleState { get; internal set; }
    public float TimeBecameDropped { get; private set; }
    public float TimeBecameLost { get; private set; }

    /// <summary>When the present look at it began.</summary>
    public float LookTimer { get; private set; }

    /// <summary>Where it was at the last check that saw it move.</summary>
    internal Vector3 PreviouslyCheckedPosition { get; set; }

    // Found by a check, and told once the check is over.
    internal bool EventFlaggedLost { get; set; }
    internal bool EventFlaggedDropped { get; set; }
    internal bool EventFlaggedRest { get; set; }

    /// <summary>Nothing more has to be known of it.</summary>
    internal bool IsSettled => PositionState == PositionStates.InReach && !IsUsingOverrideZone;

    public void SetPositionalState(PositionStates state)
    {
        ActualPositionState = state;
        if (!IsUsingOverrideZone) PositionState = state;
        if (state == PositionStates.Dropped) LookTimer = TimeBecameDropped = Time.Now;
        if (state == PositionStates.Lost) TimeBecameLost = Time.Now;
    }

    public void AddOverrideZone(ItemRetrievalStateOverrideZone zone)
    {
        if (currentOverrideZones.Contains(zone)) return;

        currentOverrideZones.Add(zone);
        if (currentOverrideZones.Count == 1) PositionState = zone.OverrideType;
    }

    public void RemoveOverrideZone(ItemRetrievalStateOverrideZone zone)
    {
        if (currentOverrideZones.Remove(zone) && !IsUsingOverrideZone) PositionState = ActualPositionState;
    }

    public void BeginGaze()
    {
        if (RetrievalState != RetrievalStates.Idle) return;

        RetrievalState = RetrievalStates.Gazing;
        ResetGazeTimer();
    }

    public void CancelGaze()
    {
        if (RetrievalState == RetrievalStates.Gazing) RetrievalState = RetrievalStates.Idle;
    }

    public void ResetGazeTimer() => LookTimer = Time.Now;
    public void SetNotRetrieved() => RetrievalState = RetrievalStates.Idle;

    public void SetRetrieved()
    {
        RetrievalState = RetrievalStates.Retrieved;
        SetPositionalState(PositionStates.InReach);
    }

    public override string ToString() =>
        $"TrackedRetrievalItem({(Item == null ? "NULL ITEM" : Item.Name)}, {ActualPositionState}, {RetrievalState}, BelowVelocityThreshold: {IsBelowVelocityThreshold})";
}
