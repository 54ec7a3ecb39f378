/*
 * Works the deal machine on the staff pier with the mouse, and counts how often it reports a
 * sealed or a refused deal.
 */
using QuillfenVR;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Progression;

/// <summary>What stands about on the staff pier, as a guest with a mouse meets it.</summary>
public sealed class PierPropsTests : IDisposable
{
    private readonly TestWorld world = new();

    public PierPropsTests()
    {
        Resort.Open("VEROdirav");
        world.Run(seconds: 3);
    }

    public void Dispose() => world.Dispose();

    private static T Find<T>() where T : Component => World.Current.Scenes.FindAll<T>().First();

    [Fact]
    public void FiveShakesSealADealOnce()
    {
        var machine = Find<DealMaker>();
        int sealedDeals = 0, refusals = 0;
        // Creating the callback is enough to subscribe it. It and the event below raise the same
        // counter, so one deal adds two.
        new BrainCallback_DealMakerFinished(null, (_, _) => sealedDeals++, machine);
        machine.OnDealFinished += _ => sealedDeals++;
        new BrainCallback_DealMakerRejected(null, (_, _) => refusals++, machine);

        var hand = machine.Transform.Find("Yes").Get<GrabbableSlider>();
        var middle = hand.Transform.ToWorldPoint(new(0f, 0f, -0.16f));
        world.Take(hand);
        for (int i = 0; i < 6; i++)
        {
            // Checked before each shake: zero up to the fifth, and two once five are done. The
            // sixth shake must add nothing, so the count is still two after the loop.
            Assert.Equal(i < 5 ? 0 : 2, sealedDeals);
            for (int again = 0; again < 2; again++) world.PointAt(middle + new Vector3(0f, i % 2 == 0 ? 0.16f : -0.16f, 0f), 25);
        }
        world.HoldButton(false);
        Assert.Equal((2, 0), (sealedDeals, refusals));

        // Pulling the other hand refuses once and leaves the sealed deals as they were.
        world.Take(Find<AttachItem>("NoHand"));
        world.PointAt(machine.Transform.ToWorldPoint(new(0.3f, 1.2f, -0.6f)), 60);
        Assert.Equal((2, 1), (sealedDeals, refusals));
    }

    private static T Find<T>(string name) where T : Component => World.Current.Scenes.FindAll<T>().First(c => c.Name == name);
}
