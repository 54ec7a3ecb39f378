using System.Collections;
using QuillfenVR;
using QuillfenVR.SceneManagement;
using QuillfenVR.Teleportation;

/// <summary>Rolls the credits: first the logo, then whom one has to thank.</summary>
public class PartyCredits : Component
{
    private const float BesideMoon = 8f; // degrees from its middle to the longest line: what is light can't be read before it
    private const float ToGrow = 1.5f; // metres
    private const float SameWay = 0.999f; // cosine
    private const float MostTurn = 60f; // degrees: who turns their back to them has something else to do

    [Authored] private Text creditsText;
    [Authored] private CreditsData creditsData;

    /// <summary>Metres a second.</summary>
    [Authored] private float creditSpeed = 0.5f;

    /// <summary>Metres that the last line still has to go.</summary>
    [Authored] private float screenHeight = 1.2f;
    [Authored] private ClipPlayer logoAnimation;
    [Authored] private Transform logo;
    [Authored] private float timeAfterAnimationBeforeMovingThings = 2f;

    /// <summary>Over and over, until they are ended.</summary>
    [Authored] private bool repeats = true;

    /// <summary>Metres from the guest.</summary>
    [Authored] private float distance = 38f;

    /// <summary>Metres up, from where nothing stands before them: each name appears there.</summary>
    [Authored] private float horizon = 5f;

    private readonly List<(Text Text, float Down)> names = [];
    private Vector3 creditTextStartPos, logoStartPos, facing, shownAt;
    private TeleportZone shownFrom;
    private Routine roll;

    public bool IsRolling => roll is { IsRunning: true };

    protected override void OnCreated()
    {
        creditsText.Value = creditsData.EndGameCreditsText;
        (creditTextStartPos, logoStartPos) = (creditsText.Transform.LocalPosition, logo.LocalPosition);
        SetApart();
        Show(false);
    }

    /// <summary>Each paragraph is a text of its own, which appears by itself.</summary>
    private void SetApart()
    {
        float line = creditsText.TextBounds.Size.y / creditsText.LineCount, down = 0f;
        foreach (string paragraph in creditsText.Value.Split("\n\n"))
        {
            var name = creditsText.Copy(Transform);
            name.Value = paragraph;
            names.Add((name, down));
            down += line * (paragraph.Split('\n').Length + 1);
        }
        creditsText.SceneObject.SetActive(false);
    }

    protected override void OnDisabled() => EndCredits();

    public void StartCredits()
    {
        EndCredits();
        (facing, shownAt) = (MathUtils.SetY(Rig.CameraTransform.Forward, 0f).Normalized, Vector3.Zero);
        roll = Start(Roll());
    }

    /// <summary>They rise where the guest looks as the party begins, or beside the moon there once it is up; and like the moon, they
    /// are there from wherever the guest goes.</summary>
    private void Place()
    {
        Vector3 ahead = facing, moon = MathUtils.SetY(SceneLook.Active.toSun, 0f).Normalized;
        float aside = Vector3.SignedAngle(moon, facing, Vector3.Up);
        float least = BesideMoon + (MathF.Atan2(creditsText.TextBounds.Size.x / 2f, distance) * Maths.ToDegrees);
        if (MathF.Abs(aside) < least) ahead = Quaternion.AngleAxis(aside > 0f ? least : -least, Vector3.Up) * moon;
        Transform.SetPose(MathUtils.SetY(Rig.CameraTransform.Position + (ahead * distance), Transform.Position.y), Quaternion.LookRotation(ahead));
        ShowThem(ahead);
    }

    /// <summary>To whoever stays with the party, wherever they stand there, and again where the moon moved them. Who goes to
    /// another place would look at its roof, or into a sky that has none of them.</summary>
    private void ShowThem(Vector3 ahead)
    {
        var stay = TeleportManager.Instance.LatestStay;
        if (shownFrom == stay && Vector3.Dot(ahead, shownAt) > SameWay) return;

        (shownFrom, shownAt) = (stay, ahead);
        if (stay.GetAbove<ScenePlace>() != this.GetAbove<ScenePlace>() || Vector3.Angle(MathUtils.SetY(Rig.CameraTransform.Forward, 0f), ahead) > MostTurn) return;

        var toEnd = Transform.Right * (creditsText.TextBounds.Size.x / 2f);
        var start = Transform.ToWorldPoint(logoStartPos);
        DesktopPlayer.Show(start, start - toEnd, start + toEnd);
    }

    public void EndCredits()
    {
        Stop(roll);
        Show(false);
    }

    private void Show(bool areSeen)
    {
        if (areSeen) Place();
        logo.SceneObject.SetActive(areSeen);
        foreach (var (text, down) in names)
        {
            text.Transform.LocalPosition = creditsText.Transform.LocalPosition + (Vector3.Down * down);
            float size = Maths.Clamp01((text.Transform.LocalPosition.y - text.TextBounds.Size.y - horizon) / ToGrow);
            text.Transform.LocalScale = Vector3.One * size;
            text.SceneObject.SetActive(areSeen && size > 0f);
        }
    }

    private IEnumerator Roll()
    {
        float seconds = (creditsText.TextBounds.Size.y + screenHeight) / creditSpeed;
        do
        {
            (creditsText.Transform.LocalPosition, logo.LocalPosition) = (creditTextStartPos, logoStartPos);
            logoAnimation.Rewind();
            logoAnimation.Play();
            yield return Wait.Over(logoAnimation.Clip.Length + timeAfterAnimationBeforeMovingThings, _ => Show(true));

            yield return Wait.Over(seconds, _ =>
            {
                var step = Vector3.Up * (creditSpeed * Time.Delta);
                creditsText.Transform.LocalPosition += step;
                logo.LocalPosition += step;
                Show(true);
            });
        }
        while (repeats);
        Show(false);
    }
}
