/*
 * Gives a cube its decoration points, finds the face that looks in a given direction, and writes
 * the cube to a record and back. AddDecoAttachPoints builds the list of points from the layout,
 * and nearly all else here walks that list. Records count decorations by their place in it, so a
 * record fits a cube whose layout enables the same faces. The points must exist before
 * SetupUsingSerializable runs, or no decoration is restored.
 */
using QuillfenVR;
using QuillfenVR.Saving;

// The faces of a cube: what they look like from afar, and the decorations on them.
public partial class SandCubeController
{
    // In the order in which records count them.
    private static readonly (string Name, Vector3 Way, Vector3 Turn)[] Faces =
    [
        ("Top", Vector3.Up, new(-90f, 0f, 0f)),
        ("Bottom", Vector3.Down, new(90f, 0f, 0f)),
        ("Right", Vector3.Right, new(0f, 90f, 0f)),
        ("Left", Vector3.Left, new(0f, -90f, 0f)),
        ("Front", Vector3.Forward, Vector3.Zero),
        ("Back", Vector3.Back, new(0f, 180f, 0f)),
    ];

    [Authored] private AttachPoint decoAttachPointPrefab;

    private readonly List<AttachPoint> decoAttachPoints = [];
    private SandCubeDecoLayout layout = new();

    public SandCubeDecoLayout Layout => layout;

    private void AddDecoAttachPoints()
    {
        (bool IsEnabled, float Offset)[] places =
        [
            (layout.topDecoEnabled, layout.additionalTopOffset), (layout.bottomDecoEnabled, layout.additionalBottomOffset),
            (layout.rightDecoEnabled, layout.additionalRightOffset), (layout.leftDecoEnabled, layout.additionalLeftOffset),
            (layout.frontDecoEnabled, layout.additionalFrontOffset), (layout.backDecoEnabled, layout.additionalBackOffset),
        ];
        // One half-width serves all six faces, so the cube is taken to be as high and deep as it
        // is wide. With 0.5 here and an offset of 0.1, the top point sits 0.6 from the centre.
        float half = meshRenderer.Bounds.extents.x;
        for (int i = 0; i < Faces.Length; i++)
        {
            // A disabled face leaves no gap in the list: with only top and right enabled, top is 0
            // and right is 1. Changing the order of Faces or the enabled faces shifts what older
            // records mean.
            if (!places[i].IsEnabled) continue;

            var point = SpawnUtils.SpawnFromTemplate(decoAttachPointPrefab, parent: Transform);
            point.SceneObject.Name = $"{decoAttachPointPrefab.Name}_{Faces[i].Name}";
            // The turn makes the point's forward axis look out of the face.
            // SetDecoAttachPointAvailable recognises the point by that axis.
            point.Transform.SetLocalPose(Faces[i].Way * (half + places[i].Offset), Quaternion.Euler(Faces[i].Turn));
            decoAttachPoints.Add(point);
        }
    }

    /// <summary>Whether the face that looks this way in the world takes a decoration. One that no longer does loses it.</summary>
    public void SetDecoAttachPointAvailable(Vector3 direction, bool available)
    {
        foreach (var point in decoAttachPoints)
        {
            // Forward has length 1, so the direction must be normalised as well: the two may lie
            // only about 0.00001 apart. A direction of length 2, or one that meets a face without
            // a point, changes nothing.
            if ((point.Transform.Forward - direction).LengthSquared >= 1e-10f) continue;

            SetAvailable(point, available);
            return;
        }
    }

    public void SetAllDecoAttachPointsAvailable(bool available)
    {
        foreach (var point in decoAttachPoints) SetAvailable(point, available);
    }

    private static void SetAvailable(AttachPoint point, bool available)
    {
        // The decoration is destroyed, not hidden; making the face available again brings back an
        // empty point.
        if (!available) point.DestroyChildren(playEffects: false);
        point.SceneObject.SetActive(available);
    }

    // ---- from afar ----

    /// <summary>The face that looks in this direction, and whether it is one of the four around. None for a cube that stands askew.</summary>
    public SandCubeSideData GetClosestSideData(Vector3 direction, out bool isSide) => GetClosestSideData(layout, Transform.Rotation, direction, out isSide);

