/*
 * Draws a speed and a spin on being enabled, then sinks and turns in each frame unless the game is
 * paused. CleanupRipple has to come before destroying it, so that the ripple can fade in the
 * river.
 */
using QuillfenVR;

/// <summary>Drifts with the river, and turns on its way.</summary>
public class RaraVuvovi_Trash : Component
{
    // From, to.
    [Authored] private Vector2 moveSpeedRange, rotationSpeedRange;
    [Authored] private ParticleSystem ripplePFXPrefab;
    [Authored] private Transform rippleRoot;

    private float moveSpeed, rotationSpeed;
    private ParticleSystem ripplePFX;

    protected override void OnEnabled()
    {
        moveSpeed = SharedRandom.Range(moveSpeedRange.x, moveSpeedRange.y);
        // The random sign lets pieces turn either way.
        rotationSpeed = SharedRandom.Range(rotationSpeedRange.x, rotationSpeedRange.y) * MathUtils.RSign();
        ripplePFX = SpawnUtils.SpawnFromTemplate(ripplePFXPrefab, rippleRoot.Position, rippleRoot.Rotation, rippleRoot);
    }

    protected override void OnFrame()
    {
        if (DesktopPlayer.HasPaused) return;

        // Goes down in world space, since its own axes turn with it.
        Transform.Position += Vector3.Down * (moveSpeed * Time.Delta);
        Transform.Rotate(new Vector3(0f, 0f, rotationSpeed * Time.Delta));
    }

    public void CleanupRipple() => RiverEffects.LeaveBehind(ripplePFX, Transform.Parent);
}
