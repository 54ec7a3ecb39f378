/*
 * Plays a session, saves it to a slot, and starts a second world from that slot to see what came
 * back: a puzzle half done, signs on their posts, and the panels and controls of the geyser
 * machine. Two tests write the sessions as two using blocks, and two loop over days 0 and 1, where
 * day 0 does the work and day 1 must find it done. One world is disposed before the next begins,
 * so the slot carries the state across and objects have to be looked up anew. Dispose deletes the
 * slot after each test.
 */
using QuillfenVR;
using QuillfenVR.Saving;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Saving;

/// <summary>A puzzle that was begun goes on the next day.</summary>
public sealed class HalfAPuzzleTests : IDisposable
{
    private const int Slot = 3;

    public void Dispose() => SaveLoadHelper.DeleteSaveState(Slot);

    private static Transform Mill => World.Current.Scenes.FindAll<PuzzleController>().Single().Transform;
    private static AttachPoint Socket(int i) => Mill.Find($"S{i}").Get<AttachPoint>();
    /// <summary>
    /// Sorted by name, so index n - 1 holds PuzzlePiece n, while Socket counts from 1. The search
    /// runs at each use and so finds the pieces of the current world.
    /// </summary>
    private static PuzzlePieceItem[] Pieces => [.. World.Current.Scenes.FindAll<PuzzlePieceItem>().OrderBy(static p => p.Name)];

    [Fact]
    public void HasAllItsPieces()
    {
        using (var world = new TestWorld())
        {
            Open(world);
            var photo = World.Current.Scenes.FindAll<CameraPicture>().First(static p => p.Name == "HarbourPrint" || p.Name == "CameraPicture");
            photo.Get<AttachItem>().ForceAttachTo(Mill.Find("Slot").Get<AttachPoint>(), playEffects: false, mute: true);
            world.Run(5f);
            for (int i = 1; i <= 2; i++) Pieces[i - 1].Get<AttachItem>().ForceAttachTo(Socket(i), playEffects: false, mute: true);
            // Index 5 is PuzzlePiece6, which is still loose. The second session expects six pieces
            // again, so loading has to replace it.
            EngineObject.DestroyNow(Pieces[5].SceneObject); // somebody lost it
            world.Run(1f);
            SavedGame.Save(Slot);
        }
        using (var world = new TestWorld())
        {
            ContinueSavedGame.Slot = Slot;
            Open(world);
            world.Run(1f);
            Assert.Equal(["PuzzlePiece1", "PuzzlePiece2", "PuzzlePiece3", "PuzzlePiece4", "PuzzlePiece5", "PuzzlePiece6"], Pieces.Select(static p => p.Name));
            Assert.Equal(("PuzzlePiece1", "PuzzlePiece2"), (Socket(1).FirstAttachedItem?.Name, Socket(2).FirstAttachedItem?.Name));
            Assert.All(Pieces, static p => Assert.Equal(PuzzlePieceManager.Instance.PuzzlePieceMat, p.GetMaterial()));
            Assert.Equal(TextureWrap.Clamp, PuzzlePieceManager.Instance.PuzzlePieceMat.MainTexture?.Wrap); // their backs are cardboard, which lies in a corner

            // The other four go in, the replaced sixth among them: the puzzle must not just look
            // right but let itself be finished.
            for (int i = 3; i <= 6; i++) Pieces[i - 1].Get<AttachItem>().ForceAttachTo(Socket(i), playEffects: false, mute: true);
            world.Run(1f);
            Assert.True(IsDone("PhotoPieced"));
        }
    }

    [Fact]
    public void HasEachSignOnce()
    {
        (string Sign, string Post)[] right = [("BearSign", "Tracks"), ("WaterSign", "Pond")];
        // Duplicates stay in the sorted list, so comparing two lists catches a sign that came
        // twice as well as a missing one. Items without data give null and drop out.
        string[] SignsThere() => [.. World.Current.Scenes.FindAll<AttachItem>().Select(static i => i.WorldItem.Data?.Name).Where(static n => n?.EndsWith("Sign") == true).Order()];
        string[] before;
        using (var world = new TestWorld())
        {
            Resort.Open("Forest");
            world.GoTo("Forest/AmongTheSigns");
            world.Run(1f);
            before = SignsThere();
            foreach (var (sign, post) in right)
            {
                var item = World.Current.Scenes.FindAll<AttachItem>().First(i => i.WorldItem.Data?.Name == sign);
                if (item.HasParent) item.ForceDetachFromParent(playEffects: false, mute: true, willBeDestroyed: false); // from a wrong post
                item.ForceAttachTo(Post(post), playEffects: false, mute: true);
                world.Run(1f);
            }
            SavedGame.Save(Slot);
        }
        using (var world = new TestWorld())
        {
            ContinueSavedGame.Slot = Slot;
            Resort.Open("Forest");
            world.GoTo("Forest/AmongTheSigns");
            world.Run(2f);
            Assert.Equal(before, SignsThere());
            Assert.Equal(right.Select(static r => r.Sign), right.Select(static r => Post(r.Post).FirstAttachedItem.WorldItem.Data.Name));
            // The attachment alone isn't enough: the sign at the pond must also come back with its
            // PickupableItem disabled.
            Assert.False(Post("Pond").FirstAttachedItem.PickupableItem.Enabled);
        }

        static AttachPoint Post(string name) => Find<WarningSignPostController>(name).Get<AttachItem>().AttachPoints[0];
    }

