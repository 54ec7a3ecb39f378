using QuillfenVR;

/// <summary>A wheel of tapes, one for each song that the player has heard. It has few slots: turned on, it shows the next songs on the same tapes.</summary>
public class CassetteMakerController : Component
{
    /// <summary>The wheel.</summary>
    [Authored] private Transform attachPointRoot;
    [Authored] private int numberOfAttachPointsToCreate;

    /// <summary>A slot that gets a new tape when one is taken.</summary>
    [Authored] private AttachPoint attachPointPrefab;

    /// <summary>The wheel's radius.</summary>
    [Authored] private float attachPointSpacing = 0.04f;
    [Authored] private GrabbableHinge dial;

    private AttachPoint[] cassetteAttachPoints;
    private Vector3 initialAttachPointRootEulers;
    private int scrollIndex;
    private float anglePerCassette, lastAxisValue, accumulatedOffset;

    protected override void OnCreated()
    {
        initialAttachPointRootEulers = attachPointRoot.LocalEulerAngles;
        attachPointRoot.SceneObject.SetActive(false);
        cassetteAttachPoints = [.. Enumerable.Range(0, numberOfAttachPointsToCreate).Select(MakeSlot)];
        attachPointRoot.SceneObject.SetActive(true);
        anglePerCassette = 180f / numberOfAttachPointsToCreate;
        lastAxisValue = dial.CurrentAxisValue;
    }

    /// <summary>They stand on half a circle, and look outwards.</summary>
    private AttachPoint MakeSlot(int place)
    {
        float angle = numberOfAttachPointsToCreate > 1 ? 180f * place / (numberOfAttachPointsToCreate - 1) : 0f;
        var (sin, cos) = MathF.SinCos(angle * Maths.ToRadians);
        var slot = SpawnUtils.SpawnFromTemplate(attachPointPrefab, parent: attachPointRoot);
        slot.Name = $"CassetteAttachPoint{place}";
        slot.Transform.SetLocalPose(new Vector3(0f, sin, cos) * attachPointSpacing, Quaternion.Euler(-angle, 0f, 0f));
        return slot;
    }

    protected override void OnEnabled()
    {
        MiscAudioDataManager.Instance.OnNewSongListenedTo += RefreshAllCassetteDatas;
        dial.OnAxisValueChanged += Dial_OnAxisValueChanged;
        foreach (var slot in cassetteAttachPoints) slot.OnRefilled += CassetteSlot_OnRefilled;
        RefreshAllCassetteDatas();
    }

    protected override void OnDisabled()
    {
        MiscAudioDataManager.Instance?.OnNewSongListenedTo -= RefreshAllCassetteDatas;
        dial.OnAxisValueChanged -= Dial_OnAxisValueChanged;
        foreach (var slot in cassetteAttachPoints) slot.OnRefilled -= CassetteSlot_OnRefilled;
    }

    private void CassetteSlot_OnRefilled(AttachPoint slot, Attachment attachment) => RefreshCassetteData(attachment.ChildItem);

    /// <summary>The wheel rolls by half a slot each way. Then it jumps back, and the songs move on instead.</summary>
    private void Dial_OnAxisValueChanged(LimitedIndirectGrabbableController control)
    {
        accumulatedOffset += AngleUtils.NormalizedAngle(dial.CurrentAxisValue - lastAxisValue);
        lastAxisValue = dial.CurrentAxisValue;
        int slots = (int)MathF.Round(accumulatedOffset / anglePerCassette);
        accumulatedOffset -= slots * anglePerCassette;
        attachPointRoot.LocalEulerAngles = initialAttachPointRootEulers + new Vector3(accumulatedOffset, 0f, 0f);
        if (slots == 0) return;

        scrollIndex -= slots;
        RefreshAllCassetteDatas();
    }

    public void RefreshAllCassetteDatas()
    {
        foreach (var slot in cassetteAttachPoints)
        {
            if (!slot.HasChildren) slot.ForceRefill(immediate: false, playAudio: true);
            RefreshCassetteData(slot.GetAttachedItem(0));
        }
    }

    /// <summary>Nothing happens to a tape that hangs elsewhere.</summary>
    public void RefreshCassetteData(AttachItem tape)
    {
        var songs = MiscAudioDataManager.Instance.MusicSongsListenedTo;
        int slot = tape == null || !tape.HasParent ? -1 : Array.IndexOf(cassetteAttachPoints, tape.ParentPoint);
        if (slot < 0 || songs.Count == 0) return;

        int song = (slot - scrollIndex) % songs.Count;
        tape.WorldItem.GetPropertyItem<CassetteTape>().SetSongData(songs[song < 0 ? song + songs.Count : song]);
    }
}
