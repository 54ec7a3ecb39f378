namespace QuillfenVR;

/// <summary>On an item with a screen beside it, or something to look into, which is what the player wants to have before the eyes.</summary>
public interface IHasScreen
{
    /// <summary>Null while it is folded away.</summary>
    Transform Screen { get; }
}
