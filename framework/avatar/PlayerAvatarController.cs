/*
 * Turns requests for emotes into clips on the head, and on the beard where it has them. Whoever
 * wants a face adds a request to EmoteLens; ResolveEmotes settles on one, and ShowEmote, hooked to
 * OnEvaluate while the avatar is enabled, fades from the last entry's clips to the new one's.
 * Vomiting and knocks on the head make requests of their own, and ShowFor withdraws those that
 * last for a set time. OnCreated also puts on the default look, unless another was applied before.
 */
namespace QuillfenVR;

/// <summary>Faces that the player's avatar makes. Of several at once, the one with the highest number shows.</summary>
public enum PlayerAvatarEmote
{
    Idle = 0,
    Happy = 10,
    Dubious = 20,
    Horrified = 30,
    Trippy = 40,
    Surprised = 50,
    Concussed = 60,
    Drinking = 70,
    Eating = 80,
    Barfing = 90,
}

/// <summary>What others see of the player, and the player in a mirror.</summary>
/// <remarks>Here: its face. Beside it: Looks, and Colors.</remarks>
public partial class PlayerAvatarController : Component
{
    /// <summary>How a face is made: the clips by which it comes, stays and goes. Each may be none.</summary>
    public class EmoteEntry
    {
        public PlayerAvatarEmote Emote;
        public AnimationClip BeginAnimClip, LoopAnimClip, EndAnimClip;
        public float FadeInLength = 0.1f;

        // Below 0 a clip runs backwards.
        public float BeginAnimSpeed = 1f, LoopAnimSpeed = 1f, EndAnimSpeed = 1f;
    }

    [Authored] private ClipPlayer headAnim;
    [Authored] private List<EmoteEntry> emoteEntries = [];

    /// <summary>On while the mouth follows the player's voice.</summary>
    [Authored] private SceneObject lipSyncer;

    // Seconds.
    [Authored] private float concussedDuration = 0.2f, postVomitHorrorDuration = 1f;

    /// <summary>Squared metres a second from which a knock on the head shows.</summary>
    [Authored] private float impactThreshold = 25f;

    private EmoteEntry currEmoteEntry;
    private ClipPlayer beardAnim;
    /// <summary>
    /// One object for each reason, used again and again, so that EndEmote removes the very request
    /// that was added.
    /// </summary>
    private LensRequest<PlayerAvatarEmote> concussed, vomiting, horrified;
    private CollisionEvents impactCollisionEvents;
    private ItemConsumptionEffect vomitEffect;

    public event Action<bool> LipSyncStateChanged = delegate { };
    public event Action<PlayerAvatarController> OnVomitStarted = delegate { };
    public event Action<PlayerAvatarController> OnVomitEnded = delegate { };

    public bool LipSyncerEnabled => lipSyncer != null && lipSyncer.ActiveSelf;

    public void EnableLipSync(bool isOn)
    {
        if (lipSyncer == null) return;

        lipSyncer.SetActive(isOn);
        LipSyncStateChanged(isOn);
    }

    public LensManager<PlayerAvatarEmote> EmoteLens { get; } = new(ResolveEmotes);

    private static PlayerAvatarEmote ResolveEmotes(List<PlayerAvatarEmote> wanted)
    {
        // Shown when nobody asks for a face; a lower number could never win.
        var strongest = PlayerAvatarEmote.Idle;
        foreach (var emote in wanted)
            if (emote > strongest) strongest = emote;
        return strongest;
    }

    protected override void OnCreated()
    {
        (concussed, vomiting, horrified) = (new(this, PlayerAvatarEmote.Concussed), new(this, PlayerAvatarEmote.Barfing), new(this, PlayerAvatarEmote.Horrified));
        // Clips are known to the player by name, so one that two entries share is added only once.
        foreach (var clip in emoteEntries.SelectMany(static e => (AnimationClip[])[e.BeginAnimClip, e.LoopAnimClip, e.EndAnimClip]))
            if (clip != null && headAnim[clip.Name] is null) headAnim.AddClip(clip);

        playerPropertyItem = GetAbove<PlayerPropertyItem>(includeInactive: true);
        if (!HasEverAppliedCustomizationData) ReapplyDefaultCustomizationData();
        if (playerPropertyItem != null) playerPropertyItem.PlayerAvatarController = this; // which may know a better look
    }

    protected override void OnEnabled()
    {
        EmoteLens.OnEvaluate += ShowEmote;
        // Requests may have come while nobody listened; this shows the face that is due now.
        EmoteLens.Evaluate();
    }

    /// <summary>The player's own head is there by now.</summary>
    protected override void OnStarted()
    {
        if (GetAbove<HeadController>() is not { HeadFollower: { } body } || !body) return;

        SetCollisionEvents(body.CollisionEvents);
        // Found by name: without a child called Barf the avatar takes no part in vomiting.
        if (body.Transform.Find("Barf") is not { } barf) return;

        vomitEffect = barf.Get<ItemConsumptionEffect>();
        vomitEffect.OnEffectActivated += VomitEffect_OnEffectActivated;
        vomitEffect.OnEffectDeactivated += VomitEffect_OnEffectDeactivated;
    }

