/*
 * Moves the skater by the stick, turns it in coarse steps and lets the camera trail behind. Each
 * frame runs in a fixed order: Steer changes the velocity, the position is moved and clamped, Face
 * turns the body, and then shadow and camera follow the result. Collisions arrive through Touch,
 * which starts a hop or reports a collectible through OnCollect. The hop changes just the depth,
 * while steering goes on in x and y. A manager must be set before the first frame, since camera
 * and sound come from it.
 */
using System.Collections;
using QuillfenVR;

/// <summary>Glides over the rink, which is the plane of x and y; up is -z.</summary>
public class DerEvidov_Skater : Component
{
    private const float TurnStep = 20f;

    /// <summary>A stick that springs back says nothing about where to look.</summary>
    private const float AtRest = 0.1f;

    /// <summary>How fast the camera catches up, and how far from it the skater is to be.</summary>
    [Authored] private float cameraFollowSpeed = 7f;
    [Authored] private Vector3 cameraOffset = new(-23f, -23f, 0f);

    /// <summary>Half the rink.</summary>
    [Authored] private Vector2 skateBounds = new(15f, 15f);
    [Authored] private float topSpeed = 8f, acceleration = 5f, decceleration = 1f, faceInputSpeed = 7f;

    [Authored] private float hoverOffset = -1.26f, jumpTime = 0.7f, jumpHeight = 0.3f;
    [Authored] private Transform shadowTransform;
    [Authored] private float minShadowScaleDuringJump = 0.5f;

    /// <summary>What the skates draw, from where.</summary>
    [Authored] private Trail trailPFXPrefab;
    [Authored] private Transform[] trailPFXRoots = [];
    [Authored] private SoundClip jumpClip, collectClip;

    private readonly List<Trail> activeTrailPFXs = [];
    private DerEvidov_Manager manager;
    private Collider2D hull;
    private Vector3 faceDirection, currentMoveVec;
    private Quaternion realRotation;
    private float shadowStartDepth;
    private Routine jumpRoutine;

    public event Action<DerEvidov_Collectible> OnCollect;

    public void SetManager(DerEvidov_Manager value) => manager = value;

    protected override void OnCreated()
    {
        Transform.LocalPosition = MathUtils.SetZ(Transform.LocalPosition, hoverOffset);
        // Beside the skater instead of below it, the shadow does not rise in a hop. Its depth is
        // read afterwards, because it is relative to the new parent.
        shadowTransform.SetParent(Transform.Parent);
        shadowStartDepth = shadowTransform.LocalPosition.z;
        (faceDirection, realRotation) = (Transform.Up, Transform.Rotation);
        AttachSkateTrails();
        hull = Get<Collider2D>();
    }

    /// <summary>
    /// Needs hull, which OnCreated fetches.
    /// </summary>
    protected override void OnEnabled() => hull.OnEntered += Touch;
    protected override void OnDisabled() => hull.OnEntered -= Touch;

    protected override void OnFrame()
    {
        if (manager == null)
        {
            Log.Warning("No Camera. Won't be able to control player", this);
            Enabled = false;
            return;
        }
        // A stick at (1, 1) has a length of about 1.41 and is cut to 1, so diagonals are no
        // faster.
        Steer(Vector2.ClampLength(ConsoleGame.Stick, 1f));
        var at = Transform.LocalPosition + (currentMoveVec * Time.Delta);
        // Depth passes through unchanged, because the hop sets it elsewhere.
        Transform.LocalPosition = new Vector3(Math.Clamp(at.x, -skateBounds.x, skateBounds.x), Math.Clamp(at.y, -skateBounds.y, skateBounds.y), at.z);
        Face();
        shadowTransform.Rotation = Quaternion.LookRotation(Vector3.Forward, Transform.Up);
        shadowTransform.LocalPosition = MathUtils.SetZ(Transform.LocalPosition, shadowStartDepth);

        var camera = manager.Camera.Transform;
        // The camera keeps its own depth. At a speed of 7, a frame of 0.02 seconds closes 14
        // percent of the gap.
        camera.Position = Vector3.Lerp(camera.Position, MathUtils.SetZ(Transform.Position - cameraOffset, camera.Position.z), Time.Delta * cameraFollowSpeed);
    }

