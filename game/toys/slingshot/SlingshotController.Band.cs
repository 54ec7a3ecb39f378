using QuillfenVR;

// The band: from one end of the fork round the thing to the other.
public partial class SlingshotController
{
    [Authored] private Transform leftBandPivot, rightBandPivot;
    [Authored] private Line lineRenderer;

    /// <summary>Lies on the thing's own surface.</summary>
    [Authored] private bool useEdgeDetectionForLinePoints;
    [Authored] private int intermediateStepAmount = 4;

    /// <summary>Keeps a thing that has a front turned to where it will fly.</summary>
    [Authored] private bool orientItemToForward;

    private readonly List<Vector3> linePoses = [];

    private void ShowBand(PickupableItem item, Vector3 point)
    {
        linePoses.Clear();
        linePoses.Add(leftBandPivot.Position);
        if (useEdgeDetectionForLinePoints) WrapRound(item.PhysicsItem);
        else linePoses.Add(point);
        linePoses.Add(rightBandPivot.Position);
        lineRenderer.Count = linePoses.Count;
        for (int i = 0; i < linePoses.Count; i++) lineRenderer[i] = linePoses[i];
    }

    private void HideBand()
    {
        if (!lineRenderer || !lineRenderer.Enabled) return;

        lineRenderer.Enabled = false;
        stretchAudioSourceHelper.FadeOutAndStop(CommonCurves.InverseEase, BandFades);
    }

    /// <summary>Feels the thing from its left side round its back to its right side.</summary>
    private void WrapRound(PhysicsItem item)
    {
        float radius = item.LocalBounds.Size.Length * 0.5f;
        Vector3 left = WayTo(leftBandPivot.Position),
            right = WayTo(rightBandPivot.Position),
            back = -WayTo(Vector3.Lerp(leftBandPivot.Position, rightBandPivot.Position, 0.5f)),
            side = (left - right).Normalized;
        int steps = intermediateStepAmount + 1;
        for (int i = 0; i < steps; i++) Feel(Vector3.Lerp(side, back, i / (float)steps));
        for (int i = 0; i <= steps; i++) Feel(Vector3.Lerp(back, -side, i / (float)steps));

        Vector3 WayTo(Vector3 place) => item.Transform.ToLocalPoint(place).Normalized;
        void Feel(Vector3 way) => AddClosestPointsOnItemToList(way.Normalized * radius, 2f * radius, item);
    }

    private void AddClosestPointsOnItemToList(Vector3 spherePoint, float rayLength, PhysicsItem item)
    {
        var from = item.Transform.ToWorldPoint(item.LocalBounds.ClosestPoint(spherePoint));
        if (Physics.Raycast(from, item.Transform.ToWorldDirection(-spherePoint).Normalized, out var hit, rayLength)
            && hit.Collider.Body == item.PrimaryRigidbody)
        {
            linePoses.Add(hit.Point);
        }
    }
}
