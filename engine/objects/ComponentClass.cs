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

    public readonly int WakeOrder, FrameOrder;
    public readonly bool HasFrame, HasAnimation, HasLateFrame, HasPhysicsStep, HasStarted;
    public readonly Type[] Needs;
    public readonly bool IsOnePerObject;
    public readonly bool HearsContacts, HearsTriggers, HearsSight, HearsCameras, HearsProgram;

    private ComponentClass(Type type)
    {
        var order = type.GetCustomAttribute<OrderAttribute>(inherit: true);
        (WakeOrder, FrameOrder) = (order?.Wake ?? 0, order?.Frame ?? 0);

        Needs = [.. type.GetCustomAttributes<NeedsAttribute>(inherit: true).Select(n => n.Component)];

        IsOnePerObject = type.IsDefined(typeof(OnePerObjectAttribute), inherit: true);

        HasFrame = Overrides(nameof(Component.OnFrame));
        HasAnimation = Overrides(nameof(Component.OnAnimate));
        HasLateFrame = Overrides(nameof(Component.OnLateFrame));
        HasPhysicsStep = Overrides(nameof(Component.OnPhysicsStep));
        HasStarted = Overrides(nameof(Component.OnStarted));
        HearsContacts = Overrides(nameof(Component.OnContactBegan)) || Overrides(nameof(Component.OnContactEnded));
        HearsTriggers = Overrides(nameof(Component.OnTriggerEntered)) || Overrides(nameof(Component.OnTriggerStayed))
            || Overrides(nameof(Component.OnTriggerLeft));
        HearsSight = Overrides(nameof(Component.OnSeen)) || Overrides(nameof(Component.OnUnseen));
        HearsCameras = Overrides(nameof(Component.OnBeforeCull)) || Overrides(nameof(Component.OnBeforeDraw))
            || Overrides(nameof(Component.OnAfterDraw));
        HearsProgram = Overrides(nameof(Component.OnFocusChanged)) || Overrides(nameof(Component.OnPauseChanged))
            || Overrides(nameof(Component.OnQuitting));

        bool Overrides(string call) =>
            type.GetMethod(call, BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic)!.DeclaringType != typeof(Component);
    }

    public static ComponentClass Of(Type type) => Known.GetOrAdd(type, static t => new ComponentClass(t));
}
