using System.Collections;
using QuillfenVR;
using QuillfenVR.Saving;

/// <summary>A cube with five open sides. First it takes plates; once they are right, they stay, and what is on them is to be set right.</summary>
public class PuzzleCube : PropertyItem
{
    [Authored] private AttachPoint topFace, frontFace, rightFace, backFace, leftFace;
    [Authored] private MeshRenderer phase1Mesh, phase2Mesh, handleMesh, prongMesh;
    [Authored] private HighlightModel highlightModel;

    // Plates that look the same at every angle, or upside down.
    [Authored] private List<WorldItemData> facesAllSymmetric = [], facesSemiSymmetric = [];

    [SaveAndLoad] private bool phase1 = true;

    /// <summary>What the last check found: how many sides are right, and on how many at least something is.</summary>
    public int Correct { get; private set; }
    public int Semi { get; private set; }
    public bool Phase1 => phase1;

    protected override void OnEnabled()
    {
        base.OnEnabled();
        ShowPhase();
    }

    public override void DeserializationCompleted()
    {
        base.DeserializationCompleted();
        ShowPhase();
    }

    private void ShowPhase()
    {
        phase1Mesh.Enabled = Phase1;
        phase2Mesh.Enabled = !Phase1;
        prongMesh.Enabled = false;
        if (!Phase1 && IsActive) Start(LockPlates());
    }

    private IEnumerator LockPlates()
    {
        yield return null; // in a saved game they come a moment after it

        foreach (var side in (AttachPoint[])[topFace, frontFace, rightFace, backFace, leftFace])
        {
            if (side.FirstAttachedItem is { PickupableItem: { } plate }) plate.Enabled = false;
            side.Enabled = false;
        }
        highlightModel.SetMeshFilters([phase2Mesh, .. highlightModel.MeshFilters.Skip(1)]);
        highlightModel.Refresh();
    }

    private AttachPoint FaceOn(CubeSide side) =>
        side switch { CubeSide.Top => topFace, CubeSide.Front => frontFace, CubeSide.Right => rightFace, CubeSide.Back => backFace, _ => leftFace };

    /// <summary>The angle at which a plate hangs there. It settles on it.</summary>
    public int CheckOrientation(AttachPoint side)
    {
        int angle = AngleOn(side, facesAllSymmetric, facesSemiSymmetric);
        if (side.FirstAttachment is { } plate) plate.SetAlignmentRotationalOffset(Quaternion.Euler(0f, 0f, angle));
        return angle;
    }

    /// <summary>In whole degrees from 0 on, and the least of those at which the thing looks the same. 0 if nothing hangs there.</summary>
    public static int AngleOn(AttachPoint point, List<WorldItemData> allSymmetric, List<WorldItemData> semiSymmetric)
    {
        if (point.FirstAttachment is not { } thing || allSymmetric.Contains(thing.ChildItem.WorldItem.Data)) return 0;

        int angle = ((int)MathF.Round(thing.GetAlignmentRotationalOffset().EulerAngles.z) + 360) % 360;
        return semiSymmetric.Contains(thing.ChildItem.WorldItem.Data) ? angle % 180 : angle;
    }

    public bool CheckFaces(PuzzleCubeSolutionData solution)
    {
        (Correct, Semi) = (0, 0);
        foreach (var wanted in solution.SideSolutions)
        {
            var side = FaceOn(wanted.cubeSide);
            bool isKind = side.FirstAttachedItem?.WorldItem.Data == wanted.faceTypeData, isAngle = CheckOrientation(side) == (int)wanted.orientation;
            if (isKind && isAngle) Correct++;
            else if (isKind || (isAngle && side.HasChildren)) Semi++;
        }
        return Correct == solution.SideSolutions.Length;
    }

    public bool CheckParts(PuzzleCubeSolutionData solution)
    {
        (Correct, Semi) = (0, 0);
        foreach (var wanted in solution.SideSolutions)
        {
            var plate = FaceOn(wanted.cubeSide).FirstAttachedItem;
            // On a plain plate there is nothing that could be right.
            if (plate == null ? wanted.faceSolutionData == null : plate.Get<PuzzleCubeFace>() is { } face and not PuzzleCube_Simple && face.Matches(wanted.faceSolutionData)) Correct++;
        }
        return Correct == solution.SideSolutions.Length;
    }

    public void GoToPhase2()
    {
        phase1 = false;
        StateChanged();
        ShowPhase();
    }

    /// <summary>As it is shown for good.</summary>
    public void GoToReplica() => (handleMesh.Enabled, prongMesh.Enabled) = (false, true);
}
