using System.Collections;
using QuillfenVR.Audio;

/// <summary>A curtain that is drawn up: its upper part goes as fast as it is told to, its lower part follows.</summary>
public class TheaterCurtainsController : Component
{
    private const float MINPITCH = 0.95f, MAXPITCH = 1.05f, Slack = 0.001f, LoudFrom = 0.2f, FadeSeconds = 0.1f;

    // Set in the scene. A bone's height tells how far it is open.
    [Authored] private float openness;
    [Authored] private float fullyOpenBoneScale = 0.25f, fullyClosedBoneScale = 1f;
    [Authored] private float snappiness = 5f;
    [Authored] private Transform[] topBones = [], bottomBones = [];
    [Authored] private AudioSourceHelper[] audioSources = [];

    private float slideRate;
    private Routine slide;

    /// <summary>0 closed, 1 open: where the curtain is going.</summary>
    public float Openness => openness;

    /// <summary>Who comes from afar finds it where it was told to go, also if that was said just before it woke.</summary>
    protected override void OnEnabled()
    {
        Stop(slide);
        Arrive();
    }

    protected override void OnDisabled()
    {
        StopRoutines();
        Arrive();
    }

    /// <param name="slideRate">Openness a second; 0 stops the curtain where it is.</param>
    public void SetOpenness(float openness, float slideRate)
    {
        (this.openness, this.slideRate) = (openness, slideRate);
        if (!IsActive) Arrive();
        else if (slideRate == 0f) Stop(slide);
        else StartOnce(ref slide, Slide());
    }

    private IEnumerator Slide()
    {
        foreach (var source in audioSources)
        {
            source.StopVolumeCurve();
            (source.VolumeScale, source.PitchScale) = (0f, MINPITCH);
            source.Play();
        }
        yield return null;

        while (true)
        {
            float top = OpennessOf(topBones[0]), bottom = OpennessOf(bottomBones[0]), left = openness - top;
            foreach (var source in audioSources)
            {
                source.VolumeScale = ((source.VolumeScale * 3f) + MathF.Min(MathF.Abs(left) / LoudFrom, 1f)) / 4f;
                source.PitchScale = Maths.Lerp(MINPITCH, MAXPITCH, source.VolumeScale);
            }
            if (MathF.Abs(left) < Slack && MathF.Abs(top - bottom) <= Slack) break;

            Set(topBones, Maths.MoveTowards(top, openness, slideRate * Time.Delta));
            Set(bottomBones, bottom + ((top - bottom) * MathF.Min(snappiness * Time.Delta, 1f)));
            yield return null;
        }
        Arrive();
        foreach (var source in audioSources) source.FadeOutAndStop(FadeSeconds);
    }

    private void Arrive()
    {
        Set(topBones, openness);
        Set(bottomBones, openness);
    }

    private float OpennessOf(Transform bone) => Maths.InverseLerp(fullyClosedBoneScale, fullyOpenBoneScale, bone.LocalScale.y);

    private void Set(Transform[] bones, float open)
    {
        foreach (var bone in bones) bone.LocalScale = new Vector3(1f, Maths.Lerp(fullyClosedBoneScale, fullyOpenBoneScale, Maths.Clamp01(open)), 1f);
    }
}
