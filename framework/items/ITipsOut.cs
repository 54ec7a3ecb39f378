namespace QuillfenVR;

/// <summary>Gives small things when it is turned over and shaken: a box of candies, a tin of pencils.</summary>
public interface ITipsOut
{
    Transform Opening { get; }
}
