using System.Collections;
using QuillfenVR;

/// <summary>Rolls the credits: first the logo, then whom one has to thank, over and over.</summary>
public class PartyCredits : Component
{
    [Authored] private Text creditsText;
    [Authored] private CreditsData creditsData;

    /// <summary>Metres a second.</summary>
    [Authored] private float creditSpeed = 0.5f;

    /// <summary>Metres that the last line still has to go.</summary>
    [Authored] private float screenHeight = 1.2f;
    [Authored] private ClipPlayer logoAnimation;
    [Authored] private Transform logo;
    [Authored] private float timeAfterAnimationBeforeMovingThings = 2f;

    /// <summary>Metres from the guest.</summary>
    [Authored] private float distance = 38f;

    private Vector3 creditTextStartPos, logoStartPos;
    private Routine roll;

    public bool IsRolling => roll is { IsRunning: true };

    protected override void OnCreated()
    {
        creditsText.Value = creditsData.EndGameCreditsText;
        (creditTextStartPos, logoStartPos) = (creditsText.Transform.LocalPosition, logo.LocalPosition);
        Show(false);
    }

    protected override void OnDisabled() => EndCredits();

    public void StartCredits()
    {
        EndCredits();
        FaceGuest();
        roll = Start(Roll());
    }

    /// <summary>They rise where the guest looks as the party begins.</summary>
    private void FaceGuest()
    {
        var eyes = Rig.CameraTransform;
        var ahead = MathUtils.SetY(eyes.Forward, 0f).Normalized;
        Transform.SetPose(MathUtils.SetY(eyes.Position + (ahead * distance), Transform.Position.y), Quaternion.LookRotation(ahead));
    }

    public void EndCredits()
    {
        Stop(roll);
        Show(false);
    }

    private void Show(bool areSeen)
    {
        creditsText.SceneObject.SetActive(areSeen);
        logo.SceneObject.SetActive(areSeen);
    }

    private IEnumerator Roll()
    {
        Show(true);
        float seconds = (creditsText.TextBounds.Size.y + screenHeight) / creditSpeed;
        while (true)
        {
            (creditsText.Transform.LocalPosition, logo.LocalPosition) = (creditTextStartPos, logoStartPos);
            logoAnimation.Rewind();
            logoAnimation.Play();
            yield return Wait.Seconds(logoAnimation.Clip.Length + timeAfterAnimationBeforeMovingThings);

            yield return Wait.Over(seconds, _ =>
            {
                var step = Vector3.Up * (creditSpeed * Time.Delta);
                creditsText.Transform.LocalPosition += step;
                logo.LocalPosition += step;
            });
        }
    }
}
