using System.Collections;

/// <summary>What the games on screens have in common.</summary>
public static class ConsoleGame
{
    public static Vector2 Stick => GameConsoleManager.Instance.GetJoystickInputVector();

    /// <summary>Felt by the hands on the joystick.</summary>
    public static void Buzz(float length = 0.2f, float pulseRateMicroSec = 350f) => GameConsoleManager.Instance.PlayHaptic(pulseRateMicroSec, length);

    /// <summary>Slides a row of levels until the selected one stands where the row itself stood at first.</summary>
    public static IEnumerator SlideRow(Transform row, IReadOnlyList<Transform> levels, int selected, float spacing, float selectedScale, float otherScale, float seconds)
    {
        var start = row.LocalPosition;
        var end = new Vector3(-selected * spacing, 0f, 0f);
        float[] startScales = [.. levels.Select(static l => l.LocalScale.x)];
        yield return Wait.Over(seconds, way =>
        {
            row.LocalPosition = Vector3.Lerp(start, end, way);
            for (int i = 0; i < levels.Count; i++)
                levels[i].LocalScale = Vector3.One * Maths.Lerp(startScales[i], i == selected ? selectedScale : otherScale, way);
        });
    }

    /// <summary>Plays a clip to its end.</summary>
    public static IEnumerator PlayThrough(this ClipPlayer player, AnimationClip clip)
    {
        player.Clip = clip;
        player.Play();
        yield return Wait.Seconds(clip.Length);
    }
}
