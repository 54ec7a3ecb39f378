/// <summary>A song in layers that go round side by side, so that somebody can mix them.</summary>
public class DJSongData : Asset
{
    public class DJSongLayer
    {
        public SoundClip audioClip;
        public Color color = Color.White;

        /// <summary>Where its slider starts, from 0 to 1.</summary>
        public float normalizedAxisStartValue = 0.5f;
    }

    [Authored] private string songName = "";

    /// <summary>Seconds of one round.</summary>
    [Authored] private float loopLength = 1f;
    [Authored] private int numberOfLoops = 1;
    [Authored] private float beatsPerMinute = 110f;

    /// <summary>Each has its slider.</summary>
    [Authored] private DJSongLayer[] layers = [];

    public string SongName => songName;
    public float BeatsPerMinute => beatsPerMinute;
    public float LoopLength => loopLength;
    public float Length => loopLength * numberOfLoops;
    public DJSongLayer[] Layers => layers;
}
