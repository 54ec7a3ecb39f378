using System.Globalization;
using PSC;
using QuillfenVR;

/// <summary>For who arranges a place for another size of play area: remembers how things stand, writes what
/// has been moved since as a layout has it, and puts everything back.</summary>
public class LayoutDesk : Component
{
    [Authored] private PushableButton rememberButton, compareButton, revertButton;
    [Authored] private Transform[] things = [];
    [Authored] private Text changes;

    private readonly SerializedScene usual = new();
    private readonly PSC.Layout layout = new();

    public ModifictionStack Edits { get; } = new();

    protected override void OnStarted() => usual.SaveScene(things);

    protected override void OnEnabled()
    {
        rememberButton.OnButtonPushed += Remember;
        compareButton.OnButtonPushed += Compare;
        revertButton.OnButtonPushed += Revert;
    }

    protected override void OnDisabled()
    {
        rememberButton.OnButtonPushed -= Remember;
        compareButton.OnButtonPushed -= Compare;
        revertButton.OnButtonPushed -= Revert;
    }

    private void Remember(PushableButton button)
    {
        usual.SaveScene(things);
        layout.SavePendingAttributes();
        changes.Value = "";
    }

    private void Compare(PushableButton button)
    {
        var moved = usual.GetSceneChanges();
        Placement.MemberTypes[] types =
            [Placement.MemberTypes.Position, Placement.MemberTypes.Rotation, Placement.MemberTypes.Scale, Placement.MemberTypes.ActiveState];
        foreach (var change in moved)
            foreach (var type in types)
                if (change.Keeps.HasFlag(type)) Edits.ModifcationMade(change.Transform, type);
        foreach (var change in moved)
            layout.GetRecordableAttributes(change.Transform).removeFromLayout = change is { HasActiveSelfChange: true, ActiveSelf: false };
        changes.Value = string.Join("\n", moved.Select(Write));
        if (layout.HasPendingAttributeChanges) changes.Value += "\nWhat is switched off can be left out: removeFromLayout";
        Log.Info(changes.Value);
    }

    private void Revert(PushableButton button)
    {
        usual.RevertScene();
        layout.ClearPendingAttributes();
        changes.Value = "";
    }

    /// <summary>To be copied from the log into a scene.</summary>
    private static string Write(Placement change)
    {
        string text = $"{{ m_Transform: ../{change.Name}";
        if (change.LocalPosition is { } position) text += $" m_LocalPosition: {Write(position)}";
        if (change.LocalRotation is { } rotation) text += $" m_LocalRotation: {Write(rotation.EulerAngles)}";
        if (change.LocalScale is { } scale) text += $" m_LocalScale: {Write(scale)}";
        if (change.HasActiveSelfChange) text += $" m_ActiveSelf: {(change.ActiveSelf ? "yes" : "no")}";
        return text + " }";
    }

    private static string Write(Vector3 v) => string.Create(CultureInfo.InvariantCulture, $"[{v.x:0.###} {v.y:0.###} {v.z:0.###}]");
}
