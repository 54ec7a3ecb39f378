namespace QuillfenVR.Audio;

/// <summary>The captions that show now, and those that wait for their time.</summary>
public sealed class CaptionQueue
{
    private const int FramesBetweenUpdates = 5;

    private readonly List<Caption> active = [], waiting = [];

    public event Action<Caption> OnAdded = delegate { };
    public event Action<Caption> OnRemoved = delegate { };

    /// <summary>The longest shown first.</summary>
    public IReadOnlyList<Caption> Active => active;

    /// <summary>False for a caption that waits or shows already, and for a time that has passed.</summary>
    /// <param name="relativeStartTime">Seconds from now.</param>
    public bool Queue(Caption caption, float relativeStartTime)
    {
        if (IsKnown(caption) || !(relativeStartTime >= 0f)) return false;

        caption.SetStartTime(Time.Now + relativeStartTime);
        int place = waiting.FindIndex(c => c.StartTime > caption.StartTime);
        waiting.Insert(place < 0 ? waiting.Count : place, caption);
        return true;
    }

    /// <summary>Shows a caption now. False when it waits or shows already.</summary>
    public bool Add(Caption caption)
    {
        if (IsKnown(caption)) return false;

        active.Add(caption);
        if (caption.StartTime == 0f) caption.SetStartTime(Time.Now);
        OnAdded(caption);
        return true;
    }

    public void Remove(Caption caption)
    {
        if (active.Remove(caption)) OnRemoved(caption);
        else waiting.Remove(caption);
    }

    public void Clear()
    {
        waiting.Clear();
        foreach (var caption in active.ToArray()) Remove(caption);
    }

    /// <summary>To be called in each frame; every fifth is enough for reading.</summary>
    public void Update()
    {
        if (Time.FrameCount % FramesBetweenUpdates != 0) return;

        for (int i = active.Count - 1; i >= 0; i--)
            if (i < active.Count && active[i].EndTime <= Time.Now) Remove(active[i]);
        while (waiting.Count > 0 && waiting[0].StartTime <= Time.Now)
        {
            var due = waiting[0];
            waiting.RemoveAt(0);
            Add(due);
        }
    }

    private bool IsKnown(Caption caption) => active.Contains(caption) || waiting.Contains(caption);
}
