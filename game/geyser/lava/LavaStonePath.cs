using QuillfenVR;
using QuillfenVR.Brain;
using QuillfenVR.Teleportation;

/// <summary>Stones all the way across the lava open the way to the far bank. A host tries them first.</summary>
public class LavaStonePath : Component
{
    private const float HopSpeed = 0.5f;

    /// <summary>A stone near the line, and where that is on the line.</summary>
    private readonly record struct LavaStoneData(LavaStone stone, Vector3 projectedPoint);

    /// <summary>The near bank is its zone A.</summary>
    [Authored] private TeleportEnvironmentConnection connection;
    [Authored] private LavaSurface lavaSurface;

    /// <summary>Metres; a stone covers half of it to either side. Below twice <see cref="LavaSurface.LAVA_STONE_MAX_RADIUS"/>,
    /// there may be gaps that nobody can close: what lands there only lets a stone beside them grow.</summary>
    [Authored] private float connectionGapTolerance = 1f;

    /// <summary>Both ends of the way.</summary>
    [Authored] private Transform pointA, pointB;
    [Authored] private UniqueObjectData jewlerBot;
    [Authored] private Transform botCompletePos;

    /// <summary>Plays when the host is over there.</summary>
    [Authored] private ClipPlayer bridgeAnimation;

    private readonly List<LavaStoneData> LavaStonesWithinRange = [];
    private BotLocomotion botLoco;
    private bool linkConnectionActive, isCrossed;

    protected override void OnStarted()
    {
        SetOpen(false);
        botLoco = UniqueObjectManager.Instance.GetComponentByUniqueObjectData<BotLocomotion>(jewlerBot);
    }

    protected override void OnEnabled()
    {
        lavaSurface.OnLavaStoneAdded += StoneAdded;
        if (linkConnectionActive && !isCrossed) Open(); // the host got there unseen
    }

    protected override void OnDisabled()
    {
        lavaSurface.OnLavaStoneAdded -= StoneAdded;
        if (botLoco != null) botLoco.OnLocomotionCompleted -= BotArrived;
    }

    /// <summary>The host follows the stones as far as they lead.</summary>
    private void StoneAdded(LavaStone stone)
    {
        if (linkConnectionActive) return;

        Vector3 from = pointA.Position, way = pointB.Position - from, at = stone.Transform.Position;
        var onLine = from + Vector3.Project(at - from, way);
        if (Vector3.Distance(at, onLine) < connectionGapTolerance) LavaStonesWithinRange.Add(new(stone, onLine));

        int checkpoints = (int)MathF.Round(way.Length / connectionGapTolerance), covered = 0;
        LavaStone farthest = null;
        for (; covered < checkpoints; covered++)
        {
            var checkpoint = from + (way * ((float)covered / checkpoints));
            var cover = LavaStonesWithinRange.Find(s => Vector3.Distance(s.projectedPoint, checkpoint) < connectionGapTolerance * 0.5f);
            if (cover.stone == null) break;

            farthest = cover.stone;
        }
        if (covered == checkpoints) SendAcross();
        else if (farthest != null && TeleportManager.Instance.CurrentZoneData == connection.ConnectedZoneA) Send(farthest.Transform.Position, HopSpeed);
    }

    /// <summary>Opens the way at once.</summary>
    public void Complete()
    {
        SetOpen(true);
        SendAcross();
    }

    private void SendAcross()
    {
        linkConnectionActive = true;
        botLoco.CancelLocomotion(); // what it has been doing ends before this begins
        botLoco.OnLocomotionCompleted += BotArrived;
        Send(botCompletePos.Position, 1f);
    }

    private void Send(Vector3 target, float speed) =>
        botLoco.MoveToPosition(null, target, usePathfinding: false, BotLocomotion.PathTypes.Forwards, BotLocomotion.PathLookTypes.FaceMovementDirection, speed);

    private void BotArrived(BotLocomotion bot, BrainEffectInstance effect) => Open();

    private void Open()
    {
        isCrossed = true;
        bridgeAnimation.Play();
        botLoco.OnLocomotionCompleted -= BotArrived;
        SetOpen(true);
    }

    private void SetOpen(bool open) => TeleportManager.Instance.SetEnabledStateOfLink(connection.ConnectedZoneA, connection.ConnectedZoneB, open);
}
