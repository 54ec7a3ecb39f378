/*
 * Makes sure an item has attach points for the given relations, reusing active ones and otherwise
 * opening its six procedural sides as children. The instance overloads first ask ShouldAssimilate
 * and give null on a refusal; the static ones skip that question, which is how a saved attachment
 * is restored. All end in the loop over the relations, which leaves new sides to AddPoints and a
 * FaceDownAttachController.
 */
namespace QuillfenVR;

/// <summary>Gives items a point on each side, so that they hang by whichever side is down.</summary>
public class AttachItemAllFacesAssimilator : ItemAssimilator
{
    private static readonly ProceduralAttachPointType[] Sides =
    [
        ProceduralAttachPointType.BackSide, ProceduralAttachPointType.BottomSide, ProceduralAttachPointType.LeftSide,
        ProceduralAttachPointType.RightSide, ProceduralAttachPointType.TopSide, ProceduralAttachPointType.FrontSide,
    ];

    internal static int NumberOfSides => Sides.Length;

    public override void Admit(WorldItem worldItem) => Assimilate(worldItem);

    /// <summary>The points by which the item can hang now; null when it may not.</summary>
    public List<AttachPoint> Assimilate(WorldItem worldItem) => ShouldAssimilate(worldItem) ? Assimilate(worldItem, RelationsToAdd, AssimilationMode) : null;
    public List<AttachPoint> Assimilate(AttachItem childItem) =>
        ShouldAssimilate(childItem.WorldItem) ? Assimilate(childItem, RelationsToAdd, AssimilationMode) : null;

    public static List<AttachPoint> Assimilate(WorldItem worldItem, IReadOnlyList<AttachRelationData> relationsToAdd, AttachItemAssimilationMode assimilationMode) =>
        Assimilate(AttachItemOf(worldItem), relationsToAdd, assimilationMode);

    /// <summary>
    /// With relations A and B where one is enough, an item that has neither passes over A and gets
    /// B on six sides; one that has A stops there and gains nothing.
    /// </summary>
    public static List<AttachPoint> Assimilate(AttachItem childItem, IReadOnlyList<AttachRelationData> relationsToAdd, AttachItemAssimilationMode assimilationMode)
    {
        bool needsAll = assimilationMode == AttachItemAssimilationMode.NeedsAllRelations;
        var handler = childItem.Get<AttachItemAssimilationHandler>();
        List<AttachPoint> points = [];
        for (int i = 0; i < relationsToAdd.Count; i++)
        {
            var relation = relationsToAdd[i];
            points = childItem.AttachPoints.FindAll(p => p.SceneObject.ActiveInHierarchy && p.HasAllowedRelation(relation));
            if (points.Count > 0)
            {
                // The next pass overwrites the list, so where all are needed the caller gets the
                // points of the last relation only.
                if (needsAll) continue;

                break;
            }
            // Where one is enough, only the last can still bring it.
            if (!needsAll && i < relationsToAdd.Count - 1) continue;

            // The list is empty here, so a refusal returns an empty list, not null. Relations
            // added in earlier passes stay on the item.
            if (handler != null && !handler.IsAssimilationAllowed(relation)) break;

            points = AddPoints(childItem, relation);
        }
        return points;
    }

    private static List<AttachPoint> AddPoints(AttachItem item, AttachRelationData relation)
    {
        // The controller and the caller are handed this same list, in the order of Sides.
        var points = new List<AttachPoint>(Sides.Length);
        foreach (var side in Sides)
        {
            var point = item.GetProceduralAttachPoint(side);
            point.AddAllowedRelation(relation, AttachRelationRole.Child);
            points.Add(point);
        }
        (item.Get<FaceDownAttachController>() ?? item.Add<FaceDownAttachController>()).SetAttachItemAndPoints(item, points);
        return points;
    }
}
