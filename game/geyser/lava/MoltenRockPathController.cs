/*
 * Closes a teleport link at the start and opens it when as many hits have been counted as there
 * are rocks. Counting is enough because a MoltenRock raises OnHit only once.
 */
using QuillfenVR;
using QuillfenVR.Teleportation;

/// <summary>Molten rocks bar a way until all of them are cold.</summary>
public class MoltenRockPathController : Component
{
    [Authored] private TeleportEnvironmentConnection connection;
    [Authored] private MoltenRock[] moltenRocks = [];

    /// <summary>Reports that the way is free.</summary>
    [Authored] private WorldItem worldItem;

    private int hitCounter;

    protected override void OnStarted() => SetOpen(false);

    protected override void OnEnabled()
    {
        foreach (var rock in moltenRocks) rock.OnHit += RockHit;
    }

    protected override void OnDisabled()
    {
        foreach (var rock in moltenRocks) rock.OnHit -= RockHit;
    }

    private void RockHit(MoltenRock rock)
    {
        if (++hitCounter == moltenRocks.Length) Complete();
    }

    /// <summary>
    /// Can also be called from outside to open the way, whatever the count; hitCounter is left as
    /// it is.
    /// </summary>
    public void Complete()
    {
        SetOpen(true);
        worldItem.Report(WorldEvents.ACTIVATED);
    }

    private void SetOpen(bool open) => TeleportManager.Instance.SetEnabledStateOfLink(connection.ConnectedZoneA, connection.ConnectedZoneB, open);
}
