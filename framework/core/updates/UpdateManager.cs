namespace QuillfenVR;

/// <summary>Calls registered objects each frame, after each frame's updates, and each physics step, in the order in which they registered.</summary>
/// <remarks>
/// An object registers when it is enabled and unregisters when it is disabled. Work that bears a third of the frame rate
/// joins a bucket instead, so that a third of it runs on each frame. Who fails is called again in the next one, and stops nobody else.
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

    private static readonly PerWorld<Registrants> Updates = new(static () => new("update"));
    private static readonly PerWorld<Registrants> LateUpdates = new(static () => new("lateupdate"));
    private static readonly PerWorld<Registrants> FixedUpdates = new(static () => new("fixedupdate"));

    public static void RegisterManualUpdate(IManualUpdate registrant, LoadBalancedTypes bucket = LoadBalancedTypes.None) =>
        Updates.Value.Add(registrant.ManualUpdate, bucket);

    public static void UnRegisterManualUpdate(IManualUpdate registrant, LoadBalancedTypes bucket = LoadBalancedTypes.None) =>
        Updates.Value.Remove(registrant.ManualUpdate, bucket);

    public static void RegisterManualLateUpdate(IManualLateUpdate registrant, LoadBalancedTypes bucket = LoadBalancedTypes.None) =>
        LateUpdates.Value.Add(registrant.ManualLateUpdate, bucket);

    public static void UnRegisterManualLateUpdate(IManualLateUpdate registrant, LoadBalancedTypes bucket = LoadBalancedTypes.None) =>
        LateUpdates.Value.Remove(registrant.ManualLateUpdate, bucket);

    public static void RegisterManualFixedUpdate(IManualFixedUpdate registrant) => FixedUpdates.Value.Add(registrant.ManualFixedUpdate);
    public static void UnRegisterManualFixedUpdate(IManualFixedUpdate registrant) => FixedUpdates.Value.Remove(registrant.ManualFixedUpdate);

    internal static string NameOf(object registrant) => registrant is EngineObject o ? o.Name : registrant.ToString();

    protected override void OnFrame() => Updates.Value.Run();
    protected override void OnLateFrame() => LateUpdates.Value.Run();
    protected override void OnPhysicsStep() => FixedUpdates.Value.Run();

    /// <summary>Those who want one kind of call, as the call itself: quicker than through the interface, where a table has to be searched.</summary>
    private sealed class Registrants(string kind)
    {
        private readonly List<Action> everyFrame = [];
        private readonly List<Action>[] buckets = [[], [], []];

        public void Add(Action call, LoadBalancedTypes bucket = LoadBalancedTypes.None)
        {
            var list = ListOf(bucket);
            if (!list.Contains(call)) list.Add(call);
            else if (bucket == LoadBalancedTypes.None)
                Log.Warning($"Attempted to register manual {kind} that was already registered:{call.Target}", call.Target);
            else Log.Warning($"Attempted to register manual {kind} (load balanaced) that was already registered:{call.Target}:{bucket}", call.Target);
        }

        public void Remove(Action call, LoadBalancedTypes bucket = LoadBalancedTypes.None)
        {
            if (ListOf(bucket).Remove(call)) return;

            if (bucket == LoadBalancedTypes.None) Log.Warning($"Attempted to unregister manual {kind} that was not registered:{call.Target}", call.Target);
            else Log.Warning($"Attempted to unregister manual {kind} (load balanced that was not registered:{call.Target}:{bucket}", call.Target);
        }

        public void Run()
        {
            Run(everyFrame);
            Run(buckets[Time.FrameCount % NUM_OF_LOAD_BALANCED_TYPES]);
        }

        // Reads the list anew at each call: a registrant that comes during a pass is called in it,
        // and one that leaves makes the next one, which takes its place, wait for the next pass.
        private static void Run(List<Action> due)
        {
            Action call = null;
            for (int i = 0; i < due.Count; i++)
            {
                // Guarded as a row: only a fault costs anything.
                try
                {
                    for (; i < due.Count; i++)
                    {
                        call = due[i];
                        call();
                    }
                }
                catch (Exception fault)
                {
                    Log.Exception(fault, call.Target);
                }
            }
        }

        private List<Action> ListOf(LoadBalancedTypes bucket) => bucket == LoadBalancedTypes.None ? everyFrame : buckets[(int)bucket];
    }
}
