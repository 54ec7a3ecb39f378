using QuillfenVR;
using QuillfenVR.Saving;

/// <summary>Remembers how the levers stand on a thing that goes about: a camera's zoom, a pot's handle. They put it there themselves.</summary>
[DontAddIfMissing]
public class CarriedLevers : PropertyItem
{
    private readonly List<LeverMemory> levers = [];
    private float[] savedValues = [];

    [SaveAndLoad]
    public float[] Values
    {
        get => [.. levers.Select(static l => l.Value)];
        set => savedValues = value ?? [];
    }

    /// <summary>The memory of the thing on which a lever sits; null for one that stays in its place.</summary>
    internal static CarriedLevers Of(LeverMemory lever)
    {
        if (lever.Transform.Parent?.GetAbove<PickupableItem>(includeInactive: true) is not { } thing) return null;

        var memory = thing.Get<CarriedLevers>() ?? thing.SceneObject.Add<CarriedLevers>();
        memory.levers.Add(lever);
        return memory;
    }

    public override void DeserializationCompleted()
    {
        base.DeserializationCompleted();
        for (int i = 0; i < Math.Min(savedValues.Length, levers.Count); i++) levers[i].PutBack(savedValues[i]);
    }
}
