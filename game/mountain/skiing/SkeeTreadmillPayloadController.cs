using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>What comes towards the skier on a lane.</summary>
public class SkeeTreadmillPayloadController : Component
{
    public event Action<SkeeTreadmillPayloadController, Collider> OnEnteredTrigger;

    /// <summary>Its number in the pool that it belongs to.</summary>
    public int Index { get; set; }

    /// <summary>Makes it as good as new.</summary>
    public virtual void Reset() { }

    protected override void OnTriggerEntered(Collider other) => OnEnteredTrigger?.Invoke(this, other);
}

/// <summary>It goes to pieces when somebody skis into it.</summary>
public class SkeeObstacleController : SkeeTreadmillPayloadController
{
    private const float FootRadius = 0.25f;

    [Authored] private ParticleSystem explodePfx;
    [Authored] private SoundClip explodeClip;
    [Authored] private Transform artRoot;

    private float turned; // degrees

    public bool Exploded { get; private set; }

    /// <summary>It stands upright, also where its lane lies on the side of the slope; deeper there, or its lower side would hover.</summary>
    protected override void OnFrame()
    {
        var up = Transform.ToLocalDirection(Vector3.Up);
        artRoot.SetLocalPose(new Vector3(0f, -FootRadius * MathF.Abs(up.x), 0f), Quaternion.FromTo(Vector3.Up, up) * Quaternion.Euler(0f, turned, 0f));
    }

    public override void Reset()
    {
        artRoot.SceneObject.SetActive(true);
        Exploded = false;
    }

    public void Explode()
    {
        artRoot.SceneObject.SetActive(false);
        explodePfx.Play();
        this.PlayHere(explodeClip, 1f, SharedRandom.Range(0.9f, 1.1f));
        Exploded = true;
    }

    public void SetArtRotation(float degrees)
    {
        turned = degrees;
        artRoot.LocalRotation = Quaternion.Euler(0f, degrees, 0f);
    }
}

/// <summary>It lies down under who takes off from it.</summary>
public class SkeeRampController : SkeeTreadmillPayloadController
{
    [Authored] private Transform pivot;
    [Authored] private float flattenDuration = 0.15f;
    [Authored] private float pivotFlattenedPitch; // degrees

    private SkeeRampController[] neighbours = [];
    private float pivotNeutralPitch;
    private bool isFlattened;

    protected override void OnCreated() => pivotNeutralPitch = pivot.LocalRotation.EulerAngles.x;

    public override void Reset()
    {
        pivot.LocalRotation = Quaternion.Euler(pivotNeutralPitch, 0f, 0f);
        isFlattened = false;
    }

    /// <summary>Those across the other lanes, and this one.</summary>
    public void SetNeighbours(SkeeRampController[] row) => neighbours = row;

    public void FlattenGroup()
    {
        Flatten();
        foreach (var neighbour in neighbours) neighbour.Flatten();
    }

    private void Flatten()
    {
        if (isFlattened) return;

        isFlattened = true;
        Start(LieDown());
    }

    private IEnumerator LieDown()
    {
        float way = AngleUtils.NormalizedAngle(pivotFlattenedPitch - pivotNeutralPitch);
        yield return Wait.Over(flattenDuration, share => pivot.LocalRotation = Quaternion.Euler(pivotNeutralPitch + (share * way), 0f, 0f));
    }
}

/// <summary>Lies across a lane where a race ends.</summary>
public class SkeeFinishLineController : SkeeTreadmillPayloadController;
