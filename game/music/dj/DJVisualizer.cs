using System.Collections;
using QuillfenVR;

/// <summary>Lets words fly up over the desk: what is hit there, and what is called by its name.</summary>
public class DJVisualizer : Component
{
    /// <summary>Within which they begin, around this object.</summary>
    [Authored] private float width = 1f;
    [Authored] private Text textSpamTemplate;
    [Authored] private int textSpamPoolSize = 20;

    // Seconds that a word is there, and metres that it drifts at most.
    [Authored] private float showSpamTimeMin = 0.6f, showSpamTimeMax = 1f, maxDrift = 0.5f;
    [Authored] private Curve fadeCurve = CommonCurves.Acceleration;
    [Authored] private Color[] colorOptions = [];

    /// <summary>Each says its word when it is hit, or the name of what lies on it.</summary>
    [Authored] private DJDrumPadController[] pads = [];
    [Authored] private string[] words = [];
    [Authored] private DJStasisPadController[] namePads = [];

    private Text[] textSpamPool = [];
    private Routine[] showing = [];
    private Action<SoundClip>[] hits = [];
    private int textSpamPoolIter;

    protected override void OnCreated()
    {
        textSpamPool = [.. Enumerable.Range(0, textSpamPoolSize).Select(_ => textSpamTemplate.Copy(textSpamTemplate.Transform.Parent))];
        textSpamTemplate.SceneObject.SetActive(false);
        showing = new Routine[textSpamPool.Length];
        hits = [.. words.Select<string, Action<SoundClip>>(word => _ => ShowSpam(word))];
    }

    protected override void OnEnabled()
    {
        for (int i = 0; i < pads.Length; i++) pads[i].OnDrumPadButtonPressed += hits[i];
        foreach (var pad in namePads) pad.OnNameSpoken += NameSpoken;
        foreach (var text in textSpamPool) text.SceneObject.SetActive(false);
    }

    protected override void OnDisabled()
    {
        for (int i = 0; i < pads.Length; i++) pads[i].OnDrumPadButtonPressed -= hits[i];
        foreach (var pad in namePads) pad.OnNameSpoken -= NameSpoken;
    }

    private void NameSpoken(AudioNameData name) => ShowSpam(name.WorldItemData.Name);

    /// <param name="text">Its capitals begin new words.</param>
    public void ShowSpam(string text)
    {
        textSpamPool[textSpamPoolIter].Value = StringUtils.SplitIntoWordsByCase(text);
        Stop(showing[textSpamPoolIter]);
        showing[textSpamPoolIter] = Start(ShowSpamRoutine(textSpamPool[textSpamPoolIter]));
        textSpamPoolIter = (textSpamPoolIter + 1) % textSpamPool.Length;
    }

    private IEnumerator ShowSpamRoutine(Text spam)
    {
        var color = MathUtils.Random(colorOptions);
        var from = Quaternion.Euler(0f, 0f, SharedRandom.Range(-180f, 180f)) * (Vector3.Right * SharedRandom.Range(0f, width / 3f));
        var drift = SharedRandom.InsideCircle * maxDrift;
        var to = from + new Vector3(drift.x, drift.y, 0f);
        float life = SharedRandom.Range(showSpamTimeMin, showSpamTimeMax);
        spam.SceneObject.SetActive(true);
        yield return Wait.Over(life, way =>
        {
            spam.Transform.LocalPosition = Vector3.Lerp(from, to, way);
            spam.Color = color with { a = color.a * (1f - Maths.Clamp01(fadeCurve.Evaluate(way))) };
        });
        spam.SceneObject.SetActive(false);
    }
}