    [Fact]
    public void HasItsPanelsOpen()
    {
        for (int day = 0; day < 2; day++)
        {
            using var world = SavedGame.Open("Geyser/AtTheMachine", Slot, day, 1f);
            Transform machine = Find<GeyserControllerV3>().Transform, whistle = Find<GeyserControllerV2>().Transform;
            string[] panels = ["P1/Face/Works", "P2/Face/Works", "P3/Face/Works"], controls = ["First", "Second", "Third"];
            GrabbableHinge[] levers = [machine.Find("P1/Face/Works/Lever").Get<GrabbableHinge>(), whistle.Find("First/Face/Works/Lever").Get<GrabbableHinge>()];
            if (day == 0)
                foreach (var lever in levers) lever.TweenToNormalizedAxisValue(0f, 0.2f);
            world.Run(1.5f);
            // The lever on the first panel opens the second, and the third stays shut because
            // nobody has touched the second.
            Assert.Equal([true, true, false], panels.Select(p => machine.Find(p).SceneObject.ActiveSelf));
            Assert.Equal([true, true, false], controls.Select(c => whistle.Find(c).SceneObject.ActiveSelf));
            Assert.All(levers, static l => Assert.Equal((0f, true), (l.NormalizedAxisValue, l.GetAbove<GeyserControlSection>().Active)));
            SavedGame.Save(Slot);
        }
    }

    [Fact]
    public void HasThoseControlsDoneThatWere()
    {
        for (int day = 0; day < 2; day++)
        {
            using var world = SavedGame.Open("Geyser/AtTheMachine", Slot, day, 1f);
            Transform machine = Find<GeyserControllerV3>().Transform, whistle = Find<GeyserControllerV2>().Transform;
            GeyserControlSection[] controls = [.. new[] { "First", "Second", "Third" }.Select(n => whistle.Find($"{n}/Face/Works").Get<GeyserControlSection>())];
            if (day == 0)
            {
                Set(whistle.Find("First/Face/Works/Lever"), 0f);
                Set(whistle.Find("Second/Face/Works/Valve"), 0.75f, 0f, 0.25f, 0.5f);
                // The lever ends at 0, as after its first pull, yet First must be inactive below:
                // a second pull takes back the first, so its position alone doesn't tell the
                // state.
                Set(whistle.Find("First/Face/Works/Lever"), 1f, 0f); // undone
                Set(machine.Find("P1/Face/Works/Lever"), 0f);
                world.Run(1f);
                Set(machine.Find("P2/Face/Works/S2"), 1f);
            }
            Assert.All(controls, static c => Assert.True(c.IsActive));
            // Active is a different thing from IsActive: the line above wants all three, this one
            // just the second.
            Assert.Equal([false, true, false], controls.Select(static c => c.Active));
            if (day == 1) // half a panel was done
            {
                // Panel 3 opens after S1 and S3 alone, which shows that S2 still counts from day
                // 0.
                Set(machine.Find("P2/Face/Works/S1"), 0f);
                Set(machine.Find("P2/Face/Works/S3"), 0f);
                world.Run(1f);
                Assert.True(machine.Find("P3/Face/Works").SceneObject.ActiveSelf);
            }
            SavedGame.Save(Slot);

            void Set(Transform lever, params float[] values)
            {
                // Three steps follow each value, so that 1, 0 is seen as two moves and not just as
                // its end.
                foreach (float value in values)
                {
                    lever.Get<LimitedIndirectGrabbableController>().SetNormalizedAxisValue(value);
                    world.Step(3);
                }
            }
        }
    }

    private static void Open(TestWorld world)
    {
        Resort.Open("DiveSite");
        world.GoTo("Boatyard/AtTheWorkshop");
        world.Run(1f);
    }
}
