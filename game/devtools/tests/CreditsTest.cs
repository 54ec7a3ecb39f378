using QuillfenVR;

/// <summary>Lets the credits pass one by one, as often as a button is pushed.</summary>
public class CreditsTest : Component
{
    [Authored] private PushableButton button;
    [Authored] private CreditsData credits;
    [Authored] private CreditsSegment segment;

    /// <summary>Where they come from, and where they end.</summary>
    [Authored] private Transform from, to;
    [Authored] private float seconds = 4f;

    private int next;

    protected override void OnEnabled() => button.OnButtonPushed += ShowNext;

    protected override void OnDisabled()
    {
        button.OnButtonPushed -= ShowNext;
        segment.Hide();
    }

    private void ShowNext(PushableButton pushed)
    {
        string[] all = credits.EndGameCreditsText.Split("\n\n");
        segment.Text.Value = all[next++ % all.Length];
        segment.StartScroll(from.Position, to.Position, seconds);
    }
}
