/*
 * Sets a variable in a host's memory, travels to the beach and back, and checks that the host
 * still has it.
 */
using QuillfenVR.Brain;
using QuillfenVR.Saving;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Saving;

public sealed class HostMemoryTests
{
    /// <summary>
    /// Walks from the host's brain to its variable at each use, so the read after the journey
    /// doesn't rest on a reference from before it. Single throws unless exactly one has this ID.
    /// </summary>
    private static BrainVariableStatusController Portrayed => BrainManager.Instance
        .GetBrainStatusFromBrainData(Assets.Load<BrainData>("Square/Iris"), warnAboutMultiple: true)
        .LocalVariableListStatus.VariableStatuses.Values.Single(static v => v.Variable.ID == "portrayed");

    [Fact]
    public void AHostStillKnowsAfterAJourneyWhatTheGuestDid()
    {
        using var world = new TestWorld();
        Resort.Open("Resort");
        world.Step(10);
        SaveStateManager.Instance.SetSaveStateIndex(6);
        SaveStateManager.Instance.LoadSaveState();
        world.GoTo("Square/AtTheFountain");
        world.Run(1f);
        Portrayed.SetBoolValue(true);
        world.TravelTo("Beach");
        world.TravelTo("Resort");
        world.GoTo("Square/AtTheFountain");
        world.Run(1f);
        Assert.True(Portrayed.GetBoolValue());
        SaveStateManager.Instance.SetSaveStateIndex(-1);
        SaveLoadHelper.Delete();
    }
}
