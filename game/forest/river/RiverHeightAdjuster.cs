using System.Collections;
using QuillfenVR;

/// <summary>Lets the river rise and fall, for the games that are played on it.</summary>
public class RiverHeightAdjuster : Component
{
    [Authored] private Transform heightAdjustTransform;
    [Authored] private BuoyancyFluidArea buoyancyArea;

    /// <summary>Hangs over the river and reaches down to it, so high when the river is low: a waterfall.</summary>
    [Authored] private Transform middlePartScaler;
    [Authored] private float heightOfMiddlePart = 1f;

    private Routine adjustmentRoutine;
    private float targetHeight, currentHeight;

    protected override void OnDisabled()
    {
        if (adjustmentRoutine is null) return;

        adjustmentRoutine = null;
        InternalSetHeight(targetHeight);
    }

    /// <summary>Metres over the usual; it takes a second.</summary>
    public void SetHeight(float height)
    {
        targetHeight = height;
        if (height != currentHeight) adjustmentRoutine ??= Start(AdjustHeight());
    }

    private IEnumerator AdjustHeight()
    {
        while (currentHeight != targetHeight)
        {
            var (from, to) = (currentHeight, targetHeight);
            yield return Wait.Over(1f, way => InternalSetHeight(Maths.Lerp(from, to, CommonCurves.Ease.Evaluate(way))));
            InternalSetHeight(to);
        }
        adjustmentRoutine = null;
    }

    private void InternalSetHeight(float height)
    {
        currentHeight = height;
        heightAdjustTransform.LocalPosition = new Vector3(0f, height, 0f);
        if (middlePartScaler != null) middlePartScaler.LocalScale = new Vector3(1f, (heightOfMiddlePart - height) / heightOfMiddlePart, 1f);
        if (buoyancyArea != null) buoyancyArea.ForceRefreshFluidPlane();
    }
}
