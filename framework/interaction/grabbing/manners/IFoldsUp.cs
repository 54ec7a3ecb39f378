namespace QuillfenVR;

/// <summary>Larger in the hand than where it lies, as an umbrella: it is put down folded.</summary>
public interface IFoldsUp
{
    void Fold();
}
