using QuillfenVR;

/// <summary>A bot's empty shell that still says ouch.</summary>
public class FakeBotHit : Component
{
    [Authored] private OneShotEffect Effect;
    [Authored] private ClipPlayer Anim;
    [Authored] private AnimationClip Ouch;
    [Authored] private float HitCooldown = 0.3f;
    [Authored] private float minHitForce = 0.3f;

    private float LastHit;

    protected override void OnStarted()
    {
        if (Anim == null) Anim = Get<ClipPlayer>();
    }

    protected override void OnContactBegan(Contact contact)
    {
        if (Time.Now - LastHit <= HitCooldown || contact.RelativeVelocity.Length <= minHitForce) return;

        LastHit = Time.Now;
        OneShotEffectManager.Instance.PlayEffect(Effect, contact.Points[0].Position, Transform.Rotation);
        SayOuch();
    }

    /// <summary>Who laughs meanwhile laughs on, unless somebody stills them. Who sat still sits still again.</summary>
    private void SayOuch()
    {
        var usual = Anim.Clip is { } clip && Anim.IsPlayingClip(clip.Name) ? clip : null;
        Anim.AddClip(Ouch);
        Anim.Rewind(Ouch.Name);
        Anim.Play(Ouch.Name);
        if (usual != null) Anim.CrossFadeQueued(usual.Name, seconds: 0f);
    }
}
