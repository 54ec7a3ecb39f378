/// <summary>Shows a lodge frozen over or thawed, and lets it drip on the way from one to the other.</summary>
public class SkiLodgeFreezer : Component
{
    private const float MostDrips = 55f, LeastDrips = 10f, MostSteam = 40f; // a second

    private static readonly PropertyName LerpID = "_LerpDiff", DissolveID = "_Cutoff";

    // Set in the template. Of the first, one material is the snow and the next the ice.
    [Authored] private Renderer IceSnowMesh, LodgeWallMesh, LodgeFloorMesh;

    /// <summary>What part of the whole thaw is done in a second.</summary>
    [Authored] private float LerpSpeed = 20f;
    [Authored] private ParticleSystem MeltPart, SteamMeltPart;

    /// <summary>1 is frozen, 0 thawed.</summary>
    [Authored] public float IceAmount = 1f;

    /// <summary>What it is to become.</summary>
    [Authored] public bool Frozen = true;

    private float shown = 1f;
    private Material SnowMeltMat, IceMeltMat, LodgeWallMat, LodgeFloorMat;

    protected override void OnStarted()
    {
        var layers = IceSnowMesh.Materials;
        (SnowMeltMat, IceMeltMat, LodgeWallMat, LodgeFloorMat) = (layers[0], layers[1], LodgeWallMesh.Material, LodgeFloorMesh.Material);
    }

    protected override void OnDestroyed()
    {
        foreach (var own in (Material[])[SnowMeltMat, IceMeltMat, LodgeWallMat, LodgeFloorMat])
            if (own != null) Destroy(own);
    }

    protected override void OnFrame()
    {
        IceAmount = Maths.MoveTowards(IceAmount, Frozen ? 1f : 0f, LerpSpeed * Time.Delta);
        if (IceAmount == shown)
        {
            if (MeltPart.IsPlaying) Drip(false);
            return;
        }
        shown = IceAmount;
        if (!Frozen && IceAmount > 0f)
        {
            if (!MeltPart.IsPlaying) Drip(true);
            MeltPart.Rate = Maths.Lerp(LeastDrips, MostDrips, IceAmount);
            SteamMeltPart.Rate = MostSteam * IceAmount;
        }
        Show(Maths.SmoothStep(0f, 1f, IceAmount));
    }

    private void Drip(bool drips)
    {
        foreach (var part in (ParticleSystem[])[MeltPart, SteamMeltPart])
            if (drips) part.Play();
            else part.Stop();
    }

    private void Show(float ice)
    {
        SnowMeltMat.SetFloat(DissolveID, 1f - ice);
        IceMeltMat.SetFloat(DissolveID, 1f - ice);
        LodgeWallMat.SetFloat(LerpID, ice);
        LodgeFloorMat.SetFloat(LerpID, ice);
    }
}
