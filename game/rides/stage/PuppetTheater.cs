using System.Collections;
using System.Globalization;
using QuillfenVR;

/// <summary>A song without sound for two hand puppets: a screen draws how wide each one's mouth should be, and the public judges whoever plays both.</summary>
public class PuppetTheater : Component
{
    private const int SampleSize = 256, MostDigits = 5; // the point counts as one
    private const float SecondsUntilRun = 3f, SecondsOfReaction = 2f, GoodScore = 85f, Fun = 0.25f;

    /// <summary>The kinds of the two, and what each of them mouths: 0 is shut.</summary>
    [Authored] private WorldItemData PuppetGreen, PuppetOrange;
    [Authored] private Curve Sequence1, Sequence2; // of the orange one, and of the green one
    [Authored] private float SequenceDuration = 4f;

    [Authored] private SceneObject Screen;
    [Authored] private Text PercentText;
    [Authored] private Transform ProgressBar;
    [Authored] private Line SequenceDisplay, SequenceDisplay2;
    [Authored] private Transform OrangePos, GreenPos;
    [Authored] private AudienceController Audience;
    [Authored] private SoundClip laughter, boo;

    private PuppetTool green, orange;
    private Routine show;

    /// <summary>How well it was played, from 0 to 100. It grows over a run, and is whole only at its end.</summary>
    public float Accuracy { get; private set; }
    public bool IsRunning { get; private set; }

    protected override void OnStarted()
    {
        Draw(SequenceDisplay, Sequence1);
        Draw(SequenceDisplay2, Sequence2);
        Screen.SetActive(false);
    }

    protected override void OnDisabled() => Close();

    protected override void OnFrame()
    {
        bool areHeld = FindPuppets();
        if (areHeld == Screen.ActiveSelf) return;

        if (!areHeld) Close();
        else
        {
            Screen.SetActive(true);
            show = Start(Show()).WaitForGuest();
        }
    }

    private void Close()
    {
        Stop(show);
        IsRunning = false;
        Screen.SetActive(false);
    }

    private bool FindPuppets()
    {
        green = orange = null;
        foreach (var hand in Rig.Hands)
            if (hand.InteractionHandController.CurrGrabbedItem.Alive is { } held && held.TryGet(out PuppetTool puppet))
            {
                if (held.WorldItem.Data == PuppetGreen) green = puppet;
                else if (held.WorldItem.Data == PuppetOrange) orange = puppet;
            }
        return green is not null && orange is not null;
    }

    private static void Draw(Line line, Curve sequence) =>
        line.Points = [.. Enumerable.Range(0, SampleSize / 4).Select(i => new Vector3((i * 4f / SampleSize) - 0.5f, sequence.Evaluate(i * 4f / SampleSize) - 0.5f, 0f))];

    private IEnumerator Show()
    {
        yield return CountDown(SecondsUntilRun);
        while (true)
        {
            yield return RunSequence();
            Audience.React(SecondsOfReaction, Accuracy >= GoodScore ? laughter : boo);
            yield return Wait.Seconds(SecondsOfReaction); // so long the score can be read
            yield return CountDown(SecondsUntilRun - SecondsOfReaction);
        }
    }

    private IEnumerator CountDown(float left)
    {
        MoveTo(0f);
        PercentText.Color = Color.White;
        for (; left > 0f; left--)
        {
            PercentText.Value = $"{left}";
            yield return Wait.Seconds(1f);
        }
    }

    private IEnumerator RunSequence()
    {
        (IsRunning, Accuracy) = (true, 0f);
        int judged = 0;
        for (float time = 0f; judged < SampleSize;)
        {
            float before = Accuracy;
            time += Time.Delta;
            float share = MathF.Min(time / SequenceDuration, 1f);
            // A slow frame counts for all that it lasted.
            for (int until = (int)(share * SampleSize); judged < until; judged++)
                Accuracy += Credit(Sequence1, judged, orange.MouthOpen) + Credit(Sequence2, judged, green.MouthOpen);
            Audience.AddHumor((Accuracy - before) * Fun); // who plays well has them laughing before the end
            MoveTo(share);
            string score = Accuracy.ToString("0.#####", CultureInfo.InvariantCulture);
            PercentText.Value = $"{score[..Math.Min(score.Length, MostDigits)]}%";
            PercentText.Color = Accuracy >= GoodScore ? Color.Green : Color.Red;
            yield return null;
        }
        IsRunning = false;
    }

    /// <summary>Of a hundred for both mouths and all samples.</summary>
    private static float Credit(Curve sequence, int sample, float mouth) =>
        100f / SampleSize * 0.5f * Maths.Clamp01(1.5f - (3f * MathF.Abs(sequence.Evaluate((float)sample / SampleSize) - mouth)));

    private void MoveTo(float share)
    {
        ProgressBar.LocalScale = new(share, 1f, 1f);
        OrangePos.LocalPosition = new(share - 0.5f, orange.MouthOpen - 0.5f, OrangePos.LocalPosition.z);
        GreenPos.LocalPosition = new(share - 0.5f, green.MouthOpen - 0.5f, GreenPos.LocalPosition.z);
    }
}
