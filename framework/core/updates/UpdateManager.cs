using System.Runtime.InteropServices;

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

    private static readonly PerWorld<Registrants<IManualUpdate>> Updates = new(static () => new("update", static (list, due, ref next) =>
    {
        while (next < due.Length && !list.HasChanged) due[next++].ManualUpdate();
    }));

    private static readonly PerWorld<Registrants<IManualLateUpdate>> LateUpdates = new(static () => new("lateupdate", static (list, due, ref next) =>
    {
        while (next < due.Length && !list.HasChanged) due[next++].ManualLateUpdate();
    }));

    private static readonly PerWorld<Registrants<IManualFixedUpdate>> FixedUpdates = new(static () => new("fixedupdate", static (list, due, ref next) =>
    {
        while (next < due.Length && !list.HasChanged) due[next++].ManualFixedUpdate();
    }));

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

    protected override void OnFrame() => Updates.Value.Run();
    protected override void OnLateFrame() => LateUpdates.Value.Run();
    protected override void OnPhysicsStep() => FixedUpdates.Value.Run();

    /// <summary>Those who want one kind of call.</summary>
    private sealed class Registrants<T>(string kind, Registrants<T>.Row callRow) where T : class
    {
        private readonly List<T> everyFrame = [];
        private readonly List<T>[] buckets = [[], [], []];

        /// <summary>Calls one after the other, until somebody comes or goes.</summary>
        /// <remarks>A loop that does nothing else: it takes a quarter less time than with the guard around it in the same method.</remarks>
        public delegate void Row(Registrants<T> list, ReadOnlySpan<T> due, ref int next);

        public bool HasChanged { get; private set; }

        public void Add(T registrant, LoadBalancedTypes bucket = LoadBalancedTypes.None)
        {
            var list = ListOf(bucket);
            if (!list.Contains(registrant))
            {
                list.Add(registrant);
                HasChanged = true;
            }
            else if (bucket == LoadBalancedTypes.None)
                Log.Warning($"Attempted to register manual {kind} that was already registered:{registrant}", registrant);
            else Log.Warning($"Attempted to register manual {kind} (load balanaced) that was already registered:{registrant}:{bucket}", registrant);
        }

        public void Remove(T registrant, LoadBalancedTypes bucket = LoadBalancedTypes.None)
        {
            if (ListOf(bucket).Remove(registrant)) HasChanged = true;
            else if (bucket == LoadBalancedTypes.None)
                Log.Warning($"Attempted to unregister manual {kind} that was not registered:{registrant}", registrant);
            else Log.Warning($"Attempted to unregister manual {kind} (load balanced that was not registered:{registrant}:{bucket}", registrant);
        }

        public void Run()
        {
            Run(everyFrame);
            if (Time.FramesLeft == 1) Run(buckets[Time.PictureCount % NUM_OF_LOAD_BALANCED_TYPES]);
        }

        // Looks at the list anew after each change: a registrant that comes during a pass is called in it,
        // and one that leaves makes the next one, which takes its place, wait for the next pass.
        private void Run(List<T> due)
        {
            int next = 0;
            while (next < due.Count)
            {
                HasChanged = false;
                try
                {
                    callRow(this, CollectionsMarshal.AsSpan(due), ref next);
                }
                catch (Exception fault)
                {
                    // Who left and then failed is known by the stack alone.
                    Log.Exception(fault, HasChanged ? null : due[next - 1]);
                }
            }
        }

        private List<T> ListOf(LoadBalancedTypes bucket) => bucket == LoadBalancedTypes.None ? everyFrame : buckets[(int)bucket];
    }
}
