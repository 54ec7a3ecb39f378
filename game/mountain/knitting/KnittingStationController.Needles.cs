/*
 * Sets up the needles and turns their touches into tones of the pattern. SetUpNeedles takes each
 * from its attach point, or puts back the one it knows. While IsKnitting, a touch works on
 * activeTones[tonesComplete]: a short tone is finished as the touch begins, a long one when Hold
 * returns true during the updates. Without IsKnitting, touches go to practiceStep.
 * RefreshYarnVisibility runs when a needle is taken or let go, and chooses between yarn and
 * practice.
 */
using QuillfenVR;
using QuillfenVR.Audio;
using QuillfenVR.Teleportation;

// Two needles, which come back to their places. Their tips knit: a touch is a short tone, and one that lasts is a long one.
public partial class KnittingStationController
{
    private const float SecondsToFadeOut = 0.1f, LongestYarn = 1f, HapticPulse = 300f;
    private const int StitchesAtOnce = 25;

    [Authored] private AttachPoint leftNeedleAttachPoint, rightNeedleAttachPoint;
    [Authored] private TeleportZoneData zoneData;

    /// <summary>Where a dropped needle was.</summary>
    [Authored] private OneShotEffect poof1FX;

    /// <summary>The thread between the tips, while there is something to knit.</summary>
    [Authored] private Line knitLine;
    [Authored] private ParticleSystem needleContactEffect;
    [Authored] private SoundClip[] knitClips = [];
    [Authored] private SoundClip shortToneClip, longToneClip, longTapFailClip;

    /// <summary>Sounds at the tips.</summary>
    [Authored] private AudioSourceHelper knitToneHelper;
    [Authored] private float tapHapticLength = 0.2f;

    private readonly HapticInfoObject hapticObject = new(HapticPulse);
    private KnittingNeedleController leftNeedle, rightNeedle;
    /// <summary>
    /// Cleared as a touch begins while knitting. Once set, the rest of that touch neither holds the
    /// next tone nor counts as broken off.
    /// </summary>
    private bool hasFinishedToneSinceHolding;

    private KnittingNeedleController[] Needles => [leftNeedle, rightNeedle];
    private Vector3 BetweenTips => (leftNeedle.Tip.Position + rightNeedle.Tip.Position) * 0.5f;

    private void EnableNeedles()
    {
        leftNeedleAttachPoint.OnChildDetached += NeedleTaken;
        rightNeedleAttachPoint.OnChildDetached += NeedleTaken;
        TeleportManager.Instance.OnTeleport += PlayerTeleported;
        SetUpNeedles();
    }

    private void DisableNeedles()
    {
        leftNeedleAttachPoint.OnChildDetached -= NeedleTaken;
        rightNeedleAttachPoint.OnChildDetached -= NeedleTaken;
        TeleportManager.Instance?.OnTeleport -= PlayerTeleported;
        foreach (var needle in Needles)
            if (needle) Destroy(needle.SceneObject);
        (leftNeedle, rightNeedle) = (null, null);
    }

    private void PlayerTeleported(TeleportZone to, TeleportZone from)
    {
        if ((to && to.TeleportZoneData == zoneData) || (from && from.TeleportZoneData == zoneData)) SetUpNeedles();
    }

    private void SetUpNeedles()
    {
        leftNeedle = SetUpNeedle(leftNeedle, leftNeedleAttachPoint, isLeft: true);
        rightNeedle = SetUpNeedle(rightNeedle, rightNeedleAttachPoint, isLeft: false);
        // A needle without a partner destroys itself when it starts, so both are paired as soon as
        // they are set up.
        leftNeedle._SetPairedNeedle(rightNeedle);
        rightNeedle._SetPairedNeedle(leftNeedle);
    }

