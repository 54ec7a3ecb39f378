/*
 * Follows the party on the square from the invitation to the morning after. A test opens the
 * square, completes the goal that invites the player and pushes the button of the fireworks, which
 * brings night, credits and music. The tests then end the party, wait for its end or travel away,
 * and check what is left of it. Celebrate holds the steps and checks of a beginning party, and
 * needs an open square and a completed invitation.
 */
using QuillfenVR;
using QuillfenVR.Audio;
using QuillfenVR.SceneManagement;
using QuillfenVR.Teleportation;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Party;

/// <summary>Whoever is invited can begin the party.</summary>
public sealed class PartyTests : IDisposable
{
    private readonly TestWorld world = new();

    public void Dispose() => world.Dispose();

    [Fact]
    public void TheInvitedTurnDayIntoNight()
    {
        Resort.Open("Square");
        world.Step(10);
        Complete("InvitedToParty");
        Celebrate();
        Assert.True(PartyManager.Instance.IsPartyActive);
        // The way to bed is closed while the party lasts and opens again when it is ended below.
        Assert.False(LeadsToBed());
        Assert.Equal(TimeOfDay.Day, TimeOfDayManager.Instance._SavedTimeOfDay); // who quits now wakes up to an ordinary day
        var credits = Find<PartyCredits>();
        // Both directions are flattened to the ground, so only the compass bearing counts and the
        // height of the light does not.
        Assert.True(
            Vector3.Angle(
                MathUtils.SetY(credits.Transform.Position - Rig.CameraTransform.Position, 0f), MathUtils.SetY(SceneLook.Active.toSun, 0f)) > 20f,
            "Light letters are before the moon.");
        var balloons = Find<PartyDecorations>().Transform.Find("Balloons").SceneObject;
        Assert.True(balloons.ActiveSelf);
        PartyManager.Instance.SetPartyActive(false);
        world.Step(10);
        Assert.False(credits.IsRolling);
        Assert.True(LeadsToBed());
        Assert.False(balloons.ActiveSelf);

        // Ending the party does not complete the goal yet; travelling away does.
        Assert.False(IsDone("PartyNight"));
        world.TravelTo("Summit");
        Assert.True(IsDone("PartyNight")); // who leaves early was there, too
        Assert.Equal(TimeOfDay.Day, TimeOfDayManager.Instance.TimeOfDay);
        Assert.False(FinaleMusicController.Instance.IsMusicPlaying);

        // The next time the place is built anew, and the music is still there.
        MultiSceneController.Instance.DoSceneGroupTransition("Resort", optionalLinkedZoneData: Assets.Load<TeleportZoneData>("Square/AtTheFountain"));
        // The wait covers the transition. Celebrate then looks up the fireworks and the button
        // itself, so it works on those of the new place.
        world.Run(seconds: 9);
        Celebrate();

        // The credits are over before it is day again.
        world.RunUntil(static () => TimeOfDayManager.Instance.TimeOfDay == TimeOfDay.Day, seconds: 90f);
        Assert.False(Find<PartyCredits>().IsRolling);
    }

    [Fact]
    public void WhoClicksOnTheRingAroundTheButtonSeesTheCreditsStraightAhead()
    {
        Resort.Open("Square");
        world.Step(10);
        world.GoTo("Square/BehindTheFountain");
        Complete("InvitedToParty");
        var button = Find<Fireworks>().GetBelow<PushableButton>();
        // The click lands 0.078 from the button's middle along its own y axis, so beside the
        // middle and not on it.
        world.Click(button.Transform.ToWorldPoint(new(0f, 0.078f, 0f)));
        world.Run(seconds: 6);
        var credits = Find<PartyCredits>();
        Assert.True(credits.IsRolling);
        var seen = Rig.HMDCamera.WorldToViewport(credits.Transform.Find("Logo").Position);
        // Viewport coordinates run from 0 to 1, so the logo is in the middle from left to right
        // and may be a little above or below it.
        Assert.Equal(0.5f, seen.x, 0.03f);
        Assert.InRange(seen.y, 0.4f, 0.7f);
    }

    [Theory]
    [InlineData("Galley/AtTheBoard")] // below an awning
    [InlineData("Resort/AtTheTable")] // too far off for the credits
    public void WhoLeavesThePartyLooksAtThePlaceWhereTheyArrive(string zone)
    {
        Resort.Open("Square");
        world.Step(10);
        world.GoTo("Square/BehindTheFountain");
        Complete("InvitedToParty");
        world.Click(Find<Fireworks>().GetBelow<PushableButton>());
        world.Run(seconds: 6);
        Assert.True(Find<PartyCredits>().IsRolling);
        world.Travel(zone);
        world.Run(seconds: 3);
        // A forward direction with a negative y points below the horizon, so the upward look at
        // the credits has not come along.
        Assert.True(Rig.CameraTransform.Forward.y < 0f, $"The player looks at {Rig.CameraTransform.Forward}");

        world.Travel("Square/BehindTheFountain");
        world.Run(seconds: 3);
        // One check covers both outcomes: the player looks up if the credits still roll and does
        // not if they are over.
        Assert.Equal(Find<PartyCredits>().IsRolling, Rig.CameraTransform.Forward.y > 0f); // they end once nobody is near
    }

    private static bool LeadsToBed() =>
        TeleportManager.Instance.IsLinkBetweenZonesActive(Assets.Load<TeleportZoneData>("Square/AtTheFountain"), Assets.Load<TeleportZoneData>("GuestRoom/InMyBed"));

    /// <summary>
    /// Leaves the party running. It can be called again after a rebuild, as each call finds its own
    /// objects and counts with its own handler.
    /// </summary>
    private void Celebrate()
    {
        var party = Find<Fireworks>();
        var button = party.GetBelow<PushableButton>();
        int pushed = 0;
        button.OnButtonPushed += _ => pushed++;
        // The button is held down for three seconds and must still tell of a single push.
        button.LockUpper();
        world.Run(seconds: 3);
        button.Unlock();
        Assert.Equal(1, pushed);
        Assert.True(party.IsOn);
        Assert.True(Find<PartyCredits>().IsRolling);
        Assert.Equal(TimeOfDay.Night, TimeOfDayManager.Instance.TimeOfDay);

        // One music at a time: the party's takes the place of the quay's.
        Assert.True(FinaleMusicController.Instance.IsMusicPlaying);
        Assert.False(MusicManager.Instance.IsPlaying);
    }
}
