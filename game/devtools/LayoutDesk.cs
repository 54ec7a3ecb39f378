/*
 * Compares the things of a room with a remembered state and hands the differences to the layout of
 * the size shown. The snapshot is taken at the start, before any size is loaded, and each change
 * of size goes back to it first. The buttons then work on the same snapshot: one renews it, one
 * lists what differs from it, one returns to it. The size shown outlives the scene through the
 * room's state and the settings.
 */
using System.Globalization;
using PSC;
using QuillfenVR;

/// <summary>For who arranges a place for another size of play area: remembers how things stand, writes what
/// has been moved since as a layout has it, and puts everything back. Each size keeps what was moved for it.</summary>
public class LayoutDesk : Component
{
    [Authored] private PushableButton rememberButton, compareButton, revertButton, sizeButton;
    [Authored] private Transform[] things = [];
    [Authored] private Text changes, sizeName;
    [Authored] private Room room;
    [Authored] private LayoutConfiguration[] sizes = [];

    private readonly SerializedScene usual = new();

    public ModifictionStack Edits { get; } = new();

    /// <summary>
    /// Asked of the room each time, so it follows a change of size.
    /// </summary>
    private PSC.Layout Layout => room.ActiveLayout;

    /// <summary>Goes on with the size of last time: before the scene was loaded anew, or on another day.</summary>
    protected override void OnStarted()
    {
        // Must come before Show, which begins by going back to this snapshot.
        usual.SaveScene(things);
        foreach (var placement in usual.Placements) placement.UpdateModificationStack(Edits);
        string last = Settings.GetText(PSCConstants.LAST_CONFIGURATION_KEY);
        // The size left by OnDestroyed goes first, then the one named in the settings, then the
        // first of the list, which therefore can't be empty.
        Show(RoomState.Get(room).GetAndResetLastBuildConfiguration() ?? Array.Find(sizes, s => s.Name == last) ?? sizes[0]);
    }

    protected override void OnDestroyed()
    {
        if (room.Configuration is { } shown) RoomState.Get(room).SetPostBuildConfigurationToLoad(shown);
    }

    private void Show(LayoutConfiguration size)
    {
        // Without this, what the size before had moved would stay beneath the new one.
        usual.RevertScene();
        room.LoadLayout(size);
        RoomState.Get(room).ActiveConfiguration = size;
        Settings.Set(PSCConstants.LAST_CONFIGURATION_KEY, size.Name);
        (sizeName.Value, changes.Value) = (size.Name, "");
    }

    /// <summary>
    /// With three sizes, index 2 leads to 0. A configuration not in the list gives -1, and so 0 as
    /// well.
    /// </summary>
    private void ChangeSize(PushableButton button) => Show(sizes[(Array.IndexOf(sizes, room.Configuration) + 1) % sizes.Length]);

    protected override void OnEnabled()
    {
        rememberButton.OnButtonPushed += Remember;
        compareButton.OnButtonPushed += Compare;
        revertButton.OnButtonPushed += Revert;
        sizeButton.OnButtonPushed += ChangeSize;
    }

    protected override void OnDisabled()
    {
        rememberButton.OnButtonPushed -= Remember;
        compareButton.OnButtonPushed -= Compare;
        revertButton.OnButtonPushed -= Revert;
        sizeButton.OnButtonPushed -= ChangeSize;
    }

    private void Remember(PushableButton button)
    {
        usual.SaveScene(things);
        usual.CheckDefaultLayoutDifferenceWithLayout(Layout);
        Layout.SavePendingAttributes();
        changes.Value = "";
    }

    private void Compare(PushableButton button)
    {
        foreach (var placement in usual.Placements) placement.UpdateModificationStack(Edits);
        Layout.VerifyPlacementsAndAttributes();
        // This is the layout's own list: emptying and filling it changes the layout, and a second
        // push replaces the first result.
        var moved = Layout.Placements;
        moved.Clear();
        moved.AddRange(usual.GetSceneChanges());
        // Set for each change, so a mark from an earlier push goes once the thing is no longer
        // switched off.
        foreach (var change in moved)
            Layout.GetRecordableAttributes(change.Transform).removeFromLayout = change is { HasActiveSelfChange: true, ActiveSelf: false };
        changes.Value = string.Join("\n", moved.Select(Write));
        if (Layout.HasPendingAttributeChanges) changes.Value += "\nWhat is switched off can be left out: removeFromLayout";
        Log.Info(changes.Value);
    }

    private void Revert(PushableButton button)
    {
        usual.RevertScene();
        Layout.ClearPendingAttributes();
        changes.Value = "";
    }

    /// <summary>To be copied from the log into a scene.</summary>
    private static string Write(Placement change)
    {
        // Only what differs is added: a moved Chair gives { m_Transform: ../Chair m_LocalPosition:
        // [1.5 0 2] }.
        string text = $"{{ m_Transform: ../{change.Name}";
        if (change.LocalPosition is { } position) text += $" m_LocalPosition: {Write(position)}";
        if (change.LocalRotation is { } rotation) text += $" m_LocalRotation: {Write(rotation.EulerAngles)}";
        if (change.LocalScale is { } scale) text += $" m_LocalScale: {Write(scale)}";
        if (change.HasActiveSelfChange) text += $" m_ActiveSelf: {(change.ActiveSelf ? "yes" : "no")}";
        return text + " }";
    }

    /// <summary>
    /// Invariant culture keeps the point as decimal sign on any machine; 0.12345 becomes 0.123.
    /// </summary>
    private static string Write(Vector3 v) => string.Create(CultureInfo.InvariantCulture, $"[{v.x:0.###} {v.y:0.###} {v.z:0.###}]");
}
