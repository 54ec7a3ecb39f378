/*
 * Works the photo desk and the briefcase from outside, by pushing keys with a scripted hand or
 * clicking with the mouse, and reads the outcome from the texts they show. The desk tests write
 * the feed settings before they open a scene; the briefcase test writes none and expects its photo
 * in the test's own folder. Push moves the real button body, so the whole way from contact to
 * answer runs, and WaitFor steps the world until the Status text arrives.
 */
using QuillfenVR;

namespace Tidewick.Tests.Photos;

/// <summary>The desk and the case that post one photo at a time.</summary>
public sealed class PostDeskTests : PostingTests
{
    private static string Says(Component station) => station.Transform.Find("Status").Get<Engine.Text>().Value;

    private void Push(Component station, string button)
    {
        var pushed = station.Transform.Find(button).Get<PushableButton>();
        // The hand that does it.
        var place = Rig.Origin.ToLocalPoint(pushed.Transform.Position);
        // The script is formatted invariantly so that decimals keep their point under any culture,
        // and doubled braces come out as single ones. The hand goes 0.18 above the button, in the
        // rig's own space.
        Play(FormattableString.Invariant($"0: {{ right: {{ at: [{place.x:F2} {place.y + 0.18f:F2} {place.z:F2}] }} }}"));
        world.Step(30);
        for (int i = 0; i < 12; i++)
        {
            // The pose is set anew before each of the 12 steps, as physics may move the body in
            // between.
            pushed.Get<Body>().SetPose(pushed.Transform.Parent.ToWorldPoint(Vector3.Forward * 0.02f), pushed.Transform.Rotation);
            world.Step();
        }
        world.Run(0.5f);
    }

    private void WaitFor(Component station, string text)
    {
        world.WaitFor(() => Says(station) == text);
        Assert.Equal(text, Says(station));
    }

    [Fact]
    public void TheDeskTakesAPINAndPosts()
    {
        SetUpFeed();
        Resort.Open("Square");
        world.Step(20);
        var desk = Find<FeedPhotoManager>();
        var keys = desk.Transform.Find("Slope/PIN").SceneObject;
        Assert.False(keys.ActiveSelf);
        Push(desk, "Slope/Login/Key/Button");
        world.WaitFor(() => keys.ActiveSelf);
        foreach (char digit in "12345678") Push(desk, $"Slope/PIN/{digit}/Key"); // the last one is too much
        // Eight keys go in and seven digits stay. The full field shows no trailing underscore,
        // unlike the four digits in TheMouseTypesAPIN.
        Assert.Equal("1234567", keys.Transform.Find("Digits").Get<Engine.Text>().Value);
        var lever = desk.Transform.Find("Lever").Get<GrabbableHinge>();
        lever.SetNormalizedAxisValue(0f);
        lever.LockLower();
        var post = desk.Transform.Find("Slope/Post").SceneObject;
        world.WaitFor(() => post.ActiveSelf); // it says "Insert Picture" from the start
        Insert(desk, "Slope/Photo");
        Push(desk, "Slope/Post/Key/Button");
        WaitFor(desk, "Successfully posted!");
        // The body is form-encoded: a space becomes + and # becomes %23. The newest request is the
        // last one.
        Assert.Contains("status=Greetings+from+%23Tidewick", server.Requests[^1].Body);
    }

    [Fact]
    public void TheMouseTypesAPIN()
    {
        SetUpFeed();
        Resort.Open("Resort/AtThePost");
        world.Step(30);
        var keys = Find<FeedPhotoManager>().Transform.Find("Slope/PIN");
        Click("Login");
        world.WaitFor(() => keys.SceneObject.ActiveSelf);
        foreach (string digit in (string[])["1", "5", "9", "0"]) Click(digit);
        Assert.Equal("1590_", keys.Find("Digits").Get<Engine.Text>().Value);

        void Click(string name)
        {
            // The aim takes 30 and rests until the press at 70; the 95 steps outlast the release
            // at 78.
            Play($"0: {{ mouse: {{ aim: {name} in: 30 }} }} 70: {{ mouse: {{ left: down }} }} 78: {{ mouse: {{ left: up }} }}");
            world.Step(95);
        }
    }

    [Fact]
    public void TheCaseKeepsPhotosForWhoHasNoFeed()
    {
        Resort.Open("Square");
        world.Step(20);
        var box = Find<FeedPhotoBriefcase>();
        box.Get<Body>().IsKinematic = true; // no hand knocks it off the bench
        Insert(box, "Photo");
        Push(box, "Post/Key/Button");
        WaitFor(box, "Kept in Pictures/Tidewick");
        Assert.Single(Directory.GetFiles(Path.Combine(folder, "Tidewick"), "*.png"));
    }
}
