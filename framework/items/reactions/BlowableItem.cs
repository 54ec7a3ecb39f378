namespace QuillfenVR;

/// <summary>Notices when somebody blows at it: a whistle, a candle, a party blower.</summary>
public class BlowableItem : PropertyItem
{
    public delegate void BlowEventHandler(BlowableItem item, Transform mouth);

    public event BlowEventHandler OnBlowBegin;

    /// <summary>Each frame while it lasts.</summary>
    public event BlowEventHandler OnBlowUpdate;
    public event BlowEventHandler OnBlowEnd;

    public void _NotifyBlowBegin(Transform mouth) => OnBlowBegin?.Invoke(this, mouth);
    public void _NotifyBlowUpdate(Transform mouth) => OnBlowUpdate?.Invoke(this, mouth);
    public void _NotifyBlowEnd(Transform mouth) => OnBlowEnd?.Invoke(this, mouth);
}
