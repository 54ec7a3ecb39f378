using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>A crowd that watches somebody, laughs when it has heard enough jokes, and answers what happens.</summary>
public class AudienceController : Component
{
    private const float BobSpeed = 55f, BobHeight = 0.04f; // radians a second, and metres
    private const float ReactionStart = 0.5f; // seconds into the clip

    /// <summary>Seconds into the clapping, which is never the same then.</summary>
    private static readonly FloatRange LaughterStart = new(1f, 3f);

    private static readonly PropertyName FaceColor = "_Color";

    // Set in the scene.
    [Authored] private AudioSourceHelper audioHelper;
    [Authored] private SoundClip clappingloop;

    /// <summary>The figures, and what of each takes a colour of its own.</summary>
    [Authored] private Transform[] bots = [];
    [Authored] private MeshRenderer[] botFaces = [];
    [Authored] private Transform lookTarget;
    [Authored] private bool playerOnStage = true;

    // Jokes that it takes, seconds that it laughs, and jokes that it forgets in a second.
    [Authored] private float laughThresh = 10f, laughDuration = 2f, humorDecay = 1f;

    private Vector3[] startPoses = [];
    private float humor;
    private bool laughing;
    private Routine reaction;

    private bool IsReacting => reaction is { IsRunning: true };

    protected override void OnStarted()
    {
        startPoses = Array.ConvertAll(bots, static b => b.Position);
        var values = new PropertyBlock();
        foreach (var face in botFaces)
        {
            values.SetColor(FaceColor, Color.FromHsv(SharedRandom.Value, SharedRandom.Range(0.2f, 0.7f), SharedRandom.Range(0.55f, 0.7f)));
            face.SetPropertyBlock(values);
        }
    }

    protected override void OnDisabled() => SitStill();

    public void AddHumor(float amount) => humor += amount;

    /// <summary>A new one cuts off the last.</summary>
    public void React(float duration, SoundClip response)
    {
        Stop(reaction);
        if (IsActive) reaction = Start(Answer(duration, response)); // a play that was left early ends before an empty lawn
    }

    private IEnumerator Answer(float duration, SoundClip response)
    {
        Play(response, ReactionStart);
        yield return Wait.Seconds(duration);
        audioHelper.Stop();
        SitStill();
    }

    private IEnumerator Laugh()
    {
        humor = 0f;
        laughing = true;
        try
        {
            yield return Wait.Seconds(laughDuration);
        }
        finally
        {
            laughing = false;
        }
    }

    protected override void OnFrame()
    {
        if (humor > laughThresh) Start(Laugh());
        humor = MathF.Max(humor - (humorDecay * Time.Delta), 0f);
        if (playerOnStage && lookTarget != null)
            foreach (var bot in bots) bot.LookAt(new Vector3(lookTarget.Position.x, bot.Position.y, lookTarget.Position.z));
        if (laughing && !IsReacting && !audioHelper.IsPlaying) Play(clappingloop, SharedRandom.Range(LaughterStart.min, LaughterStart.max));
        if (laughing || IsReacting) Bob();
        else if (audioHelper.IsPlaying)
        {
            audioHelper.Stop();
            SitStill();
        }
    }

    private void Play(SoundClip clip, float from)
    {
        audioHelper.Play(clip);
        audioHelper.Time = from;
    }

    private void Bob()
    {
        for (int i = 0; i < bots.Length; i++)
            bots[i].Position = startPoses[i] + (Vector3.Up * (BobHeight * MathF.Sin((Time.Now * BobSpeed) + bots[i].Position.x)));
    }

    private void SitStill()
    {
        for (int i = 0; i < startPoses.Length; i++) bots[i].Position = startPoses[i];
    }
}

/// <summary>Looks at a point, wherever that goes.</summary>
public class LookAtTransform : Component
{
    [Authored] private Transform Point;

    protected override void OnFrame() => Transform.LookAt(Point.Position);
}
