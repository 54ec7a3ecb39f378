using QuillfenVR;

/// <summary>One point of the phone's menu: what it says there, and where its two keys lead. One without a way on places an order, by its class.</summary>
public class PhoneOptionData : Asset
{
    /// <summary>What a key adds to the order.</summary>
    public abstract class Choices;

    [Authored] private SoundClip[] clips = [];
    [Authored] private PhoneOptionData zeroOption, oneOption;

    /// <summary>Told of the handset, once the lines have been heard or the guest hangs up on them.</summary>
    [Authored] private WorldEventData worldEvent;

    public SoundClip[] Clips => clips;
    public PhoneOptionData ZeroOption => zeroOption;
    public PhoneOptionData OneOption => oneOption;
    public WorldEventData WorldEvent => worldEvent;
    public bool IsLeaf => zeroOption == null && oneOption == null;

    public virtual Choices ZeroChoices => null;
    public virtual Choices OneChoices => null;
}

/// <summary>A question whose answers count for one kind of meal.</summary>
public abstract class MealPhoneOptionData<T> : PhoneOptionData where T : PhoneOptionData.Choices
{
    [Authored] private T zeroChoices, oneChoices;

    public override Choices ZeroChoices => zeroChoices;
    public override Choices OneChoices => oneChoices;
}