    /// <summary>Up on the stick is away from the viewer.</summary>
    private void Steer(Vector2 stick)
    {
        if (stick.Length < AtRest)
        {
            // The skater coasts: from a speed of 8 with a decceleration of 1 it takes eight
            // seconds to stand. Its last faceDirection stays, so it keeps looking the same way.
            currentMoveVec = Vector3.MoveTowards(currentMoveVec, Vector3.Zero, decceleration * Time.Delta);
            return;
        }
        // The length is the speed aimed at: half a push with a topSpeed of 8 gives 4. Depth is
        // zeroed so that a tilted camera cannot steer the skater off the plane.
        faceDirection = MathUtils.SetZ(manager.Camera.Transform.ToWorldDirection(stick), 0f).Normalized * (stick.Length * topSpeed);
        currentMoveVec = Vector3.MoveTowards(currentMoveVec, faceDirection, acceleration * Time.Delta);
    }

    /// <summary>In steps, as skaters on such screens do.</summary>
    private void Face()
    {
        var target = Quaternion.LookRotation(faceDirection, Vector3.Back) * Quaternion.Euler(90f, 0f, 0f);
        // The smooth rotation is kept apart from the one shown. Starting each time from the
        // rounded angle would lose small turns to the rounding.
        realRotation = Quaternion.Lerp(realRotation, target, Time.Delta * faceInputSpeed);
        var angles = realRotation.EulerAngles;
        // Rounds down to a multiple of TurnStep: 47 degrees become 40.
        Transform.Rotation = Quaternion.Euler(MathUtils.SetZ(angles, MathF.Floor(angles.z / TurnStep) * TurnStep));
    }

    private void Touch(Collider2D other)
    {
        if (manager == null) return;

        // A pad touched during a hop does nothing, so two hops cannot fight over the depth.
        if (other.Get<DerEvidov_JumpPad>() is not null && jumpRoutine is not { IsRunning: true })
        {
            Feel(jumpClip);
            jumpRoutine = Start(Jump_Async());
        }
        if (other.Get<DerEvidov_Collectible>() is not { } collectible) return;

        Feel(collectClip);
        // Listeners hear of it before it is destroyed, as the level still reads its points.
        OnCollect?.Invoke(collectible);
        Destroy(collectible.SceneObject);
    }

    private void Feel(SoundClip clip)
    {
        ConsoleGame.Buzz();
        manager.ContentController.PlayAudio(clip, loop: false, 2);
    }

    private IEnumerator Jump_Async()
    {
        DetachSkateTrails();
        yield return Wait.Over(jumpTime, way =>
        {
            // Half a sine wave: 0 at the start, 1 in the middle, 0 at the end. With the default
            // values the skater's depth goes from -1.26 to -1.56 and back, while the shadow
            // shrinks to half its size.
            float height = Maths.Clamp01(MathF.Sin(MathF.PI * way));
            Transform.LocalPosition = MathUtils.SetZ(Transform.LocalPosition, hoverOffset - (jumpHeight * height));
            shadowTransform.LocalScale = Vector3.One * Maths.Lerp(1f, minShadowScaleDuringJump, height);
        });
        AttachSkateTrails();
    }

    private void AttachSkateTrails()
    {
        foreach (var root in trailPFXRoots) activeTrailPFXs.Add(SpawnUtils.SpawnFromTemplate(trailPFXPrefab, root.Position, root.Rotation, root));
    }

    /// <summary>They fade where they are.</summary>
    private void DetachSkateTrails()
    {
        foreach (var trail in activeTrailPFXs)
        {
            trail.Transform.SetParent(Transform.Parent);
            Destroy(trail.SceneObject, trail.Seconds);
        }
        // Forgotten here, so the next hop handles just the trails attached after this one.
        activeTrailPFXs.Clear();
    }
}
