using QuillfenVR;

namespace Tidewick.Tests.Interaction;

/// <summary>What the player's hands put onto one another at the terrace's sideboard.</summary>
public sealed class AttachTests : IDisposable
{
    private readonly TestWorld world = new();
    private readonly List<string> events = [];
    private readonly Transform playSpace;

    public AttachTests()
    {
        Resort.Open("Resort");
        playSpace = QuillfenVRStorage.Instance.MasterHMDAndInputController.Origin;
        WorldEventsManager.Instance.OnEventOccurred += events.Add;
        world.Step(30);
    }

    public void Dispose() => world.Dispose();

    [Fact]
    public void ALidComesOffItsPotAndGoesBack()
    {
        var (pot, lid) = (Find("Pot"), Find("PotLid"));
        Assert.Equal(pot, lid.ParentItem);
        var seat = lid.Transform.LocalPosition;

        Reach(lid, above: 0.08f);
        Grip("down");
        Assert.Equal(["GRABBED:PotLid"], Heard());
        Move(new(0, 0.2f, 0));
        Assert.Equal(["DETACHED_ANY_FROM:Pot", "DETACHED_FROM:PotLid:Pot"], Heard());
        Assert.True(lid.Rigidbody != null && lid.Rigidbody.Mass == 0.4f);

        Move(new(0, -0.16f, 0));
        Assert.Equal(pot, lid.BestParentCandidate?.ParentItem);
        Grip("up");
        Assert.Equal(["ATTACHED_ANY_TO:Pot", "ATTACHED_TO:PotLid:Pot", "RELEASED_NOT_SWAPPED_BETWEEN_HANDS:PotLid", "RELEASED:PotLid"], Heard());
        Assert.True(seat == lid.Transform.LocalPosition);
        Assert.Null(lid.Rigidbody);
    }

    // ---- the right hand, which reaches a point with its grab zone ----
    private Vector3 hand;

    private static AttachItem Find(string name) => World.Current.Scenes.FindAll<AttachItem>().First(i => i.Name == name);

    private List<string> Heard()
    {
        List<string> heard = [.. events];
        events.Clear();
        return heard;
    }

    private void Reach(AttachItem item, float above)
    {
        hand = playSpace.ToLocalPoint(item.Transform.Position) + new Vector3(0, above + 0.03f, -0.05f);
        Play($"0: {{ right: {{ at: {Text(hand)} }} }}");
        world.Step(20);
    }

    private void Move(Vector3 way)
    {
        hand += way;
        Play($"0: {{ right: {{ at: {Text(hand)} in: 40 }} }}");
        world.Step(50);
    }

    private void Grip(string how)
    {
        Play($"0: {{ right: {{ grip: {how} }} }}");
        world.Step(5);
    }

    private static string Text(Vector3 v) => FormattableString.Invariant($"[{v.x} {v.y} {v.z}]");
    private static void Play(string script) => _ = new InputScript(script, World.Current);
}
