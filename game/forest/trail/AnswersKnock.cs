/*
 * Answers a contact, or a hand in its trigger, with a sound and a short hop. Both lead to Hear,
 * which hands the answering field to StartOnce to run Answer.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>Is at home: whoever touches it or hits it with something is answered with a hop and a word.</summary>
public class AnswersKnock : Component
{
    [Authored] private SoundClip answer;

    /// <summary>Metres.</summary>
    [Authored] private float hop = 0.14f;

    private Routine answering;

    protected override void OnContactBegan(Contact contact) => Hear();

    protected override void OnTriggerEntered(Collider other)
    {
        if (BodyPartItem.IsHand(other)) Hear();
    }

    private void Hear()
    {
        if (IsActive) StartOnce(ref answering, Answer());
    }

    private IEnumerator Answer()
    {
        // Read before the hop. Were a second answer to begin in mid-air, it would take that height
        // for the seat, and the thing would climb with every knock.
        var seat = Transform.LocalPosition;
        try
        {
            AudioManager.Instance?.Play(answer, Transform);
            yield return Transform.MoveLocalTo(seat + (Vector3.Up * hop), 0.16f).Ease(Easing.QuadOut);
            yield return Transform.MoveLocalTo(seat, 0.14f).Ease(Easing.QuadIn);
            yield return Wait.Seconds(0.5f);
        }
        finally
        {
            // Tweens stop first, since one still running would move it off its seat again.
            Transform.StopTweens();
            Transform.LocalPosition = seat;
        }
    }
}
