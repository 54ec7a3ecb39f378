using QuillfenVR;

/// <summary>A place for one cube. It is awake only where a cube could be put.</summary>
public class SandCubeCellController : SandBoxCellController<SandCubeController>
{
    private const float SecondsBetweenSounds = 0.1f;

    /// <summary>Whole walls fall at once: one sound does for several cubes.</summary>
    private static readonly PerWorld<float> TimeOfLastClearSound = new(static () => float.NegativeInfinity);

    public event Action<SandCubeCellController, SandCubeController> OnSandCubeAttached = delegate { };
    public event Action<SandCubeCellController, SandCubeController> OnSandCubeDetached = delegate { };

    public SandCubeController AttachedSandCube => Attached;

    /// <summary>Cubes lead from here down to the table.</summary>
    public bool IsGrounded { get; set; }

    /// <summary>When to look whether the cube still stands on something; 0 while nobody doubts it.</summary>
    public float CollapseCheckTime { get; set; }

    protected override void Tell(SandCubeController thing, bool isHere) => (isHere ? OnSandCubeAttached : OnSandCubeDetached)(this, thing);

    /// <summary>Destroys the cube. Returns whether there was one.</summary>
    public bool Clear(bool playEffects)
    {
        if (!IsOccupied) return false;

        bool isHeard = playEffects && Time.Now - TimeOfLastClearSound.Value > SecondsBetweenSounds;
        if (isHeard) TimeOfLastClearSound.Value = Time.Now;
        if (playEffects && AttachedSandCube) AttachedSandCube.PlayDissolveEffect(mute: false);
        AttachPoint.DestroyChildren(isHeard);
        return true;
    }
}
