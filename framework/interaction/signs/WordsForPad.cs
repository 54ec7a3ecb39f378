namespace QuillfenVR;

/// <summary>What a sign that names a key says to whoever plays with a pad.</summary>
public class WordsForPad : Component
{
    [Authored] private string value;

    private Text sign;
    private string forKeys;

    protected override void OnCreated()
    {
        sign = Get<Text>();
        forKeys = sign.Value;
    }

    protected override void OnFrame() => sign.Value = Input.Pad.IsInUse ? value : forKeys;
}
