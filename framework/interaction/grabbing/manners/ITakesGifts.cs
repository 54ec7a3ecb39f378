namespace QuillfenVR;

/// <summary>Part of a host: takes what a guest hands over, if somebody wants that.</summary>
public interface ITakesGifts
{
    bool Wants(WorldItem item);
}
