using QuillfenVR;
using QuillfenVR.Saving;

/// <summary>A large shell with one thing in it, which shows only while it is open. Emptied and closed, it grows a pearl, once.</summary>
public class OpeningShell : PropertyItem
{
    [Authored] private GrabbableHinge hinge;
    [Authored] private ParticleSystem pfx;
    [Authored] private AttachPoint contentsAttachPoint, pearlAttachPoint;

    /// <summary>Marks it as one of several to choose from.</summary>
    [Authored] private SceneObject hoverEffect;
    [Authored, SaveAndLoad] private bool SpawnPearl = true;
    [Authored] private SceneObject Pearl;

    public GrabbableHinge Hinge => hinge;
    public bool HasContents => contentsAttachPoint.HasChildren;

    /// <summary>What it holds, or would.</summary>
    public SceneObject ContentsTemplate => contentsAttachPoint.ChildPrefabs[0];

    protected override void OnEnabled()
    {
        base.OnEnabled();
        hinge.OnHingeActivated += Burst;
        hinge.OnLowerLocked += Close;
        hinge.OnLowerUnlocked += Open;
        contentsAttachPoint.OnChildAttached += HideWhileShut;
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        hinge.OnHingeActivated -= Burst;
        hinge.OnLowerLocked -= Close;
        hinge.OnLowerUnlocked -= Open;
        contentsAttachPoint.OnChildAttached -= HideWhileShut;
    }

    private void Burst(GrabbableHinge lid) => pfx.Play();
    private void Open(GrabbableHinge lid) => contentsAttachPoint.SceneObject.SetActive(true);

    /// <summary>A saved game wakes each place into which it puts something.</summary>
    private void HideWhileShut(AttachPoint place, Attachment attachment)
    {
        if (hinge.IsLowerLocked) place.SceneObject.SetActive(false);
    }

    private void Close(GrabbableHinge lid, bool isInitial)
    {
        if (SpawnPearl && !isInitial && !HasContents)
        {
            SpawnPearl = false;
            StateChanged();
            SetContents(Pearl);
            SpawnContents();
        }
        contentsAttachPoint.SceneObject.SetActive(false);
    }

    /// <summary>Puts something else in it, or only says what it would hold.</summary>
    public void Setup(SceneObject contents, bool startsWithContents)
    {
        bool hadContents = HasContents;
        ClearContents();
        SetContents(contents);
        if (startsWithContents || hadContents) SpawnContents();
    }

    private void SetContents(SceneObject template)
    {
        contentsAttachPoint.ChildPrefabs.Clear();
        contentsAttachPoint.ChildPrefabs.Add(template);
    }

    public void SpawnContents()
    {
        if (!HasContents) contentsAttachPoint.ForceRefill(immediate: true, playAudio: true);
    }

    public void ClearContents() => contentsAttachPoint.DestroyChildren(playEffects: false);

    /// <summary>Shown, but not to be taken.</summary>
    public void SetContentsLocked(bool isLocked) => contentsAttachPoint.Enabled = !isLocked;

    /// <summary>Shuts it, and no hand can open it.</summary>
    public void BeginForceClosed()
    {
        if (!hinge.IsLowerLocked) hinge.LockLower();
        hinge.Grabbable.Enabled = false;
    }

    public void StopForceClosed() => hinge.Grabbable.Enabled = true;
    public void SetHoverEffect(bool isOn) => hoverEffect.SetActive(isOn);
}
