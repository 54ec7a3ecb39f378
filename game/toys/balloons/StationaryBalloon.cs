using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>A balloon tied in its place. It bounces when touched, pops when hit, and soon there is another, of another shape and colour.</summary>
public class StationaryBalloon : Component
{
    public class BalloonDef
    {
        [Authored] public Mesh baseMesh;
        [Authored] public Color color;
    }

    [Authored] private MeshRenderer MeshRenderer;
    [Authored] private Collider Col;
    [Authored] private ColorableItem ColorableItem;
    [Authored] private BalloonDef[] BalloonColors = [];

    // Seconds that it is gone, and that the next one takes to fill.
    [Authored] private float respawnDelay = 1.5f, respawnDur = 0.25f;
    [Authored] private ParticleSystem PopParticle;
    [Authored] private SoundClip PopClip, RespawnClip;

    /// <summary>Has the clips of both names.</summary>
    [Authored] private ClipPlayer Anim;
    [Authored] private string PopAnim = "", BounceAnim = "";

    /// <summary>Metres a second.</summary>
    [Authored] private float ForceToBreak = 7f;

    private Routine popRoutine;

    protected override void OnEnabled() => DrawLook();

    /// <summary>One that was switched off as it popped is whole again.</summary>
    protected override void OnDisabled()
    {
        popRoutine = null;
        Col.Enabled = true;
        Anim.Stop(); // it would go on popping
        Transform.LocalScale = Vector3.One;
    }

    private void DrawLook()
    {
        var drawn = MathUtils.Random(BalloonColors);
        MeshRenderer.Mesh = drawn.baseMesh;
        ColorableItem.ChangeColor(drawn.color);
    }

    protected override void OnContactBegan(Contact contact) => Feel(contact.RelativeVelocity.Length);

    /// <summary>Hands go through what stands still, and make no contact.</summary>
    protected override void OnTriggerEntered(Collider other)
    {
        if (BodyPartItem.IsHand(other)) Feel(other.Body.Velocity.Length);
    }

    private void Feel(float speed)
    {
        if (!IsActive || popRoutine is { IsRunning: true }) return;

        if (speed > ForceToBreak) popRoutine = Start(Pop());
        else Anim.Play(BounceAnim);
    }

    private IEnumerator Pop()
    {
        Anim.Play(PopAnim);
        PopParticle.Play();
        this.PlayHere(PopClip);
        Col.Enabled = false;
        yield return Wait.Seconds(respawnDelay);

        Col.Enabled = true;
        this.PlayHere(RespawnClip);
        Anim.Play(BounceAnim);
        DrawLook();
        yield return Wait.Over(respawnDur, t => Transform.LocalScale = Vector3.One * MathF.Max(0.001f, t * t * (3f - (2f * t))));
    }
}
