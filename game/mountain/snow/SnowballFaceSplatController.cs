/*
 * Moves a snow splat to a fixed distance from the headset camera, along the line on which it
 * appeared, then waits, fades its material and destroys the whole object.
 */
using System.Collections;

/// <summary>Snow on the player's face: before the eyes for a while, and then it melts away.</summary>
public class SnowballFaceSplatController : Component
{
    [Authored] private MeshRenderer splatRenderer;

    /// <summary>Metres.</summary>
    [Authored] private float desiredDistanceFromEye = 0.1f;

    // Seconds.
    [Authored] private float fadeDelay = 2f, fadeDuration = 1f;

    protected override void OnStarted()
    {
        var eyes = Rig.HMDCamera.Transform.Position;
        var way = (Transform.Position - eyes).Normalized;
        // A splat exactly at the eyes gives no direction to face, so it keeps its rotation.
        if (way != Vector3.Zero) Transform.Rotation = Quaternion.LookRotation(way);
        Transform.Position = eyes + (way * desiredDistanceFromEye);
        Start(Fade());
    }

    private IEnumerator Fade()
    {
        var material = splatRenderer.Material;
        var color = material.Color;
        yield return Wait.Seconds(fadeDelay);

        // Scales the alpha it began with: a splat of alpha 0.8 is at 0.4 halfway through.
        yield return Wait.Over(fadeDuration, t => material.Color = color.WithAlpha(color.a * (1f - t)));
        Destroy(SceneObject);
    }

    protected override void OnDestroyed() => Destroy(splatRenderer.Material);
}
