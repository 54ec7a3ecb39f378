/*
 * Feeds a photo to the puzzle mill with the mouse, then puts the six pieces that come out into
 * their sockets. PutPhotoIn is the shared first half: it takes the photo, drops it over the slot
 * and gives the mill five seconds. Pieces and the held item are looked up anew at each use, as
 * pieces exist only after the mill has run.
 */
using QuillfenVR;
using QuillfenVR.Saving;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Beach;

/// <summary>With the mouse at the mill that makes puzzles of photos.</summary>
public sealed class JigsawTests : IDisposable
{
    private readonly TestWorld world = new();
    private readonly Transform mill;
    private readonly AttachPoint[] sockets;

    public JigsawTests()
    {
        Resort.Open("DiveSite");
        world.GoTo("Boatyard/AtTheWorkshop");
        mill = Find<PuzzleController>().Transform;
        // In order of their numbers, so the socket S1 is at index 0.
        sockets = [.. Enumerable.Range(1, 6).Select(i => mill.Find($"S{i}").Get<AttachPoint>())];
    }

    public void Dispose() => world.Dispose();

    private static PuzzlePieceItem[] Pieces => [.. World.Current.Scenes.FindAll<PuzzlePieceItem>().OrderBy(static p => p.Name)];

    private static GrabbableItem Held => Rig.Hands[1].InteractionHandController.CurrGrabbedItem;

    private static CameraPicture Photo => World.Current.Scenes.FindAll<CameraPicture>().First(static p => p.Name == "HarbourPrint" || p.Name == "CameraPicture");

    private void PutPhotoIn()
    {
        world.Take(Photo);
        world.PutOn(mill.Find("Slot").Position + (Vector3.Up * 0.04f));
        Assert.NotNull(mill.Find("Slot").Get<AttachPoint>().FirstAttachedItem);
        world.Run(seconds: 5);
    }

    [Fact]
    public void APrintWhosePictureASaveHasLostShowsItsFirstOne()
    {
        Photo.PictureTexture = new SaveableTexture();
        PutPhotoIn();
        Assert.Equal(6, Pieces.Length);
    }

    [Theory]
    [InlineData(1)]
    [InlineData(2)]
    public void APhotoIsPiecedTogether(int seed)
    {
        // Seeded before the mill runs, so that each case scatters its pieces the same way every
        // time.
        SharedRandom.Seed(seed);
        PutPhotoIn();
        Assert.Equal(6, Pieces.Length);
        Assert.Single(Pieces.Select(static p => p.GetMaterial()).Distinct());
        Assert.True(Pieces.All(p => mill.ToLocalPoint(p.Transform.Position).y > 0.8f), string.Join(" ", Pieces.Select(p => mill.ToLocalPoint(p.Transform.Position))));

        var places = Pieces.Select(static p => MathUtils.SetY(p.Transform.Position, 0f)).ToArray();
        // Each close pair is found from both sides, hence the half. Three pieces heaped within
        // 0.12 of each other give 6 / 2 = 3, one too many.
        int pairs = places.Sum(a => places.Count(b => a != b && Vector3.Distance(a, b) < 0.12f)) / 2;
        Assert.InRange(pairs, 0, 2); // lie on each other: they slide apart

        // The pointer finds whichever lies on top.
        for (int i = 0; i < sockets.Length; i++)
        {
            world.Take(Pieces.First(static p => !p.WorldItem.GetPropertyItem<AttachItem>().HasParent));
            // The last character of the name is the socket's number: a piece ending in 4 belongs
            // to sockets[3].
            var socket = sockets[int.Parse(Held.Name[^1..]) - 1];
            world.PutOn(socket.Transform.Position);
            Assert.True(socket.HasChildren);
        }
        world.Run(seconds: 2);
        Assert.True(IsDone("PhotoPieced"));
    }
}
