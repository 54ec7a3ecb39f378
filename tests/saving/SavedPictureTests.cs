/*
 * Checks how pictures are kept beside a save: SaveStateWriter puts them as PNG files into the
 * Images folder next to the slot's file, and SaveStateReader brings them back, some without their
 * pixels if a tag filter excludes them. Paint fills a small texture with one shade, Write saves
 * textures as the content of a single item, and Read fetches that array again, so a test knows a
 * picture by one byte. An asynchronous save replaces the slot's file when it is committed, through
 * CommitIfReady or Finish, or when somebody reads the slot.
 */
using QuillfenVR.PNG;
using QuillfenVR.Saving;

namespace Tidewick.Tests.Saving;

public sealed class SavedPictureTests : IDisposable
{
    private readonly TestWorld world = new();
    private readonly string home = Directory.CreateTempSubdirectory("pictures").FullName;
    /// <summary>
    /// Slot, Files, Write and Read all follow this field, so a test that changes it goes on in
    /// another save. The new folder must lie below home, which Dispose deletes.
    /// </summary>
    private string folder;

    public SavedPictureTests() => folder = home;

    private string Slot => Path.Combine(folder, "TidewickSave.dat");
    /// <summary>
    /// GetFiles throws if there is no Images folder, so an empty result also says that the folder
    /// exists.
    /// </summary>
    private string[] Files => [.. Directory.GetFiles(Path.Combine(folder, "Images")).Select(Path.GetFileName).Order()];

    public void Dispose()
    {
        world.Dispose();
        Directory.Delete(home, recursive: true);
    }

    [Fact]
    public void APngIsReadByOthers()
    {
        byte[] png = PNGEncoder.Encode(2, 2, [1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13, 14, 15, 255], flipVertically: true);

        // A PNG begins with 8 bytes of signature and 25 of its IHDR chunk, 33 together, and ends
        // with the 12 of IEND.
        Assert.Equal("89504E470D0A1A0A0000000D494844520000000200000002080600000072B60D24", Convert.ToHexString(png[..33]));
        Assert.Equal("0000000049454E44AE426082", Convert.ToHexString(png[^12..]));
        Assert.Equal([1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13, 14, 15, 255], Texture.FromPng(png).Bytes.ToArray());
    }

    /// <summary>With a save from somebody else come its pictures.</summary>
    [Fact]
    public void APictureThatPromisesGigabytesIsRefused()
    {
        byte[] png = PNGEncoder.Encode(2, 2, new byte[16], flipVertically: true);
        byte[] head = Convert.FromHexString("89504E470D0A1A0A0000000D4948445200004E2000004E200806000000E3704639"); // 20000 by 20000

        // The head of a sound picture is exchanged and the rest kept. At 4 bytes a pixel 20000 by
        // 20000 would need 1.6 billion bytes, so the size must be refused before memory is taken
        // for it.
        Assert.Null(Texture.FromPng([.. head, .. png[head.Length..]]));
        world.ExpectError("no picture that can be read");
    }

    [Fact]
    public void PicturesLiveAndGoWithTheSave()
    {
        SaveableTexture boat = Paint("Boat", 40), bay = Paint("Bay", 80, TextureTags.DLC);
        Write(boat, bay);
        Assert.Collection(Files, f => Assert.Matches(@"^Bay_\w{8}\.\w{3}\.png$", f), f => Assert.StartsWith("Boat_", f));

        // Those that aren't wanted now stay on the disk, and in the next save.
        var read = Read(new(TextureTags.DLC, SaveableTextureTagsFilterType.Exclude));
        Assert.Equal(40, read[0].Texture.Bytes[1]);
        // The picture left out has no pixels but still knows its size and tags, and is marked so
        // that the next save keeps its file.
        Assert.True(read[1] is { HasPixels: false, DataRewriteOnly: true, Width: 3, Tags: TextureTags.DLC });
        Write(read);
        Assert.Equal(80, Read()[1].Texture.Bytes[1]);

        // Who looks at one sees it all the same, and it is kept.
        Assert.Equal(80, read[1].Texture.Bytes[1]);
        Write(read);
        Assert.Equal(80, Read()[1].Texture.Bytes[1]);

        // A save that no longer names the bay removes its file; until now it was kept because each
        // save still listed it.
        Write(boat);
        Assert.StartsWith("Boat_", Assert.Single(Files));
    }

    [Fact]
    public void AnotherSaveHasPicturesOfItsOwn()
    {
        Write(Paint("Bay", 80, TextureTags.DLC));
        var read = Read(new(TextureTags.DLC, SaveableTextureTagsFilterType.Exclude));
        folder = Directory.CreateDirectory(Path.Combine(home, "Another")).FullName;
        // The bay was read without pixels, and its file lies in the first folder. The writer must
        // bring it over, or the second save would name a picture it doesn't have.
        Write(read);
        Assert.Equal(80, Read()[0].Texture.Bytes[1]);
    }

    /// <summary>As a photo in the hand outlives its holiday.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void APictureOutlivesADeletedSave(bool allowAsync)
    {
        var boat = Paint("Boat", 40);
        Write(boat);
        // The texture was saved once and its file is gone, but its pixels are still in memory. The
        // writer must not take it for stored just because it once was.
        Directory.Delete(Path.Combine(folder, "Images"), recursive: true);
        Write(allowAsync, boat);
        SaveStateWriter.Finish();
        Assert.Equal(40, Read()[0].Texture.Bytes[1]);
    }

