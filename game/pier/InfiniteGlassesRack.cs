using QuillfenVR;
using QuillfenVR.Teleportation;

/// <summary>A stand of glasses that turns by itself. What turns out of sight comes back as another set, and whatever is taken is there again.</summary>
/// <remarks>Its right side is where the guest stands. The front face looks along the right axis of the spinner, the back face the other way.</remarks>
public partial class InfiniteGlassesRack : Component, IStandsInTheWay
{
    /// <summary>Four pairs that hang together.</summary>
    public class GlassesSet
    {
        public const int Size = 4;

        public AttachItem[] glassesPrefabs;
    }

    /// <summary>A multiple of four.</summary>
    [Authored] private AttachItem[] glassesPrefabs = [];
    [Authored] private AttachPoint[] frontAttachPoints = [], backAttachPoints = [];
    [Authored] private GrabbedSpinner spinner;
    [Authored] private WorldItem worldItem;

    /// <summary>Where it turns by itself; without one, wherever the guest stands as it is made.</summary>
    [Authored] private TeleportZoneData glassesTeleportZone;

    /// <summary>The sets on its faces, counted on and on.</summary>
    [Authored] private int frontIndex, backIndex = 1;

    private GlassesSet[] glassesSets;
    private Quaternion _previousRotation = Quaternion.Identity;

    // ---- life ----
    protected override void OnCreated()
    {
        Array.Sort(glassesPrefabs, static (a, b) => HueOf(a).CompareTo(HueOf(b)));
        glassesSets = [.. glassesPrefabs.Chunk(GlassesSet.Size).Select(static set => new GlassesSet { glassesPrefabs = set })];
        if (glassesTeleportZone == null) glassesTeleportZone = TeleportManager.Instance.CurrentZoneData;
    }

    private static float HueOf(AttachItem glasses) => WorldItemData.GetWorldItemDataOfPrefab(glasses.SceneObject).OverallColor.ToHsv().Hue;

    protected override void OnEnabled()
    {
        _previousRotation = spinner.RigidbodyToSpin.Rotation;
        Start(KeepPoolFull());
        TeleportManager.Instance.OnTeleport += Teleported;
        Hanger.OnChildAttached += GlassesAttached;
        Hanger.OnChildDetached += GlassesDetached;
    }

    protected override void OnStarted()
    {
        SetGlasses(frontAttachPoints, frontIndex);
        SetGlasses(backAttachPoints, backIndex);
        Review(TeleportManager.Instance.CurrentZoneData);
    }

    protected override void OnDisabled()
    {
        TeleportManager.Instance?.OnTeleport -= Teleported;
        Hanger.OnChildAttached -= GlassesAttached;
        Hanger.OnChildDetached -= GlassesDetached;
        DropPool();
    }

    // ---- turning ----
    protected override void OnFrame()
    {
        var now = spinner.RigidbodyToSpin.Rotation;
        if (!spinner.IsAutomaticSpinnerOn || Quaternion.Dot(now, _previousRotation) > 0.999999f) return;

        ReviewTurn(_previousRotation * Vector3.Forward, now * Vector3.Forward);
        _previousRotation = now;
    }

    /// <summary>As one face looks at the guest, the other gets the next set, or the one before when it turns the other way.</summary>
    private void ReviewTurn(Vector3 before, Vector3 after)
    {
        float was = Vector3.Dot(before, Transform.Right), isNow = Vector3.Dot(after, Transform.Right);
        if (!(was > 0f && isNow <= 0f) && !(was < 0f && isNow >= 0f)) return;

        var toHead = MathUtils.SetY(Rig.HMDCamera.Transform.Position - spinner.Transform.Position, 0f);
        int way = Vector3.SignedAngle(before, after, spinner.Transform.Up) >= 0f ? 1 : -1;
        if (Vector3.Dot(toHead, spinner.Transform.Right) > 0f) SetGlasses(backAttachPoints, backIndex = Next(backIndex, way, frontIndex));
        else SetGlasses(frontAttachPoints, frontIndex = Next(frontIndex, way, backIndex));
    }

    /// <summary>Never what hangs on the other face.</summary>
    private int Next(int index, int way, int other)
    {
        index += 2 * way;
        return SetAt(index) == SetAt(other) ? index + way : index;
    }

    private GlassesSet SetAt(int index) => glassesSets[MathUtils.WrapIndex(index, glassesSets.Length)];

    // ---- guests come and go ----
    private void Teleported(TeleportZone to, TeleportZone from) => Review(to.TeleportZoneData);

    private void Review(TeleportZoneData zone)
    {
        bool isHere = zone == glassesTeleportZone;
        spinner.SetAutomaticSpinner(isHere);
        ShowHiddenGlasses();
        if (!isHere) HideFarGlasses();
    }
}
