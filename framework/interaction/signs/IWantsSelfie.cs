namespace QuillfenVR;

/// <summary>Somebody who may have asked for a picture with the player. Whoever turns their back on them then wants them in the selfie.</summary>
public interface IWantsSelfie
{
    bool WantsSelfie { get; }
}
