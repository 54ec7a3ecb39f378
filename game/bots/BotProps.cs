/*
 * Holds four components that don't depend on each other. One sets a texture area once at creation,
 * one places bots on their moving carriers at start, and the other two answer events: a thing
 * detached from an attach point, and a physical contact.
 */
using System.Collections;
using QuillfenVR;

// Small things around bots.

/// <summary>Shows another part of a bot's skin.</summary>
public class BotChassisPropertyBlockSetter : Component
{
    [Authored] private Renderer chassisRenderer;

    /// <summary>Scale and offset of the picture.</summary>
    [Authored] private Vector4 overrideUVs;

    protected override void OnCreated()
    {
        var values = new PropertyBlock();
        // The area goes into a property block, so the material itself isn't written to.
        values.SetVector(PropertyName.MainTextureArea, overrideUVs);
        chassisRenderer.SetPropertyBlock(values);
    }
}

/// <summary>Lets bots ride on moving objects, each at its own moment of the ride, and look ahead.</summary>
public class BotLookForward : Component
{
    protected override void OnStarted()
    {
        foreach (var bot in AllBelow<Bot>())
        {
            if (bot.GetAbove<ClipPlayer>() is { Clip: { } ride } carrier)
            {
                carrier.Play();
                carrier[ride.Name].NormalizedTime = SharedRandom.Value;
                // Sampling puts the carrier at its random moment now, for instance a quarter
                // through the ride at 0.25, so that the nesting and LookAt below work from that
                // pose.
                carrier.Sample();
            }
            bot.NestWithinObject(bot.Transform.Parent, 0f, Bot.NestTypes.LockPositionAndRotation);
            bot.Transform.LookAt(bot.Transform.Position + bot.Transform.Parent.Forward);
        }
    }
}

/// <summary>Shows its pictures in turn, one further each time something is taken off. "He loves me, he loves me not."</summary>
public class BotLovesMeController : Component
{
    private const float Swelling = 1.05f;

    [Authored] private AttachPoint attach;
    [Authored] private Renderer[] renderers = [];
    [Authored] private float scaleTweenTime = 0.2f;

    private int currentRenderer;

    protected override void OnEnabled() => attach.OnChildDetached += ChildDetached;
    protected override void OnDisabled() => attach.OnChildDetached -= ChildDetached;

    protected override void OnDestroyed()
    {
        foreach (var renderer in renderers)
            if (renderer != null) Rest(renderer);
    }

    private void ChildDetached(AttachPoint point, Attachment attachment)
    {
        // The count starts at 0, so the first detachment shows index 1; with three renderers, 2 is
        // followed by 0.
        currentRenderer = (currentRenderer + 1) % renderers.Length;
        for (int i = 0; i < renderers.Length; i++) renderers[i].Enabled = i == currentRenderer;
        Rest(renderers[currentRenderer]);
        // Rest comes first, so a quick second detachment can't swell from a half-finished scale.
        // With 0.2 seconds set, the picture takes 0.1 to grow to 1.05 and 0.1 to return.
        renderers[currentRenderer].Transform.ScaleTo(Vector3.One * Swelling, scaleTweenTime * 0.5f).Ease(Easing.CubicOut).Repeat(2, pingPong: true);
    }

    private static void Rest(Renderer renderer)
    {
        renderer.Transform.StopTweens();
        renderer.Transform.LocalScale = Vector3.One;
    }
}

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
        // A contact exactly at either limit is still ignored. Weak contacts return before LastHit
        // is set, so they don't prolong the cooldown.
        if (Time.Now - LastHit <= HitCooldown || contact.RelativeVelocity.Length <= minHitForce) return;

        LastHit = Time.Now;
        OneShotEffectManager.Instance.PlayEffect(Effect, contact.Points[0].Position, Transform.Rotation);
        Start(SayOuch());
    }

    private IEnumerator SayOuch()
    {
        var usual = Anim.Clip;
        Anim.AddClip(Ouch);
        // Rewinding lets an ouch that still plays start over.
        Anim.Rewind(Ouch.Name);
        Anim.Play(Ouch.Name);
        yield return Wait.Seconds(Ouch.Length);
        if (usual != null) Anim.Play(usual.Name);
    }
}