    /// <summary>
    /// A needle that is still there is put back and keeps its handlers; adding them again would
    /// count one touch twice.
    /// </summary>
    private KnittingNeedleController SetUpNeedle(KnittingNeedleController needle, AttachPoint holder, bool isLeft)
    {
        if (needle)
        {
            PutBack(needle, holder, playEffects: false);
            return needle;
        }
        if (!holder.HasChildren) holder.ForceRefill(immediate: true, playAudio: true);
        needle = holder.FirstAttachedItem.Get<KnittingNeedleController>();
        needle._SetColoredMaterial(ownColoredMaterial);
        needle.OnCollidedOutOfHand += Needle_OnCollidedOutOfHand;
        needle.GrabbableItem.OnReleased += Needle_OnReleased;
        needle.GrabbableItem.OnGrabbedWasNotSwappedBetweenHands += Needle_OnHeldOrNot;
        needle.GrabbableItem.OnReleasedWasNotSwappedBetweenHands += Needle_OnHeldOrNot;
        // The rest is for the left one alone. Both needles can report the same touch, so listening
        // to both could finish two tones with one tap.
        if (!isLeft) return needle;

        needle.Flip();
        needle.GrabbableItem.OnGrabbedLateUpdate += UpdateYarnLine;
        needle.OnContactBegin += Needle_OnContactBegin;
        needle.OnContactUpdate += Needle_OnContactUpdate;
        needle.OnContactEnd += Needle_OnContactEnd;
        return needle;
    }

    private static void PutBack(KnittingNeedleController needle, AttachPoint holder, bool playEffects)
    {
        if (holder.HasChildren) return;

        // The hand lets go before the needle is attached. Letting go may itself fill the holder,
        // so that is looked at once more.
        if (needle.GrabbableItem.CurrInteractableHand.Alive is { } hand) hand.TryRelease(applyReleaseForces: false, forced: true);
        if (!holder.HasChildren) needle.Get<AttachItem>().AttachPoints[0].ForceAttachTo(holder, playEffects, mute: !playEffects);
    }

    private void Needle_OnCollidedOutOfHand(KnittingNeedleController needle, Contact contact)
    {
        var holder = needle == leftNeedle ? leftNeedleAttachPoint : rightNeedleAttachPoint;
        if (holder.HasChildren) return;

        OneShotEffectManager.Instance.PlayEffect(poof1FX, contact.Points[0].Position);
        PutBack(needle, holder, playEffects: true);
    }

    /// <summary>
    /// A long tone vibrates without end, and a needle that was let go may have no hand left when
    /// the touch ends, so the vibration is taken off here.
    /// </summary>
    private void Needle_OnReleased(GrabbableItem needle, InteractionHandController hand) => hand.HapticsController.RemoveHaptic(hapticObject);
    private void Needle_OnHeldOrNot(GrabbableItem needle, InteractionHandController hand) => RefreshYarnVisibility();
    private void NeedleTaken(AttachPoint holder, Attachment attachment) => RefreshYarnVisibility();

    // ---- yarn ----
    private void RefreshYarnVisibility()
    {
        bool areInUse = IsInUse(leftNeedle) && IsInUse(rightNeedle);
        // Laying down either needle loses the whole garment, as UnravelGarment sets tonesComplete
        // to 0. Before the first whole letter there is no garment, and the finished tones stay.
        if (!areInUse && garment)
        {
            UnravelGarment();
            ShowPattern();
        }
        knitLine.SceneObject.SetActive(IsKnitting && areInUse);
        ShowPractice(!IsKnitting && areInUse);
    }

    /// <summary>
    /// A needle can be in a hand while still attached to its holder. It counts once it is detached,
    /// which is why NeedleTaken refreshes too.
    /// </summary>
    private static bool IsInUse(KnittingNeedleController needle) => needle && needle.GrabbableItem.IsCurrInHand && !needle.Get<AttachItem>().HasParent;

