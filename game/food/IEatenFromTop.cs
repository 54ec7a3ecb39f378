using QuillfenVR;

/// <summary>Food that is eaten after all that stands on it, as a cone after its scoops.</summary>
public interface IEatenFromTop
{
    AttachPoint AttachPoint { get; }
}
