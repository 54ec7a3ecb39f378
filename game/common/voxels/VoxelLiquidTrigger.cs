using QuillfenVR;

/// <summary>Feels what is poured on one cube of a <see cref="VoxelModel"/>, and tells of it once for several drops.</summary>
public class VoxelLiquidTrigger : Component, IPoolIndex
{
    [Authored] private ParticleImpactZone particleImpactZone;
    [Authored] private BoxCollider boxCollider;

    /// <summary>Seconds in which a new cube only counts drops: the rest of the gush that made it.</summary>
    [Authored] private float cooldownTime = 0.3f;
    [Authored] private int minHitsAddedForBlock = 5;

    private Vector3 cellLocalPos;
    private float spawnTime;
    private int numHits;

    /// <summary>With the middle of the cube, in the model's space.</summary>
    public event Action<ParticleImpactZone.ParticleImpactParams, Vector3> OnLiquidHit = delegate { };

    public BoxCollider BoxCollider => boxCollider;
    public int PoolIndex { get; set; }

    public void SetCellLocalPos(Vector3 position) => cellLocalPos = position;

    protected override void OnEnabled()
    {
        spawnTime = Time.Now;
        particleImpactZone.OnAnyParticleAppliedUpdate += ParticleApplied;
    }

    protected override void OnDisabled() => particleImpactZone.OnAnyParticleAppliedUpdate -= ParticleApplied;

    private void ParticleApplied(ParticleImpactZone zone, ParticleImpactZone.ParticleImpactParams impact)
    {
        numHits++;
        if (Time.Now <= spawnTime + cooldownTime || numHits < minHitsAddedForBlock) return;

        numHits = 0;
        OnLiquidHit(impact, cellLocalPos);
    }
}