    private void UpdateYarnLine(GrabbableItem needle, InteractionHandController hand)
    {
        if (!knitLine.SceneObject.ActiveSelf) return;

        var (left, right) = (leftNeedle.Tip.Position, rightNeedle.Tip.Position);
        // RefreshYarnVisibility switches the object, distance the line itself: it vanishes at 1 or
        // more and comes back when the tips are nearer.
        knitLine.Enabled = Vector3.Distance(left, right) < LongestYarn;
        (knitLine[0], knitLine[1]) = (left, right);
    }

    // ---- tones ----
    private void Needle_OnContactBegin(KnittingNeedleController needle, KnittingNeedleController other, float seconds)
    {
        AudioManager.Instance.Play(MathUtils.Random(knitClips), BetweenTips);
        if (!IsKnitting)
        {
            practiceStep.ProcessContactBegin();
            return;
        }

        hasFinishedToneSinceHolding = false;
        needleContactEffect.Transform.Position = BetweenTips;
        needleContactEffect.Play();
        worldItem.Report(WorldEvents.ACTIVATED);
        var tone = activeTones[tonesComplete];
        // How long a long tone will be held isn't known yet, so it vibrates until
        // Needle_OnContactEnd takes the vibration away.
        Vibrate(tone.IsLong ? float.PositiveInfinity : tapHapticLength);
        PlayTone(tone.IsLong);
        if (tone.IsLong) return;

        // A short tone needs no more than the touch, so it is held once and finished here, with
        // one burst of 25 in place of the running effect.
        tone.Hold();
        needleContactEffect.Stop();
        needleContactEffect.Emit(StitchesAtOnce);
        FinishTone();
    }

    private void Needle_OnContactUpdate(KnittingNeedleController needle, KnittingNeedleController other, float seconds)
    {
        if (!IsKnitting)
        {
            practiceStep.ProcessContactUpdate(seconds);
            return;
        }

        knitToneHelper.Transform.Position = leftNeedle.Tip.Position;
        if (hasFinishedToneSinceHolding) return;

        needleContactEffect.Transform.Position = BetweenTips;
        if (!activeTones[tonesComplete].Hold()) return;

        needleContactEffect.Stop();
        StopTone();
        FinishTone();
    }

    private void Needle_OnContactEnd(KnittingNeedleController needle, KnittingNeedleController other, float seconds)
    {
        // A touch also ends when a needle is disabled or destroyed, so each is checked before its
        // hand is asked for.
        foreach (var held in Needles)
            if (held && held.GrabbableItem.CurrInteractableHand.Alive is { } hand) hand.HapticsController.RemoveHaptic(hapticObject);
        needleContactEffect.Stop();
        if (!IsKnitting) EndPracticeTone(seconds);
        if (!IsKnitting || hasFinishedToneSinceHolding) return;

        StopTone();
        var tone = activeTones[tonesComplete];
        // If none of the tone has been held, as can be when the tips part before the first update,
        // there is no failing sound or red flash.
        if (tone.TimeHeld <= 0f) return;

        AudioManager.Instance.Play(longTapFailClip, tone.Transform.Position);
        tone.FlashRed();
    }

    private void Vibrate(float seconds)
    {
        foreach (var needle in Needles)
        {
            if (needle.GrabbableItem.CurrInteractableHand.Alive is not { } hand) continue;

            hapticObject.Length = seconds;
            hand.HapticsController.Play(hapticObject);
        }
    }

    private void PlayTone(bool isLong)
    {
        knitToneHelper.Transform.Position = leftNeedle.Tip.Position;
        // The last tone may still be fading out. Its curve is stopped and the volume set back to
        // full, or the new tone could fade with it.
        knitToneHelper.StopAllCurves();
        knitToneHelper.Loop = isLong;
        knitToneHelper.VolumeScale = 1f;
        knitToneHelper.Play(isLong ? longToneClip : shortToneClip);
    }

    private void StopTone()
    {
        if (knitToneHelper.IsPlaying) knitToneHelper.FadeOutAndStop(SecondsToFadeOut);
    }
}
