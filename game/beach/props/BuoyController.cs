using System.Collections;
using QuillfenVR;

/// <summary>Floats upright. Pushed away, it slips through everything until its anchor has drawn it home.</summary>
public class BuoyController : Component
{
    // Metres from home.
    [Authored] private float minSolidDistance = 2f, maxResolidDistance = 0.3f;

    /// <summary>All of its own, unless told.</summary>
    [Authored] private Collider[] colliders = [];
    [Authored] private BuoyancyBodyController buoyancyBodyController;

    private Vector3 initPos;

    /// <summary>On the water, straight above or below where it began.</summary>
    public Vector3 GetDesiredDefaultPos() => buoyancyBodyController.ActiveFluidArea.Alive is { } water
        ? initPos + (Vector3.Up * water.GetDistanceUnderWaterFromWorldPos(initPos, BuoyancyBodyController.PERCENTAGE_OF_WAVE_HEIGHT_TO_USE)) : initPos;

    private float DistanceFromHome => Vector3.Distance(Transform.Position, GetDesiredDefaultPos());

    protected override void OnCreated()
    {
        initPos = Transform.Position;
        if (colliders.Length == 0) colliders = [.. SceneObject.AllBelow<Collider>()];
    }

    protected override void OnEnabled() => Start(LoseAndFindHome());

    protected override void OnFrame()
    {
        var angles = Transform.Rotation.EulerAngles;
        Transform.Rotation = Quaternion.Euler(0f, angles.y, angles.z);
    }

    private IEnumerator LoseAndFindHome()
    {
        for (bool isSolid = true; ; isSolid = !isSolid)
        {
            SetSolid(isSolid);
            while (isSolid ? DistanceFromHome < minSolidDistance : DistanceFromHome > maxResolidDistance) yield return null;
        }
    }

    private void SetSolid(bool isSolid)
    {
        foreach (var collider in colliders) collider.Enabled = isSolid;
    }
}
