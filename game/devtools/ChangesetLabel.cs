using QuillfenVR;

/// <summary>Shows which state of the sources this build was made from.</summary>
public class ChangesetLabel : Component
{
    [Authored] private Text _label;

    protected override void OnStarted() => _label.Value = FenBuildInfo.ChangesetUsedForThisBuild is { number: > 0 } built ? $"v. {built.number}" : "v. UNKNOWN";
}