    /// <summary>The program can end before the other thread has written anything.</summary>
    [Fact]
    public void APictureOnItsWayIsWrittenAgainWhenTheGameEnds()
    {
        var boat = Paint("Boat", 40);
        Write(allowAsync: true, boat);
        Assert.Empty(Files);

        // This save can't rely on the one before, which may not get to write its file; it has to
        // write the picture itself.
        Write(boat);
        Assert.Equal(40, Read()[0].Texture.Bytes[1]);
    }

    [Fact]
    public void WhatAnInterruptedSaveLeftBehindIsGoneAfterTheNextLoad()
    {
        Write(Paint("Bay", 80));
        Write(Paint("Boat", 40));
        string[] kept = Files;
        // One stray bears the name of a finished picture that no save mentions, the other that of
        // a half-written one. Reading the slot removes both and leaves the boat.
        foreach (string stray in (string[])["Kite_abcdefgh.ijk.png", "Raft_abcdefgh.ijk.png.new"])
            File.WriteAllBytes(Path.Combine(folder, "Images", stray), [1, 2, 3]);
        Assert.Equal(40, Read()[0].Texture.Bytes[1]);
        Assert.Equal(kept, Files);
    }

    [Fact]
    public void ASaveCountsOnceItsPicturesAreOnTheDisk()
    {
        Write(Paint("Bay", 80));
        byte[] before = File.ReadAllBytes(Slot);
        Write(allowAsync: true, Paint("Boat", 40));
        Assert.Equal(before, File.ReadAllBytes(Slot));

        // The save is committed on this thread by CommitIfReady, once the other has done its part.
        // The count of rounds lets a save that doesn't come fail at the assertions instead of
        // hanging.
        for (int i = 0; i < 1000 && before.SequenceEqual(File.ReadAllBytes(Slot)); i++)
        {
            Thread.Sleep(1);
            world.Step();
            SaveStateWriter.CommitIfReady();
        }
        Assert.StartsWith("Boat_", Assert.Single(Files));
        Assert.Equal(40, Read()[0].Texture.Bytes[1]);

        // Who reads the slot at once doesn't get the game before.
        Write(allowAsync: true, Paint("Buoy", 20));
        Assert.Equal(20, Read()[0].Texture.Bytes[1]);

        // One that may not wait doesn't wait for the one before, either.
        before = File.ReadAllBytes(Slot);
        Write(allowAsync: true, Paint("Raft", 60));
        Write(Paint("Kite", 90));
        Assert.NotEqual(before, File.ReadAllBytes(Slot));
    }

    /// <summary>The save before reaches the disk while the next one is still being written.</summary>
    [Fact]
    public void APictureInTwoSavesAtOnceIsKept()
    {
        var boat = Paint("Boat", 40);
        Write(allowAsync: true, boat);
        var next = Album(boat);
        // The long text gives the second save enough to do that it isn't through after its first
        // step. Meanwhile the first one is committed, and its tidying must spare the boat, which
        // both name.
        next.SceneStates = [new() { SceneName = "Bay", PersistentItems = [Thing("Log", new string('-', 100_000)), Thing("Kite", "red")] }];
        var steps = SaveStateWriter.WriteInSteps(next, Slot, allowAsync: true);
        Assert.True(steps.MoveNext());
        AwaitCommit();
        while (steps.MoveNext()) { }
        AwaitCommit();
        Assert.Equal(40, Read()[0].Texture.Bytes[1]);

        void AwaitCommit()
        {
            var before = File.Exists(Slot) ? File.ReadAllBytes(Slot) : [];
            // Waits until there is a slot file that differs from the one found on entry, for 5000
            // rounds at most.
            for (int i = 0; i < 5000 && (!File.Exists(Slot) || before.SequenceEqual(File.ReadAllBytes(Slot))); i++)
            {
                Thread.Sleep(1);
                world.Step();
                SaveStateWriter.CommitIfReady();
            }
        }
    }

    [Fact]
    public void APictureIsWrittenWhileTheGameGoesOn()
    {
        string file = Path.Combine(folder, "boat.png");
        using var isDone = new ManualResetEventSlim();
        Paint("Boat", 40).SaveAsync(file, isDone.Set);
        world.Step();

        Assert.True(isDone.Wait(TimeSpan.FromSeconds(10)));
        // Paint fills all four channels with 40, yet the file is expected to hold 255 for alpha:
        // the picture is saved opaque.
        Assert.Equal([40, 40, 40, 255], Texture.FromPng(File.ReadAllBytes(file)).Bytes[..4].ToArray());
    }

    private static SaveableTexture Paint(string name, byte shade, TextureTags tags = TextureTags.None)
    {
        var texture = new Texture(3, 2);
        texture.Bytes.Fill(shade);
        return new SaveableTexture(texture, tags) { NamePrefix = name };
    }

    private void Write(params SaveableTexture[] pictures) => Write(allowAsync: false, pictures);

    private void Write(bool allowAsync, params SaveableTexture[] pictures) => SaveStateWriter.Write(Album(pictures), Slot, allowAsync);

    private static SaveState Album(params SaveableTexture[] pictures) => new() { GlobalPersistentItems = [Thing("Album", pictures)] };

    private static WorldItemState Thing(string name, object content) =>
        new() { ID = name, PropertyItemStates = [new() { PropertyItemType = name, Fields = [new() { Key = "Content", Object = content }] }] };

    private SaveableTexture[] Read(SaveableTextureTagsFilter filter = default) =>
        (SaveableTexture[])SaveStateReader.Read(Slot, loadImages: true, lightVersion: false, filter).GlobalPersistentItems[0].PropertyItemStates[0].Fields[0].Object;
}
