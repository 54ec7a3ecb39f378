/// <summary>A performance at the desk: the sections of the song as they were mixed, and what
/// was done to them when. All times are seconds of the song.</summary>
public class DJRecordData
{
    /// <summary>Things that happen at certain times, in order.</summary>
    public abstract class DJRecordEventGroup
    {
        /// <summary>
        /// Runs parallel to the value lists of the subclasses: index n is the same event in all of
        /// them. Times must not decrease, because playback looks only at the next index.
        /// </summary>
        public List<float> times = [];

        /// <summary>
        /// False past the end, which ends the player's loops. The comparison is strict: an event at
        /// 2.0 is not due at 2.0, but on the first tick after it.
        /// </summary>
        public bool IsDue(int index, float time) => index < times.Count && times[index] < time;

        public virtual void Clear() => times.Clear();
    }

    public class DJItemNameEventGroup : DJRecordEventGroup
    {
        public List<AudioNameData> audioNameDatas = [];

        /// <summary>
        /// All lists must be emptied together, or new times would be paired with old names.
        /// </summary>
        public override void Clear()
        {
            base.Clear();
            audioNameDatas.Clear();
        }
    }

    public class DJDialEventGroup : DJRecordEventGroup
    {
        public List<float> dialValues = [];
        public List<bool> releaseValues = [];

        /// <summary>
        /// Records 0.5 at 1.0 s, skips 0.5 at 1.1 s, and keeps 0.5 at 1.2 s if release has become
        /// true. The first value is kept whatever it is, and the empty check also guards the
        /// lookups of the last entry.
        /// </summary>
        internal void AddNew(float value, float time, bool release)
        {
            // The same value once more says nothing new, but that the hand has let go.
            if (dialValues.Count == 0 || MathF.Abs(value - dialValues[^1]) > float.Epsilon || release != releaseValues[^1]) Add(value, time, release);
        }

        internal void Add(float value, float time, bool release)
        {
            dialValues.Add(value);
            releaseValues.Add(release);
            times.Add(time);
        }

        public override void Clear()
        {
            base.Clear();
            dialValues.Clear();
            releaseValues.Clear();
        }
    }

    /// <summary>Each time is one push.</summary>
    public class DJButtonEventGroup : DJRecordEventGroup;

    /// <summary>
    /// Played one after another, and event times count on across them from the start of the first.
    /// </summary>
    public List<DJTrackData> trackSections = [];

    public DJRecordData() { }

    /// <summary>Goes its own way from here on.</summary>
    public DJRecordData(DJRecordData other)
    {
        // The spreads make new lists, so adding to or clearing one record leaves the other alone.
        // The elements themselves are not cloned.
        trackSections = [.. other.trackSections];
        ItemNameEventGroup = new() { times = [.. other.ItemNameEventGroup.times], audioNameDatas = [.. other.ItemNameEventGroup.audioNameDatas] };
        WoosherDialEventGroup = Copy(other.WoosherDialEventGroup);
        LowPassDialEventGroup = Copy(other.LowPassDialEventGroup);
        VibeDialEventGroup = Copy(other.VibeDialEventGroup);
        DistortionButtonEventGroup = new() { times = [.. other.DistortionButtonEventGroup.times] };
        ChorusButtonEventGroup = new() { times = [.. other.ChorusButtonEventGroup.times] };

        static DJDialEventGroup Copy(DJDialEventGroup dial) =>
            new() { times = [.. dial.times], dialValues = [.. dial.dialValues], releaseValues = [.. dial.releaseValues] };
    }

    public DJItemNameEventGroup ItemNameEventGroup { get; } = new();
    public DJDialEventGroup WoosherDialEventGroup { get; } = new();
    public DJDialEventGroup LowPassDialEventGroup { get; } = new();
    public DJDialEventGroup VibeDialEventGroup { get; } = new();
    public DJButtonEventGroup DistortionButtonEventGroup { get; } = new();
    public DJButtonEventGroup ChorusButtonEventGroup { get; } = new();

    public void RecordItemNameEvent(AudioNameData name, float time)
    {
        ItemNameEventGroup.audioNameDatas.Add(name);
        ItemNameEventGroup.times.Add(time);
    }

    public void RecordWoosherDialEvent(float dialValue, float time, bool release) => WoosherDialEventGroup.AddNew(dialValue, time, release);
    /// <summary>
    /// Release stays false for this knob, so only a changed value is recorded.
    /// </summary>
    public void RecordLowPassDialEvent(float dialValue, float time) => LowPassDialEventGroup.AddNew(dialValue, time, release: false);

    /// <summary>Also at the same value: whoever takes the knob ends the chorus.</summary>
    public void RecordVibeDialEvent(float dialValue, float time) => VibeDialEventGroup.Add(dialValue, time, release: false);
    /// <summary>
    /// A push holds no state, only its time. Playback toggles from off, so a record must begin with
    /// both effects off to sound the same.
    /// </summary>
    public void RecordDistortionButtonEvent(float time) => DistortionButtonEventGroup.times.Add(time);
    public void RecordChorusButtonEvent(float time) => ChorusButtonEventGroup.times.Add(time);

    /// <summary>
    /// Empties the lists in place, so all who hold this record see it emptied. A copy made
    /// beforehand keeps its contents.
    /// </summary>
    public void Clear()
    {
        trackSections.Clear();
        ItemNameEventGroup.Clear();
        WoosherDialEventGroup.Clear();
        LowPassDialEventGroup.Clear();
        VibeDialEventGroup.Clear();
        DistortionButtonEventGroup.Clear();
        ChorusButtonEventGroup.Clear();
    }
}
