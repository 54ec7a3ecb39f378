/*
 * Spawns every set once, parks it inactive, and swaps sets when the base class runs
 * ChangeModeAsync, one change at a time. A change announces itself, may be refused by a busy tool,
 * lowers the lift, closes the flaps, exchanges the sets out of sight, then opens and raises again.
 * PutAway and Bring do the exchange and also move the items on the counter. ModeIndex names the
 * old set until all of this is over.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>A counter with a hole in it, below which several sets of tools wait on a lift. Its mode is the set that is up.</summary>
public partial class ToolChooser : ModeContainer
{
    private const float FLAPS_CLOSED_DURATION = 0.25f, Nudge = 0.01f;

    /// <summary>Each of its children spawns one set, where that stands when it is up.</summary>
    [Authored] private Transform contentsSpawnersRoot;
    [Authored] private ClipPlayer liftAnimation, flapsAnimation;
    [Authored] private AnimationClip liftRaiseAnimClip, liftLowerAnimClip, flapsOpenAnimClip, flapsCloseAnimClip;
    [Authored] private Transform interfaceAudioSource;
    [Authored] private SoundClip errorSound, contentsLoweringSound, doorsClosingSound, contentsRaisingSound;

    private ToolChooserContents[] contents = [];
    /// <summary>
    /// The local pose in which each set was spawned, at the same index as contents. Bring needs it,
    /// because parking changes the parent.
    /// </summary>
    private (Vector3 Position, Quaternion Rotation)[] places = [];
    private Transform contentsTemporaryParent;

    /// <summary>With the mode to come, before anything moves; also when the set that is up then refuses to go.</summary>
    public event Action<ToolChooser, int> OnWillChangeContents = delegate { };
    /// <summary>
    /// Raised before the base class updates ModeIndex, so listeners must take the new mode from the
    /// argument. A change that is refused or cut short does not raise it.
    /// </summary>
    public event Action<ToolChooser, int> OnContentsChanged = delegate { };

    public int NumContents => contents.Length;
    public ToolChooserContents SelectedContents => GetContents(ModeIndex);

    /// <summary>Null where there is no such set.</summary>
    public ToolChooserContents GetContents(int index) => MathUtils.IsIndexInRange(contents, index) ? contents[index] : null;

    protected override void OnCreated()
    {
        contentsTemporaryParent = new SceneObject("TemporaryContentsParent", Transform).Transform;
        // A fixed copy, since spawned sets may become children of the same root while the loop
        // runs.
        var slots = contentsSpawnersRoot.Children.ToArray();
        contents = new ToolChooserContents[slots.Length];
        places = new (Vector3, Quaternion)[slots.Length];
        stashedItems = [.. slots.Select(static _ => new List<StashedItemInfo>())];
        for (int i = 0; i < slots.Length; i++)
        {
            contents[i] = Spawn(slots[i], i);
            // The entry stays null so that later sets keep the index of their slot. Such a mode
            // can still be chosen, and the lift then comes up empty.
            if (contents[i] == null)
            {
                Log.Error($"Chooser ({Name}) contents #{i} isn't set up with a ToolChooserContents script - chooser will not work correctly", this);
                continue;
            }
            var set = contents[i].Transform;
            places[i] = (set.LocalPosition, set.LocalRotation);
            contents[i].SetParentChooser(this);
            Park(contents[i]);
        }
    }

    /// <summary>
    /// Null if the slot has no spawner, the spawner no template, or the spawned object no
    /// ToolChooserContents. A spawner that also spawns by itself is only reported, and is used all
    /// the same.
    /// </summary>
    private static ToolChooserContents Spawn(Transform slot, int index)
    {
        if (slot.Get<BaseTemplateSpawner>() is not { } spawner)
        {
            Log.Error($"ToolChooser's contents #{index} needs to be a prefab spawner.", slot);
            return null;
        }
        if (spawner.SpawnsByItself)
            Log.Error($"ToolChooser's contents #{index} should not be using either spawnOnAwake or spawnOnStart "
                + "(the chooser spawns it when needed, having this setting on will cause other errors)", spawner.SceneObject);
        return spawner.Template == null ? null : spawner.SpawnObject().Get<ToolChooserContents>();
    }

    private void Park(ToolChooserContents set)
    {
        set.SceneObject.SetActive(false);
        set.Transform.SetParent(contentsTemporaryParent);
    }

    protected override IEnumerator ChangeModeAsync(int newMode)
    {
        var (leaving, coming) = (SelectedContents, GetContents(newMode));
        // These tell what is already done, so that the finally does only the rest. Coming from
        // None there is nothing to put away, and going to None nothing to bring.
        bool isAway = ModeIndex == None, isThere = newMode == None;
        if (isAway || leaving == null || leaving.UseItemStashingLogic) WakeItems(); // what stood on the lift falls with it
        OnWillChangeContents(this, newMode);
        if (leaving != null && leaving.IsToolBusy)
        {
            PlaySound(errorSound);
            // Makes the base class keep the old ModeIndex. Leaving before the try matters: its
            // finally would carry out the change that was just refused.
            ModeChangeFailed = true;
            yield break;
        }
        try
        {
            if (!isAway)
            {
                if (leaving != null)
                {
                    leaving.Get<WorldItem>().Report(WorldEvents.CLOSED);
                    leaving.OnDismiss();
                }
                yield return Move(liftAnimation, liftLowerAnimClip, contentsLoweringSound);
                yield return Move(flapsAnimation, flapsCloseAnimClip, doorsClosingSound);
                yield return Wait.Seconds(FLAPS_CLOSED_DURATION);

                // Set before the call, so that the finally cannot put the same set away twice;
                // isThere below works likewise.
                isAway = true;
                PutAway(leaving);
            }
            if (!isThere)
            {
                isThere = true;
                // The set is in place before the flaps open, so that no empty hole shows.
                Bring(coming, newMode);
                yield return Move(flapsAnimation, flapsOpenAnimClip, null);
                yield return Move(liftAnimation, liftRaiseAnimClip, contentsRaisingSound);
            }
        }
        finally
        {
            // Whoever leaves in the middle of it finds it done.
            if (this)
            {
                // Going from 0 to 2 and stopped while the flaps close, both flags are still false:
                // set 0 is put away, set 2 brought, and the clips jump to open and raised.
                if (!isAway) PutAway(leaving);
                if (!isThere) Bring(coming, newMode);
                flapsAnimation.SetToNormalizedTimeAndSample(newMode == None ? flapsCloseAnimClip : flapsOpenAnimClip, 1f);
                liftAnimation.SetToNormalizedTimeAndSample(newMode == None ? liftLowerAnimClip : liftRaiseAnimClip, 1f);
                // Comes last, when the lift has its final pose; items freed earlier could fall or
                // be pushed about by it.
                if (BringsItemsBack(coming)) GiveBackItems(newMode);
            }
        }
        if (coming != null)
        {
            coming.Get<WorldItem>().Report(WorldEvents.OPENED);
            coming.OnSummon();
        }
        OnContentsChanged(this, newMode);
    }

    /// <summary>
    /// A missing set counts as one that stashes, so a mode without tools keeps its own things on
    /// the counter.
    /// </summary>
    private static bool BringsItemsBack(ToolChooserContents set) => set == null || set.UseItemStashingLogic;

    /// <summary>
    /// Must run while ModeIndex is still that of the outgoing set, since StashItems files the items
    /// under it.
    /// </summary>
    private void PutAway(ToolChooserContents set)
    {
        if (set != null)
        {
            Park(set);
            set.WasCompletelyDismissed();
        }
        if (BringsItemsBack(set)) StashItems();
    }

    private void Bring(ToolChooserContents set, int index)
    {
        if (set != null)
        {
            // The set hears of it while still inactive, and is switched on only when it stands in
            // its place.
            set.BeganBeingSummoned();
            set.Transform.SetParent(contentsSpawnersRoot);
            (set.Transform.LocalPosition, set.Transform.LocalRotation) = places[index];
            set.SceneObject.SetActive(true);
        }
        if (BringsItemsBack(set)) ShowItems(index);
        // Also done for a missing set, which closes the counter. Going to None skips Bring, so the
        // pieces then keep their last fit.
        FitCounter(set);
    }

    private IEnumerator Move(ClipPlayer player, AnimationClip clip, SoundClip sound)
    {
        player.PlayForwards(clip);
        if (sound != null) PlaySound(sound);
        while (player.IsPlaying) yield return null;

        // Playback may end just short of the last frame; this puts the parts exactly in their end
        // pose.
        player.SetToNormalizedTimeAndSample(clip, 1f);
    }

    private void PlaySound(SoundClip sound) => AudioManager.Instance.Play(sound, interfaceAudioSource.Position);
}
