/// <summary>A lane of snow: tiles that come up over one wheel, run towards the skier, and go down round the other.</summary>
public class SkeeTreadmillController : Component
{
    /// <summary>
    /// Serves twice: as the speed below which a stopping lane counts as still, and as the least
    /// scale of a tile, which therefore never gets to zero.
    /// </summary>
    private const float AtRest = 0.01f;

    [Authored] private float tileSpacing = 0.25f, outerRadius = 0.25f; // metres
    [Authored] private float acceleration = 10f;

    /// <summary>The middles of the wheels. The end lies at the larger z.</summary>
    [Authored] private Transform startPoint, endPoint;
    [Authored] private SceneObject tilePrefab;

    /// <summary>
    /// Sorted by TravelDistance, neighbours one tileSpacing apart. OnFrame relies on it: the first
    /// is the newest on the belt, the last is the next to go round.
    /// </summary>
    private readonly List<SkeeTreadmillTileController> deployedTiles = []; // from the start on
    private readonly Queue<SkeeTreadmillPayloadController> queuedPayloads = [];
    private float halfCirc, startZ, endZ, straightTrackLength, targetSpeed, speed;
    private bool isLaid;

    /// <summary>A tile has given up what it carried.</summary>
    public event Action<SkeeTreadmillController, SkeeTreadmillPayloadController> OnPayloadReleased;

    public float TotalTileTravelDistance => halfCirc + halfCirc + straightTrackLength;

    protected override void OnCreated()
    {
        // Half the rim of a wheel, which is what a tile travels on each of them: 0.785 m for a
        // radius of 0.25.
        halfCirc = MathF.PI * outerRadius;
        (startZ, endZ) = (startPoint.LocalPosition.z, endPoint.LocalPosition.z);
        straightTrackLength = MathF.Abs(endZ - startZ);
    }

    protected override void OnStarted()
    {
        // tileSpacing must be above zero, or this would not end. With 10 m between the wheels the
        // way is 11.57 m, which gives 47 tiles, from 0 to 11.5.
        for (float at = 0f; at <= TotalTileTravelDistance; at += tileSpacing)
        {
            var tile = tilePrefab.Copy(Transform.Position, Transform.Rotation, Transform).Get<SkeeTreadmillTileController>();
            tile.Flipped = SharedRandom.Value < 0.5f;
            Place(tile, at);
            deployedTiles.Add(tile);
        }
        isLaid = true;
    }

    public void SetTargetSpeed(float value) => targetSpeed = value;

    /// <summary>It comes with the next tile.</summary>
    public void QueuePayload(SkeeTreadmillPayloadController payload)
    {
        queuedPayloads.Enqueue(payload);
        payload.SceneObject.SetActive(false);
    }

    /// <returns>What still waited for a tile, and so was never released by one.</returns>
    public SkeeTreadmillPayloadController[] Clear()
    {
        // The tiles come before the queue, so a payload that a listener queues again during the
        // event is handed back too. Those handed back are still switched off, as QueuePayload left
        // them.
        foreach (var tile in deployedTiles) ClearTile(tile);
        SkeeTreadmillPayloadController[] waiting = [.. queuedPayloads];
        queuedPayloads.Clear();
        return waiting;
    }

    private void ClearTile(SkeeTreadmillTileController tile)
    {
        if (tile.ReleasePayload() is { } payload) OnPayloadReleased?.Invoke(this, payload);
    }

    protected override void OnFrame()
    {
        // Until the tiles are laid there is no last one to look at below.
        if (!isLaid || (targetSpeed == 0f && speed == 0f)) return;

        speed = Maths.MoveTowards(speed, targetSpeed, acceleration * Time.Delta);
        if (targetSpeed == 0f && speed < AtRest) speed = 0f;
        float way = speed * Time.Delta;
        // All go the same way in a frame, which keeps their order and their distances.
        foreach (var tile in deployedTiles) Place(tile, tile.TravelDistance + way);
        if (deployedTiles[^1].TravelDistance < TotalTileTravelDistance) return;

        var next = deployedTiles[^1];
        // Must come before SetPayload, which overwrites what the tile holds without releasing it.
        ClearTile(next);
        deployedTiles.RemoveAt(deployedTiles.Count - 1);
        // Measured from the first tile and not set to zero, so that the gap stays exact however
        // far the last one overshot. If the first has come to 0.1, this one goes to -0.15, where
        // Place shows it at its smallest.
        Place(next, deployedTiles[0].TravelDistance - tileSpacing);
        deployedTiles.Insert(0, next);
        // One payload for each tile that goes round; with an empty queue the tile comes up bare.
        if (!queuedPayloads.TryDequeue(out var payload)) return;

        payload.SceneObject.SetActive(true);
        next.SetPayload(payload);
    }

    private void Place(SkeeTreadmillTileController tile, float distance)
    {
        tile.TravelDistance = distance;
        // The angle lies in the plane of y and z: a quarter turn is the top of a wheel. On the
        // straight it stays there, and the centre of the circle slides from startZ to endZ
        // instead.
        float top = halfCirc + straightTrackLength, size = 1f, angle = 0.5f * MathF.PI, wheel = startZ + distance - halfCirc;
        if (distance < halfCirc)
        {
            (angle, wheel) = ((1.5f - (distance / halfCirc)) * MathF.PI, startZ);
            // Full size is reached halfway up the wheel; an eighth of the way up it is the root of
            // 0.25, so 0.5. The clamp also keeps negative distances out of the root.
            size = MathF.Sqrt(Maths.Clamp01(distance / (halfCirc * 0.5f)));
        }
        else if (distance >= top)
        {
            (angle, wheel) = ((0.5f - ((distance - top) / halfCirc)) * MathF.PI, endZ);
            size = MathF.Sqrt(Maths.Clamp01((TotalTileTravelDistance - distance) / (halfCirc * 0.5f)));
        }
        // Flat on top, where the angle is 90 degrees, and upside down beneath the wheels.
        var rotation = Quaternion.Euler(90f - (angle * Maths.ToDegrees), 0f, 0f);
        if (tile.Flipped) rotation *= Quaternion.Euler(0f, 180f, 0f);
        tile.Transform.SetLocalPose(new Vector3(0f, MathF.Sin(angle) * outerRadius, (MathF.Cos(angle) * outerRadius) + wheel), rotation);
        tile.Transform.LocalScale = Vector3.One * MathF.Max(size, AtRest);
    }
}

/// <summary>A piece of a lane.</summary>
public class SkeeTreadmillTileController : Component
{
    private SkeeTreadmillPayloadController payload;

    /// <summary>Metres along the belt.</summary>
    public float TravelDistance { get; set; }

    /// <summary>Laid the other way round, so that not all look alike.</summary>
    public bool Flipped { get; set; }

    public void SetPayload(SkeeTreadmillPayloadController carried)
    {
        carried.Transform.SetParent(Transform);
        carried.Transform.SetLocalPose(Vector3.Zero, Quaternion.Identity);
        carried.Transform.LocalScale = Vector3.One;
        carried.Reset();
        // Counts from the next Place on, and for the tile's later rounds as well.
        Flipped = false;
        payload = carried;
    }

    public SkeeTreadmillPayloadController ReleasePayload()
    {
        if (payload is not { } carried) return null;

        payload = null;
        carried.Transform.SetParent(null);
        // At the end of the belt the tile has shrunk to a hundredth, and none of that may stick to
        // the payload.
        carried.Transform.LocalScale = Vector3.One;
        return carried;
    }
}
