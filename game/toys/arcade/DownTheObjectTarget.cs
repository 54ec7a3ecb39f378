/*
 * Turns a hard enough blow into a fall, and raises the target again on request. OnContactBegan
 * sifts the contacts, marks the target as down and tells the game through OnKnockedDown; Reset
 * later starts the routine that lifts it. RegisterTarget has to come first, since contacts count
 * for nothing until a game is known and in progress.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>Falls over when a ball hits it hard enough while a game is on.</summary>
public class DownTheObjectTarget : Component
{
    /// <summary>What can knock it down.</summary>
    [Authored] private List<WorldItemData> validItemDatas = [];

    /// <summary>The blow has to be harder than this, in newton seconds squared.</summary>
    [Authored] private float requiredImpactForce;
    [Authored] private Collider col;
    [Authored] private ClipPlayer anims;
    [Authored] private AnimationClip down, up;
    [Authored] private SceneObject bonusEffects;
    [Authored] private SoundClip fallSound;

    private DownTheObject downTheObjectGame;
    private Routine resetRoutine, bonusDuration;
    private bool isBonus;

    public event Action<DownTheObjectTarget> OnKnockedDown;

    public bool IsDown { get; private set; }

    /// <summary>Worth twice as much, for a while.</summary>
    public bool IsBonus
    {
        get => isBonus;
        set
        {
            isBonus = value;
            bonusEffects.SetActive(value);
            // The old timer goes first, so a bonus given again lasts its full time and one taken
            // away leaves no timer behind.
            Stop(bonusDuration);
            if (value && IsActive) bonusDuration = Start(BonusDuration());
        }
    }

    public void RegisterTarget(DownTheObject game) => downTheObjectGame = game;

    protected override void OnEnabled() => Reset();
    protected override void OnDisabled() => IsBonus = false;

    protected override void OnContactBegan(Contact contact)
    {
        if (IsDown || downTheObjectGame == null || !downTheObjectGame.InProgress || contact.OtherBody is not { } body) return;
        // The squared length is compared as it is, so a blow of 3 newton seconds counts as 9.
        if (!body.TryGet<WorldItem>(out var item) || !validItemDatas.Contains(item.Data) || contact.Impulse.LengthSquared <= requiredImpactForce) return;

        IsDown = true;
        col.Enabled = false;
        anims.Play(down.Name);
        AudioManager.Instance.Play(fallSound, Transform);
        OnKnockedDown?.Invoke(this);
        // This has to follow the event, whose handler reads IsBonus to double the points.
        IsBonus = false;
    }

    /// <summary>Raises it again.</summary>
    public void Reset()
    {
        IsBonus = false;
        if (IsDown && IsActive) StartOnce(ref resetRoutine, ResetRoutine());
    }

    private IEnumerator BonusDuration()
    {
        yield return Wait.Seconds(downTheObjectGame.BonusDuration);
        IsBonus = false;
    }

    private IEnumerator ResetRoutine()
    {
        anims.Play(up.Name);
        // IsDown stays true until the clip is over, so a ball can't fell a target that is still
        // rising.
        yield return Wait.Seconds(up.Length);
        (col.Enabled, IsDown) = (true, false);
    }
}
