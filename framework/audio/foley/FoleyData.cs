namespace QuillfenVR.Audio;

/// <summary>Where on a figure something sounds. What each means is up to the figure.</summary>
public enum FoleyPosition { Pos1, Pos2, Pos3, Pos4, Pos5, Pos6, Pos7, Pos9 = 7 }

/// <summary>A sound at one frame of an animation.</summary>
public class AudioEvent
{
    public int frameTrigger;
    public SoundClip audioClipEvent;
    public FoleyPosition positionTrigger;
    public AudioSourceHelper OptionalAudioPreset;
}

/// <summary>The sounds of one animation.</summary>
public class FoleyAnimationTrigger : Asset
{
    [Authored] private AnimationClip animationName;
    [Authored] private string animationString = "";
    [Authored] private bool getNameByString;

    /// <summary>Drops what stands before the first underscore.</summary>
    [Authored] private bool isNameShortened;
    [Authored] private AudioEvent[] audioEvents = [];

    public AudioEvent[] AudioEvents => audioEvents;

    public string GetAnimationName() => Shorten(getNameByString ? animationString : animationName.Name, isNameShortened);
    internal static string Shorten(string name, bool isShortened) => isShortened ? name[(name.IndexOf('_') + 1)..] : name;
}

/// <summary>An animation that moves in another way where there is less room.</summary>
public class PlayspaceDependentFoley : Asset
{
    [Authored] private string animationString = "";
    [Authored] private bool isNameShortened;
    [Authored] private FoleyAnimationTrigger largeRoomFoleyAnimation, mediumRoomFoleyAnimation, smallRoomFoleyAnimation;

    public string GetAnimationName() => FoleyAnimationTrigger.Shorten(animationString, isNameShortened);

    /// <summary>None for a size that the animator doesn't know.</summary>
    public FoleyAnimationTrigger ForSize(float playspaceSize) => playspaceSize switch
    {
        PlayspaceDependentAnimator.LARGE_PLAYSPACE_X => largeRoomFoleyAnimation,
        PlayspaceDependentAnimator.MEDIUM_PLAYSPACE_X => mediumRoomFoleyAnimation,
        PlayspaceDependentAnimator.SMALL_PLAYSPACE_X => smallRoomFoleyAnimation,
        _ => null,
    };
}
