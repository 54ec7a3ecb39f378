/*
 * Hangs warning signs on posts in the forest and checks which goals that completes, then breaks
 * the bear's posters one by one. Hang swaps the sign on a post and gives the world a moment to
 * judge it, so the tests can read goals and sign states right after the call.
 */
using QuillfenVR;

namespace Tidewick.Tests.Forest;

public sealed class SafetyTests : IDisposable
{
    private readonly TestWorld world = new();

    public SafetyTests()
    {
        Resort.Open("Forest/Signs");
        world.Run(seconds: 1);
    }

    public void Dispose() => world.Dispose();

    private static AttachItem Sign(string kind) => World.Current.Scenes.FindAll<AttachItem>().First(i => i.IsActive && i.WorldItem.Data.Name == kind);

    private void Hang(string sign, string post)
    {
        var place = Find<WarningSignPostController>(post).Get<AttachItem>().AttachPoints[0];
        // Frees the post first, because a wrong sign may still hang there, as the water sign does
        // when the slip sign comes.
        place.ForceDetachChildren(playEffects: false);
        Sign(sign).AttachPoints[0].ForceAttachTo(place, playEffects: false, mute: true);
        world.Run(seconds: 0.2f);
    }

    [Fact]
    public void ThePostsWantTheirOwnSigns()
    {
        var arrow = Find<ForestSafetySignController>().GetBelow<GrabbableHinge>();
        Hang("WaterSign", "Peels");
        Assert.False(IsDone("SlipSigned"));
        // A sign on the wrong post can still be taken down; on its own post, as below, it is
        // fixed.
        Assert.True(Sign("WaterSign").WorldItem.PickupableItem.Enabled);

        Hang("SlipSign", "Peels");
        Hang("WaterSign", "Pond");
        Assert.True(IsDone("SlipSigned") && IsDone("WaterSigned") && !IsDone("BearSigned"));
        Assert.False(Sign("WaterSign").WorldItem.PickupableItem.Enabled);
        // The arrow moves up a notch for each right sign: two so far.
        Assert.Equal(2, arrow.CurrentSnapIndex);

        Hang("ToadstoolSign", "Toadstools");
        Hang("BearSign", "Tracks");
        Assert.True(IsDone("SafeWood"));
    }

    [Fact]
    public void TheBearTellsOnceItsPostersAreGone()
    {
        var told = 0;
        GoalManager.Instance.OnGoalCompleted += goal => told += goal.Name == "BearsName" ? 1 : 0;
        foreach (var poster in World.Current.Scenes.FindAll<BreakableItem>().Where(static b => b.WorldItem.Data.Name == "BearPoster").ToArray())
        {
            // Asked before each break, so the goal may not come while even one poster is left.
            Assert.Equal(0, told);
            poster.Break();
            world.Run(seconds: 0.2f);
        }
        // The extra second would show a goal that is completed twice.
        world.Run(seconds: 1);
        Assert.Equal(1, told);
    }
}
