/*
 * Brings castles up through a hatch. The base class times the rise and the sinking and moves the
 * table; the code here builds the cubes, works the hatch and says how high the table stands. With
 * a card, Build adds a cube a frame below, and OpenDoor plays before the table rises. OnStarted
 * and LoadCastleImmediately build without a card and move neither table nor hatch. These paths
 * share cubesInCastle, and Forget empties it and shuts a hatch still open.
 */
using System.Collections;
using QuillfenVR;

/// <summary>Shows castles as large as they were built, from under a hatch.</summary>
public class SandCastleDisplayLocation : CastleDisplay
{
    /// <summary>Stands there from the beginning.</summary>
    [Authored] private SandcastleData loadThisDataOnStart;

    /// <summary>Metres above where the table rests.</summary>
    [Authored] private float tableHeightToRaise;
    [Authored] private ClipPlayer doorAnimation;
    [Authored] private AnimationClip doorOpenClip, doorCloseClip;

    private readonly List<SandCubeController> cubesInCastle = [];
    private float tableRootHeight;
    private bool isOpen;

    public event Action<List<SandCubeController>> OnAllCubesCreated = delegate { };
    public event Action OnCastleCreated = delegate { };

    protected override Vector3 ShownAt => MathUtils.SetY(Table.LocalPosition, tableRootHeight + tableHeightToRaise);
    /// <summary>
    /// Five layers at 0.08 m each put the table 0.4 m below ShownAt.
    /// </summary>
    protected override Vector3 HiddenAt(int layers) => ShownAt + (Vector3.Down * (HeightPerCube * layers));
    protected override void MoveTable(Vector3 to) => Table.LocalPosition = to;

    protected override void Forget()
    {
        cubesInCastle.Clear();
        // After a full Sink, CloseDoor has already reset isOpen, so the clip doesn't play twice.
        if (isOpen) Move(doorCloseClip); // goes on when the guest is back, and brings up what lies below
    }

    /// <summary>
    /// Must be read before the table first moves, since ShownAt and HiddenAt build on it.
    /// </summary>
    protected override void OnCreated() => tableRootHeight = Table.LocalPosition.y;

    protected override void OnStarted()
    {
        if (loadThisDataOnStart != null) Start(LoadCastleFromSerializable(loadThisDataOnStart.CastleSerializable));
    }

    protected override IEnumerator Build(SandcastleSerializable castle) => LoadCastleFromSerializable(castle);

    /// <summary>A cube each frame.</summary>
    public IEnumerator LoadCastleFromSerializable(SandcastleSerializable castle)
    {
        if (cubesInCastle.Count > 0) Log.Error("You already have cubes! This shouldn't happen", this);
        foreach (var cube in Place(castle, size: 1f))
        {
            cubesInCastle.Add(cube);
            yield return null;
        }
        // Reached only if the routine runs to its end. Listeners get the list itself, which Forget
        // empties later.
        OnAllCubesCreated(cubesInCastle);
        OnCastleCreated();
    }

    /// <summary>Another castle in place of the one that stands there. The table stays where it is.</summary>
    public Routine LoadCastleImmediately(SandcastleSerializable castle)
    {
        if (DisplayLocation.ChildCount > 0)
        {
            var old = DisplayLocation;
            DisplayLocation = new SceneObject(old.Name, old.Parent).Transform;
            DisplayLocation.SetLocalPose(old.LocalPosition, old.LocalRotation);
            old.SceneObject.SetActive(false);
            Destroy(old.SceneObject);
            // Otherwise the load below would report cubes left over.
            cubesInCastle.Clear();
        }
        return Start(LoadCastleFromSerializable(castle));
    }

    // ---- the hatch ----
    protected override IEnumerator OpenDoor() => Play(doorOpenClip);
    protected override IEnumerator CloseDoor() => Play(doorCloseClip);

    private IEnumerator Play(AnimationClip clip)
    {
        // Without a hatch isOpen stays false, so Forget doesn't reach for the missing player.
        if (doorAnimation == null) yield break;

        Move(clip);
        yield return Wait.Seconds(clip.Length);
    }

    private void Move(AnimationClip clip)
    {
        // Set as the clip starts, so a hatch stopped halfway counts as open.
        isOpen = clip == doorOpenClip;
        doorAnimation.PlayForwards(clip);
    }
}