    internal static SandCubeSideData GetClosestSideData(SandCubeDecoLayout layout, Quaternion turn, Vector3 direction, out bool isSide)
    {
        isSide = true;
        // The cube's own axes are tried in turn, so isSide speaks of its own faces, not of the
        // world's. For a cube that lies with its right face up, asking for up gives the right face
        // and isSide stays true. If no axis fits, the result is null and isSide is false.
        if (Choose(Vector3.Forward, layout.frontSideData, layout.backSideData) is { } lengthwise) return lengthwise;
        if (Choose(Vector3.Right, layout.rightSideData, layout.leftSideData) is { } across) return across;

        isSide = false;
        return Choose(Vector3.Up, layout.topSideData, layout.bottomSideData);

        // One degree of play is allowed. A cube turned by 180 degrees about its up axis has its
        // forward 180 degrees from the direction, so the back is seen; at 45 degrees neither end
        // counts.
        SandCubeSideData Choose(Vector3 axis, SandCubeSideData along, SandCubeSideData against) => Vector3.Angle(turn * axis, direction) switch
        {
            < 1f => along,
            > 179f => against,
            _ => null,
        };
    }

    // ---- records ----
    public void PopulateCubeData(SandCubeSerializable cubeData)
    {
        cubeData.sandCubeDataName = WorldItemData.Name;
        cubeData.attachLocationEulerAngles = AttachLocationEulerAngles;
        cubeData.color = colorable.CurrentColor;
        int count = decoAttachPoints.Count;
        (cubeData.decorationsDataNames, cubeData.decorationEulerAngles, cubeData.decorationStates) = (new string[count], new Vector3[count], new WorldItemState[count]);
        for (int i = 0; i < count; i++)
        {
            // The entries of a bare face stay null, so that the later ones keep the index of their
            // point.
            if (decoAttachPoints[i].FirstAttachedItem is not { } decoration) continue;

            cubeData.decorationsDataNames[i] = decoration.WorldItem.Data.Name;
            cubeData.decorationEulerAngles[i] = decoration.Transform.LocalRotation.EulerAngles;
            cubeData.decorationStates[i] = decoration.WorldItem.BuildWorldItemState(representsInstance: true);
        }
    }

    /// <summary>Turns and decorates the cube like the one that the record speaks of.</summary>
    public void SetupUsingSerializable(SandCubeSerializable data, WorldItemPrefabRelations decoRelation)
    {
        // Has to come before the realigning, which lays the cube in its cell by this turn. Without
        // a cell, the inverse rotation is set directly.
        AttachLocationEulerAngles = data.attachLocationEulerAngles;
        if (cellAttachPoint.ParentPoint is { } cell) cell.ForceRealignChildren();
        else Transform.LocalRotation = AttachLocation.LocalRotation.Inverse;
        // Alpha 0 means unpainted, and the cube keeps the colour it has.
        if (data.color.a > 0f) colorable.ChangeColor(data.color);
        // The smaller count rules, so a record with more names than the cube has points loses the
        // rest.
        for (int i = 0; i < Math.Min(data.decorationsDataNames.Length, decoAttachPoints.Count); i++)
        {
            if (decoRelation.GetPrefab(data.decorationsDataNames[i]) is not { } template) continue;

            var decoration = SpawnUtils.SpawnFromTemplate<AttachItem>(template);
            if (decoration.ForceAttachTo(decoAttachPoints[i], playEffects: true, mute: false) == null)
            {
                Destroy(decoration.SceneObject); // the face is covered
                continue;
            }
            // The recorded turn was read from an attached decoration, relative to its point, so it
            // is set only after attaching.
            decoration.Transform.LocalRotation = Quaternion.Euler(data.decorationEulerAngles[i]);
            data.decorationStates[i]?.ApplyStateToExistingWorldItem(decoration.WorldItem);
        }
        // The points close only now, since the record's own decorations had to be attached first.
        if (!isStored) return;

        // What a guest hung on a castle that is only shown would be gone with its card.
        foreach (var point in decoAttachPoints) point.Enabled = false;
    }
}
