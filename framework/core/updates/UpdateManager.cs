namespace QuillfenVR;

/// <summary>Calls registered objects each frame, after each frame's updates, and each physics step, in the order in which they registered.</summary>
/// <remarks>
/// An object registers when it is enabled and unregisters when it is disabled. Work that bears a third of the frame rate
/// joins a bucket instead, so that a third of it runs on each frame.
/// </remarks>
[Order(Wake = OrderAttribute.Managers)]
public sealed class UpdateManager : Component
{
    public const int NUM_OF_LOAD_BALANCED_TYPES = 3;

    /// <summary>The bucket of the frames whose count leaves this remainder when divided by three.</summary>
    public enum LoadBalancedTypes
    {
        None = -1,
        Frame0_Mod3,
        Frame1_Mod3,
        Frame2_Mod3,
    }

    private static readonly PerWorld<Registrants<IManualUpdate>> Updates = new(() => new("update"));
    private static readonly PerWorld<Registrants<IManualLateUpdate>> LateUpdates = new(() => new("lateupdate"));
    private static readonly PerWorld<Registrants<IManualFixedUpdate>> FixedUpdates = new(() => new("fixedupdate"));

    public static void RegisterManualUpdate(IManualUpdate registrant, LoadBalancedTypes bucket = LoadBalancedTypes.None) =>
        Updates.Value.Add(registrant, bucket);

    public static void UnRegisterManualUpdate(IManualUpdate registrant, LoadBalancedTypes bucket = LoadBalancedTypes.None) =>
        Updates.Value.Remove(registrant, bucket);

    public static void RegisterManualLateUpdate(IManualLateUpdate registrant, LoadBalancedTypes bucket = LoadBalancedTypes.None) =>
        LateUpdates.Value.Add(registrant, bucket);

    public static void UnRegisterManualLateUpdate(IManualLateUpdate registrant, LoadBalancedTypes bucket = LoadBalancedTypes.None) =>
        LateUpdates.Value.Remove(registrant, bucket);

    public static void RegisterManualFixedUpdate(IManualFixedUpdate registrant) => FixedUpdates.Value.Add(registrant);
    public static void UnRegisterManualFixedUpdate(IManualFixedUpdate registrant) => FixedUpdates.Value.Remove(registrant);

    internal static string NameOf(object registrant) => registrant is EngineObject o ? o.Name : registrant.ToString();

    protected override void OnFrame()
    {
        var updates = Updates.Value;
        Run(updates.EveryFrame);
        Run(updates.Buckets[Time.FrameCount % NUM_OF_LOAD_BALANCED_TYPES]);
    }

    protected override void OnLateFrame()
    {
        var updates = LateUpdates.Value;
        Run(updates.EveryFrame);
        Run(updates.Buckets[Time.FrameCount % NUM_OF_LOAD_BALANCED_TYPES]);
    }

    protected override void OnPhysicsStep()
    {
        var due = FixedUpdates.Value.EveryFrame;
        for (int i = 0; i < due.Count; i++) due[i].ManualFixedUpdate();
    }

    // The passes read the list anew at each call: a registrant that comes during a pass is called in it,
    // and one that leaves makes the next one, which takes its place, wait for the next pass.
    private static void Run(List<IManualUpdate> due)
    {
        for (int i = 0; i < due.Count; i++) due[i].ManualUpdate();
    }

    private static void Run(List<IManualLateUpdate> due)
    {
        for (int i = 0; i < due.Count; i++) due[i].ManualLateUpdate();
    }

    /// <summary>Those who want one kind of call.</summary>
    private sealed class Registrants<T>(string kind)
    {
        public readonly List<T> EveryFrame = [];
        public readonly List<T>[] Buckets = [[], [], []];

        public void Add(T registrant, LoadBalancedTypes bucket = LoadBalancedTypes.None)
        {
            var list = ListOf(bucket);
            if (!list.Contains(registrant)) list.Add(registrant);
            else if (bucket == LoadBalancedTypes.None) Log.Warning($"Attempted to register manual {kind} that was already registered:{registrant}", registrant);
            else Log.Warning($"Attempted to register manual {kind} (load balanaced) that was already registered:{registrant}:{bucket}", registrant);
        }

        public void Remove(T registrant, LoadBalancedTypes bucket = LoadBalancedTypes.None)
        {
            if (ListOf(bucket).Remove(registrant)) return;

            if (bucket == LoadBalancedTypes.None) Log.Warning($"Attempted to unregister manual {kind} that was not registered:{registrant}", registrant);
            else Log.Warning($"Attempted to unregister manual {kind} (load balanced that was not registered:{registrant}:{bucket}", registrant);
        }

        private List<T> ListOf(LoadBalancedTypes bucket) => bucket == LoadBalancedTypes.None ? EveryFrame : Buckets[(int)bucket];
    }
}
