using QuillfenVR;

/// <summary>Turns its neighbours, as many degrees as its size gives them: gears the other way, pulleys the same way.</summary>
public class GearController : Component
{
    [Authored] private bool isPulley;
    [Authored] private float radius = 0.25f;

    /// <summary>Turns about its z axis.</summary>
    [Authored] private Transform pivot;
    [Authored] private List<MeshRenderer> pulleyRopeRenderers = [];
    [Authored] private Vector2 pulleyRopeUvScrollPerDegree;
    [Authored] private List<GearController> neighbours = [];

    /// <summary>It sits on this, which a hand turns.</summary>
    [Authored] private CrankController crank;

    private bool isTurning;
    private Vector2 ropeOffset;

    public event Action<GearController, float> OnTurned = delegate { };

    protected override void OnEnabled()
    {
        if (crank != null) crank.OnTurned += Crank_OnTurned;
    }

    protected override void OnDisabled()
    {
        if (crank is not null) crank.OnTurned -= Crank_OnTurned;
    }

    private void Crank_OnTurned(CrankController turned, float revolutions) => TurnSystem(revolutions * 360f, null, isTracked: true);

    // ---- neighbours ----
    public void ConnectWith(GearController gear)
    {
        if (!neighbours.Contains(gear)) neighbours.Add(gear);
        if (!gear.neighbours.Contains(this)) gear.neighbours.Add(this);
    }

    public void DisconnectFrom(GearController gear)
    {
        neighbours.Remove(gear);
        gear.neighbours.Remove(this);
    }

    public void DisconnectFromAll()
    {
        foreach (var gear in neighbours) gear.neighbours.Remove(this);
        neighbours.Clear();
    }

    // ---- turning ----
    public void Turn(float degrees) => TurnSystem(degrees, null, isTracked: false);

    /// <param name="isTracked">Something else turns this one already.</param>
    public void TurnSystem(float degrees, GearController cause, bool isTracked)
    {
        if (isTurning || degrees == 0f) return;

        TurnOn(degrees, cause, isTracked);
        EndTurn();
    }

    private void TurnOn(float degrees, GearController cause, bool isTracked)
    {
        isTurning = true; // in a ring of gears each turns once, so this stays until the last has turned
        TurnSelf(degrees, isTracked);
        foreach (var gear in neighbours)
            if (gear != cause && !gear.isTurning) gear.TurnOn(radius * (isPulley ? degrees : -degrees) / gear.radius, this, isTracked: false);
    }

    private void EndTurn()
    {
        isTurning = false;
        foreach (var gear in neighbours)
            if (gear.isTurning) gear.EndTurn();
    }

    public void TurnSelf(float degrees, bool isTracked)
    {
        if (!isTracked) pivot.Rotate(new Vector3(0f, 0f, degrees));
        if (isPulley && pulleyRopeRenderers.Count > 0) RunRopes(degrees);
        OnTurned(this, degrees);
    }

    private void RunRopes(float degrees)
    {
        ropeOffset += pulleyRopeUvScrollPerDegree * degrees;
        foreach (var rope in pulleyRopeRenderers) rope.Material.SetTextureOffset(PropertyName.MainTexture, ropeOffset);
    }
}

/// <summary>A music box: a gear that plucks a note every few degrees.</summary>
public class GearPlaysNotes : Component
{
    [Authored] private GearController gear;
    [Authored] private PlayNoteInPitch notes;

    /// <summary>Slots of notes; below zero is a rest.</summary>
    [Authored] private int[] tune = [];
    [Authored] private float degreesPerNote = 30f;

    private float turned;

    protected override void OnEnabled() => gear.OnTurned += Gear_OnTurned;
    protected override void OnDisabled() => gear.OnTurned -= Gear_OnTurned;

    private void Gear_OnTurned(GearController from, float degrees)
    {
        int before = (int)MathF.Floor(turned / degreesPerNote);
        turned += degrees;
        int now = (int)MathF.Floor(turned / degreesPerNote);
        if (now == before) return;

        int slot = tune[MathUtils.WrapIndex(now, tune.Length)];
        if (slot >= 0) notes.PlayNote(slot, Transform.Position);
    }
}