    protected override void OnDisabled() => EmoteLens.OnEvaluate -= ShowEmote;

    protected override void OnDestroyed()
    {
        SetCollisionEvents(null);
        if (vomitEffect is null) return;

        vomitEffect.OnEffectActivated -= VomitEffect_OnEffectActivated;
        vomitEffect.OnEffectDeactivated -= VomitEffect_OnEffectDeactivated;
    }

    // ---- faces ----

    /// <summary>One that nobody has drawn leaves the face as it is.</summary>
    private void ShowEmote(PlayerAvatarEmote emote)
    {
        if (emoteEntries.Find(e => e.Emote == emote) is not { } entry || entry == currEmoteEntry) return;

        // isQueued tells whether something is already under way that the next clip must wait for.
        // With an end, a begin and a loop clip, the end starts at once and the others queue up;
        // with a loop alone, it starts at once and fades in over FadeInLength.
        bool isQueued = currEmoteEntry is { } last && Play(last.EndAnimClip, last.EndAnimSpeed, 0.1f, isQueued: false);
        isQueued = Play(entry.BeginAnimClip, entry.BeginAnimSpeed, entry.FadeInLength, isQueued);
        Play(entry.LoopAnimClip, entry.LoopAnimSpeed, isQueued ? 0.1f : entry.FadeInLength, isQueued);
        currEmoteEntry = entry;
    }

    private bool Play(AnimationClip clip, float speed, float fade, bool isQueued)
    {
        if (clip == null) return isQueued;

        PlayOn(headAnim, clip.Name, speed, fade, isQueued);
        if (beardAnim != null && beardAnim[clip.Name] is not null) PlayOn(beardAnim, clip.Name, speed, fade, isQueued);
        return true;
    }

    private static void PlayOn(ClipPlayer player, string clip, float speed, float fade, bool isQueued)
    {
        if (!isQueued) player.CrossFade(clip, fade);
        // Without a state there is nothing to set. At speed 1 a clip starts from 0, at -1 from 1,
        // its end, or it would have nothing left to play.
        if ((isQueued ? player.CrossFadeQueued(clip, fade) : player[clip]) is not { } state) return;

        (state.Speed, state.NormalizedTime) = (speed, speed > 0f ? 0f : 1f);
    }

    /// <summary>Most beards move with the mouth.</summary>
    private void TeachBeard()
    {
        beardAnim = beardTransformParent.GetBelow<ClipPlayer>();
        // A beard with clips of its own keeps them; only an empty player is given those of the
        // mapping.
        if (beardAnim != null
            && beardAnim.ClipCount == 0
            && look.BeardPartDefinition.AnimationMappingData is { } mapping)
        {
            mapping.AddPartClipsToAnimation(beardAnim);
        }
    }

    private void VomitEffect_OnEffectActivated(ItemConsumptionEffect effect)
    {
        EmoteLens.AddRequest(vomiting);
        OnVomitStarted(this);
        AnalyticsManager.CustomEvent(AnalyticsEvents.EVENT_VOMIT, AnalyticsEvents.DATA_VOMIT_TYPE, effect.Name);
    }

    private void VomitEffect_OnEffectDeactivated(ItemConsumptionEffect effect)
    {
        EmoteLens.RemoveRequest(vomiting);
        // Only now can it show: Horrified is 30 and Barfing 90. A knock meanwhile, at 60, still
        // covers it.
        ShowFor(horrified, postVomitHorrorDuration);
        OnVomitEnded(this);
    }

    private void ShowFor(LensRequest<PlayerAvatarEmote> request, float seconds)
    {
        EmoteLens.AddRequest(request);
        // The earlier timer has to go: after knocks at 0 and 0.1 seconds, with 0.2 to last, the
        // face ends at 0.3, not at 0.2.
        TimeManager.CancelInvoke(EndEmote, request);
        TimeManager.Invoke(EndEmote, request, seconds);
    }

    private void EndEmote(object request) => EmoteLens.RemoveRequest((LensRequest<PlayerAvatarEmote>)request);

    /// <param name="source">Whose collisions are knocks on the head.</param>
    public void SetCollisionEvents(CollisionEvents source)
    {
        // Unhooked first, so that a knock from the former source no longer counts; null only
        // unhooks.
        if (impactCollisionEvents is not null) impactCollisionEvents.OnEnterCollision -= HeadImpact;
        impactCollisionEvents = source;
        if (source != null) source.OnEnterCollision += HeadImpact;
    }

    private void HeadImpact(CollisionEvents events, Contact contact)
    {
        // Compared as squares, which spares a root: 25 stands for 5 metres a second, so 4 gives 16
        // and is ignored. Touching what hangs below the source itself is no knock.
        if (contact.RelativeVelocity.LengthSquared >= impactThreshold && !contact.Other.Transform.IsBelow(events.Transform))
            ShowFor(concussed, concussedDuration);
    }
}
