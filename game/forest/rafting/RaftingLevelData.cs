using QuillfenVR;

/// <summary>A ride down the river: what meets the canoe on which beat, and the music to it.</summary>
public class RaftingLevelData : Asset
{
    /// <summary>One sign for each beat, a quarter of a second. Others set the music that begins there:
    /// a digit for a section that goes round, f for the last one.</summary>
    /// <remarks>
    /// <code>
    /// -  nothing               a  right target    q  right rock    z  right target, left rock
    /// /  a target on any side  s  left target     w  left rock     x  left target, right rock
    /// =  d  both targets       e  both rocks
    /// </code>
    /// </remarks>
    [Authored] private string rideScript = "";
    [Authored] private GoalData goalDataForClear;

    /// <summary>The parts of the music in the order of their digits; the last one ends the ride.</summary>
    [Authored] private StereoMusicPair[] musicSectionClips = [];

    public string RideScript => rideScript;
    public GoalData GoalDataForClear => goalDataForClear;
    public StereoMusicPair[] MusicSectionClips => musicSectionClips;
}

/// <summary>Clips that play together, one for each speaker.</summary>
public class StereoMusicPair
{
    [Authored] private SoundClip[] musicClips = [];

    public SoundClip[] MusicClips => musicClips;
}
