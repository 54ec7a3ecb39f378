/*
 * Drives a crane over a grid of clod stacks and digs out one clod at a time. Lever events write
 * craneMovementVector, and OnFrame turns it into motion within the bounds, but not while
 * digRoutine runs. The button starts DigRoutine, which takes the stack below the crane, sends the
 * claw down, pops a clod and carries it up, where it crumbles and may leave a find. The stacks in
 * dirtColumns are the record of what is left, and an empty pit is filled again.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;
using static CraneMachineControlLever;

/// <summary>A toy crane over a pit of earth. Its button sends the claw down for a clod, and some clods hide something.</summary>
/// <remarks>All places are in the machine's own frame.</remarks>
public class CraneMachineController : Component
{
    private const float StepsPerSecond = 90f, WayOfClaw = 0.7f;

    [Authored] private SceneObject dirtCubePrefab;

    /// <summary>The first column's top clod; rows lead away from the player.</summary>
    [Authored] private Transform dirtCubeRoot;
    [Authored] private int numberOfColumns = 5, numberOfRows = 5, numberOfLayers = 3;
    [Authored] private CraneMachineControlLever verticalControlLever, horizontalControlLever;
    [Authored] private PushableButton button;

    /// <summary>Metres in a step, of which there are 90 a second.</summary>
    [Authored] private float craneMoveSpeed = 0.1f;
    [Authored] private Transform craneTransform, claw, cable, clawSupportHorizontal, clawSupportVertical;
    [Authored] private float upperXBound, lowerXBound, upperYBound, lowerYBound;

    /// <summary>What the earth hides, in one of so many clods.</summary>
    [Authored] private SceneObject[] finds = [];
    [Authored] private int clodsForAFind = 3;
    [Authored] private Transform findsLocation;
    [Authored] private SoundClip grabSound, findSound;
    [Authored] private OneShotEffect crumble;
    [Authored] private AudioSourceHelper motor;

    /// <summary>
    /// Indexed by row, then column, which are z and x in the frame of dirtCubeRoot. Clods are
    /// pushed from the bottom up, so Pop gives the highest.
    /// </summary>
    private Stack<SceneObject>[,] dirtColumns;
    private Vector3 cubeSize, craneMovementVector, clawHome;
    private Routine digRoutine;

    public int ClodsLeft => dirtColumns.Cast<Stack<SceneObject>>().Sum(static c => c.Count);

    protected override void OnCreated()
    {
        // Read before any dig moves the claw, since each dig starts from this place and returns to
        // it.
        clawHome = claw.LocalPosition;
        InstantiateQuarry();
    }

    protected override void OnEnabled()
    {
        if (ClodsLeft == 0) InstantiateQuarry(); // the guest left with the last one on its way
        verticalControlLever.OnStateChange += LeverStateChange;
        horizontalControlLever.OnStateChange += LeverStateChange;
        button.OnButtonPushed += Dig;
    }

    protected override void OnDisabled()
    {
        verticalControlLever.OnStateChange -= LeverStateChange;
        horizontalControlLever.OnStateChange -= LeverStateChange;
        button.OnButtonPushed -= Dig;
        // The levers may go back to their middle after the crane has stopped listening. Without
        // this it could drive on by itself when it is enabled again.
        craneMovementVector = default;
        motor.Stop();
    }

    private void InstantiateQuarry()
    {
        // Callers come here only at creation or when no clod is left, so the old array can be
        // dropped without leaving clods behind.
        dirtColumns = new Stack<SceneObject>[numberOfRows, numberOfColumns];
        for (int i = 0; i < numberOfRows; i++)
            for (int j = 0; j < numberOfColumns; j++)
            {
                dirtColumns[i, j] = new(numberOfLayers);
                for (int k = 0; k < numberOfLayers; k++)
                {
                    var cube = dirtCubePrefab.Copy(dirtCubeRoot);
                    if (cubeSize == default) cubeSize = cube.Get<MeshRenderer>().Mesh.Bounds.Size;
                    // With 3 layers, k = 0, 1, 2 gives heights of -2, -1 and 0 clods, so the last
                    // one pushed lies level with the root.
                    cube.Transform.LocalPosition = Vector3.Scale(cubeSize, new(j, k - (numberOfLayers - 1), i));
                    dirtColumns[i, j].Push(cube);
                }
            }
    }

    private void LeverStateChange(CraneMachineControlLever lever)
    {
        int way = lever.CurrentRange - LeverRange.Middle;
        // Each lever writes only its own axis, so both together move the crane diagonally.
        if (lever.Direction == ControlDirection.Vertical) craneMovementVector.z = way;
        else craneMovementVector.x = way;
    }

    protected override void OnFrame()
    {
        var place = craneTransform.LocalPosition;
        // Holding still during a dig keeps the crane above the stack that was chosen at its start.
        // Otherwise each axis is checked by itself, so at one bound the crane can still slide
        // along the other axis; the Y bounds limit z.
        var way = digRoutine is { IsRunning: true } ? default
            : new Vector3(Within(craneMovementVector.x, place.x, lowerXBound, upperXBound), 0f, Within(craneMovementVector.z, place.z, lowerYBound, upperYBound));
        if (way == default)
        {
            motor.Stop();
            return;
        }
        if (!motor.IsPlaying) motor.Play();
        // Normalizing makes a diagonal no faster than a straight way. A craneMoveSpeed of 0.1 a
        // step comes to 9 metres a second, whatever the frame rate.
        way = way.Normalized * (craneMoveSpeed * StepsPerSecond * Time.Delta);
        craneTransform.LocalPosition += way;
        // Each support follows the crane along one axis only.
        clawSupportVertical.LocalPosition += new Vector3(way.x, 0f, 0f);
        clawSupportHorizontal.LocalPosition += new Vector3(0f, 0f, way.z);
    }

    /// <summary>Who is beyond a bound can still come back.</summary>
    private static float Within(float way, float place, float lower, float upper) => (way > 0f && place >= upper) || (way < 0f && place <= lower) ? 0f : way;

    // ---- the claw ----
    private void Dig(PushableButton pushed)
    {
        StartOnce(ref digRoutine, DigRoutine());
    }

    private Stack<SceneObject> ColumnBelowCrane()
    {
        var place = dirtCubeRoot.ToLocalPoint(craneTransform.Position);
        // Rounding finds the nearest clod: 1.4 clods along x is column 1. The clamp below makes a
        // crane beyond the edge dig in the outermost stack.
        int column = (int)MathF.Round(place.x / cubeSize.x), row = (int)MathF.Round(place.z / cubeSize.z);
        return dirtColumns[Math.Clamp(row, 0, numberOfRows - 1), Math.Clamp(column, 0, numberOfColumns - 1)];
    }

    private IEnumerator DigRoutine()
    {
        var column = ColumnBelowCrane();
        // The height to reach sinks by one clod with each one taken: of 3 layers, a full stack
        // gives one clod above the root, two left give the root's own height, and an empty stack
        // two below.
        float top = dirtCubeRoot.Position.y + (cubeSize.y * (column.Count - numberOfLayers + 1));
        SceneObject clod = null;
        try
        {
            // A difference in world height is added to a local y, which fits only while the claw's
            // parent is upright and unscaled.
            yield return claw.MoveLocalTo(clawHome + new Vector3(0f, top - claw.Position.y, 0f), WayOfClaw);
            AudioManager.Instance.Play(grabSound, claw.Position);
            // An empty stack leaves clod null, and the claw comes up with nothing. Otherwise the
            // clod is off the count from here on, even if the dig is broken off.
            if (column.TryPop(out clod)) clod.Transform.SetParent(claw);
            yield return claw.MoveLocalTo(clawHome, WayOfClaw);
        }
        finally
        {
            // A tween still running would pull the claw away again after it is put home.
            claw.StopTweens();
            claw.LocalPosition = clawHome;
            if (clod) Destroy(clod);
        }
        // This looks at the reference alone, so a clod that was destroyed just above still counts
        // as dug, and only an empty stack ends here.
        if (clod is null) yield break;

        OneShotEffectManager.Instance.PlayEffect(crumble, claw.Position);
        // Each clod is drawn for separately, so 3 means one find in three on average and not one
        // in every three.
        if (SharedRandom.Range(0, clodsForAFind) == 0)
        {
            MathUtils.Random(finds).Copy(findsLocation.Position, Quaternion.Identity);
            AudioManager.Instance.Play(findSound, Transform);
        }
        if (ClodsLeft == 0) InstantiateQuarry();
    }

    /// <summary>The cable is as long as the claw is deep.</summary>
    protected override void OnLateFrame() => cable.LocalScale = new(1f, clawHome.y - claw.LocalPosition.y + 0.05f, 1f);
}

/// <summary>Marks the pit that a crane digs in.</summary>
public class CraneMachineQuarryController : Component;
