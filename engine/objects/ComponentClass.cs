using System.Collections.Concurrent;
using System.Reflection;

namespace Tidewick.Engine;

/// <summary>When components of a class wake within a batch, and when their frame calls come. Lower is earlier; subclasses inherit it.</summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class OrderAttribute : Attribute
{
    /// <summary>Scene controllers hold back everything below them.</summary>
    public const int SceneControllers = -300;

    /// <summary>Others use managers without testing that they exist.</summary>
    public const int Managers = -200;

    /// <summary>Others read the spawned object when they are created.</summary>
    public const int Spawners = -100;

    public int Wake { get; init; }
    public int Frame { get; init; }
}

/// <summary>Components that a class can't do without: the engine adds those that are missing, right before it.</summary>
[AttributeUsage(AttributeTargets.Class, AllowMultiple = true)]
public sealed class NeedsAttribute(Type component) : Attribute
{
    public Type Component { get; } = component;
}

/// <summary>An object carries at most one component of this class: adding a second gives null.</summary>
/// <remarks>One that is to be destroyed still counts until it is gone.</remarks>
[AttributeUsage(AttributeTargets.Class)]
public sealed class OnePerObjectAttribute : Attribute;

/// <summary>What the engine needs to know of a component class, found out once.</summary>
internal sealed class ComponentClass
{
    private static readonly ConcurrentDictionary<Type, ComponentClass> Known = new();
    private static int count;

    /// <summary>Classes count from 0 on, in the order in which they were first met.</summary>
    public readonly int Number = Interlocked.Increment(ref count) - 1;
    public readonly Type Type;
    public readonly int WakeOrder, FrameOrder;
    public readonly bool HasFrame, HasAnimation, HasLateFrame, HasPhysicsStep, HasStarted;
    public readonly Type[] Needs;
    public readonly bool IsOnePerObject;
    public readonly bool HearsContacts, HearsTriggers, HearsStays, HearsSight, HearsCameras, HearsProgram;

    private ComponentClass(Type type)
    {
        Type = type;
        // What a class doesn't say itself is as in the one above.
        var above = type == typeof(Component) ? null : Of(type.BaseType!);
        var declared = Declaration.Of(type);
        var order = Wears(nameof(OrderAttribute)) ? type.GetCustomAttribute<OrderAttribute>(inherit: false) : null;
        (WakeOrder, FrameOrder) = order is null ? (above?.WakeOrder ?? 0, above?.FrameOrder ?? 0) : (order.Wake, order.Frame);
        Needs = above?.Needs ?? [];
        if (Wears(nameof(NeedsAttribute))) Needs = [.. type.GetCustomAttributes<NeedsAttribute>(inherit: false).Select(n => n.Component), .. Needs];
        IsOnePerObject = above is { IsOnePerObject: true } || Wears(nameof(OnePerObjectAttribute));

        var own = above is null ? [] : declared?.Overrides() ?? [];
        HasFrame = above is { HasFrame: true } || Overrides(nameof(Component.OnFrame));
        HasAnimation = above is { HasAnimation: true } || Overrides(nameof(Component.OnAnimate));
        HasLateFrame = above is { HasLateFrame: true } || Overrides(nameof(Component.OnLateFrame));
        HasPhysicsStep = above is { HasPhysicsStep: true } || Overrides(nameof(Component.OnPhysicsStep));
        HasStarted = above is { HasStarted: true } || Overrides(nameof(Component.OnStarted));
        HearsContacts = above is { HearsContacts: true } || Overrides(nameof(Component.OnContactBegan)) || Overrides(nameof(Component.OnContactEnded));
        HearsStays = above is { HearsStays: true } || Overrides(nameof(Component.OnTriggerStayed));
        HearsTriggers = HearsStays
            || above is { HearsTriggers: true }
            || Overrides(nameof(Component.OnTriggerEntered))
            || Overrides(nameof(Component.OnTriggerLeft));
        HearsSight = above is { HearsSight: true } || Overrides(nameof(Component.OnSeen)) || Overrides(nameof(Component.OnUnseen));
        HearsCameras = above is { HearsCameras: true } || Overrides(nameof(Component.OnBeforeCull)) || Overrides(nameof(Component.OnBeforeDraw))
            || Overrides(nameof(Component.OnAfterDraw));
        HearsProgram = above is { HearsProgram: true } || Overrides(nameof(Component.OnFocusChanged)) || Overrides(nameof(Component.OnPauseChanged))
            || Overrides(nameof(Component.OnQuitting));

        bool Overrides(string call) => own.Contains(call);
        bool Wears(string attribute) => declared?.Has(attribute) == true;
    }

    public static ComponentClass Of(Type type) => Known.GetOrAdd(type, static t => new ComponentClass(t));
}

/// <summary>A class or interface that somebody looks for, and which component classes are of that kind: to ask
/// the runtime of each component in a place takes several times as long.</summary>
internal sealed class ComponentKind
{
    private const byte Yes = 1, No = 2;

    private static readonly ConcurrentDictionary<Type, ComponentKind> Known = new();

    private readonly Type type;
    private byte[] answers = []; // by the classes' numbers; 0 where nobody has asked yet

    private ComponentKind(Type type) => this.type = type;

    public static ComponentKind Of(Type type) => Known.GetOrAdd(type, static t => new ComponentKind(t));

    public bool Has(ComponentClass of)
    {
        byte[] known = answers;
        return (of.Number < known.Length ? known[of.Number] : 0) switch { Yes => true, No => false, _ => Ask(of) };
    }

    private bool Ask(ComponentClass of)
    {
        bool isOne = type.IsAssignableFrom(of.Type);
        lock (Known)
        {
            if (of.Number >= answers.Length) Array.Resize(ref answers, Math.Max(of.Number + 1, answers.Length * 2));
            answers[of.Number] = isOne ? Yes : No;
        }
        return isOne;
    }
}
