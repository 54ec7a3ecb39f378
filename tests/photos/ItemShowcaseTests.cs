/*
 * Walks through the turntables of the DevTools place with the space key and checks that exactly
 * one shows at a time, in the order the scene search returns them. The first hand is away
 * meanwhile and back after the last.
 */
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Photos;

/// <summary>The developers' way to look at models.</summary>
public sealed class ItemShowcaseTests : IDisposable
{
    private readonly TestWorld world = new();

    public void Dispose() => world.Dispose();

    [Fact]
    public void FilmsOneTurntableAfterTheOther()
    {
        Resort.Open("DevTools");
        world.Run(0.5f);
        // Inactive ones must be searched too, as they all start switched off.
        var turntables = World.Current.Scenes.FindAll<TurntableWithItem>(includeInactive: true);
        var hands = Rig.Hands;
        Assert.All(turntables, static t => Assert.False(t.IsActive));

        TurntableWithItem.ShowTurnTables();
        foreach (var turntable in turntables)
        {
            world.Run(2.5f);
            Assert.Same(turntable, turntables.Single(static t => t.IsActive));
            Assert.False(hands[0].IsActive);
            world.Press(Key.Space);
        }
        world.Run(0.5f);
        Assert.True(hands[0].IsActive);
        Assert.DoesNotContain(turntables, static t => t.IsActive);
    }
}
