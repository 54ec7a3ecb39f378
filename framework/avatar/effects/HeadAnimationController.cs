/*
 * Swaps a still head for an animated one whenever the player's mouth bites, drinks or is sick, or
 * a knob picks an expression. The mouth's events lead to PlayAnimation, which plays a clip, and
 * the knob leads to SetExpression, which switches the clip player off and holds blend shapes
 * instead. Both first end any pending return to the still head. Bites and sickness return after
 * SecondsUntilStill, drinking only once the sips have stopped, and an expression stays until
 * something else takes over.
 */
using System.Collections;

namespace QuillfenVR;

/// <summary>Mouths that a head can make by itself.</summary>
public enum PlayerFacialExpression { Neutral, Teeth, AH, OH, OO, OwO }

/// <summary>A head that lies still most of the time, and does what the player's own mouth does: it chews, it drinks, it is sick.</summary>
public class HeadAnimationController : Component
{
    private const float SecondsUntilStill = 1.75f, SecondsAfterSip = 0.2f;

    /// <summary>Each of them shows while the other doesn't.</summary>
    [Authored] private SceneObject staticHead;
    [Authored] private ClipPlayer headAnimator;
    [Authored] private AnimationClip idle, eat, drink, puke;
    [Authored] private SkinnedMeshRenderer dynamicFace;

    /// <summary>Lets the head sleep at first, then turns from one expression to the next. May be none.</summary>
    [Authored] private GrabbableHinge expressionKnob;

    private MouthController mouthController;
    private ItemConsumptionEffect barfEffect;
    private Routine waitingToSwitchToStaticRoutine;
    private float endDrink;
    private bool isDrinking;

    protected override void OnCreated()
    {
        foreach (var clip in (AnimationClip[])[idle, eat, drink, puke]) headAnimator.AddClip(clip);
        SetStaticMode(true);
    }

    protected override void OnEnabled()
    {
        // The mouth and the effect are looked up at each enabling and kept, so that OnDisabled
        // unsubscribes from the same objects.
        var head = Rig.Head;
        (mouthController, barfEffect) = (head.Mouth, head.HeadFollower.Transform.Find("Barf").Get<ItemConsumptionEffect>());
        mouthController.OnBiteTaken += BiteTaken;
        mouthController.DrinkingParticleCollectionZone.OnParticleQuantityUnitAdded += Drink;
        barfEffect.OnEffectActivated += Barf;
        if (expressionKnob == null) return;

        expressionKnob.OnSnapIndexSelected += ExpressionKnob_OnSnapIndexSelected;
        // Catches up with a knob that already stands on an expression. Index 0 needs nothing, for
        // OnCreated and OnDisabled leave the head still.
        if (expressionKnob.CurrentSnapIndex > 0) ExpressionKnob_OnSnapIndexSelected(expressionKnob, expressionKnob.CurrentSnapIndex);
    }

    protected override void OnDisabled()
    {
        mouthController.OnBiteTaken -= BiteTaken;
        if (mouthController.DrinkingParticleCollectionZone is { } zone) zone.OnParticleQuantityUnitAdded -= Drink;
        barfEffect.OnEffectActivated -= Barf;
        if (expressionKnob is not null) expressionKnob.OnSnapIndexSelected -= ExpressionKnob_OnSnapIndexSelected;
        isDrinking = false;
        SetStaticMode(true);
    }

    private void BiteTaken(EdibleItem edible) => PlayAnimation(eat, autoFinish: true);
    private void Barf(ItemConsumptionEffect effect) => PlayAnimation(puke, autoFinish: true);

    /// <summary>
    /// Only the first unit of fluid starts the clip; later ones just move endDrink on. With units
    /// at 1.0 and 1.1 seconds, OnFrame ends the drinking at the first frame from 1.3 on.
    /// </summary>
    private void Drink(ParticleCollectionZone zone, WorldItemData fluid)
    {
        if (!isDrinking) PlayAnimation(drink, autoFinish: false);
        (isDrinking, endDrink) = (true, Time.Now + SecondsAfterSip);
    }

    protected override void OnFrame()
    {
        if (!isDrinking || Time.Now < endDrink) return;

        isDrinking = false;
        // Idle bridges the 1.75 seconds until the head is still.
        PlayAnimation(idle, autoFinish: true);
    }

    /// <param name="autoFinish">The head is still again soon after.</param>
    public void PlayAnimation(AnimationClip clip, bool autoFinish)
    {
        // A timer left from an earlier clip would still the head in the middle of this one.
        Stop(waitingToSwitchToStaticRoutine);
        SetStaticMode(false);
        // Null matches no expression, so all these shapes go to 0 and none that the knob chose
        // stays on under the clip.
        SetWeights(null);
        headAnimator.Enabled = true;
        headAnimator.Play(clip.Name);
        if (autoFinish) waitingToSwitchToStaticRoutine = Start(SwitchToStatic());
    }

    private IEnumerator SwitchToStatic()
    {
        yield return Wait.Seconds(SecondsUntilStill);

        SetStaticMode(true);
    }

    public void SetStaticMode(bool isStatic)
    {
        headAnimator.SceneObject.SetActive(!isStatic);
        staticHead.SetActive(isStatic);
    }

    private void ExpressionKnob_OnSnapIndexSelected(GrabbableHinge knob, int index)
    {
        // Index 0 is sleep, and the expressions follow one place later: 1 gives Neutral, 2 Teeth,
        // 3 AH.
        if (index == 0) SetStaticMode(true);
        else SetExpression((PlayerFacialExpression)(index - 1));
    }

    /// <summary>It stays until the player's mouth does something.</summary>
    public void SetExpression(PlayerFacialExpression expression)
    {
        Stop(waitingToSwitchToStaticRoutine);
        SetStaticMode(false);
        headAnimator.Enabled = false;
        SetWeights(expression);
    }

    /// <summary>A face without any shape shows its teeth.</summary>
    private void SetWeights(PlayerFacialExpression? expression)
    {
        Set("Neutral", PlayerFacialExpression.Neutral);
        Set("Aah", PlayerFacialExpression.AH);
        Set("O", PlayerFacialExpression.OH);
        Set("WQ", PlayerFacialExpression.OO);
        Set("N14", PlayerFacialExpression.OwO);
        dynamicFace.SetBlendShapeWeight(dynamicFace.BlendShapeIndex("MouthFull"), 0f);

        void Set(string shape, PlayerFacialExpression of) => dynamicFace.SetBlendShapeWeight(dynamicFace.BlendShapeIndex(shape), expression == of ? 100f : 0f);
    }
}
