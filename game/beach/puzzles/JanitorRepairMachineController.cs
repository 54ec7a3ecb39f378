using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>Mends what is put into its slot, if the player routes the power to it.</summary>
public class JanitorRepairMachineController : Component
{
    [Authored] private WorldItem myWorldItem;
    [Authored] private AttachPoint chipPoint;
    [Authored] private SlidingTilePuzzleController tilePuzzle;
    [Authored] private Text statusLabel;

    /// <summary>Seen only while something broken waits in the slot.</summary>
    [Authored] private SceneObject[] showWhenPuzzleActive = [];

    /// <summary>At the end of the path.</summary>
    [Authored] private SceneObject lightOfBulb;
    [Authored] private ParticleSystem completeEffect;
    [Authored] private SoundClip completeSound;

    private bool didFirstStateChange; // the board has been laid, which is nobody's merit
    private RepairableItem currentItem;

    private bool IsWaitingForRepair => currentItem && currentItem.CurrentState == RepairableItem.States.Broken;

    protected override void OnCreated() => showWhenPuzzleActive.SetActive(false);

    protected override void OnEnabled()
    {
        chipPoint.OnChildAttached += ChipPoint_OnChildAttached;
        chipPoint.OnChildDetached += ChipPoint_OnChildDetached;
        tilePuzzle.OnOrderWasModified += TilePuzzle_OnOrderWasModified;
        // A saved game fills the slot while nobody is here. And who left while the tiles were shuffled may have left them solved.
        if (chipPoint.HasChildren
            && (!currentItem || (IsWaitingForRepair && tilePuzzle.IsSolved())))
        {
            ChipPoint_OnChildAttached(chipPoint, chipPoint.FirstAttachment);
        }
    }

    protected override void OnDisabled()
    {
        chipPoint.OnChildAttached -= ChipPoint_OnChildAttached;
        chipPoint.OnChildDetached -= ChipPoint_OnChildDetached;
        tilePuzzle.OnOrderWasModified -= TilePuzzle_OnOrderWasModified;
    }

    private void ChipPoint_OnChildAttached(AttachPoint slot, Attachment attachment)
    {
        currentItem = attachment.ChildItem.WorldItem.GetPropertyItem<RepairableItem>();
        if (!IsWaitingForRepair)
        {
            statusLabel.Value = "ITEM NOT BROKEN";
            return;
        }
        statusLabel.Value = "ROUTE POWER >";
        showWhenPuzzleActive.SetActive(true);
        tilePuzzle.Shuffle();
        Report(WorldEvents.ACTIVATED);
    }

    private void ChipPoint_OnChildDetached(AttachPoint slot, Attachment attachment)
    {
        showWhenPuzzleActive.SetActive(false);
        currentItem = null;
        statusLabel.Value = "INSERT CHIP\nV";
        Report(WorldEvents.DEACTIVATED);
    }

    private void TilePuzzle_OnOrderWasModified()
    {
        bool hasPower = didFirstStateChange && !tilePuzzle.IsShuffling && tilePuzzle.IsSolved();
        lightOfBulb.SetActive(hasPower);
        if (hasPower) Complete();
        didFirstStateChange = true;
    }

    private void Complete()
    {
        completeEffect.Play();
        AudioManager.Instance?.Play(completeSound, completeEffect.Transform.Position);
        if (!IsWaitingForRepair) return;

        statusLabel.Value = "ITEM FIXED";
        currentItem.SetState(RepairableItem.States.Repaired);
        Report(WorldEvents.USED);
    }

    private void Report(string what) => myWorldItem.Report(what);
}
