/*
 * Keeps a count of berries eaten, shows it on a text and saves it. Bites of either kind add to it
 * in Mouth_OnBiteTaken; a finished item then raises OnBerryConsumed or, for the wrong kind, leads
 * to Reset, as vomiting does. The events come from the mouth and the avatar that FlexibleAwake
 * fetches, which has to happen before OnEnabled subscribes to them. After a load,
 * DeserializationCompleted redraws the text.
 */
using System.Globalization;
using QuillfenVR;
using QuillfenVR.Audio;
using QuillfenVR.Saving;

/// <summary>Counts the berries that the player eats. The wrong kind, and what follows from it, sets it back.</summary>
public class EatenBerryCounter : PropertyItem
{
    /// <summary>The one that counts, and the one that is better left on its bush.</summary>
    [Authored] private WorldItemData[] berryDatas = [];
    [Authored] private Text berryCountText;
    [Authored] private SoundClip resetClip;

    private float berryCount;
    private PlayerAvatarController avatarController;
    private MouthController mouthController;

    public event Action OnBerryConsumed = delegate { };

    /// <summary>With the count until then.</summary>
    public event Action<float> OnBerryCountReset = delegate { };

    /// <summary>Berries eaten, in halves: each is two bites.</summary>
    [SaveAndLoad("berryCount")]
    public float BerryCount { get => berryCount; private set => berryCount = value; }

    protected override void FlexibleAwake()
    {
        base.FlexibleAwake();
        var head = Rig.Head;
        (avatarController, mouthController) = (head.Avatar, head.Mouth);
        Refresh();
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        mouthController.OnBiteTaken += Mouth_OnBiteTaken;
        mouthController.OnEdibleItemConsumed += Mouth_OnEdibleItemConsumed;
        avatarController.OnVomitStarted += Avatar_OnVomitStarted;
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        if (mouthController)
        {
            mouthController.OnBiteTaken -= Mouth_OnBiteTaken;
            mouthController.OnEdibleItemConsumed -= Mouth_OnEdibleItemConsumed;
        }
        if (avatarController) avatarController.OnVomitStarted -= Avatar_OnVomitStarted;
    }

    public override void DeserializationCompleted()
    {
        base.DeserializationCompleted();
        Refresh();
    }

    private void Refresh() => berryCountText.Value = string.Create(CultureInfo.InvariantCulture, $"Berries Eaten\n<size=35>{berryCount}</size>");

    /// <summary>
    /// The second argument is an index into berryDatas, 0 for the good kind and 1 for the wrong
    /// one, so the array needs both entries.
    /// </summary>
    private bool IsOrHas(EdibleItem food, int berry) =>
        food.WorldItem.Data == berryDatas[berry] || ContentsItem.DoesContainSingleItem(food.WorldItem, berryDatas[berry]);

    private void Mouth_OnBiteTaken(EdibleItem food)
    {
        if (!IsOrHas(food, 0) && !IsOrHas(food, 1)) return;

        // Half a berry eaten shows as 0.5. The wrong kind adds its bites too, until it is finished
        // and the count is reset.
        berryCount += 0.5f;
        Refresh();
        StateChanged();
    }

    private void Mouth_OnEdibleItemConsumed(EdibleItem food)
    {
        // Tested first, so that food matching both kinds resets the count.
        if (IsOrHas(food, 1)) Reset();
        else if (IsOrHas(food, 0)) OnBerryConsumed();
    }

    private void Avatar_OnVomitStarted(PlayerAvatarController avatar)
    {
        this.PlayHere(resetClip);
        // If the wrong berry has already brought the count to 0, vomiting raises no second reset
        // event.
        if (berryCount > 0f) Reset();
    }

    private void Reset()
    {
        // Kept for the event, which is raised when the count is already 0: a handler may get 3.5
        // and read 0 from BerryCount.
        float previous = berryCount;
        berryCount = 0f;
        Refresh();
        OnBerryCountReset(previous);
        StateChanged();
    }
}
