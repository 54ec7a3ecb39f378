/*
 * Runs one round whenever a sign is attached to rpsAttachPoint. The coroutine locks the sign, lets
 * the dealer speak, lowers the divider, spawns the dealer's sign, judges, and then clears up and
 * puts the player's signs back. A sign laid during a round stops that round and begins another.
 * ResetOptions also runs on enabling and when somebody teleports into the zone between rounds.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Teleportation;
using static EjectionMethodInfo;

/// <summary>Rock, paper, scissors against a dealer: one lays a sign on the spot, a divider comes down, and there is the dealer's.</summary>
public class RockPaperScissors : Component
{
    private const float ShortWhile = 0.5f, ToLookAtIt = 2f; // seconds

    /// <summary>For the player.</summary>
    public enum Outcome { Win, Loss, Draw }

    // They make the player's signs, and show where these lie.
    [Authored] private SceneObjectTemplateSpawner rockSpawner, paperSpawner, scissorsSpawner;

    /// <summary>Whoever arrives here finds the signs in their places.</summary>
    [Authored] private TeleportZoneData zone;
    [Authored] private AttachPoint rpsAttachPoint;
    [Authored] private ComponentTemplateSpawner dealerBotSpawner;
    [Authored] private SceneObject[] dealerSpawnPrefabs = [];

    /// <summary>Where the dealer's sign goes.</summary>
    [Authored] private UniqueObjectData dealerItemLocation;
    [Authored] private WorldItemData rockItemData, paperItemData, scissorsItemData;

    // What the dealer says. Without a countdown the divider stays up.
    [Authored] private BotActionData hmmmClip, winClip, lossClip, drawClip, countdownClip;
    [Authored] private ClipPlayer divider;
    [Authored] private AnimationClip raise, lower;

    private SceneObject rock, paper, scissors;
    private Bot dealerBot;
    private WorldItem dealerSpawn;
    private Routine rockPaperScissorsRoutine;

    public Outcome PlayerOutcome { get; private set; }
    /// <summary>
    /// Stays true until the signs are back in their places, a little longer than the divider is
    /// down.
    /// </summary>
    public bool IsPlaying => rockPaperScissorsRoutine is { IsRunning: true };

    protected override void OnCreated()
    {
        // The spawner must have made the dealer before this component is created, for the bot is
        // looked up only here.
        dealerBot = dealerBotSpawner.LastSpawnedObject.Get<Bot>();
        Move(raise);
    }

    protected override void OnEnabled()
    {
        TeleportManager.Instance.OnTeleport += Teleport;
        rpsAttachPoint.OnChildAttached += AttachPoint_OnChildAttached;
        ResetOptions();
    }

    protected override void OnDisabled()
    {
        TeleportManager.Instance?.OnTeleport -= Teleport;
        rpsAttachPoint.OnChildAttached -= AttachPoint_OnChildAttached;
    }

    private void Teleport(TeleportZone to, TeleportZone from)
    {
        // During a round the signs stay put, or the one being judged would be pulled off its
        // point.
        if (to.TeleportZoneData == zone && !IsPlaying) ResetOptions();
    }

    private void ResetOptions()
    {
        rock = PutBack(rock, rockSpawner);
        paper = PutBack(paper, paperSpawner);
        scissors = PutBack(scissors, scissorsSpawner);
    }

    /// <summary>
    /// Returns the sign to keep in the field: a new one if the old is missing or destroyed,
    /// otherwise the same. One in somebody's hand stays there.
    /// </summary>
    private static SceneObject PutBack(SceneObject sign, SceneObjectTemplateSpawner spawner)
    {
        if (!sign) return spawner.SpawnObject();
        if (GrabbableItem.IsBeingHeld(sign.Get<WorldItem>())) return sign;

        if (sign.Get<AttachItem>() is { HasParent: true } attached) attached.ForceDetachFromParent(playEffects: false, mute: true, willBeDestroyed: false);
        // Looked up after the detaching, since an item may get another body when it comes off
        // something.
        var body = sign.Get<Body>();
        body.SetPose(spawner.Transform.Position, spawner.Transform.Rotation);
        body.Halt();
        return sign;
    }

    private void AttachPoint_OnChildAttached(AttachPoint point, Attachment attachment)
    {
        if (attachment.ChildItem.WorldItem == dealerSpawn) return; // it is gone in a moment

        Stop(rockPaperScissorsRoutine);
        rockPaperScissorsRoutine = Start(RockPaperScissorRoutine(attachment.ChildItem));
    }

    private IEnumerator RockPaperScissorRoutine(AttachItem sign)
    {
        var grabbable = sign.WorldItem.GrabbableItem;
        try
        {
            // The sign cannot be taken back or swapped while the dealer makes up its mind.
            grabbable.Enabled = false;
            yield return null;

            if (hmmmClip != null) yield return Say(hmmmClip);
            yield return Wait.Seconds(ShortWhile);

            if (countdownClip != null)
            {
                yield return Say(countdownClip);
                Move(lower);
                // The dealer's sign must not appear before the divider is fully down.
                yield return Wait.Seconds(lower.Length);
            }
            dealerSpawn = dealerBot.InventoryController.SpawnPrefabAndEject(
                MathUtils.Random(dealerSpawnPrefabs), new EjectionMethodInfo(EjectTypes.HoverToLocation, dealerItemLocation));
            // Where something other than a sign was laid, Judge gives null and the outcome of the
            // round before stands.
            PlayerOutcome = Judge(sign.WorldItem.Data, dealerSpawn.Data) ?? PlayerOutcome;
            Log.Info($"{PlayerOutcome}", this);
            if (LineFor(PlayerOutcome) is { } line) dealerBot.PlayBotAction(null, line);
            yield return Wait.Seconds(ToLookAtIt);
        }
        finally
        {
            // In the finally, so that an exception or a disposed enumerator also removes the
            // dealer's sign, raises the divider and unlocks the player's. The sign may have been
            // destroyed meanwhile, hence the test on grabbable.
            if (dealerSpawn) Destroy(dealerSpawn.SceneObject);
            Move(raise);
            if (grabbable) grabbable.Enabled = true;
        }
        // A round that is cut short does not get here. If it did, it would throw off the new sign
        // that had just replaced its own.
        rpsAttachPoint.ForceDetachChildren(playEffects: true);
        yield return null;
        ResetOptions();
    }

    /// <summary>
    /// Starts the line and returns a wait as long as its voice clip, which the caller must yield or
    /// the next step talks over it. The line needs a clip.
    /// </summary>
    private Wait Say(BotActionData line)
    {
        dealerBot.PlayBotAction(null, line, BotVoiceController.VOImportance.OverrideAllSpeakers);
        return Wait.Seconds(line.VoClip.Length);
    }

    private BotActionData LineFor(Outcome outcome) => outcome switch { Outcome.Win => winClip, Outcome.Loss => lossClip, _ => drawClip };

    private void Move(AnimationClip clip) => divider.Play(clip.Name);

    /// <summary>Null for what is no sign.</summary>
    private Outcome? Judge(WorldItemData players, WorldItemData dealers) =>
        players == dealers ? Outcome.Draw : Beaten(players) is not { } beaten ? null : dealers == beaten ? Outcome.Win : Outcome.Loss;

    /// <summary>
    /// What the given sign beats, or null for anything else. For a player's rock this is scissors:
    /// dealer's scissors make a Win, paper a Loss. Judge tests for equality first, so two rocks
    /// never get this far.
    /// </summary>
    private WorldItemData Beaten(WorldItemData sign) =>
        sign == rockItemData ? scissorsItemData : sign == paperItemData ? rockItemData : sign == scissorsItemData ? paperItemData : null;
}
