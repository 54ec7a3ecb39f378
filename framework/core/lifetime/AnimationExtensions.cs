using System.Collections;

namespace QuillfenVR;

/// <summary>Plays and poses clips by hand. Without a clip, the player's default one is meant.</summary>
public static class AnimationExtensions
{
    public static void PlayForwards(this ClipPlayer player, AnimationClip clip = null, float fromNormalizedTime = 0f, float speedModifier = 1f) =>
        player.PlayFrom(clip, fromNormalizedTime, speedModifier, nameof(PlayForwards));

    public static void PlayBackwards(this ClipPlayer player, AnimationClip clip = null, float fromNormalizedTime = 1f, float speedModifier = 1f) =>
        player.PlayFrom(clip, fromNormalizedTime, -speedModifier, nameof(PlayBackwards));

    public static void SetToNormalizedTimeAndSample(this ClipPlayer player, float normalizedTime) =>
        player.SetToNormalizedTimeAndSample(null, normalizedTime);

    /// <summary>Shows one moment of a clip and plays nothing.</summary>
    public static void SetToNormalizedTimeAndSample(this ClipPlayer player, AnimationClip clip, float normalizedTime)
    {
        if (!player.HasClip(ref clip, nameof(SetToNormalizedTimeAndSample))) return;

        var state = player[clip.Name] ?? player.AddClip(clip);
        state.Enabled = true;
        state.Weight = 1f;
        state.NormalizedTime = normalizedTime;
        player.Sample();
        state.Enabled = false;
    }

    /// <summary>Poses the default clip bit by bit: forwards to raise a part, backwards to lower it.
    /// At once, it shows the end and is through a frame later.</summary>
    public static IEnumerator PoseOverItsLength(this ClipPlayer player, bool raises, bool instant = false)
    {
        float length = player.Clip.Length;
        for (float timer = instant ? length : 0f; timer <= length;)
        {
            timer += Time.Delta;
            float share = Maths.Clamp01(timer / length);
            player.SetToNormalizedTimeAndSample(raises ? share : 1f - share);
            yield return null;
        }
    }

    /// <summary>Stops the default clip in its last pose; played backwards, in its first.</summary>
    public static void FinishCurrentPlayingClip(this ClipPlayer player)
    {
        if (player.Clip == null || !player.IsPlaying) return;

        bool isForwards = player[player.Clip.Name].Speed > 0f;
        player.Stop();
        player.SetToNormalizedTimeAndSample(isForwards ? 1f : 0f);
    }

    private static void PlayFrom(this ClipPlayer player, AnimationClip clip, float normalizedTime, float speed, string caller)
    {
        player.Stop();
        if (!player.HasClip(ref clip, caller)) return;

        player.Clip = clip;
        var state = player[clip.Name];
        state.Speed = speed;
        state.NormalizedTime = normalizedTime;
        player.Play();
    }

    private static bool HasClip(this ClipPlayer player, ref AnimationClip clip, string caller)
    {
        if (clip == null) clip = player.Clip;
        if (clip != null) return true;

        Log.Error($"Can't use {caller} because you didn't specify a clip and there isn't one on the animation.", player);
        return false;
    }
}
