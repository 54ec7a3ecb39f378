/*
 * Steps the avatar through the values of PlayerAvatarEmote. Each face is a request on the avatar's
 * EmoteLens, and the previous one is withdrawn before the next is added or when the component is
 * disabled, so its own requests don't pile up.
 */
using QuillfenVR;

/// <summary>Lets the guest's avatar make each of its faces, one more at each push.</summary>
public class FaceDebugControls : Component
{
    private static readonly PlayerAvatarEmote[] Faces = Enum.GetValues<PlayerAvatarEmote>();

    [Authored] private PushableButton button;
    [Authored] private Text label;

    private LensRequest<PlayerAvatarEmote> face;
    private int shown;

    private static PlayerAvatarController Avatar => Rig?.Head.Avatar;

    protected override void OnEnabled() => button.OnButtonPushed += ShowNext;

    protected override void OnDisabled()
    {
        button.OnButtonPushed -= ShowNext;
        Relax();
    }

    private void ShowNext(PushableButton pushed)
    {
        Relax();
        // Counts before it shows, so the first push gives the second face; the first face comes
        // after the last.
        shown = (shown + 1) % Faces.Length;
        Avatar.EmoteLens.AddRequest(face = new(this, Faces[shown]));
        label.Value = $"Face: {Faces[shown]}";
    }

    private void Relax()
    {
        if (face is not null && Avatar.Alive is { } avatar) avatar.EmoteLens.RemoveRequest(face);
        // Forgotten even when no avatar is left to withdraw it from.
        face = null;
    }
}
