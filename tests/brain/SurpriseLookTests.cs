/*
 * Pushes the button twice and reads the avatar's hair before and after, to see that each push
 * moves on to another look. The push is reported as an event on the button's WorldItem, without a
 * hand.
 */
using QuillfenVR;

namespace Tidewick.Tests.Brain;

/// <summary>The button below the looks in the guest's room.</summary>
public sealed class SurpriseLookTests : IDisposable
{
    private readonly TestWorld world = new();

    public void Dispose() => world.Dispose();

    [Fact]
    public void EachPressGivesTheNextLook()
    {
        Resort.Open("GuestRoom");
        world.Run(1f);
        var button = World.Current.Scenes.FindAll<PushableButton>().Single(static b => b.Get<WorldItem>().Data.Name == "SurpriseButton").Get<WorldItem>();
        Assert.Equal("ShortHair", Hair());
        button.Report(WorldEvents.BUTTON_PUSHED);
        world.Run(2f);
        Assert.Equal("BareHead", Hair());
        button.Report(WorldEvents.BUTTON_PUSHED);
        world.Run(2f);
        Assert.Equal("QuiffHair", Hair());

        // Takes what follows the last slash, so a path such as Hair/BareHead gives BareHead.
        static string Hair() => QuillfenVRStorage.Instance.MasterHMDAndInputController.Head.Avatar.CustomizationData.HairPartDefinition.Name.Split('/')[^1];
    }
}
